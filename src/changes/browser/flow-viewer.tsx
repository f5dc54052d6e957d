/*
 * Draws one side of a comparison: the flow on a canvas surface, and over it marks for the changed
 * objects. The flow is drawn with a ComparedFlowContext, so styles and data come from its own
 * revision. The transform is handed in and shared by canvas, pointer handling and marks, which
 * keeps them at the same place. Marks is an observer of its own that gets the selection, while the
 * memoised context and bounds stay the same when only the selection changes.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useId, useMemo, useRef } from 'react';
import { getCanvasBounds } from '../../editor/browser/canvas/view/canvas-bounds.ts';
import { CanvasGround } from '../../editor/browser/canvas/view/canvas-ground.tsx';
import { ViewOverlay } from '../../editor/browser/canvas/view/view-overlay.tsx';
import { getObjectBoundingRect } from '../../editor/browser/canvas/object-rects.ts';
import { buttonsOf, PRIMARY_BUTTON } from '../../ui/browser/keys-and-buttons.ts';
import { usePointer } from '../../editor/browser/canvas/use-pointer.ts';
import { CanvasSurface, useClientRect } from '../../pages/browser/canvas/canvas-surface.tsx';
import { FlowLayers } from '../../pages/browser/canvas/flow-layers.tsx';
import { LineMarkers } from '../../pages/browser/canvas/line-markers.tsx';
import type { Transform } from '../../pages/common/drawing/transform.ts';
import { ConnectionLine } from '../../pages/common/flows/connection-line.ts';
import type { Flow } from '../../pages/common/flows/flow.ts';
import { Widget } from '../../pages/common/widgets/widget.ts';
import { ProjectContext } from '../../project/browser/project-context.ts';
import { getId } from '../../project/common/model/object-tree.ts';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';
import { classNames } from '../../ui/browser/class-names.ts';
import { ComparedFlowContext } from './compared-flow-context.ts';
import type { ChangedObject, FlowObject } from './flow-focus.ts';
import '../../editor/browser/canvas/flow-editor.css';
import './flow-viewer.css';

interface Props {
    flow: Flow;
    transform: Transform;
    title: string;
    legend?: boolean;
    /**
     * Those of the side that this viewer shows: their positions are read from the objects
     * themselves.
     */
    changedObjects: readonly ChangedObject[];
    /** What is to catch the eye. */
    selectedObject: FlowObject | undefined;
    /**
     * Called on a double click; the viewer leaves it to its owner what the transform is set back
     * to.
     */
    resetTransform: () => void;
}

/** A flow as it is or was, with what has changed in it. It can only be looked at. */
export const FlowViewer = observer(function FlowViewer({ flow, transform, title, legend, changedObjects, selectedObject, resetTransform }: Props) {
    // The same id goes to the element and to the flow context, so that containerId there names
    // this viewer's element and not that of the other side.
    const containerId = useId();
    const flowContext = useMemo(() => new ComparedFlowContext(flow, transform, containerId), [flow, transform, containerId]);
    const element = useRef<HTMLDivElement>(null);
    // Keeps its identity as long as the transform does, so the hooks and the surface below get the
    // same function at each render.
    const getTransform = useCallback(() => transform, [transform]);
    useClientRect(element, getTransform);
    usePointer(element, { getTransform, press: event => buttonsOf(event) !== PRIMARY_BUTTON, doubleClick: resetTransform });
    const bounds = useMemo(() => getCanvasBounds(flow), [flow]);
    // The surface is keyed by the flow's id: another flow gets a new surface, while another
    // selection in the same flow keeps the mounted one.
    return (
        <ProjectContext.Provider value={getProjectStore(flow)}>
            <div ref={element} id={containerId} className="flow-editor changes-viewer" tabIndex={0} aria-label={title} onContextMenu={event => event.preventDefault()}>
                <LineMarkers />
                <CanvasSurface key={getId(flow)} getTransform={getTransform} bounds={bounds}>
                    <CanvasGround flowContext={flowContext} bounds={bounds} />
                    <FlowLayers flow={flow} flowContext={flowContext} />
                </CanvasSurface>
                <Marks transform={transform} changedObjects={changedObjects} selectedObject={selectedObject} />
                <div className="changes-viewer-notes">
                    <div>{title}</div>
                    {legend && <Legend />}
                </div>
            </div>
        </ProjectContext.Provider>
    );
});

/**
 * The words are the operations of a ChangedObject, and the spans carry the same classes as the
 * marks, such as changes-added, so a new operation has to be entered here too.
 */
const Legend = () => (
    <div className="changes-legend">
        {['added', 'removed', 'updated'].map(operation => (
            <span key={operation} className={`changes-${operation}`}>
                {operation.toUpperCase()}
            </span>
        ))}
    </div>
);

/** Over the canvas, so that it isn't painted anew when another change is selected. */
const Marks = observer(function Marks({ transform, changedObjects, selectedObject }: Pick<Props, 'transform' | 'changedObjects' | 'selectedObject'>) {
    // Selection is by identity, so selectedObject has to come from the same loaded project as the
    // changed objects. A selected line that was updated gets changes-updated, changes-selected and
    // changes-line.
    const classOf = ({ object, operation }: ChangedObject, ...others: (string | false)[]) =>
        classNames(`changes-${operation}`, object === selectedObject && 'changes-selected', ...others);
    // Lines are traced by their own shape in the svg, other objects get a box. Both are given in
    // the flow's coordinates, and the scale on the surrounding element brings them to the size of
    // the canvas.
    return (
        <ViewOverlay transform={transform}>
            {scale => (
                <div className="changes-marks" style={{ transform: `scale(${scale})` }}>
                    <svg>
                        {changedObjects.map(
                            changed => changed.object instanceof ConnectionLine && <path key={getId(changed.object)} className={classOf(changed, 'changes-line')} d={changed.object.shape.lineShape} />
                        )}
                    </svg>
                    {changedObjects.map(changed => {
                        const { object } = changed;
                        // Already drawn as a path above.
                        if (object instanceof ConnectionLine) return null;
                        const { left, top, width, height } = getObjectBoundingRect(object);
                        // The box stands out by 2 on each side: an object at 10, 20 of size 100 ×
                        // 40 gets a box at 8, 18 of size 104 × 44. The margin is scaled along, to
                        // 1.5 pixels at a scale of 0.75.
                        const style = { left: left - 2, top: top - 2, width: width + 4, height: height + 4 };
                        return <div key={getId(object)} className={classOf(changed, 'changes-mark', object instanceof Widget && 'changes-mark-widget')} style={style} />;
                    })}
                </div>
            )}
        </ViewOverlay>
    );
});
