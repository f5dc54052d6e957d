import { when } from 'mobx';
import { Page } from '../../../../pages/common/pages/page.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import type { FlowTabState } from '../flow-tab-state.ts';
import { getBoundingRectOf } from '../object-rects.ts';

/** Around what is shown, in pixels. */
const MARGIN = 20;
/** Texts of a flow can be read down to this scale. */
const READABLE = 0.45;

/** The scale, 1 at most, at which the rectangle is in view as a whole. */
function getFittingScale({ width, height }: ObjectRect, view: ObjectRect): number {
    const scale = Math.min((view.width - 2 * MARGIN) / width, (view.height - 2 * MARGIN) / height, 1);
    return Math.max(Math.floor(scale * 100), 5) / 100;
}

/** What is opened for the first time is in view as a whole: a page with its flow, or alone where that would be too small to read. */
export function showWholeFlow(tabState: FlowTabState): () => void {
    const { flow, transform } = tabState;
    /** The front face of a page shows no flow. */
    const getComponents = () => (tabState.frontFace ? [] : flow.components);
    const isDrawn = () => transform.clientRect.width > 1 && getComponents().every(({ geometry, isHiddenInEditorDeep }) => geometry || isHiddenInEditorDeep);
    return when(isDrawn, () => {
        if (!tabState.isNew) return;
        const { clientRect } = transform;
        const page = flow instanceof Page ? [flow] : [];
        const all = getBoundingRectOf([...page, ...getComponents()]);
        const shown = page.length === 0 || getFittingScale(all, clientRect) >= READABLE ? all : flow.rect;
        const scale = Math.min(getFittingScale(shown, clientRect), transform.scale);
        transform.set({ scale, translate: { x: -(shown.left + shown.width / 2) * scale, y: -(shown.top + shown.height / 2) * scale } });
    });
}
