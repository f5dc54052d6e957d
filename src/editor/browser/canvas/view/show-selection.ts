/*
 * Waits in two stages and then moves the view to the selection, unless it is in view already. The
 * first stage needs a request and a client rectangle wider than one pixel, the second a geometry
 * on the selected objects that have such a property. Reporting the selection as shown comes last,
 * and the returned function stops both stages.
 */
import { reaction, when } from 'mobx';
import { rectContains } from '../../../../base/common/geometry.ts';
import type { FlowTabState } from '../flow-tab-state.ts';
import { getBoundingRectOf } from '../object-rects.ts';

/** Brings what others have selected into view, as soon as the canvas has its place and all is drawn. */
export function showSelectionWhenAsked(tabState: FlowTabState): () => void {
    const isReady = () => tabState.isSelectionToBeShown && tabState.transform.clientRect.width > 1;
    let stop = () => {};
    const stopWaiting = reaction(
        isReady,
        ready => {
            if (!ready) return;
            // Drops the wait of an earlier request, so that no two of them run side by side.
            stop();
            // An empty selection passes at once, hence the check of the length before the view is
            // moved.
            const isMeasured = () => tabState.selectedObjects.every(object => !('geometry' in object) || object.geometry);
            stop = when(isMeasured, () => {
                const { transform } = tabState;
                const { left, top, width, height } = getBoundingRectOf(tabState.selectedObjects);
                const isInView = rectContains(transform.clientToPageRect(transform.clientRect), { left, top, width, height });
                if (!isInView && tabState.selectedObjects.length)
                    transform.set({ translate: { x: -(left + width / 2) * transform.scale, y: -(top + height / 2) * transform.scale } });
                tabState.selectionShown();
            });
        },
        { fireImmediately: true }
    );
    return () => {
        stopWaiting();
        stop();
    };
}
