/*
 * Builds the LVGL objects of a project's pages and looks after them while it runs. Groups and
 * shared styles are made once in the constructor, screens at the start or when first asked for.
 * While a screen is made, its widgets hand in callbacks, group members and object numbers, which
 * are noted in the record of the current screen; that record later serves ticks, theme changes and
 * deletion. LVGL's events are passed on by object and event code. A page that is to go when left
 * is first marked, and its screen is deleted at a later tick, or earlier if the page is asked for
 * again.
 */
import type { Flow } from '../../../pages/common/flows/flow.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { findAction } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getLvglEvents } from '../../../lvgl/common/versions/lvgl-versions.ts';
import type { LvglModule } from '../../../lvgl/common/module/lvgl-module.ts';
import { byGroupIndex } from '../../../lvgl-widgets/common/groups/group-order.ts';
import { createPage } from '../../../lvgl-widgets/common/pages/create-page.ts';
import { type ComponentNumbers, LVGLPageRuntime } from '../../../lvgl-widgets/common/pages/lvgl-page-runtime.ts';
import { getLvglIdentifiers, toIdentifier, USER_WIDGET_IDENTIFIER_SEPARATOR } from '../../../lvgl-widgets/common/names/lvgl-identifiers.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { RunMap } from '../debugger/run-map.ts';

/**
 * An object waiting for its group: it is put there when its screen starts to load, not when it is
 * made.
 */
interface GroupMember {
    group: string;
    groupIndex: number;
    object: number;
}

/** What belongs to the screen of a page, and goes with it. */
interface Screen {
    page: Page;
    /**
     * 0 until the page's objects have been created.
     */
    object: number;
    widgetIndexes: number[];
    ticks: (() => void)[];
    colorCallbacks: (() => void)[];
    members: GroupMember[];
    /**
     * Objects with an entry in `eventHandlers`, noted so that deletion can remove it.
     */
    handled: number[];
    /** What its objects read in LVGL's memory. */
    pointers: number[];
}

/** The pages of a running LVGL project: their objects follow the flows, and tell them of events. */
export class LVGLPageViewerRuntime extends LVGLPageRuntime {
    readonly isEditor = false;
    private readonly screens = new Map<number, Screen>();
    /**
     * By object address, then by event code; the callbacks run in the order of the list.
     */
    private readonly eventHandlers = new Map<number, Map<number, ((event: number) => void)[]>>();
    private readonly groups = new Map<string, number>();
    /**
     * Styles belong to no screen, so these callbacks stay when screens are deleted.
     */
    private readonly styleColorCallbacks: (() => void)[] = [];
    private readonly indexes: Readonly<Record<string, number>>;
    private nextIndex: number;
    /**
     * Set just while a screen is being made. What is registered at other times isn't noted with a
     * screen.
     */
    private current: Screen | undefined;
    private shown: Screen | undefined;
    /** The one whose objects are in the groups. */
    private grouped: Screen | undefined;

    constructor(
        firstPage: Page,
        wasm: LvglModule,
        private readonly runMap: RunMap,
        private readonly hasFlows: boolean
    ) {
        super(firstPage, wasm);
        this.indexes = runMap.assetMap.lvglWidgetIndexes ?? {};
        // The first number beyond the known ones: with 0 and 4 taken it is 5, with none taken the
        // -1 makes it 0.
        this.nextIndex = Math.max(-1, ...Object.values(this.indexes)) + 1;
        // Can't move into the base constructor: the fields of this class, such as `groups`, exist
        // only after `super` has returned.
        this.createGroups();
        this.createStyles();
    }

    /**
     * Without flow support, widgets get neither the asset map nor component numbers, and their
     * page is created with flow state 0.
     */
    override get assetsMap(): object | undefined {
        return this.hasFlows ? this.runMap.assetMap : undefined;
    }

    override findComponent(widget: LVGLWidget): ComponentNumbers | undefined {
        return this.hasFlows ? this.runMap.getComponentEntry(widget) : undefined;
    }

    override findActionFlowIndex(widget: LVGLWidget, actionName: string): number | undefined {
        const action = findAction(getProject(widget), actionName);
        const index = action ? this.runMap.getFlowIndex(action as unknown as Flow) : -1;
        // A missing action and one without a flow in the run map both end as `undefined`, since a
        // flow index of 0 is a valid one.
        return index < 0 ? undefined : index;
    }

    private createGroups(): void {
        const { groups, defaultGroupForEncoderInSimulator: encoder, defaultGroupForKeyboardInSimulator: keyboard } = this.project.lvglGroups;
        for (const { name } of groups) {
            const group = this.wasm._lvglCreateGroup!();
            // The map keeps the order of the project's groups, which `findGroup` relies on for
            // numbers. One group may serve both encoder and keyboard.
            this.groups.set(name, group);
            if (name === encoder) this.wasm._lvglSetEncoderGroup!(group);
            if (name === keyboard) this.wasm._lvglSetKeyboardGroup!(group);
        }
    }

