import { CLICK_EVENT_STRUCT_NAME, makeActionParamsValue } from '../../../flow/common/types/system-structures.ts';
import { passOnEvent } from '../host/pass-on-event.ts';
import type { Engine } from '../run/engine.ts';
import type { FlowState } from '../run/flow-state.ts';

type EventSource = Parameters<typeof makeActionParamsValue>[0];
export type MakeEvent = (source: EventSource) => { structure: string; value: object };

const makeClick: MakeEvent = source => ({ structure: CLICK_EVENT_STRUCT_NAME, value: makeActionParamsValue(source) });

/** Tells the flow of an event, by the number that the widget's record has for it. Numbers above 0 are for the program of the device. */
export function sendWidgetEvent(engine: Engine, state: FlowState, action: number, indexes: readonly number[], makeEvent = makeClick): void {
    const { data, components } = engine.getFlow(state.flowIndex)!;
    const { component = -1, output = -1 } = data.widgetActions[-action - 1] ?? {};
    if (action >= 0 || output < 0 || state.isFinished || engine.isStopped) return;
    const { structure, value } = makeEvent({ dataContext: { get: name => (name === '$index' ? indexes[0] : [...indexes]) } });
    // An action that can't be called is a fault of the whole page.
    const sender = components[component] ?? components[0]!;
    passOnEvent(engine, state, sender, component < 0 ? { actionFlow: output } : { output }, { value, valueType: `struct:${structure}`, indexes });
    engine.onWork?.();
}
