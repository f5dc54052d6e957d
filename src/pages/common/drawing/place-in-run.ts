import { getLastingKey } from '../../../project/common/project/lasting-keys.ts';
import type { Component } from '../components/component.ts';
import type { FlowContext, FlowStateLike } from '../components/flow-context.ts';

/**
 * The key under which a running project keeps what belongs to a widget. One in a user widget stands in the run as often as that does, and one in
 * a list once for each item: so the widget's own key comes first, then those of the user widgets around it, then the numbers of the items.
 */
export function getPlaceInRun(widget: Component, { flowState, dataContext }: FlowContext): string {
    const around: Component[] = [];
    for (let state: FlowStateLike | undefined = flowState; state?.component; state = state.parentFlowState) around.push(state.component);
    const items = (dataContext.get('$indexes') as readonly number[] | undefined) ?? [];
    return [widget, ...around].map(getLastingKey).concat(items.map(String)).join(' ');
}
