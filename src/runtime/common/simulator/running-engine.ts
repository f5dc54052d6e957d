import { runInAction } from 'mobx';
import { delay } from '../../../base/common/delay.ts';
import type { AssetMap, ComponentEntry } from '../../../build/common/assets/asset-map.ts';
import type { BuiltAssets } from '../../../build/common/build-assets.ts';
import { EngineDebugger } from '../../../engine/common/debugger/debugger.ts';
import { Reporter } from '../../../engine/common/debugger/reporter.ts';
import type { ReportError } from '../../../engine/common/display/widget-values.ts';
import { createEngine } from '../../../engine/common/host/create-engine.ts';
import { type FlowEvent, passOnEvent } from '../../../engine/common/host/pass-on-event.ts';
import type { Engine } from '../../../engine/common/run/engine.ts';
import type { FlowComponent } from '../../../engine/common/run/flow-component.ts';
import type { FlowState } from '../../../engine/common/run/flow-state.ts';
import { FLOW_EVENT_CLOSE_PAGE, FLOW_EVENT_KEYDOWN } from '../../../flow/common/flow-events.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { ComponentProperties } from './component-properties.ts';
import { makeEngineHost } from './engine-host.ts';
import { setGlobal } from './global-variables.ts';
import { MainLoop } from './main-loop.ts';

/** A component of a running flow, as the engine has it, and its names in the build. */
interface RunningComponent {
    state: FlowState;
    component: FlowComponent;
    entry: ComponentEntry;
}

interface EngineListener {
    onMessages(text: string): void;
    onPropertyError: ReportError;
    onDirection(isRTL: boolean): void;
    onColorTheme(name: string): void;
    /** Called with each frame, after the engine has worked. Answers when the next frame is due at the latest, in milliseconds. */
    onFrame(engine: Engine, isPaused: boolean): number;
}

/** How often views look at what may change by itself, in milliseconds. */
const RESTLESS_INTERVAL = 50;

/** How long the debugger may take steps before the page is drawn, in milliseconds. */
const STEPPING_TIME = 10;

/** How long a page may take to leave everything safe when its run ends, in milliseconds. */
const FAREWELL_TIME = 2000;
/** A page that does nothing for so long is ready. */
const CALM_TIME = 200;
const LOOK_INTERVAL = 10;

/** An engine at work in this page, with all that lets it speak to the project's views and to the debugger. */
export class RunningEngine {
    readonly engine: Engine;
    private readonly map: AssetMap;
    private readonly reporter: Reporter;
    private readonly control: EngineDebugger;
    private readonly loop: MainLoop;
    private readonly properties: ComponentProperties;
    private readonly isDashboard: boolean;
    private farewell: Promise<void> | undefined;
    /** The debugger has said something since it was last told of anything. */
    private isAnswered = false;

    constructor(
        store: ProjectStore,
        { GUI_ASSETS_DATA: image, GUI_ASSETS_DATA_MAP_JS: map }: BuiltAssets,
        private readonly listener: EngineListener
    ) {
        this.map = map;
        this.isDashboard = store.projectTypeTraits.isDashboard;
        const host = makeEngineHost(store, map, () => this.engine);
        const setDirection = (isRTL: boolean) => listener.onDirection(isRTL);
        const setColorTheme = (name: string) => listener.onColorTheme(name);
        this.engine = createEngine({ image, map }, { ...host, setDirection, setColorTheme });
        this.reporter = new Reporter(this.engine);
        this.control = new EngineDebugger(this.engine, this.reporter);
        this.properties = new ComponentProperties(this.engine, ({ state, component }, message) => listener.onPropertyError(state, component, message));
        this.loop = new MainLoop(this.engine, () => this.showFrame());
        this.engine.onFailure = () => {
            const { hasFarewell } = this;
            if (hasFarewell) void this.stopAfterFarewell();
            return hasFarewell;
        };
    }

    /** Bit n lets messages of the code n through. */
    setDebuggerFilter(filter: number): void {
        this.reporter.setFilter(filter);
        if (this.engine.isStopped) this.showFrame();
        else this.loop.wake();
    }

    receive(message: string): void {
        this.isAnswered = true;
        this.control.receive(message);
        this.loop.wake();
    }

    /** The user has done something that isn't told to the engine itself. */
    wake(): void {
        this.loop.wake();
    }

    getObject(id: number): unknown {
        return this.reporter.texts.objectIds.getObject(id);
    }

    /** Whether the shown page of a dashboard does something when it closes. */
    get hasFarewell(): boolean {
        const { isStopped, pages } = this.engine;
        const listeners = (this.isDashboard && !isStopped && this.control.hasBegun && pages.shown && this.engine.getFlow(pages.shown.flowIndex)?.listeners) || [];
        return listeners.some(({ data }) => data.specific.uint8(0) === FLOW_EVENT_CLOSE_PAGE);
    }

