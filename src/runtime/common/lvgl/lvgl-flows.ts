/*
 * Answers the calls that LVGL's side makes into the flows: it evaluates widget properties, assigns
 * values to them and turns LVGL events into flow events. Such a call names a flow by number and a
 * component by index; both are resolved anew to a running state, and if either isn't found, an
 * evaluation has no value and an assignment or event is dropped. Evaluated properties are watched
 * per state, and their texts are lent to LVGL as addresses in its memory. Errors are remembered by
 * place, so that an expression that keeps failing the same way isn't reported again and again.
 */
import { toText, toWholeNumber } from '../../../flow/common/expression/dynamic-values.ts';
import { getUserWidgetState } from '../../../engine/common/components/user-widget.ts';
import { passOnEvent } from '../../../engine/common/host/pass-on-event.ts';
import { WatchedProperty } from '../../../engine/common/host/watched-property.ts';
import type { ReportError } from '../../../engine/common/display/widget-values.ts';
import type { Engine } from '../../../engine/common/run/engine.ts';
import type { FlowComponent } from '../../../engine/common/run/flow-component.ts';
import type { FlowState } from '../../../engine/common/run/flow-state.ts';
import { FlowRecord } from '../../../engine/common/values/containers.ts';
import type { LvglModule } from '../../../lvgl/common/module/lvgl-module.ts';

type Place = { state: FlowState; component: FlowComponent };

/**
 * The text last lent for a property. Its memory is owned here and freed when another text takes
 * its place.
 */
interface EvaluatedText {
    text: string;
    address: number;
}

/**
 * Given as the component index when an event starts an action instead of leaving through a
 * widget's output.
 */
const ACTION = -1;

/**
 * The functions by which LVGL's side reaches the flows: widgets evaluate their expressions, write into them, and send their events.
 * Flows are known there by numbers that stay the same while a page isn't shown yet.
 */
export class LvglFlows {
    /**
     * The index in this list is the number of the flow. The entries are functions, not states,
     * because a state may come and go while its number stays. Entry 0 finds nothing, which leaves
     * 0 free to mean "no parent" in `getNumber`.
     */
    private readonly places: (() => FlowState | undefined)[] = [() => undefined];
    /**
     * Keyed by parent and index: page 3 is "0/3", the user widget at component 5 of flow number 2
     * is "2/5".
     */
    private readonly numbers = new Map<string, number>();
    /**
     * Held weakly by state, so the watched properties go when the state does, and a new state of
     * the same page starts with its own.
     */
    private readonly watched = new WeakMap<FlowState, Map<string, WatchedProperty>>();
    private readonly texts = new Map<string, EvaluatedText>();
    private readonly reported = new Map<string, string>();

    constructor(
        private readonly engine: Engine,
        private readonly getModule: () => LvglModule,
        private readonly reportError: ReportError
    ) {}

    getState(flowState: number): FlowState | undefined {
        return this.places[flowState]?.();
    }

    /** Of a page, for parent 0; else of a user widget in the parent, by the number of its component. */
    getNumber(parent: number, index: number): number {
        const key = `${parent}/${index}`;
        let number = this.numbers.get(key);
        if (number === undefined) {
            const find = parent === 0 ? () => this.engine.pages.getState(index) : () => this.findUserWidget(parent, index);
            // `push` returns the new length: with just entry 0 in the list it gives 2, so the
            // first flow gets number 1. The same key gets the same number from then on.
            number = this.places.push(find) - 1;
            this.numbers.set(key, number);
        }
        return number;
    }

    /** The flows that LVGL's side knows and that run. */
    eachState(visit: (number: number, state: FlowState) => void): void {
        // Starts at 1, as entry 0 never has a state. Flows that don't run at the moment are passed
        // over but keep their numbers.
        for (let number = 1; number < this.places.length; number++) {
            const state = this.getState(number);
            if (state) visit(number, state);
        }
    }

