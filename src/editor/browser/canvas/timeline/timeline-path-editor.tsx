/*
 * Draws the path of each drawn widget that has keyframes as SVG over the page, with a handle for
 * each point that can be dragged. `TimelinePathEditor` decides whether anything is shown,
 * `WidgetPaths` picks the widgets, and `WidgetPath` scales the points of `getWidgetPath` and draws
 * curves, tangents and handles. Nothing is changed here: a handle only carries an id that names
 * its widget, keyframe and kind.
 */
import { observer } from 'mobx-react-lite';
import type { Point } from '../../../../pages/common/drawing/transform.ts';
import { Widget } from '../../../../pages/common/widgets/widget.ts';
import { getId } from '../../../../project/common/model/object-tree.ts';
import { classNames } from '../../../../ui/browser/class-names.ts';
import { useDrawnCount } from '../../../../ui/browser/list/use-drawn-count.ts';
import type { EditorFlowContext } from '../editor-flow-context.ts';
import { ViewOverlay } from '../view/view-overlay.tsx';
import { getWidgetPath, type KeyframePath, type PathHandle } from './widget-timeline-path.ts';
import './timeline-path-editor.css';

/** The ways of all widgets that move, with handles, while the timeline is edited. */
export const TimelinePathEditor = observer(function TimelinePathEditor({ flowContext }: { flowContext: EditorFlowContext }) {
    return flowContext.tabState.timeline?.isEditorActive ? <WidgetPaths flowContext={flowContext} /> : null;
});

const WidgetPaths = observer(function WidgetPaths({ flowContext }: { flowContext: EditorFlowContext }) {
    const { document, viewState } = flowContext;
    const widgets = document.drawnComponents.filter(component => component instanceof Widget && component.timeline.length > 0) as Widget[];
    // Limits how many of the widgets are rendered, through the `slice` below.
    const drawn = useDrawnCount(widgets.length);
    return (
        <ViewOverlay transform={viewState.transform} className="timeline-paths">
            {scale => (
                <svg>
                    {widgets.slice(0, drawn).map(widget => (
                        <WidgetPath key={getId(widget)} widget={widget} flowContext={flowContext} scale={scale} />
                    ))}
                </svg>
            )}
        </ViewOverlay>
    );
});

const write = ({ x, y }: Point): string => `${x} ${y}`;

const WidgetPath = observer(function WidgetPath({ widget, flowContext, scale }: { widget: Widget; flowContext: EditorFlowContext; scale: number }) {
    // The points are scaled here instead of the whole SVG, so paths grow with the zoom while
    // handles keep their size.
    const path = getWidgetPath(widget).map(part => ({ ...part, points: part.points.map(({ x, y }) => ({ x: x * scale, y: y * scale })) }));
    const isSelected = flowContext.viewState.isObjectSelected(widget);
    // Present here, because `TimelinePathEditor` renders the paths only when there is a timeline
    // and it is active.
    const timeline = flowContext.tabState.timeline!;
    // A selected keyframe takes precedence; the other parts of a selected widget get the weaker
    // class.
    const classOf = ({ keyframe }: KeyframePath) => classNames(timeline.isSelected(keyframe) ? 'selected' : isSelected && 'of-selected');
    // Two passes: SVG paints later elements on top, so handles drawn after all curves aren't
    // covered by the curve of the next part. Only the first part has a `from` handle, since the
    // others start where the one before ends.
    return (
        <>
            {path.map(part => {
                const [start, ...rest] = part.points as [Point, ...Point[]];
                const end = rest.at(-1)!;
                // A straight part has no tangents. With one control point there is a line to it
                // from the start; with two, the second is also joined to the end.
                const tangents = rest.length > 1 ? `M${write(start)}L${write(rest[0]!)}${rest.length > 2 ? `M${write(end)}L${write(rest[1]!)}` : ''}` : '';
                // The number of points after the start picks the command: one gives L, two Q,
                // three C. The space fills index 0. From (0, 0) over (50, 80) to (100, 40) the
                // path is `M0 0Q50 80 100 40`.
                return (
                    <g key={getId(part.keyframe)} className={classOf(part)}>
                        <path className="timeline-curve" d={`M${write(start)}${' LQC'[rest.length]}${rest.map(write).join(' ')}`} />
                        <path className="timeline-tangents" d={tangents} />
                    </g>
                );
            })}
            {path.map(part => (
                <g key={getId(part.keyframe)} className={classOf(part)}>
                    {part.isFirst && <Handle widget={widget} part={part} kind="from" at={part.points[0]!} />}
                    {part.points.slice(1, -1).map((point, index) => (
                        <Handle key={index} widget={widget} part={part} kind={index ? 'cp2' : 'cp1'} at={point} />
                    ))}
                    <Handle widget={widget} part={part} kind="to" at={part.points.at(-1)!} />
                </g>
            ))}
        </>
    );
});

/**
 * Ends of a part are circles, control points are diamonds of the same extent.
 */
function Handle({ widget, part, kind, at: { x, y } }: { widget: Widget; part: KeyframePath; kind: PathHandle; at: Point }) {
    // `WidgetTimelinePathEditorHandler` splits this id at the slashes, in this order, and its
    // `CLASS_NAME` has to match the class.
    const props = { className: `widget-timeline-path-editor-handle handle-${kind}`, 'data-handle-id': `${widget.objID}/${part.keyframe.objID}/${kind}` };
    return kind === 'from' || kind === 'to' ? <circle {...props} cx={x} cy={y} r={5} /> : <path {...props} d={`M${x} ${y - 5}l5 5l-5 5l-5-5z`} />;
}
