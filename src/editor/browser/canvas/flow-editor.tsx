/*
 * Shows one page or action as an editable canvas and connects it with the keyboard, the palette,
 * the menu and the panel navigation. FlowEditor makes one context per store and tab and hands it
 * to everything below. Flow content is drawn inside the canvas surface, in page coordinates, while
 * selection, guides and gesture pictures lie over it in screen pixels. The Canvas object needs a
 * mounted element, so it is made in an effect and the overlays appear one render later. The
 * smaller parts are separate observers, so that a change during a drag redraws little.
 */
import { compareStructural, computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { rectContains, rectOverlap } from '../../../base/common/geometry.ts';
import { CanvasSurface, useClientRect } from '../../../pages/browser/canvas/canvas-surface.tsx';
import { ComponentEnclosure } from '../../../pages/browser/canvas/component-enclosure.tsx';
import { FlowLayers } from '../../../pages/browser/canvas/flow-layers.tsx';
import { LineMarkers } from '../../../pages/browser/canvas/line-markers.tsx';
import { getComponentName } from '../../../pages/common/components/component-names.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import { getObjectIcon } from '../../../project/common/model/labels.ts';
import { isLVGLProject } from '../../../project/common/project/project-types.ts';
import { useTurnLater } from '../../../ui/browser/after-input.ts';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { isFromKeyboard } from '../../../ui/browser/menu/context-menu.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import type { Editor } from '../session/editors/editor.ts';
import { getCanvasBounds } from './view/canvas-bounds.ts';
import { CanvasGround } from './view/canvas-ground.tsx';
import { onCanvasKey } from './canvas-keys.ts';
import { Canvas } from './canvas.ts';
import { showFlowMenuByKey } from './context-menu.ts';
import { EditorFlowContext } from './editor-flow-context.ts';
import { FlowPanel } from './flow-panel.ts';
import { showWholeFlow } from './view/first-view.ts';
import type { FlowTabState } from './flow-tab-state.ts';
import { HighlightedLines } from './highlighted-lines.tsx';
import { getObjectBoundingRect } from './object-rects.ts';
import { getPaletteChoice } from './palette/palette-choice.ts';
import { ComponentPlacing } from './placing.ts';
import { Selection } from './selection.tsx';
import { COVER } from './view/view-wheel.ts';
import { showSelectionWhenAsked } from './view/show-selection.ts';
import { SnapGuidesView } from './snapping/snap-guides.tsx';
import { TimelinePathEditor } from './timeline/timeline-path-editor.tsx';
import { keepSelectionWithUndo } from './undo-selection.ts';
import { usePaletteChoice } from './use-palette-choice.ts';
import './flow-editor.css';

/** The ground shrinks a turn later: what has just been deleted is gone by then, and isn't painted at another place of the ground for its last picture. */
function useBounds(tabState: FlowTabState): ObjectRect {
    // Compared by value, so a recalculation that gives an equal rectangle doesn't render the
    // editor again. A new computed is made when the tab state changes.
    const bounds = useMemo(() => computed(() => getCanvasBounds(tabState.flow), { equals: compareStructural }), [tabState]).get();
    const before = useTurnLater(bounds, bounds);
    // Growth applies at once, shrinking waits. From a width of 1000, a change to 1200 is returned
    // immediately, as the earlier rectangle can't contain it; a change to 800 still gives 1000 in
    // this render.
    return rectContains(before, bounds) ? before : bounds;
}

/** The canvas on which a page or an action is edited. */
export const FlowEditor = observer(function FlowEditor({ editor }: { editor: Editor }) {
    const session = useEditorSession();
    const { store, navigationStore } = session;
    // The cast is unchecked: this component must be given only editors whose state is that of a
    // flow tab.
    const tabState = editor.state as FlowTabState;
    // Kept as long as store and tab stay the same. Canvas, panel and placing hang on its identity,
    // so a new context on each render would tear the canvas down and build it again.
    const flowContext = useMemo(() => new EditorFlowContext(store, tabState), [store, tabState]);
    // Shared by the palette, which places with it, and the overlays, which draw its snap lines.
    // Two instances would leave the guides without lines.
    const placing = useMemo(() => new ComponentPlacing(flowContext), [flowContext]);
    const panel = useMemo(() => new FlowPanel(flowContext), [flowContext]);
    const bounds = useBounds(tabState);
    const element = useRef<HTMLDivElement>(null);
    // A stable function that reads the transform when called, so its users get the current one
    // without a new callback for each scroll or zoom.
    const getTransform = useCallback(() => tabState.transform, [tabState]);
    useClientRect(element, getTransform);
    // Undefined in the first render, before the element exists.
    const canvas = useCanvas(element, flowContext);
    const palette = usePaletteChoice(flowContext, placing, canvas);
    // React runs these effects in the order written. What each call returns is passed on to React,
    // which would run a returned function as cleanup when the tab changes or the editor goes.
    useEffect(() => tabState.keepView(), [tabState]);
    useEffect(() => tabState.keepSelection(), [tabState]);
    useEffect(() => showWholeFlow(tabState), [tabState]);
    useEffect(() => showSelectionWhenAsked(tabState), [tabState]);
    // Registers the panel of this canvas. If the selected panel already belongs to this tab state,
    // it is an earlier panel of the same tab, and the new one takes over its selection; otherwise
    // the panel is only mounted.
    useEffect(() => {
        keepSelectionWithUndo(session);
        // The user worked here before a run.
        if (navigationStore.selectedPanel?.editorState === tabState) navigationStore.setSelectedPanel(panel);
        else navigationStore.mountPanel(panel);
        return () => {
            // Checked first, because another panel may have been selected meanwhile and must keep
            // its selection.
            if (navigationStore.selectedPanel === panel) navigationStore.setSelectedPanel(undefined);
        };
    }, [session, navigationStore, tabState, panel]);
    // The tab index lets the element take focus, and with it keys; focus also makes its panel the
    // selected one. The palette sees a key first, and the canvas gets it only if the palette
    // didn't handle it. A context menu event from the keyboard opens the flow's menu, while one
    // from the pointer is merely kept from opening the browser's.
    return (
        <div
            ref={element}
            id={tabState.containerId}
            className="flow-editor Brivon_FlowCanvasContainer Brivon_FlowEditorCanvasContainer"
            tabIndex={0}
            aria-label={editor.title}
            onFocus={() => navigationStore.setSelectedPanel(panel)}
            onKeyDown={event => palette.onKey(event) || onCanvasKey(event, flowContext, panel)}
            onContextMenu={event => (isFromKeyboard(event) ? showFlowMenuByKey(flowContext, event.nativeEvent) : event.preventDefault())}
            {...palette.dropTarget}
        >
            <LineMarkers />
            <CanvasSurface getTransform={getTransform} bounds={bounds}>
                <CanvasGround flowContext={flowContext} bounds={bounds} />
                <FlowLayers flow={tabState.flow} flowContext={flowContext} />
                <DragComponent flowContext={flowContext} />
            </CanvasSurface>
            {canvas && <Overlays flowContext={flowContext} canvas={canvas} placing={placing} />}
        </div>
    );
});

/**
 * Ties the life of a Canvas to the mounted element. Storing it in state, not in a ref, brings the
 * second render in which the overlays can use it.
 */
function useCanvas(element: RefObject<HTMLElement | null>, flowContext: EditorFlowContext): Canvas | undefined {
    const [canvas, setCanvas] = useState<Canvas>();
    useEffect(() => {
        // Set before the Canvas is made, so the context already knows its element during that
        // construction.
        flowContext.element = element.current!;
        const made = new Canvas(flowContext, element.current!);
        setCanvas(made);
        // Runs when the context changes or the editor is unmounted. The canvas is disposed of
        // first, while the context still has its element.
        return () => {
            made.dispose();
            flowContext.element = undefined;
        };
    }, [element, flowContext]);
    return canvas;
}

interface OverlayProps {
    flowContext: EditorFlowContext;
    canvas: Canvas;
    placing: ComponentPlacing;
}

/** What stands over the canvas, in pixels of the screen. */
const Overlays = observer(function Overlays({ flowContext, canvas: { mouseHandler }, placing }: OverlayProps) {
    const { viewState } = flowContext;
    // The order here is the stacking order of equally placed elements, with the cover last, above
    // the rest. On the front face no highlighted lines are given, as lines aren't part of it. They
    // are passed as a function, so this component doesn't read them itself.
    return (
        <>
            <HighlightedLines getLines={() => (flowContext.frontFace ? [] : viewState.highlightedLines)} transform={viewState.transform} />
            <Selection flowContext={flowContext} mouseHandler={mouseHandler} />
            <TimelinePathEditor flowContext={flowContext} />
            {mouseHandler && <GestureView flowContext={flowContext} mouseHandler={mouseHandler} />}
            <PlacingGuides flowContext={flowContext} placing={placing} />
            <PlacingCover flowContext={flowContext} />
        </>
    );
});

/**
 * The handler's render is called as a plain function inside this observer. Observable state that
 * it reads therefore redraws this part and not the other overlays. A handler without a render
 * shows nothing.
 */
const GestureView = observer(function GestureView({ flowContext, mouseHandler }: { flowContext: EditorFlowContext; mouseHandler: NonNullable<Canvas['mouseHandler']> }) {
    return mouseHandler.render?.(flowContext);
});

/**
 * Guides need both a component in the hand and snap lines; when either is missing, nothing is
 * drawn. The box is the component's present rectangle, so the guides follow it.
 */
const PlacingGuides = observer(function PlacingGuides({ flowContext: { viewState }, placing: { snapLines } }: Omit<OverlayProps, 'canvas'>) {
    const { dragComponent, transform } = viewState;
    return dragComponent && snapLines && <SnapGuidesView snapLines={snapLines} box={getObjectBoundingRect(dragComponent)} transform={transform} />;
});

/**
 * While something from the palette is in the hand, nothing on the canvas takes the pointer: neither what it hovers, nor itself. And a
 * browser refuses to drop what has come over another element since the pointer last moved.
 */
const PlacingCover = observer(function PlacingCover({ flowContext: { projectStore } }: { flowContext: EditorFlowContext }) {
    // Present exactly as long as the palette has a chosen component, so the canvas takes the
    // pointer again as soon as the choice ends.
    return getPaletteChoice(projectStore).component ? <div className={COVER} /> : null;
});

/** The component that is on its way from the palette. */
const DragComponent = observer(function DragComponent({ flowContext }: { flowContext: EditorFlowContext }) {
    const { dragComponent: component } = flowContext.viewState;
    if (!component) return null;
    // Absolute coordinates, as this is drawn directly on the surface and not inside a container.
    const { x, y } = component.absolutePositionPoint;
    // A widget that overlaps the page even partly gets no picture here, or it would be seen twice.
    // Fully beside the page it gets a placeholder: on a page from 0 to 480, a widget at x 500
    // shows one, and at x 470 it doesn't. Other components, and those of other projects, are drawn
    // as usual.
    if (isLVGLProject(flowContext.flow) && component instanceof Widget)
        // On the page LVGL draws it.
        return rectOverlap(flowContext.flow.rect, getObjectBoundingRect(component)) ? null : <LvglPlaceholder widget={component} left={x} top={y} />;
    return <ComponentEnclosure component={component} flowContext={flowContext} left={x} top={y} />;
});

/**
 * Stands in for the real drawing with a box of the widget's size, its icon if it has one, and the
 * name of its type.
 */
const LvglPlaceholder = observer(function LvglPlaceholder({ widget, left, top }: { widget: Widget; left: number; top: number }) {
    const { width, height } = widget.rect;
    const icon = getObjectIcon(widget);
    return (
        <div className="lvgl-placeholder" style={{ left, top, width, height }}>
            {icon && <Icon icon={icon} size={16} />}
            {getComponentName(widget.type)}
        </div>
    );
});