    private findUserWidget(parent: number, componentIndex: number): FlowState | undefined {
        // Nested user widgets are resolved step by step: `find` asks for the parent's state, which
        // may be a user widget itself, until a page is reached. A parent that isn't running leaves
        // the inner one without a state too.
        const place = this.find(parent, componentIndex);
        return place && getUserWidgetState(place.state, place.component);
    }

    private find(flowState: number, componentIndex: number): Place | undefined {
        const state = this.getState(flowState);
        const component = state && this.engine.getFlow(state.flowIndex)?.components[componentIndex];
        return component && { state, component };
    }

    /** The value of an expression. What can't be evaluated is told once, and has no value. */
    private evaluate(flowState: number, componentIndex: number, property: number, message: number): unknown {
        const place = this.find(flowState, componentIndex);
        if (!place) return undefined;
        let ofState = this.watched.get(place.state);
        if (!ofState) this.watched.set(place.state, (ofState = new Map()));
        const key = `${componentIndex}/${property}`;
        let watched = ofState.get(key);
        // A known property has to be refreshed before its value and error are read below, or LVGL
        // would get what was found the last time.
        if (watched) watched.refresh();
        else ofState.set(key, (watched = new WatchedProperty(this.engine, place.state, place.component, property, [0])));
        this.tellError(place, `${flowState}/${key}`, watched.error, message);
        return watched.value;
    }

    private tellError(place: Place, key: string, error: string | undefined, message: number): void {
        // Tells an error when it appears or changes. Success clears the entry, so the sequence
        // "x", "x", no error, "x" is reported twice.
        if (error === this.reported.get(key)) return;
        if (error === undefined) this.reported.delete(key);
        else {
            this.reported.set(key, error);
            this.reportError(place.state, place.component, `${this.readText(message)}: ${error}`);
        }
    }

    private readText(address: number): string {
        const { HEAPU8 } = this.getModule();
        // The text ends before the first zero byte. `HEAPU8` is fetched from the module at each
        // call, since the view may be replaced when the memory grows.
        return new TextDecoder().decode(HEAPU8.slice(address, HEAPU8.indexOf(0, address)));
    }

    /** A text in LVGL's memory, which stays there until the expression has another value. */
    private lend(key: string, text: string): number {
        // The same text gives the same address without a new allocation. Another text frees the
        // old memory, so LVGL's side must not use the earlier address after asking again.
        const known = this.texts.get(key);
        if (known?.text === text) return known.address;
        const module = this.getModule();
        if (known) module._free!(known.address);
        const address = module.stringToNewUTF8(text);
        this.texts.set(key, { text, address });
        return address;
    }

    private assign(flowState: number, componentIndex: number, property: number, value: unknown): void {
        const place = this.find(flowState, componentIndex);
        if (!place || this.engine.isStopped) return;
        const { state, component } = place;
        // The target is decoded inside the guarded function, so that a failure there is handled
        // like one in the assignment itself.
        this.engine.guard(state, component, () => this.engine.decodeTarget(component, component.data.properties[property]!).assign(state, value));
        this.engine.onWork?.();
    }

    /** An event goes out of its widget, or starts an action: then `output` is the number of that one's flow. */
    private sendEvent(flowState: number, componentIndex: number, output: number, event: number): void {
        const state = this.getState(flowState);
        if (!state || this.engine.isStopped) return;
        const { engine } = this;
        // An action has no component of its own: -1 becomes 0, and the flow's first component
        // stands in. So index -1 with output 7 starts action flow 7, while index 4 with output 1
        // leaves component 4 by its output 1.
        const component = engine.getFlow(state.flowIndex)!.components[Math.max(componentIndex, 0)]!;
        passOnEvent(engine, state, component, componentIndex === ACTION ? { actionFlow: output } : { output }, { value: this.readEvent(event), valueType: 'any', indexes: [] });
        engine.onWork?.();
    }

