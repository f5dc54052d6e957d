/*
 * Runs a project inside the current page: it builds the assets, starts an engine on them and
 * connects that engine to the debugger and, if there is one, to a display. Starting waits several
 * times, then checks once for a stop and goes on without waiting. From then on the engine calls
 * back with messages, frames, theme changes and errors, while widget reads, writes and events go
 * the other way, after a flow context and a component have been resolved to a running component.
 * The engine sits in one optional field, which is cleared when the run stops.
 */
import { runInAction } from 'mobx';
import type { BuiltAssets } from '../../../build/common/build-assets.ts';
import type { ReportError } from '../../../engine/common/display/widget-values.ts';
import { FLOW_ITERATOR_INDEXES_VARIABLE } from '../../../flow/common/expression/value-type-pass.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import { getClassFromType } from '../../../pages/common/components/component-class.ts';
import { needsPreparation, prepareComponents } from '../../../pages/common/running/component-execution.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { TypedValue } from '../../../pages/common/drawing/property-values.ts';
import { reportError } from '../../../project/common/dialogs/project-dialogs.ts';
import { RuntimeType } from '../../../project/common/project/project-types.ts';
import { DebuggedRuntime } from '../debugger/debugged-runtime.ts';
import { DebuggerConnectionBase } from '../debugger/debugger-connection.ts';
import { type OpenDisplay, prepareDisplay } from '../display/engine-display.ts';
import { DISPLAY_FRAME, RunningDisplay } from '../display/running-display.ts';
import type { FlowState } from '../flow-state.ts';
import { executeWidgetActionLogItem, executionErrorLogItem } from '../logs/log-items.ts';
import { registerRuntime } from '../run-modes.ts';
import { GlobalVariables, startDeviceVariables } from './global-variables.ts';
import { RunningEngine } from './running-engine.ts';

/**
 * All 32 bits are set. It is the filter of a run that starts in the debugger and of one that
 * enters it later.
 */
const EVERY_MESSAGE = 0xffffffff;
/** The state of the run and of its flows, errors, and the page that is shown. */
const MESSAGES_OUTSIDE_DEBUGGER = 0x3781;

/** Runs a project in this page. The engine is TypeScript: the name speaks of the module that it can be used as. */
export class WasmRuntime extends DebuggedRuntime {
    private running: RunningEngine | undefined;
    private globalVariables: GlobalVariables | undefined;

    protected async doStartRuntime(isDebuggerActive: boolean): Promise<void> {
        const built = await this.build('plain');
        if (!built) return;
        const { GUI_ASSETS_DATA_MAP_JS: map } = built;
        this.setAssetMap(map);
        const globalVariables = new GlobalVariables(this.projectStore, this.dataContext, this.projectStore.runtimeSettings);
        // Loading has to finish before `start`, which passes these variables to the engine without
        // waiting.
        if (this.projectStore.projectTypeTraits.isDashboard) await globalVariables.load(map);
        const classes = Object.values(map.dashboardComponentTypeToNameMap).map(name => getClassFromType(this.projectStore, name));
        if (classes.some(needsPreparation)) await prepareComponents(this.runMap.allComponents);
        const openDisplay = await prepareDisplay(this.projectStore);
        // The run may have been stopped during one of the waits above. Nothing below waits, so one
        // check after the last await is enough; placed earlier, it could let a stopped run start
        // an engine. `globalVariables` is set past this point, so a run that ends here has nothing
        // to save.
        if (this.isStopped) return;
        this.globalVariables = globalVariables;
        this.start(built, isDebuggerActive, openDisplay);
    }

