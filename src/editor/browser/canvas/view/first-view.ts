import { when } from 'mobx';
import { FIRST_PIECE } from '../../../../pages/browser/canvas/draw-in-pieces.ts';
import { Page } from '../../../../pages/common/pages/page.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import type { FlowTabState } from '../flow-tab-state.ts';
import { getBoundingRectOf } from '../object-rects.ts';

/** Around what is shown, in pixels. */
const MARGIN = 20;
/** Texts of a flow can be read down to this scale. */
const READABLE = 0.45;
/** What is left for a step that hasn't been measured. */
const STEP = { width: 150, height: 60 };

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
    /** It would be seen at another place before. */
    const comesInPieces = () => getComponents().length > FIRST_PIECE;
    const areMeasured = () => getComponents().every(({ geometry, isHiddenInEditorDeep }) => geometry || isHiddenInEditorDeep);
    const isDrawn = () => transform.clientRect.width > 1 && (comesInPieces() || areMeasured());
    return when(isDrawn, () => {
        if (!tabState.isNew) return;
        const { clientRect } = transform;
        const page = flow instanceof Page ? [flow] : [];
        const known = getBoundingRectOf([...page, ...getComponents()]);
        const all = areMeasured() ? known : { ...known, width: known.width + STEP.width, height: known.height + STEP.height };
        const shown = page.length === 0 || getFittingScale(all, clientRect) >= READABLE ? all : flow.rect;
        const scale = Math.min(getFittingScale(shown, clientRect), transform.scale);
        transform.set({ scale, translate: { x: -(shown.left + shown.width / 2) * scale, y: -(shown.top + shown.height / 2) * scale } });
    });
}