    /** By its name or its place among the project's groups; 0 for none. */
    findGroup(group: string | number): number {
        // With groups "main" and "menu", "menu" and 1 find the same one. Unknown names and numbers
        // beyond the list give 0.
        return (typeof group === 'string' ? this.groups.get(group) : [...this.groups.values()][group]) ?? 0;
    }

    // Numbers of objects

    private nameOf(widget: LVGLWidget): string {
        // `||` rather than `??`, so that an empty identifier falls back to the generated one as
        // well.
        const name = widget.identifier || this.runMap.assetMap.lvglWidgetGeneratedIdentifiers?.[widget.objID];
        return name ? toIdentifier(name) : '?';
    }

    private get prefix(): string {
        // The path of the enclosing user widgets, outermost first. Inside b within a it is a,
        // separator, b, separator; outside of user widgets it is empty. It depends on the stack at
        // the time of the call.
        return this.userWidgetsStack.map(widget => this.nameOf(widget) + USER_WIDGET_IDENTIFIER_SEPARATOR).join('');
    }

    override getCreateWidgetIndex(widget: LVGLWidget): number {
        const { page } = this.lvglCreateContext;
        const name = widget === page.lvglScreenWidget ? toIdentifier(page.name) : this.prefix + this.nameOf(widget);
        return this.keepIndex(this.indexes[name]);
    }

    override getPageIndex(page: Page): number {
        return this.keepIndex(this.indexes[toIdentifier(page.name)]);
    }

    /** Objects that no flow reaches by name get numbers too: they come from those beyond. */
    private keepIndex(known: number | undefined): number {
        // `??` keeps a known number of 0. New numbers count up and aren't used again, and the
        // current screen notes both kinds so that they are released with it.
        const index = known ?? this.nextIndex++;
        this.current?.widgetIndexes.push(index);
        return index;
    }

    override objectFinder(): (identifier: string) => number {
        // The prefix is taken now, because the returned function may run later, when the stack of
        // user widgets is a different one.
        const { prefix } = this;
        return identifier => this.findObjectByName(prefix + toIdentifier(identifier));
    }

    /** 0 when there is none. */
    findObjectByName(name: string): number {
        const index = this.indexes[name];
        return index === undefined ? 0 : this.findObject(index);
    }

    /** 0 once the object is deleted. */
    findObject(index: number): number {
        return this.wasm._getLvglObjectFromIndex!(index);
    }

    findIndex(object: number): number | undefined {
        // Asks LVGL for the object behind each number until one matches. The check of `object`
        // keeps 0 from matching the number of a deleted object, which also gives 0.
        return [...this.screens.values()].flatMap(({ widgetIndexes }) => widgetIndexes).find(index => object && this.findObject(index) === object);
    }

    // Screens

    /** The object of a page's screen, made now if it isn't there. */
    getScreen(flowIndex: number): number {
        return this.screens.get(flowIndex)?.object ?? this.createScreen(flowIndex)?.object ?? 0;
    }

    private createScreen(flowIndex: number): Screen | undefined {
        const page = this.runMap.getFlow(flowIndex) as Page | undefined;
        if (!page) return undefined;
        const screen: Screen = { page, object: 0, widgetIndexes: [], ticks: [], colorCallbacks: [], members: [], handled: [], pointers: [] };
        // Entered before its objects exist: if the same page is asked for during creation,
        // `getScreen` gives 0 instead of starting a second one.
        this.screens.set(flowIndex, screen);
        this.current = screen;
        this.lvglCreateContext = { page, flowState: this.hasFlows ? this.wasm._lvglGetFlowState!(0, flowIndex) : 0 };
        const { pointers } = this;
        // Pointers collected during creation go to the screen's own list, to be freed with it. The
        // former list is put back once the callbacks after creation have run.
        this.pointers = screen.pointers;
        screen.object = createPage(page, this);
        this.runPostCreateCallbacks();
        this.pointers = pointers;
        // Goes ahead of the handlers that the page's widgets added, so that they find the groups
        // already filled.
        this.addEventHandler(screen.object, 'SCREEN_LOAD_START', () => this.fillGroups(screen), true);
        // The page is just marked here, as LVGL is still sending an event of this very object.
        // `lvglScreenTick` deletes it afterwards.
        if (page.deleteOnScreenUnload && this.project.settings.build.screensLifetimeSupport)
            this.addEventHandler(screen.object, 'SCREEN_UNLOADED', () => void this.left.add(flowIndex));
        this.current = undefined;
        return screen;
    }

    createAllScreens(): void {
        const { screensLifetimeSupport } = this.project.settings.build;
        // Without lifetime support all user pages are made up front. With it, those not created at
        // start are made by `getScreen` when first shown.
        for (const page of getLvglIdentifiers(this.page).userPages)
            if (!screensLifetimeSupport || page.createAtStart) this.getScreen(this.runMap.getFlowIndex(page));
    }

