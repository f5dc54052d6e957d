/*
 * Draws the keyframes of a page's widgets as rows in an SVG and turns pointer, wheel and key input
 * into changes of the timeline state. Scroll offsets, size and selection live in that shared
 * state: handlers write to it, and the observing components redraw from it. Drags go from the
 * pointer hook to a drag object, which gets points relative to the drawing. While the timeline has
 * the focus, a panel object represents its selection to the rest of the editor.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, type RefObject, useEffect, useMemo, useRef } from 'react';
import { getEdgeDepth, getEdgeScroll } from '../../../../pages/common/drawing/edge-scroll.ts';
import type { TimelineKeyframe } from '../../../../pages/common/timeline/timeline-keyframe.ts';
import { getLabel } from '../../../../project/common/model/labels.ts';
import { getId } from '../../../../project/common/model/object-tree.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import { classNames } from '../../../../ui/browser/class-names.ts';
import { Draggable, type DragPointer } from '../../../../ui/browser/drag/draggable.ts';
import { isCommandHeld, isDeleteKey, isZoom, MIDDLE_BUTTON } from '../../../../ui/browser/keys-and-buttons.ts';
import { useEditorSession } from '../../session/editor-session.ts';
import type { SelectionPanel } from '../../session/navigation/navigation-store.ts';
import { type PageTimelineEditorState, ROW_HEIGHT, TIMELINE_HEIGHT } from './page-timeline-state.ts';
import { TimelineDrag } from './timeline-drag.ts';
import { canBeEdited, getKeyframeRect, getPointRect, hitTest } from './timeline-hit-test.ts';
import { TimelineRuler } from './timeline-ruler.tsx';
import './page-timeline-editor.css';

/** The keyframes of all widgets of a page, one row for each, under a ruler. */
export const PageTimelineEditor = observer(function PageTimelineEditor({ timeline }: { timeline: PageTimelineEditorState }) {
    const { navigationStore } = useEditorSession();
    // Must stay the same object between renders, since the cleanup below compares it with the
    // selected panel by identity.
    const panel = useMemo(() => new TimelinePanel(timeline), [timeline]);
    const drag = useMemo(() => new TimelineDrag(timeline), [timeline]);
    const drawing = useRef<SVGSVGElement>(null);
    const bar = useRef<HTMLDivElement>(null);
    useTimelinePointer(drawing, timeline, drag);
    useEffect(() => {
        // Also reports once when observing begins, so the state gets its first size without a
        // resize. The callback runs outside of any action, hence `runInAction`.
        const observer = new ResizeObserver(([entry]) =>
            runInAction(() => {
                ({ width: timeline.width, height: timeline.height } = entry!.contentRect);
            })
        );
        observer.observe(drawing.current!);
        return () => {
            observer.disconnect();
            // Gives up the selection only if it is still this panel's. Another panel that took the
            // focus since then keeps it.
            if (navigationStore.selectedPanel === panel) navigationStore.setSelectedPanel(undefined);
        };
    }, [timeline, navigationStore, panel]);
    const { scrollLeft, scrollTop, rows, shownRows, timelineWidth } = timeline;
    // Makes the bar follow scrolling that came from the wheel or a drag. The width is a dependency
    // because a browser limits `scrollLeft` to the content: after zooming in, the offset may only
    // fit once the content has grown.
    useEffect(() => {
        bar.current!.scrollLeft = scrollLeft;
    }, [scrollLeft, timelineWidth]);
    return (
        <div
            className="page-timeline"
            tabIndex={0}
            aria-label="Timeline"
            onFocus={() => navigationStore.setSelectedPanel(panel)}
            onKeyDown={event => {
                if (!isDeleteKey(event)) return;
                // Stops the key even when no keyframe is selected, so that handlers further out
                // don't act on it as well.
                event.stopPropagation();
                panel.deleteSelection();
            }}
        >
            <svg ref={drawing}>
                <g transform={`translate(${-scrollLeft} ${-scrollTop})`}>
                    {shownRows.map(({ widget, row }) => (
                        <g key={getId(widget)} opacity={canBeEdited(widget) ? undefined : 0.1}>
                            <rect
                                className={classNames('timeline-row', timeline.tabState.selectedObjects.includes(widget) && 'selected')}
                                x={timeline.positionToPx(0)}
                                y={TIMELINE_HEIGHT + row * ROW_HEIGHT + 1.5}
                                width={timeline.duration * timeline.secondToPx}
                                height={ROW_HEIGHT - 3}
                            />
                            {widget.timeline
                                .filter(({ start, end }) => timeline.isShown(start, end))
                                .map(keyframe => (
                                    <Keyframe key={getId(keyframe)} timeline={timeline} row={row} keyframe={keyframe} />
                                ))}
                            <text x={scrollLeft + 16} y={TIMELINE_HEIGHT + row * ROW_HEIGHT + 14}>
                                {getLabel(widget)}
                            </text>
                        </g>
                    ))}
                </g>
                <TimelineRuler timeline={timeline} />
                {drag.band && <rect className="timeline-band" x={drag.band.left} y={drag.band.top} width={drag.band.width} height={drag.band.height} />}
            </svg>
            <ScrollBar
                className="timeline-rows-bar"
                size={{ height: rows.length * ROW_HEIGHT }}
                onScroll={({ scrollTop }) => runInAction(() => (timeline.scrollTop = scrollTop))}
            />
            <ScrollBar bar={bar} className="timeline-time-bar" size={{ width: timelineWidth }} onScroll={({ scrollLeft }) => timeline.scrollTo(scrollLeft)} />
        </div>
    );
});

