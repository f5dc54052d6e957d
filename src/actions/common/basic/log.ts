/*
 * Defines a step that logs a string expression; its connectors are left to StepActionComponent,
 * and it adds the property and the rule for its body.
 */
import { COMPONENT_TYPE_LOG_ACTION } from '../../../flow/common/component-type-ids.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { StepActionComponent } from '../step-action-component.ts';

/** Writes a text into the log of the run. */
export class LogActionComponent extends StepActionComponent {
    declare value: string;

    override getBody(): string | undefined {
        // Left out only if the expression is exactly "value" and a custom input has that name too.
        // An input named text with the expression "text" still shows it.
        return this.value === 'value' && this.customInputs.some(({ name }) => name === 'value') ? undefined : this.value;
    }

    static override classInfo: ClassInfo<LogActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_LOG_ACTION,
        properties: [makeExpressionProperty({ name: 'value', propertyGridGroup: 'specific' }, 'string')],
        icon: 'material:notes',
        componentHeaderColor: '#C0DEED'
    });
}
registerClass('LogActionComponent', LogActionComponent);
