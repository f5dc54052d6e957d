/*
 * Puts the arrowheads of lines into the page's body, inside an svg of no size that takes no room
 * in the layout. `LineMarkers` renders them all through a portal, so they stand outside the
 * canvases whose lines refer to them.
 */
import { createPortal } from 'react-dom';

/** The ends of lines, to which all canvases of a window refer by their ids: they would be missing while the first canvas is hidden. */
export function LineMarkers() {
    return createPortal(
        <svg width="0" height="0" style={{ position: 'absolute' }} aria-hidden>
            <defs>
                <LineEndMarker id="lineEnd" color="var(--line-data)" />
                <LineEndMarker id="seqLineEnd" color="var(--line-sequence)" />
                <LineEndMarker id="selectedLineEnd" color="var(--line-selected)" />
                <LineEndMarker id="selectedLineEndInViewer" color="var(--line-viewer)" />
                <LineEndMarker id="disabledLineEnd" color="var(--line-disabled)" />
                <AnimationCurveEndMarker />
            </defs>
        </svg>,
        document.body
    );
}

/**
 * The tip is at x=7 and the reference point at x=6, so the arrow reaches one unit beyond the end
 * of its line. `userSpaceOnUse` keeps its size independent of the line's stroke width.
 */
function LineEndMarker({ id, color }: { id: string; color: string }) {
    return (
        <marker id={id} viewBox="0 0 10 10" refX="6" refY="4" markerWidth="10" markerHeight="10" markerUnits="userSpaceOnUse" orient="auto">
            <path d="M2,2L2,6L7,4Z" style={{ fill: color, stroke: color }} />
        </marker>
    );
}

function AnimationCurveEndMarker() {
    return (
        <marker id="timelineAnimationCurveEndMarker" viewBox="0 0 20 20" refX="13" refY="8" markerWidth="20" markerHeight="20" markerUnits="userSpaceOnUse" orient="auto">
            <path d="M4,4L4,12L14,8Z" style={{ fill: 'var(--line-viewer)', stroke: 'var(--line-viewer)', strokeLinejoin: 'round' }} />
        </marker>
    );
}