interface ScrollBarProps {
    /**
     * Needed only where the offset is also set from outside, as for the time bar.
     */
    bar?: RefObject<HTMLDivElement | null>;
    className: string;
    /** Of what is scrolled. */
    size: CSSProperties;
    onScroll(bar: HTMLElement): void;
}

/**
 * An empty element as large as the scrolled content makes the browser show a bar. The direction
 * that `size` leaves out stays at 1 pixel and doesn't overflow.
 */
const ScrollBar = ({ bar, className, size, onScroll }: ScrollBarProps) => (
    <div ref={bar} className={className} tabIndex={-1} onScroll={event => onScroll(event.currentTarget)}>
        <div style={{ width: 1, height: 1, ...size }} />
    </div>
);

/** An arrow from its start to its end, and the point there. */
const Keyframe = observer(function Keyframe({ timeline, row, keyframe }: { timeline: PageTimelineEditorState; row: number; keyframe: TimelineKeyframe }) {
    const { left, top, width, height } = getKeyframeRect(timeline, row, keyframe);
    const point = getPointRect(timeline, row, keyframe);
    // The slanted start takes up to 8 pixels but no more than the whole width. At a width of 5 it
    // is 5, so the outline doesn't run past its end; at 0 only the point is drawn.
    const tip = Math.min(width, 8);
    const isSelected = timeline.isSelected(keyframe);
    return (
        <g className={classNames('timeline-keyframe', isSelected && 'selected')}>
            <title>{getLabel(keyframe)}</title>
            {width > 0 && <path d={`M${left} ${top + height / 2}L${left + tip} ${top}H${left + width}V${top + height}H${left + tip}Z`} />}
            <circle cx={point.left + 2} cy={point.top + 2} r={4} />
        </g>
    );
});

/**
 * The selected objects are those of the canvas, whereas deleting concerns the selected keyframes.
 * The Delete key here thus removes keyframes and leaves the widgets alone.
 */
class TimelinePanel implements SelectionPanel {
    constructor(private readonly timeline: PageTimelineEditorState) {}

    get selectedObjects() {
        return this.timeline.tabState.selectedObjects;
    }

    get selectedObject() {
        // With nothing selected, the flow itself stands in.
        return this.selectedObjects[0] ?? this.timeline.tabState.flow;
    }

    canDelete(): boolean {
        return this.timeline.selectedKeyframes.length > 0;
    }

    deleteSelection(): void {
        const { selectedKeyframes } = this.timeline;
        if (!selectedKeyframes.length) return;
        getProjectStore(selectedKeyframes[0]!).deleteObjects(selectedKeyframes);
        // Clears the selection afterwards, so that it doesn't go on holding deleted keyframes.
        this.timeline.selectKeyframes([]);
    }
}

