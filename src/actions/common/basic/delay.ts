/*
 * Defines a flow step that holds up the sequence for a time given in milliseconds. It adds a
 * sequence input and a sequence output, both marked as required, and shows the time with its unit
 * as its body.
 */
import { COMPONENT_TYPE_DELAY_ACTION } from '../../../flow/common/component-type-ids.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import { type ComponentInput, type ComponentOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';

export class DelayActionComponent extends ActionComponent {
    /**
     * Holds expression text and not a number, so it can be more than a literal such as 500.
     */
    declare milliseconds: string;

    override getInputs(): ComponentInput[] {
        return [{ ...sequenceInput, isOptionalInput: false }, ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        return [{ ...sequenceOutput, isOptionalOutput: false }, ...super.getOutputs()];
    }

    override getBody(): string {
        // A value of 500 shows as "500 ms"; an unset one shows the unit alone, where the plain
        // template would print "undefined ms".
        return `${this.milliseconds ?? ''} ms`;
    }

    static override classInfo: ClassInfo<DelayActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_DELAY_ACTION,
        properties: [makeExpressionProperty({ name: 'milliseconds', propertyGridGroup: 'specific' }, 'integer')],
        icon: 'material:schedule',
        componentHeaderColor: '#E6E0F8'
    });
}
registerClass('DelayActionComponent', DelayActionComponent);
