/*
 * Registers the component from which a flow sets out. It differs from a plain ActionComponent only
 * in its sequence output; it adds no sequence input, so nothing leads into it.
 */
import { COMPONENT_TYPE_START_ACTION } from '../../../flow/common/component-type-ids.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import { type ComponentOutput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';

/** Where a flow begins. */
export class StartActionComponent extends ActionComponent {
    override getOutputs(): ComponentOutput[] {
        // Changes a copy, so that sequenceOutput stays as it is for the other components that
        // share it.
        return [{ ...sequenceOutput, isOptionalOutput: false }, ...super.getOutputs()];
    }

    static override classInfo: ClassInfo<StartActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_START_ACTION,
        componentHeaderColor: '#74c8ce',
        icon: 'material:play_arrow'
    });
}
registerClass('StartActionComponent', StartActionComponent);
