/*
 * Stores the view and the timeline of a flow in its UI state, under 'flow-state', and reads them
 * again. A view is checked when it is read, while a timeline comes back as unknown for the caller
 * to check. Without a store for UI state, writing does nothing and reading gives undefined.
 */
import { isRecord } from '../../../../base/common/is-record.ts';
import type { Point } from '../../../../pages/common/drawing/transform.ts';
import type { Flow } from '../../../../pages/common/flows/flow.ts';
import { isNumber } from '../../../../ui/browser/view-state.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';

/** What part of a flow was in view. */
export interface RememberedView {
    translate: Point;
    scale: number;
}

const isPoint = (value: unknown): value is Point => isRecord(value) && isNumber(value.x) && isNumber(value.y);

/** The translation with which the flow stands in the middle. */
export function getCenter({ rect: { left, top, width, height } }: Flow, scale: number): Point {
    // The translation counts in scaled pixels: a flow of 400 by 300 at the origin gives (-400,
    // -300) at scale 2.
    return { x: -(left + width / 2) * scale, y: -(top + height / 2) * scale };
}

export const rememberView = (flow: Flow, view: Partial<RememberedView>): void => getProjectStore(flow).uiStateStore?.updateObjectUIState(flow, 'flow-state', { transform: view });

export const recallView = (flow: Flow): Partial<RememberedView> | undefined => {
    const transform = getProjectStore(flow).uiStateStore?.getObjectUIState(flow, 'flow-state')?.transform;
    if (!isRecord(transform)) return undefined;
    const { translate, scale } = transform;
    // Each part is judged for itself, so a broken translation doesn't cost the scale. If neither
    // holds, the result is an empty object, not undefined.
    return { ...(isPoint(translate) && { translate }), ...(isNumber(scale) && scale > 0 && { scale }) };
};

export const rememberTimeline = (flow: Flow, timeline: object): void => getProjectStore(flow).uiStateStore?.updateObjectUIState(flow, 'flow-state', { timeline });

export const recallTimeline = (flow: Flow): unknown => getProjectStore(flow).uiStateStore?.getObjectUIState(flow, 'flow-state')?.timeline;
