/*
 * Sends the current time out of a step as a `date` value. The moment is taken anew each time the
 * step runs, and the sequence goes on in the same call.
 */
import { type ComponentOutput, dataOutput } from '../../../pages/common/components/connectors.ts';
import { registerExecution } from '../../../pages/common/running/component-execution.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { StepActionComponent } from '../step-action-component.ts';

/** Gives out the time. */
export class DateNowActionComponent extends StepActionComponent {
    override getOutputs(): ComponentOutput[] {
        // The sequence output stays first and `value` comes right after it.
        const [sequence, ...others] = super.getOutputs();
        return [sequence!, dataOutput('value', 'date'), ...others];
    }

    static override classInfo: ClassInfo<DateNowActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        icon: 'material:access_time',
        componentHeaderColor: '#C0C0C0'
    });
}
registerClass('DateNowActionComponent', DateNowActionComponent);

registerExecution(DateNowActionComponent, context => {
    // The value goes out before the sequence does, so what follows can already use it.
    context.propagateValue('value', new Date());
    context.propagateValueThroughSeqout();
});