    /** Tells the shown page that it closes, and completes when its flow has no more to do than before, or when that takes too long. */
    sayFarewell(): Promise<void> {
        return (this.farewell ??= this.closePage().finally(() => (this.farewell = undefined)));
    }

    /** An error ends the run, and outputs may be on. */
    private async stopAfterFarewell(): Promise<void> {
        // Until then the component that has failed counts as busy.
        await delay(0);
        if (this.hasFarewell) await this.sayFarewell();
        if (!this.engine.isStopped) this.stop();
    }

    /** For the last moment of the page around it. */
    sayFarewellAtOnce(): void {
        this.engine.isLeaving = true;
        if (!this.farewell) this.tellClosing();
        this.loop.hurry();
    }

    private tellClosing(): FlowState {
        const page = this.engine.pages.shown!;
        this.control.letGo();
        this.engine.pages.sendEvent(page, FLOW_EVENT_CLOSE_PAGE, null);
        return page;
    }

    private async closePage(): Promise<void> {
        const { activity } = this.engine.pages.shown!;
        const page = this.tellClosing();
        this.loop.wake();
        const end = performance.now() + FAREWELL_TIME;
        // Something else in the flow may have come to its end meanwhile, so this must last.
        for (let calm = 0; calm < CALM_TIME && performance.now() < end; calm = page.activity > activity ? 0 : calm + LOOK_INTERVAL) await delay(LOOK_INTERVAL);
    }

    /** Ends everything that runs, and tells the last that has happened. */
    stop(): void {
        this.engine.stop();
        this.loop.end();
        this.showFrame();
    }

    private showFrame(): number {
        const isRestless = this.properties.refresh();
        this.tellDebugger();
        // What goes wrong there belongs to flows that the listener has heard of by now.
        const nextFrame = this.listener.onFrame(this.engine, this.control.isPaused);
        return Math.min(nextFrame, isRestless ? RESTLESS_INTERVAL : Infinity);
    }

    /** To step over a call takes one step after the other, perhaps thousands. Views see where they lead. */
    private tellDebugger(): void {
        const end = performance.now() + STEPPING_TIME;
        runInAction(() => {
            do {
                this.isAnswered = false;
                const messages = this.reporter.flush();
                if (messages) this.listener.onMessages(messages);
            } while (this.isAnswered && performance.now() < end);
        });
    }

    // What widgets ask for and tell

    /** A key that was pressed while a page is shown, such as "ShiftTab" or "a". */
    sendKey(key: string): void {
        const { engine } = this;
        if (!engine.pages.shown || engine.isStopped) return;
        engine.pages.sendEvent(engine.pages.shown, FLOW_EVENT_KEYDOWN, key);
        this.loop.answer();
    }

    /** Nothing for a flow that ended long ago. */
    find(flowStateIndex: number, componentIndex: number): RunningComponent | undefined {
        const state = this.engine.flows.states.get(flowStateIndex) ?? this.engine.flows.lastStates.get(flowStateIndex);
        const component = state && this.engine.getFlow(state.flowIndex)?.components[componentIndex];
        const entry = state && this.map.flows[state.flowIndex]?.components[componentIndex];
        return component && entry && { state, component, entry };
    }

    readProperty({ state, component, entry }: RunningComponent, name: string, indexes: readonly number[]) {
        const property = entry.propertyIndexes[name];
        if (property === undefined) return undefined;
        const valueType = this.map.types[entry.properties[property]!.valueTypeIndex]?.valueType ?? 'any';
        return this.properties.read({ state, component, property, valueType, indexes });
    }

    /** Answers whether the place of the property, if there is one, can hold what the user has entered. */
    assignProperty({ state, component, entry: { propertyIndexes } }: RunningComponent, name: string, value: unknown, indexes: readonly number[]): boolean {
        const property = propertyIndexes[name];
        if (property === undefined || this.engine.isStopped) return true;
        const entry = this.engine.convertEntry(component, property, value);
        if (entry === undefined) return false;
        this.engine.changePlace(state, component, property, indexes, place => place.set(entry));
        // The widget shows it at once: a text field would lose its place otherwise.
        this.properties.refresh();
        this.loop.answer();
        return true;
    }

    /** Answers whether there is such a variable. */
    setGlobalVariable(name: string, value: unknown): boolean {
        const variable = this.map.globalVariables.find(variable => variable.name === name);
        if (!variable || this.engine.isStopped) return false;
        setGlobal(this.engine, variable, value);
        this.loop.wake();
        return true;
    }

    /** An event of a widget goes out of its output, or starts the action that handles it. */
    sendEvent({ state, component, entry }: RunningComponent, outputName: string, event: FlowEvent): void {
        const output = entry.outputIndexes[outputName];
        if (output === undefined || this.engine.isStopped) return;
        const { actionFlowIndex: actionFlow } = entry.outputs[output]!;
        passOnEvent(this.engine, state, component, actionFlow < 0 ? { output } : { actionFlow }, event);
        this.loop.answer();
    }
}
