/*
 * Defines the step at which an action ends, adding a sequence input but no output of its own.
 */
import { COMPONENT_TYPE_END_ACTION } from '../../../flow/common/component-type-ids.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import { type ComponentInput, sequenceInput } from '../../../pages/common/components/connectors.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';

/** Lets whoever called the action go on. */
export class EndActionComponent extends ActionComponent {
    override getInputs(): ComponentInput[] {
        // An end that nothing leads to is never reached, so the input is required. The change is
        // made on a copy, which leaves the shared sequenceInput as it is for other components.
        return [{ ...sequenceInput, isOptionalInput: false }, ...super.getInputs()];
    }

    static override classInfo: ClassInfo<EndActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_END_ACTION,
        componentHeaderColor: '#74c8ce',
        icon: 'material:stop'
    });
}
registerClass('EndActionComponent', EndActionComponent);
