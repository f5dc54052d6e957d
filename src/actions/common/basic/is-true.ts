/*
 * Defines a step that tests one boolean expression and leaves through one of two branches. The
 * branches come from the shared branchOutputs helper and stand before the inherited outputs. The
 * body shows the expression unless that would just repeat the name of the sole custom input.
 */
import { COMPONENT_TYPE_IS_TRUE_ACTION } from '../../../flow/common/component-type-ids.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import { type ComponentInput, type ComponentOutput, sequenceInput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { branchOutputs } from '../branch-outputs.ts';

/** Goes on through "Yes" or "No". */
export class IsTrueActionComponent extends ActionComponent {
    declare value: string;

    override getInputs(): ComponentInput[] {
        return [sequenceInput, ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        return [...branchOutputs('Yes', 'No'), ...super.getOutputs()];
    }

    override getBody(): string | undefined {
        const [input, ...others] = this.customInputs;
        // Hidden for exactly one custom input whose name is the whole value: input ok with value
        // "ok" shows nothing, while "!ok" or a second input brings the text back.
        return others.length === 0 && input?.name === this.value ? undefined : this.value;
    }

    static override classInfo: ClassInfo<IsTrueActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        icon: 'material:rule',
        flowComponentId: COMPONENT_TYPE_IS_TRUE_ACTION,
        properties: [makeExpressionProperty({ name: 'value', propertyGridGroup: 'specific' }, 'boolean')],
        componentHeaderColor: '#AAAA66'
    });
}
registerClass('IsTrueActionComponent', IsTrueActionComponent);
