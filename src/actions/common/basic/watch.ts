/*
 * Registers a component that watches one expression. It is entered through a sequence input and
 * left through a sequence output, and outside lite projects it also has a data output.
 */
import { COMPONENT_TYPE_WATCH_VARIABLE_ACTION } from '../../../flow/common/component-type-ids.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import { type ComponentInput, type ComponentOutput, dataOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { isQelFlowLiteProject } from '../../../project/common/project/project-types.ts';

/** Goes on whenever the value of an expression changes. */
export class WatchVariableActionComponent extends ActionComponent {
    /**
     * Despite its name this may be any expression, such as a + b, and the property grid calls it
     * Expression. It is only read, so it needn't be assignable.
     */
    declare variable: string;

    override getInputs(): ComponentInput[] {
        return [sequenceInput, ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        // In a lite project the sequence output is the only one: the data output and those of the
        // base class are left out.
        if (isQelFlowLiteProject(this)) return [sequenceOutput];
        // Users see this output as changed, but its name is still variable, and that is the name
        // to use when looking it up.
        return [sequenceOutput, { ...dataOutput('variable', 'any'), displayName: 'changed' }, ...super.getOutputs()];
    }

    override getBody(): string {
        return this.variable;
    }

    static override classInfo: ClassInfo<WatchVariableActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        icon: 'material:visibility',
        flowComponentId: COMPONENT_TYPE_WATCH_VARIABLE_ACTION,
        properties: [makeExpressionProperty({ name: 'variable', displayName: 'Expression', propertyGridGroup: 'specific' }, 'any')],
        // The label is fixed; the watched expression appears in the body instead.
        label: () => 'Watch',
        componentPaletteLabel: 'Watch',
        componentHeaderColor: '#A6BBCF'
    });
}
registerClass('WatchVariableActionComponent', WatchVariableActionComponent);