    showScreen(flowIndex: number, { kind = 0, duration = 0, delay = 0 } = {}): void {
        // Has to come before the lookup below, since it may create the entry. Without a page for
        // the index, `shown` becomes undefined and nothing is loaded.
        const object = this.getScreen(flowIndex);
        this.shown = this.screens.get(flowIndex);
        if (this.shown) this.wasm._lvglScreenLoadAnim!(object, kind, duration, delay);
    }

    /** The keys of a group go to the objects of the screen that comes. */
    private fillGroups(screen: Screen): void {
        // The former screen's objects leave first, or keys would still reach objects that are no
        // longer shown.
        if (this.grouped) this.wasm._lvglGroupRemoveObjectsForScreen!(this.grouped.object);
        this.grouped = screen;
        for (const [name, address] of this.groups)
            for (const { object } of screen.members.filter(({ group }) => group === name).toSorted(byGroupIndex))
                this.wasm._lvglGroupAddObject!(screen.object, address, object);
    }

    /** The screen of a page is asked for: until now another one may be on its way. If its page is left just then, that begins anew. */
    endScreenChange(flowIndex: number): void {
        this.wasm._lvglEndScreenChange!(this.screens.get(flowIndex)?.object ?? 0);
        // A page that was marked as left is deleted now. Otherwise the next tick would delete the
        // screen that is about to be shown again.
        if (this.left.has(flowIndex)) this.lvglDeleteScreen(flowIndex);
    }

    /** Pages whose flows still hear that they are left, before their screens are deleted. */
    private readonly left = new Set<number>();

    /** Deletes the screen of a page at once, with all that belongs to it, and ends its flow. */
    lvglDeleteScreen(flowIndex: number): void {
        this.left.delete(flowIndex);
        const screen = this.screens.get(flowIndex);
        if (!screen) return;
        const { object, widgetIndexes, handled, pointers } = screen;
        // Both references are dropped, so that neither a tick nor the next change of groups uses
        // the deleted object.
        if (this.grouped === screen) this.grouped = undefined;
        if (this.shown === screen) this.shown = undefined;
        // Objects leave their groups while they still exist, so this comes before the deletion.
        this.wasm._lvglGroupRemoveObjectsForScreen!(object);
        this.wasm._lvglDeleteObject!(object);
        for (const index of widgetIndexes) this.wasm._lvglDeleteObjectIndex!(index);
        // A new object may get the address of a deleted one. A stale entry would run old callbacks
        // for it and keep `addEventHandler` from registering it with LVGL.
        for (const each of handled) this.eventHandlers.delete(each);
        // Freed after the objects are gone, since they read this memory as long as they exist.
        this.freePointers(pointers);
        this.screens.delete(flowIndex);
        this.wasm._lvglDeletePageFlowState!(flowIndex);
    }

    // What widgets ask for while they are made

    override registerGroupWidget(group: string, groupIndex: number, object: number): void {
        this.current?.members.push({ group, groupIndex, object });
    }

    override addTickCallback(callback: () => void): void {
        this.current?.ticks.push(callback);
    }

    override addEventHandler(object: number, eventName: string, callback: (event: number) => void, isFirst = false): void {
        const code = getLvglEvents(this.page)[eventName]?.code;
        // Event names that LVGL doesn't know for this project are passed over without an error.
        if (code === undefined) return;
        let ofObject = this.eventHandlers.get(object);
        if (!ofObject) {
            this.eventHandlers.set(object, (ofObject = new Map()));
            this.current?.handled.push(object);
            // LVGL is told of an object once; further callbacks just join the map, and
            // `lvglOnEventHandler` sorts them by code.
            this.wasm._lvglAddEventHandler!(object);
        }
        const others = ofObject.get(code) ?? [];
        // With a and b present, c gives c, a, b if it is first, else a, b, c. A new array is
        // stored, so a round of callbacks already under way isn't changed.
        ofObject.set(code, isFirst ? [callback, ...others] : [...others, callback]);
    }

    protected override addColorCallback(callback: () => void, page: Page | undefined): void {
        // Without a page the callback belongs to a style. With a page, it is noted for the screen
        // being made.
        (page ? this.current?.colorCallbacks : this.styleColorCallbacks)?.push(callback);
    }

    // While it runs

    lvglOnEventHandler(object: number, eventCode: number, event: number): void {
        for (const run of this.eventHandlers.get(object)?.get(eventCode) ?? []) run(event);
    }

    lvglScreenTick(): void {
        // Just the shown screen is updated; others keep their last values until they are shown.
        for (const run of this.shown?.ticks ?? []) run();
        // After the ticks, when the unload events that marked these pages are over. Deleting takes
        // the page out of the set, which iteration over a `Set` allows.
        for (const flowIndex of this.left) this.lvglDeleteScreen(flowIndex);
    }

    applyTheme(): void {
        for (const run of this.styleColorCallbacks) run();
        // Hidden screens are recoloured too, because they stay built and may be shown later
        // without being made anew. Invalidating makes LVGL redraw them with the new colours.
        for (const { colorCallbacks, object } of this.screens.values()) {
            for (const run of colorCallbacks) run();
            this.wasm._lvglObjInvalidate!(object);
        }
    }
}
