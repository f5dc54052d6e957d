/*
 * Defines a flow step that repeats a sequence as often as an integer expression says. The plain
 * sequence output carries the repetitions, and a second one named "done" follows after the last.
 * The class keeps no count itself; it describes connectors, property and looks.
 */
import { COMPONENT_TYPE_COUNTER_ACTION } from '../../../flow/common/component-type-ids.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import { type ComponentInput, type ComponentOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { isNotForLiteProjects } from '../lite-projects.ts';

/** Goes on so many times, then through "done". */
export class CounterActionComponent extends ActionComponent {
    declare countValue: string;

    override getInputs(): ComponentInput[] {
        // Spreading makes a copy, so marking this input as required doesn't change the shared
        // sequenceInput.
        return [{ ...sequenceInput, isOptionalInput: false }, ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        // Both outputs are copies of sequenceOutput, so the second needs a name of its own to be
        // told apart. Just the repeating one is marked as required.
        return [{ ...sequenceOutput, isOptionalOutput: false }, { ...sequenceOutput, name: 'done' }, ...super.getOutputs()];
    }

    override getBody(): string {
        return this.countValue;
    }

    static override classInfo: ClassInfo<CounterActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        icon: 'material:exposure_plus_1',
        flowComponentId: COMPONENT_TYPE_COUNTER_ACTION,
        properties: [makeExpressionProperty({ name: 'countValue', propertyGridGroup: 'specific' }, 'integer')],
        componentHeaderColor: '#E2D96E',
        enabledInComponentPalette: isNotForLiteProjects
    });
}
registerClass('CounterActionComponent', CounterActionComponent);