/**
 * Modes that are missing here get the default cursor. The needle is handled separately, as it
 * depends on the distance to the pointer.
 */
const CURSORS: Partial<Record<string, string>> = { keyframe: 'grab', 'keyframe-start': 'ew-resize', 'keyframe-end': 'ew-resize' };

/** Wheel units that zoom by one step. */
const ZOOM_STEP = 10;

function useTimelinePointer(drawing: RefObject<SVGSVGElement | null>, timeline: PageTimelineEditorState, drag: TimelineDrag): void {
    useEffect(() => {
        const svg = drawing.current!;
        // Gives a point relative to the visible drawing. The scroll offset isn't included, so
        // whoever compares it with content positions has to account for that.
        const toPoint = ({ clientX, clientY }: { clientX: number; clientY: number }) => {
            const { left, top } = svg.getBoundingClientRect();
            return { x: clientX - left, y: clientY - top };
        };
        // Adds up small wheel movements until they exceed one step. Three events of 4 make 12,
        // which is more than 10, so the third one zooms and the sum starts again at 0.
        let delta = 0;
        const wheel = (event: WheelEvent) => {
            // With just the middle button held, the event is left to other handlers and to the
            // browser.
            if (event.buttons === MIDDLE_BUTTON) return;
            event.preventDefault();
            event.stopPropagation();
            if (!isZoom(event)) return timeline.scrollTo(timeline.scrollLeft + event.deltaY + event.deltaX);
            delta += event.deltaY;
            if (Math.abs(delta) <= ZOOM_STEP) return;
            timeline.zoomAt(toPoint(event).x, delta < 0);
            delta = 0;
        };
        let frame = 0;
        // A pointer that rests at the border sends no events, so the frames below work with the
        // last one received.
        let last: DragPointer;
        /** The timeline follows a drag that pushes against its border. */
        const scrollAtEdges = () => {
            // The time of the previous frame at the border. The first frame there only notes the
            // time, and leaving the border resets it, so time spent inside doesn't cause a jump on
            // return.
            let before: number | undefined;
            const step = (now: number) => {
                frame = requestAnimationFrame(step);
                const { x } = getEdgeDepth(svg.getBoundingClientRect(), last);
                if (x !== 0 && before !== undefined) {
                    // After scrolling, the same pointer lies over another time, so the drag has to
                    // be told again although the pointer hasn't moved.
                    timeline.scrollTo(timeline.scrollLeft - getEdgeScroll(x, now - before));
                    drag.move(toPoint(last));
                }
                before = x === 0 ? undefined : now;
            };
            frame = requestAnimationFrame(step);
        };
        const draggable = new Draggable({
            onDragStart: event => {
                last = event;
                drag.down(toPoint(event), isCommandHeld(event) || event.shiftKey);
                scrollAtEdges();
            },
            onDragMove: event => {
                last = event;
                drag.move(toPoint(event));
            },
            onDragEnd: () => {
                // Stops the frames before the drag ends; a later one would call `move` on a
                // finished drag.
                cancelAnimationFrame(frame);
                drag.up();
            },
            onMove: event => {
                const { mode } = hitTest(timeline, toPoint(event));
                // The needle's position is in content pixels and the pointer's in visible ones.
                // With the needle at 500, a scroll offset of 300 and the pointer at 205, the
                // distance is 5, which is under 8 and counts as on it.
                const isOnNeedle = mode === 'timeline-position' && Math.abs(timeline.positionToPx(timeline.position) - toPoint(event).x - timeline.scrollLeft) < 8;
                svg.style.cursor = isOnNeedle ? 'ew-resize' : (CURSORS[mode] ?? '');
            },
            onDraggableWheel: wheel
        });
        draggable.attach(svg);
        // Browsers ignore `preventDefault` in passive listeners, and the handler needs it to keep
        // the page from scrolling or zooming.
        svg.addEventListener('wheel', wheel, { passive: false });
        // Also covers an effect that ends in the middle of a drag: the frames stop and the drag is
        // finished before the listeners go.
        return () => {
            cancelAnimationFrame(frame);
            drag.up();
            draggable.attach(null);
            svg.removeEventListener('wheel', wheel);
        };
    }, [drawing, timeline, drag]);
}