    private start(built: BuiltAssets, isDebuggerActive: boolean, openDisplay: OpenDisplay | undefined): void {
        // The callback looks up `this.running` on each call because the engine is created after
        // the connection. Text sent before that is dropped.
        const connection = new WasmDebuggerConnection(this, text => this.running?.receive(text));
        this.debuggerConnection = connection;
        const running = new RunningEngine(this.projectStore, built, {
            onMessages: text => connection.onMessageToDebugger(text),
            // Draws first, then brings the global variables up to date from the engine. Without a
            // display there is nothing to redraw, so the result is Infinity instead of
            // DISPLAY_FRAME.
            onFrame: (engine, isPaused) => {
                this.display?.showFrame(isPaused);
                this.globalVariables?.refresh(engine);
                return this.display ? DISPLAY_FRAME : Infinity;
            },
            onDirection: isRTL => runInAction(() => (this.isRTL = isRTL)),
            onColorTheme: name => this.selectTheme(name),
            onPropertyError: this.reportPropertyError
        });
        this.running = running;
        running.setDebuggerFilter(isDebuggerActive ? EVERY_MESSAGE : MESSAGES_OUTSIDE_DEBUGGER);
        this.globalVariables?.start(running.engine);
        if (openDisplay) this.openDisplay(running, built.GUI_ASSETS_DATA, openDisplay);
        else if (running.engine.getFlow(0)) running.engine.pages.show(0);
        this.onDebuggerActiveChanged();
        // Set before `onConnected`, which comes last so that engine, filter and first page are in
        // place by then.
        this.resumeAtStart = !isDebuggerActive;
        connection.onConnected();
    }

    /**
     * Device variables are started before the display opens. The display and the selected page
     * change in one action, so observers don't see one without the other.
     */
    private openDisplay(running: RunningEngine, image: Uint8Array<ArrayBuffer>, open: OpenDisplay): void {
        const { projectStore, runMap } = this;
        startDeviceVariables(running.engine, runMap.assetMap, this.dataContext);
        const display = open({ projectStore, engine: running.engine, runMap, image, reportError: this.reportPropertyError });
        const { displayWidth, displayHeight } = runMap.assetMap;
        runInAction(() => {
            this.display = new RunningDisplay(display, displayWidth, displayHeight, () => running.wake());
            // Without flows nobody tells which page is shown.
            this.selectedPage = runMap.getFlow(0) as Page | undefined;
        });
        display.showPage(0);
    }

    override get hasFarewell(): boolean {
        return this.running?.hasFarewell === true;
    }

    /**
     * An engine with a farewell is left running here, since the farewell needs it; `doStopRuntime`
     * stops it afterwards. Others stop at once.
     */
    stop(): void {
        if (!this.hasFarewell) this.running?.stop();
        this.leave();
    }

    /** A test leaves its outputs off, whoever ends it. */
    override async sayFarewell(): Promise<void> {
        if (this.hasFarewell) await this.running!.sayFarewell();
    }

    override sayFarewellAtOnce(): void {
        if (this.hasFarewell) this.running!.sayFarewellAtOnce();
    }

    /**
     * The order matters: the farewell needs the live engine, and `running` is cleared before the
     * display ends, so that later calls from views find no engine. Variables can still be saved at
     * the end because `globalVariables` is kept.
     */
    protected async doStopRuntime(notifyUser: boolean): Promise<void> {
        if (this.hasFarewell) await this.sayFarewell();
        this.running?.stop();
        this.running = undefined;
        this.display?.engine.end?.();
        if (this.error && notifyUser && this.projectStore.context.type !== 'instrument-dashboard')
            reportError(`Flow stopped with error: ${this.error}`);
        this.cleanup();
        await this.saveVariables();
    }

    /** A run that has failed would begin as it ended. */
    override async saveVariables(): Promise<void> {
        if (this.error) return;
        // Views may not have heard of the last change.
        if (this.running) this.globalVariables?.refresh(this.running.engine);
        await this.globalVariables?.save();
    }

    /**
     * Only widens the filter; leaving the debugger doesn't narrow it again. `start` calls this
     * too, once engine and connection exist.
     */
    protected override onDebuggerActiveChanged(): void {
        if (this.isDebuggerActive) this.running?.setDebuggerFilter(EVERY_MESSAGE);
        super.onDebuggerActiveChanged();
    }

    protected override get hasEngineObjects(): boolean {
        return true;
    }

    override getEngineObject(id: number): unknown {
        return this.running?.getObject(id);
    }

    // Widgets

