import { runInAction, untracked } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useCallback } from 'react';
import type { FlowContext } from '../../pages/common/components/flow-context.ts';
import type { Page } from '../../pages/common/pages/page.ts';
import { getId } from '../../project/common/model/object-tree.ts';
import { isLvglWidget } from '../common/names/page-widgets.ts';
import type { LVGLWidget } from '../common/widgets/lvgl-widget.ts';
import { LVGLTabviewWidget } from '../common/widgets/tab-view.ts';
import { LvglCanvas } from './lvgl-canvas.tsx';
import { inNextFrame, type PageDrawing } from './page-drawing.ts';
import './page-preview.css';

/** For how many milliseconds the objects of a large page are made before the window may do something else. */
const LONGEST_STEP = 100;

/** The picture of a page as LVGL draws it, under the elements of its widgets. */
export const PagePreview = observer(function PagePreview({ page, flowContext }: { page: Page; flowContext: FlowContext }) {
    const draw = useCallback((drawing: PageDrawing) => drawEditedPage(drawing, flowContext), [flowContext]);
    const isPixelated = flowContext.viewState.transform.scale > 2;
    const style = { borderRadius: page.displayRadius, ...(isPixelated && { imageRendering: 'pixelated' as const }) };
    return <LvglCanvas page={page} draw={draw} className="lvgl-page-preview" style={style} />;
});

function drawEditedPage(drawing: PageDrawing, flowContext: FlowContext): void {
    const { runtime } = drawing;
    const { page, wasm } = runtime;
    const { viewState } = flowContext;
    const showMoment = () => {
        wasm._lvglSetTimelinePosition!(flowContext.timelinePosition ?? 0);
        untracked(() => {
            runtime.scrollWidgets();
            runtime.placeWidgets();
        });
        drawing.wake();
    };
    drawing.follow(() => {
        runtime.build(LONGEST_STEP);
        if (runtime.isComplete) drawing.beforePicture(showMoment);
    }, inNextFrame);
    drawing.follow(() => {
        if (runtime.moveWidgets()) drawing.beforePicture(showMoment);
    }, inNextFrame);
    drawing.follow(showMoment);
    drawing.follow(() => {
        if (!runtime.scrollWidgets()) return;
        untracked(() => runtime.placeWidgets());
        drawing.wake();
    });
    drawing.follow(() => showSelectedTabs(runtime.widgets, viewState));
    drawing.follow(() => {
        const { dragComponent } = viewState;
        if (!dragComponent || !isLvglWidget(dragComponent)) return;
        runtime.showNew(dragComponent);
        drawing.wake();
    });
    // One that is put down is there until the page has it.
    const removeNew = () => {
        if (viewState.dragComponent) return;
        runtime.showNew(undefined);
        drawing.wake();
    };
    drawing.follow(removeNew, inNextFrame);
    // The frames around what was dragged stand on the canvas at once.
    const endDrag = () => {
        runtime.endShift();
        showMoment();
    };
    let isDragging = false;
    drawing.follow(() => {
        const { dragOffset } = viewState;
        if (dragOffset) runtime.shift(untracked(() => findSelected(page, viewState)), dragOffset);
        else if (isDragging) untracked(endDrag);
        isDragging = dragOffset !== undefined;
        drawing.wake();
    });
}

/** What is selected in a tab view can be seen. */
function showSelectedTabs(widgets: Iterable<LVGLWidget>, viewState: FlowContext['viewState']): void {
    const isSelected = (widget: LVGLWidget): boolean => viewState.isObjectIdSelected(getId(widget)) || widget.children.some(isSelected);
    for (const widget of widgets) {
        const index = widget instanceof LVGLTabviewWidget ? widget.tabs.findIndex(isSelected) : -1;
        if (index >= 0) runInAction(() => ((widget as LVGLTabviewWidget).shownTab = index));
    }
}

/** What is selected inside others that are goes with them. */
function findSelected(page: Page, viewState: FlowContext['viewState']): LVGLWidget[] {
    const find = (widget: LVGLWidget): LVGLWidget[] => (viewState.isObjectIdSelected(getId(widget)) ? [widget] : widget.children.flatMap(find));
    return page.components.filter(isLvglWidget).flatMap(find);
}