    private readEvent(event: number): FlowRecord {
        const module = this.getModule();
        // Read out at once, because LVGL's event lasts no longer than its handlers run, while the
        // flow may use the record later.
        const read = { code: module._lv_event_get_code!(event), key: module._lv_event_get_key!(event), userData: module._lv_event_get_user_data!(event) };
        return Object.assign(new FlowRecord(), read);
    }

    /**
     * Numbers go in and a number comes out, as the module can pass nothing else here; texts travel
     * as addresses. Functions without a result return 0 through the comma operator.
     */
    readonly functions: { [name: `_${string}`]: (...values: number[]) => number } = {
        __evalTextProperty: (flowState, component, property, message) => {
            const value = this.evaluate(flowState!, component!, property!, message!);
            return this.lend(`${flowState}/${component}/${property}`, value === undefined || value === null ? '' : toText(value));
        },
        __evalStringArrayPropertyAndJoin: (flowState, component, property, message, separator) => {
            const value = this.evaluate(flowState!, component!, property!, message!);
            // Anything but an array counts as an empty list. The separator comes as the address of
            // a text.
            const texts = Array.isArray(value) ? value.map(toText) : [];
            return this.lend(`${flowState}/${component}/${property}`, texts.join(this.readText(separator!)));
        },
        // Wraps to 32 bits with a sign: 4294967295 comes out as -1.
        __evalIntegerProperty: (...place) => toWholeNumber(this.evaluate(...(place as [number, number, number, number]))) | 0,
        // The same bits without a sign: -1 comes out as 4294967295.
        __evalUnsignedIntegerProperty: (...place) => toWholeNumber(this.evaluate(...(place as [number, number, number, number]))) >>> 0,
        __evalBooleanProperty: (...place) => (this.evaluate(...(place as [number, number, number, number])) ? 1 : 0),
        __assignIntegerProperty: (flowState, component, property, value) => (this.assign(flowState!, component!, property!, value! | 0), 0),
        __assignBooleanProperty: (flowState, component, property, value) => (this.assign(flowState!, component!, property!, value !== 0), 0),
        __assignStringProperty: (flowState, component, property, value) => (this.assign(flowState!, component!, property!, this.readText(value!)), 0),
        _flowPropagateValueLVGLEvent: (flowState, component, output, event) => (this.sendEvent(flowState!, component!, output!, event!), 0),
        _lvglGetFlowState: (parent, index) => this.getNumber(parent!, index!),
        // The number given out for the page stays valid and finds a state again once the page runs
        // anew.
        _lvglDeletePageFlowState: flowIndex => (this.engine.pages.end(flowIndex!), 0),
        // Whoever drives a compiled engine hands it the colours. Here the project is asked for them, so there is nothing to keep.
        _qel_flow_init_themes: () => 0,
        /** The expression finds the number of the tick as `Flow.index()`. */
        _onMeterTickLabelEventCallback: (event, flowState, componentIndex, property) => {
            const place = this.find(flowState!, componentIndex!);
            if (!place) return 0;
            const module = this.getModule();
            const evaluate = this.engine.decodeProperty(place.component, property!);
            try {
                // Evaluated afresh instead of watched, since one expression has another value for
                // each tick. The index is set just for this evaluation.
                const value = this.engine.context.withIndexes([module._lvglGetTickIndex!(event!)], () => evaluate(place.state));
                if (value === undefined || value === null) return 0;
                const address = module.stringToNewUTF8(toText(value));
                module._lvglSetTickLabel!(event!, address);
                // Freed right after the call, so nothing may read the label through this address
                // later.
                module._free!(address);
            } catch (error) {
                const message = `Failed to evaluate scale label in Meter widget: ${(error as Error).message}`;
                // The prefix keeps these entries apart from those of `evaluate`, which use the
                // same map. Ten ticks that fail with the same message are reported once.
                const key = `label ${flowState}/${componentIndex}/${property}`;
                if (this.reported.get(key) !== message) this.reportError(place.state, place.component, message);
                this.reported.set(key, message);
            }
            return 0;
        }
    };
}