    override evalPropertyWithType(flowContext: FlowContext, component: Component, propertyName: string): TypedValue | undefined {
        // A result means that `this.running` is set, since `findRunning` searched it. The `!` here
        // and in the next two methods rests on that.
        const found = this.findRunning(flowContext, component);
        return found && this.running!.readProperty(found, propertyName, getIndexes(flowContext));
    }

    /**
     * Also gives true for a component that isn't found; nothing is written then.
     */
    override assignProperty(flowContext: FlowContext, component: Component, propertyName: string, value: unknown): boolean {
        const found = this.findRunning(flowContext, component);
        return !found || this.running!.assignProperty(found, propertyName, value, getIndexes(flowContext));
    }

    override executeWidgetAction(flowContext: FlowContext, widget: Component, outputName: string, value: unknown, valueType: string): void {
        const found = this.findRunning(flowContext, widget);
        if (!found) return;
        // Logged before the event is sent, so that the entry precedes whatever the event sets off.
        if (this.isDebuggerActive) this.logs.addLogItem(executeWidgetActionLogItem(flowContext.flowState as FlowState, widget));
        this.running!.sendEvent(found, outputName, { value, valueType, indexes: getIndexes(flowContext) });
    }

    override onKeyDown(key: string): void {
        if (!this.isPaused && this.projectStore.projectTypeTraits.isDashboard) this.running?.sendKey(key);
    }

    /**
     * The theme is set before the display is told of the change. An unknown name leaves no theme
     * selected.
     */
    private selectTheme(name: string): void {
        const { themes } = this.projectStore.project!.projectWithThemes;
        runInAction(() => (this.theme = themes?.find(theme => theme.name === name)));
        this.display?.engine.onThemeChanged?.();
    }

    /** The application replaces the object of a variable. */
    setObjectVariableValue(fullName: string, object: unknown): void {
        if (this.running) this.globalVariables?.setObject(this.running.engine, fullName, object);
    }

    override setGlobalVariable(fullName: string, value: unknown): boolean {
        return this.running?.setGlobalVariable(fullName, value) ?? false;
    }

    /**
     * Finds the engine's running component by two indexes. Both may be 0, hence the tests against
     * undefined and for >= 0: state 0 with component 0 is valid, and a plain truth test would
     * refuse it. If either index is missing, this is logged and gives undefined.
     */
    private findRunning({ flowState }: FlowContext, component: Component) {
        const { flowStateIndex } = (flowState ?? {}) as Partial<FlowState>;
        const { componentIndex } = this.runMap.findComponentInSourceMap(component);
        if (flowStateIndex !== undefined && componentIndex >= 0) return this.running?.find(flowStateIndex, componentIndex);
        console.error('Unexpected!', component);
        return undefined;
    }

    /**
     * An arrow function in a field keeps its `this` when it is passed bare to the engine and the
     * display. An error whose flow state or component can't be found isn't logged.
     */
    private readonly reportPropertyError: ReportError = ({ index, flowIndex }, { index: componentIndex }, message) => {
        const flowState = this.flowStateMap.get(index);
        const component = this.runMap.getComponent(flowIndex, componentIndex);
        if (flowState && component) runInAction(() => this.logs.addLogItem(executionErrorLogItem(flowState, component, message)));
    };
}

// Importing the module registers the runtime. The class and the constant below aren't initialised
// yet at this point, so registering must not begin a run.
registerRuntime(RuntimeType.WASM, WasmRuntime);

/** The engine is in the same page: nothing has to be opened. */
class WasmDebuggerConnection extends DebuggerConnectionBase {
    constructor(
        runtime: WasmRuntime,
        private readonly send: (text: string) => void
    ) {
        super(runtime);
    }

    start(): void {}
    stop(): void {}

    sendMessageFromDebugger(text: string): void {
        this.send(text);
    }
}

/**
 * Without stored iterator indexes this gives [0]. Stored ones, say [2, 1], pass unchanged.
 */
const getIndexes = ({ dataContext }: FlowContext): readonly number[] =>
    (dataContext.get(FLOW_ITERATOR_INDEXES_VARIABLE) as number[] | undefined) ?? [0];
