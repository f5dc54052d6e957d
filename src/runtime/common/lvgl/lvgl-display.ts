/*
 * Runs an LVGL project as a display: it loads what LVGL needs, starts a module for the run and
 * hands out the screen as pixels. The display joins two helpers, one that answers the module's
 * calls into the flows and one that makes and switches the screens. In a frame, input goes in
 * first, then timelines and widget updates, then LVGL's own loop runs, and last the pixel buffer
 * is read. Displays are also kept by engine, so that action components in the flows find the one
 * they act on.
 */
import { COMPONENT_TYPE_LVGL_ACTION_API } from '../../../flow/common/component-type-ids.ts';
import { registerComponent } from '../../../engine/common/components/registry.ts';
import type { DisplayInput } from '../../../engine/common/display/display-input.ts';
import type { Engine } from '../../../engine/common/run/engine.ts';
import type { FlowState } from '../../../engine/common/run/flow-state.ts';
import { type MakeLvglEngine, loadLvglEngines } from '../../../lvgl/common/module/lvgl-engines.ts';
import type { LvglModule } from '../../../lvgl/common/module/lvgl-module.ts';
import { getLvglVersion } from '../../../lvgl/common/versions/lvgl-versions.ts';
import { getLvglIdentifiers } from '../../../lvgl-widgets/common/names/lvgl-identifiers.ts';
import { preloadFonts } from '../../../lvgl-widgets/common/pages/font-files.ts';
import { findPage } from '../../../project/common/project/assets.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { DisplayedRun, EngineDisplay, OpenDisplay } from '../display/engine-display.ts';
import { prepareLvglActions } from './lvgl-actions.ts';
import { LvglFlows } from './lvgl-flows.ts';
import { LVGLPageViewerRuntime } from './page-viewer-runtime.ts';

/** A wheel that turns by one notch reports about so much, touch pads less at a time. */
const NOTCH = 100;
/**
 * A wheel event of at least this size counts as whole notches at once, smaller ones are added up
 * until they make a NOTCH. So 40 turns by one notch right away, while 39 is only remembered.
 */
const LEAST_NOTCH = 40;

export async function prepareLvglDisplay(store: ProjectStore): Promise<OpenDisplay> {
    const projects = store.openProjectsManager.projects;
    // The display is built synchronously, so engines, images and fonts have to be ready
    // beforehand, for all open projects. Images are settled one by one and a broken one stops
    // nothing, but a rejection from the engines or the fonts rejects the whole.
    const [makeEngine] = await Promise.all([
        loadLvglEngines(),
        // The checks tell of images that can't be read.
        Promise.allSettled(projects.flatMap(({ bitmaps }) => bitmaps ?? []).map(bitmap => bitmap.loadImage())),
        preloadFonts(projects.flatMap(({ fonts }) => fonts ?? []))
    ]);
    return run => new LvglDisplay(run, makeEngine);
}

/** The displays of running engines, for the steps of their flows. */
const displays = new WeakMap<Engine, LvglDisplay>();
// The display is looked up when the callback runs, not when the component is prepared. The `!`
// relies on the entry made in the constructor, which lasts until `end`.
registerComponent(COMPONENT_TYPE_LVGL_ACTION_API, (engine, component) => prepareLvglActions(engine, component, () => displays.get(engine)!));

/** The display of an LVGL project: LVGL draws its screens, and its widgets follow the flows. */
export class LvglDisplay implements EngineDisplay {
    readonly module: LvglModule;
    readonly pages: LVGLPageViewerRuntime;
    private readonly flows: LvglFlows;
    /**
     * The position last sent to LVGL for a flow. A missing entry counts as 0, so a timeline that
     * never moved isn't sent.
     */
    private readonly timelines = new Map<FlowState, number>();
    /** Where "Change to Previous Screen" goes back to. */
    private readonly stack: number[] = [];
    /**
     * -1 until a page is shown, which keeps the first `showPage` from putting anything on the
     * stack.
     */
    private shownPage = -1;
    /** Less than a notch so far. */
    private turned = 0;
    readonly repeatsKeys = true;

