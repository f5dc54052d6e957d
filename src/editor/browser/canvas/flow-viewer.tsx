/*
 * Shows a flow while its project runs and lets the user select, look around and set breakpoints. A
 * press is turned into an object, or a line near the pointer, and stored as the selection in the
 * tab state; menu and selection frames read it from there. The drawing layers get their data
 * through a context that joins the runtime with the same tab state. Effects tie zoom and view to
 * the tab state for as long as the viewer is mounted.
 */
import { observer } from 'mobx-react-lite';
import { type MouseEvent as ReactMouseEvent, useCallback, useEffect, useId, useMemo, useRef } from 'react';
import { CanvasSurface, updateClientRect, useClientRect } from '../../../pages/browser/canvas/canvas-surface.tsx';
import { FlowLayers } from '../../../pages/browser/canvas/flow-layers.tsx';
import { LineMarkers } from '../../../pages/browser/canvas/line-markers.tsx';
import { addBreakpointMenuItems } from '../../../pages/common/components/breakpoint-menu.ts';
import { Component } from '../../../pages/common/components/component.ts';
import { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { getId } from '../../../project/common/model/object-tree.ts';
import { LineTraffic } from '../../../runtime/browser/line-traffic.tsx';
import { LineValues } from '../../../runtime/browser/line-values.tsx';
import { RunningFlowContext } from '../../../runtime/common/running-flow-context.ts';
import type { RuntimeBase } from '../../../runtime/common/runtime-base.ts';
import { isFromKeyboard, showContextMenu } from '../../../ui/browser/menu/context-menu.tsx';
import type { MenuEntry } from '../../../ui/common/menu-entry.ts';
import { getCanvasBounds } from './view/canvas-bounds.ts';
import { CanvasGround } from './view/canvas-ground.tsx';
import type { FlowTabState } from './flow-tab-state.ts';
import { HighlightedLines } from './highlighted-lines.tsx';
import { findLineUnder } from './hit-test.ts';
import { SelectionFrames } from './selection.tsx';
import { showWholeFlow } from './view/first-view.ts';
import { showSelectionWhenAsked } from './view/show-selection.ts';
import { usePointer } from './use-pointer.ts';
import { useEditorSession } from '../session/editor-session.ts';
import type { Editor } from '../session/editors/editor.ts';

/** A running page or action with its program: the values on the lines, and what the user looks at. Nothing can be changed here. */
export const FlowViewer = observer(function FlowViewer({ editor, runtime }: { editor: Editor; runtime: RuntimeBase }) {
    const { store, navigationStore } = useEditorSession();
    const tabState = editor.state as FlowTabState;
    const { flow } = tabState;
    const containerId = useId();
    // The context keeps its identity between renders, and is made anew when the runtime or the tab
    // changes.
    const flowContext = useMemo(() => makeContext(runtime, tabState, containerId), [runtime, tabState, containerId]);
    const element = useRef<HTMLDivElement>(null);
    const getTransform = useCallback(() => tabState.transform, [tabState]);
    useClientRect(element, getTransform);
    const isAtRest = runtime.isPaused || runtime.isStopped;
    const press = (event: PointerEvent) => {
        // The element may have moved since the last press, and the page point below is worked out
        // from this rectangle.
        updateClientRect(element.current!, tabState.transform);
        // The page's own element is passed over, so a press on bare ground finds no id.
        const id = (event.target as Element).closest<HTMLElement>('[data-qel-flow-object-id]:not(.Brivon_Page)')?.dataset.qelFlowObjectId;
        const found = id ? store.getObjectFromObjectId(id) : undefined;
        // Widgets lie below the lines, and are used while the project runs.
        const isLinePossible = !tabState.frontFace && (!found || (found instanceof Widget && isAtRest));
        // A line wins over a widget at rest or bare ground. Other components are taken without
        // looking for lines, and so is a widget in a project that is neither paused nor stopped.
        const object = (isLinePossible && findLineUnder(flow, tabState.transform.pointerEventToPagePoint(event), tabState.transform)) || found;
        // An empty list clears the selection, so a press on bare ground deselects.
        tabState.selectObjects(object ? [object] : []);
        return true;
    };
    const openMenu = (event: ReactMouseEvent | MouseEvent) => {
        const [component] = tabState.selectedObjects;
        const entries: MenuEntry[] = [];
        // Breakpoints belong to components; for a selected line the menu gets no entries from
        // here.
        if (component instanceof Component) addBreakpointMenuItems(component, entries);
        showContextMenu(event, entries);
    };
    usePointer(element, { getTransform, press, doubleClick: () => tabState.openSelection(), openMenu });
    // React runs these effects in the order written, so a shared zoom is already applied when
    // `showWholeFlow` starts. The function that `keepView` returns ends the sharing on unmount or
    // when the tab state changes.
    useEffect(() => tabState.keepView(), [tabState]);
    useEffect(() => showWholeFlow(tabState), [tabState]);
    useEffect(() => showSelectionWhenAsked(tabState), [tabState]);
    const { flowState } = flowContext;
    const bounds = useMemo(() => getCanvasBounds(flow), [flow]);
    // Traffic and values follow the lines, so they are left out on the front face. The selection
    // is framed only at rest, though it is kept while the project runs. A context menu event from
    // the mouse is just suppressed here, as `usePointer` has its own way to `openMenu`.
    return (
        <div
            ref={element}
            id={containerId}
            className="flow-editor Brivon_FlowCanvasContainer Brivon_FlowViewerCanvasContainer"
            tabIndex={0}
            aria-label={editor.title}
            onFocus={() => navigationStore.setSelectedPanel(tabState)}
            onContextMenu={event => (isFromKeyboard(event) ? openMenu(event) : event.preventDefault())}
        >
            <LineMarkers />
            <CanvasSurface getTransform={getTransform} bounds={bounds}>
                <CanvasGround flowContext={flowContext} bounds={bounds} />
                <FlowLayers flow={flow} flowContext={flowContext} />
                {!tabState.frontFace && <LineTraffic flow={flow} runtime={runtime} />}
                {!tabState.frontFace && flowState && <LineValues flow={flow} flowState={flowState} />}
            </CanvasSurface>
            {isAtRest && (
                <>
                    <HighlightedLines getLines={() => tabState.selectedObjects.filter(object => object instanceof ConnectionLine)} transform={tabState.transform} />
                    <SelectionFrames objects={tabState.selectedObjects} transform={tabState.transform} />
                </>
            )}
        </div>
    );
});

function makeContext(runtime: RuntimeBase, tabState: FlowTabState, containerId: string): RunningFlowContext {
    const viewState = {
        // A getter, because the context outlives many renders: a copied value would stay at what
        // it was when the context was made.
        get transform() {
            return tabState.transform;
        },
        // Stricter than the frames in the viewer: these also show when the project is stopped,
        // while this answers true only when it is paused.
        isObjectIdSelected: (id: string) => runtime.isPaused && tabState.selectedObjects.some(object => getId(object) === id)
    };
    const place = {
        containerId,
        flow: tabState.flow,
        // Read anew each time, as the user can turn the page over during a run. Id and flow can be
        // plain values, since they don't change for this context.
        get frontFace() {
            return tabState.frontFace;
        },
        viewState
    };
    return new RunningFlowContext(runtime, place);
}
