/*
 * Selects again what the stored UI state names for a flow, unless something is selected already,
 * and from then on stores the ids of the selected objects when they change. The function returned
 * ends this.
 */
import { compareStructural, reaction } from 'mobx';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../../project/common/model/object-tree.ts';
import { getProject } from '../../../../project/common/project/project-helpers.ts';
import type { FlowTabState } from '../flow-tab-state.ts';

/** Whoever opens a project again finds selected on the canvas what he was working on. */
export function keepSelection(tabState: FlowTabState): () => void {
    const { flow } = tabState;
    const { uiStateStore } = getProjectStore(flow);
    if (!uiStateStore) return () => {};
    if (!tabState.selectedObjects.length) {
        const kept = uiStateStore.getObjectUIState(flow, 'flow-state')?.selection;
        const { _objectsMap } = getProject(flow);
        // Ids whose objects are no longer in the project are passed over.
        if (Array.isArray(kept)) tabState.selectObjects(kept.map(id => _objectsMap.get(id)).filter(object => object !== undefined));
    }
    const getIds = () => tabState.selectedObjects.map(({ objID }: QelObject) => objID);
    const keep = (selection: readonly string[]) => uiStateStore.updateObjectUIState(flow, 'flow-state', { selection });
    // Each run makes a new array, so only a comparison by content can tell that nothing has
    // changed.
    const stop = reaction(getIds, keep, { delay: 500, equals: compareStructural });
    return () => {
        stop();
        // A change of the last 500 ms may still be waiting in the reaction that was just stopped.
        keep(getIds());
    };
}
