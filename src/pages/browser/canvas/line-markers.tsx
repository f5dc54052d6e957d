/** The ends of lines, to which all canvases of a window refer by their ids. */
export function LineMarkers() {
    return (
        <svg width="0" height="0" style={{ position: 'absolute' }} aria-hidden>
            <defs>
                <LineEndMarker id="lineEnd" color="var(--text-muted)" />
                <LineEndMarker id="seqLineEnd" color="var(--line-sequence)" />
                <LineEndMarker id="selectedLineEnd" color="var(--danger)" />
            </defs>
        </svg>
    );
}

function LineEndMarker({ id, color }: { id: string; color: string }) {
    return (
        <marker id={id} viewBox="0 0 10 10" refX="6" refY="4" markerWidth="10" markerHeight="10" markerUnits="userSpaceOnUse" orient="auto">
            <path d="M2,2L2,6L7,4Z" style={{ fill: color, stroke: color }} />
        </marker>
    );
}