    constructor(
        private readonly run: DisplayedRun,
        makeEngine: MakeLvglEngine
    ) {
        const { engine, projectStore, runMap } = run;
        const project = projectStore.project!;
        // Flows, module and pages need one another, so the order counts. The flows get a getter
        // because the module is made from their functions, and `onEvent` reads `pages` at the time
        // of the event.
        this.flows = new LvglFlows(engine, () => this.module, run.reportError);
        this.module = makeEngine(getLvglVersion(project), {
            now: () => engine.clock.now(),
            functions: this.flows.functions,
            onEvent: (object, code, event) => this.pages.lvglOnEventHandler(object, code, event)
        });
        const { displayWidth, displayHeight } = runMap.assetMap;
        // Has to come before the pages are constructed, as that already creates groups and styles
        // in the module.
        this.module._init!(0, 0, 0, 0, displayWidth, displayHeight, Number(Boolean(project.settings.general.darkTheme)), 0, 0);
        const [firstPage] = getLvglIdentifiers(project).userPages;
        if (!firstPage) throw new Error('The project has no page to show');
        this.pages = new LVGLPageViewerRuntime(firstPage, this.module, runMap, projectStore.projectTypeTraits.hasFlowSupport);
        displays.set(engine, this);
        // Waits until `pages` is set, since events that LVGL sends while objects are made arrive
        // through `onEvent`, which uses it.
        this.pages.createAllScreens();
    }

    showPage(flowIndex: number, transition?: { kind: number; duration: number; delay: number }, isKept = false): void {
        const before = this.shownPage;
        if (isKept && before >= 0) this.stack.push(before);
        this.shownPage = flowIndex;
        // Comes before the flow is shown: it may delete a screen that was just left, which also
        // ends that page's flow. The other way round, the flow started below would be ended at
        // once. `showScreen` then makes the screen anew.
        this.pages.endScreenChange(flowIndex);
        // First the flow: it hears that its screen is loaded.
        if (this.run.engine.getFlow(flowIndex)) this.run.engine.pages.show(flowIndex);
        this.pages.showScreen(flowIndex, transition);
    }

    showPreviousPage(transition: { kind: number; duration: number; delay: number }): void {
        const flowIndex = this.stack.pop();
        // The page that is left isn't kept, so going back doesn't bounce. With page 0 shown, a
        // kept change to page 2 pushes 0; going back pops 0 and leaves the stack empty, and a
        // further call does nothing.
        if (flowIndex !== undefined) this.showPage(flowIndex, transition);
    }

    /** The flow of a page; -1 when there is none of that name. */
    findPage(name: string): number {
        const page = findPage(this.run.projectStore.project!, name);
        return page ? this.run.runMap.getFlowIndex(page) : -1;
    }

    /**
     * Large events are rounded to at least one notch and drop the remainder: 40 gives 1, -250
     * gives -3. Small ones collect: four of 30 add up to 120, which gives 1 on the fourth and
     * keeps 20. The sign of the direction is kept in both cases.
     */
    private countNotches(deltaY: number): number {
        const isWhole = Math.abs(deltaY) >= LEAST_NOTCH;
        this.turned = isWhole ? 0 : this.turned + deltaY;
        if (isWhole) return Math.sign(deltaY) * Math.max(1, Math.round(Math.abs(deltaY) / NOTCH));
        const notches = Math.trunc(this.turned / NOTCH);
        this.turned -= notches * NOTCH;
        return notches;
    }

    showFrame({ pointerEvents, wheel, keysPressed, isKeyHeld }: DisplayInput): Uint8Array | undefined {
        const { module } = this;
        for (const { x, y, pressed } of pointerEvents) module._onPointerEvent!(Math.floor(x), Math.floor(y), Number(pressed));
        if (wheel) module._onMouseWheelEvent!(this.countNotches(wheel.deltaY), Number(wheel.pressed));
        for (const code of keysPressed) module._onKeyPressed!(code);
        // Told in each frame without a held key, not just when that changes, and after the
        // presses, so that a key tapped within one frame is pressed and then released.
        if (!isKeyHeld) module._onKeyReleased!();
        this.moveTimelines();
        // With a stopped engine the widgets are no longer updated, but LVGL's loop still runs and
        // draws.
        if (!this.run.engine.isStopped) this.pages.lvglScreenTick();
        module._mainLoop!();
        const address = module._getSyncedBuffer!();
        const { displayWidth, displayHeight } = this.run.runMap.assetMap;
        // A view into the module's memory, not a copy: it has to be used before a later frame
        // draws over it. It holds four bytes a pixel, so 480 by 272 makes 522240 bytes.
        return address ? module.HEAPU8.subarray(address, address + displayWidth * displayHeight * 4) : undefined;
    }

    /** Objects stand where the timelines of their flows are. */
    private moveTimelines(): void {
        const { engine } = this.run;
        this.flows.eachState((number, state) => {
            if (state.timelinePosition === (this.timelines.get(state) ?? 0)) return;
            this.timelines.set(state, state.timelinePosition);
            this.module._lvglSetFlowTimelinePosition!(number, state.timelinePosition);
        });
        // Entries of flows that have ended are dropped, or the map would hold on to their states.
        for (const state of this.timelines.keys()) if (!engine.flows.states.has(state.index)) this.timelines.delete(state);
    }

    onThemeChanged(): void {
        this.pages.applyTheme();
    }

    end(): void {
        displays.delete(this.run.engine);
    }
}
