/*
 * Draws the ruler with its ticks, labels and needle as a function of the timeline state.
 * Coordinates are those of the unscrolled timeline; the outer group is shifted back by
 * `scrollLeft`, and the background adds it again to stay in view.
 */
import { observer } from 'mobx-react-lite';
import { roundPosition } from './keyframe-times.ts';
import { type PageTimelineEditorState, ROW_HEIGHT, TIMELINE_HEIGHT } from './page-timeline-state.ts';

/** Lines are drawn this far beyond what is in view. */
const TOLERANCE = 10;

/** The seconds, and the needle at the present one. */
export const TimelineRuler = observer(function TimelineRuler({ timeline }: { timeline: PageTimelineEditorState }) {
    const { position, positionToPx, pxToPosition, scrollLeft, width = 0, duration, step, rows } = timeline;
    const ticks = (interval: number) => {
        const first = Math.max(0, Math.ceil(pxToPosition(scrollLeft - TOLERANCE) / interval));
        // The small addition makes up for floating point: 0.3 / 0.1 is 2.9999999999999996, which
        // would lose the tick at 3.
        const last = Math.floor(Math.min(duration, pxToPosition(scrollLeft + width + TOLERANCE)) / interval + 0.001);
        // Rounded because 3 * 0.1 is 0.30000000000000004, and the long ticks are written out as
        // labels.
        return Array.from({ length: Math.max(0, last - first + 1) }, (_, index) => roundPosition((first + index) * interval));
    };
    // The half pixel puts the middle of a line on the middle of a pixel column, which keeps thin
    // lines sharp.
    const lines = (times: readonly number[], top: number) => times.map(time => `M${Math.round(positionToPx(time)) + 0.5} ${top}V${TIMELINE_HEIGHT}`).join('');
    // Every tenth tick is longer and labelled, except at the needle, which shows its own time.
    const long = ticks(step * 10);
    const x = Math.round(positionToPx(position)) + 0.5;
    return (
        <g transform={`translate(${-scrollLeft} 0)`} className="timeline-ruler">
            <rect x={scrollLeft} y={0} width={width} height={TIMELINE_HEIGHT} />
            <path d={lines(ticks(step), 30) + lines(long, 20)} />
            {long
                .filter(time => Math.abs(time - position) > 0.0001)
                .map(time => (
                    <text key={time} x={positionToPx(time)} y={12} textAnchor="middle">
                        {time}
                    </text>
                ))}
            <g className="timeline-needle">
                <path d={`M${x} 0V${TIMELINE_HEIGHT + rows.length * ROW_HEIGHT}`} />
                <rect x={x - 2} y={0} width={4} height={20} />
                <text x={x + 6} y={12}>
                    {position} s
                </text>
            </g>
        </g>
    );
});
