import { autorun, runInAction, untracked } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { messageOf } from '../../base/common/error-message.ts';
import { loadLvglEngines } from '../../lvgl/common/module/lvgl-engines.ts';
import { getLvglVersion } from '../../lvgl/common/versions/lvgl-versions.ts';
import type { FlowContext } from '../../pages/common/drawing/flow-context.ts';
import type { Page } from '../../pages/common/pages/page.ts';
import { getId } from '../../project/common/model/object-tree.ts';
import { getProject } from '../../project/common/project/project-helpers.ts';
import { getLvglWidgets, isLvglWidget } from '../common/names/page-widgets.ts';
import { LVGLPageEditorRuntime } from '../common/pages/page-editor-runtime.ts';
import type { LVGLWidget } from '../common/widgets/lvgl-widget.ts';
import { LVGLTabviewWidget } from '../common/widgets/tab-view.ts';
import './page-preview.css';

/** When nothing has moved for so many frames, nothing will before the next change of the project. */
const QUIET_FRAMES = 20;

/** The picture of a page as LVGL draws it; it follows the project. */
export const PagePreview = observer(function PagePreview({ page, flowContext }: { page: Page; flowContext: FlowContext }) {
    const canvas = useRef<HTMLCanvasElement>(null);
    const { width, height } = page;
    const { darkTheme = false } = getProject(page).settings.general;
    const version = getLvglVersion(page);
    const isDark = Boolean(darkTheme);

    useEffect(() => {
        if (!(width > 0 && height > 0)) return undefined;
        let close: (() => void) | undefined;
        let isGone = false;
        const open = async () => {
            const makeEngine = await loadLvglEngines();
            if (isGone) return;
            const module = makeEngine(version);
            module._init!(0, 0, 0, 0, width, height, Number(isDark), 0, 0);
            close = drawPage(new LVGLPageEditorRuntime(page, module), flowContext, canvas.current!.getContext('2d')!);
        };
        open().catch(error => console.error(`The page "${page.name}" can not be shown: ${messageOf(error)}`));
        return () => {
            isGone = true;
            close?.();
        };
    }, [page, flowContext, width, height, version, isDark]);

    const isPixelated = flowContext.viewState.transform.scale > 2;
    return <canvas ref={canvas} className="lvgl-page-preview" width={width} height={height} style={isPixelated ? { imageRendering: 'pixelated' } : undefined} />;
});

/** Draws the page until the answer is called. */
function drawPage(runtime: LVGLPageEditorRuntime, flowContext: FlowContext, context: CanvasRenderingContext2D): () => void {
    const { wasm } = runtime;
    const { width, height } = context.canvas;
    let frame = 0;
    let quietFrames = 0;
    const draw = () => {
        wasm._mainLoop!();
        const address = wasm._getSyncedBuffer!();
        if (address) context.putImageData(new ImageData(new Uint8ClampedArray(wasm.HEAPU8.subarray(address, address + width * height * 4)), width, height), 0, 0);
        quietFrames = address ? 0 : quietFrames + 1;
        frame = quietFrames < QUIET_FRAMES ? requestAnimationFrame(draw) : 0;
    };
    const wake = () => {
        quietFrames = 0;
        frame ||= requestAnimationFrame(draw);
    };
    const moveTimeline = () => {
        wasm._lvglSetTimelinePosition!(flowContext.timelinePosition ?? 0);
        wake();
    };
    let waiting = 0;
    // Many changes in one moment are one.
    const scheduler = (run: () => void) => void (waiting = requestAnimationFrame(run));
    const build = () => {
        runtime.build();
        untracked(() => runtime.scrollWidgets());
        runtime.placeWidgets();
        untracked(moveTimeline);
    };
    const stopBuilding = autorun(build, { scheduler, onError: error => console.error('The page can not be shown:', error) });
    const stopMoving = autorun(moveTimeline);
    const stopScrolling = autorun(() => {
        if (!runtime.scrollWidgets()) return;
        untracked(() => runtime.placeWidgets());
        wake();
    });
    const stopFollowing = autorun(() => showSelectedTabs(runtime.page, flowContext.viewState));
    let isDragging = false;
    const stopDragging = autorun(() => {
        const { dragOffset } = flowContext.viewState;
        if (dragOffset) runtime.shift(untracked(() => findSelected(runtime.page, flowContext.viewState)), dragOffset);
        else if (isDragging) untracked(build);
        isDragging = dragOffset !== undefined;
        wake();
    });
    return () => {
        stopDragging();
        stopFollowing();
        stopScrolling();
        stopMoving();
        stopBuilding();
        cancelAnimationFrame(waiting);
        cancelAnimationFrame(frame);
    };
}

/** What is selected in a tab view can be seen. */
function showSelectedTabs(page: Page, viewState: FlowContext['viewState']): void {
    const isSelected = (widget: LVGLWidget): boolean => viewState.isObjectIdSelected(getId(widget)) || widget.children.some(isSelected);
    for (const widget of getLvglWidgets(page)) {
        const index = widget instanceof LVGLTabviewWidget ? widget.tabs.findIndex(isSelected) : -1;
        if (index >= 0) runInAction(() => ((widget as LVGLTabviewWidget).shownTab = index));
    }
}

/** What is selected inside others that are goes with them. */
function findSelected(page: Page, viewState: FlowContext['viewState']): LVGLWidget[] {
    const find = (widget: LVGLWidget): LVGLWidget[] => (viewState.isObjectIdSelected(getId(widget)) ? [widget] : widget.children.flatMap(find));
    return page.components.filter(isLvglWidget).flatMap(find);
}
