/*
 * Interprets the steps of a program with generators, so that whoever drives them can pause before
 * a component and in each round of a counting loop. The constructor writes the pages into a module
 * and makes one lasting call for each; init must run to its end before the first tick, since it
 * fills the variables that tick reads. A tick runs the delays that are due, then the watches, then
 * passes on the pointer, starts the selected page and runs the steps of its events. Steps share
 * the globals and the map of last calls, and a value is made to fit its variable before it is
 * stored.
 */
import type { Component } from '../../../pages/common/components/component.ts';
import type { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { getWidgetEvents } from '../../../pages/common/widgets/widget-events.ts';
import { LiteModule } from '../module/lite-module.ts';
import { writeColors, writeLooks, WrittenPage } from '../module/write-program.ts';
import type { LiteWidget } from '../program/pages.ts';
import type { Program, ProgramPage } from '../program/program.ts';
import type { Delay, LiteAction, Step, Steps, WaitingLoop, Watch } from '../program/steps.ts';
import type { Code, LiteValue, LiteVariable } from '../values/code.ts';
import { cutText } from '../values/cut-text.ts';
import { convertValue, evaluateCode, isTrue, type Values } from '../values/evaluate-code.ts';
import { sizeOfText } from '../program/variables.ts';

/** One run of a flow: a page has one, an action one for each call. */
export interface Call {
    readonly flow: Flow;
    /**
     * An action with `keepsVariables` gets the map of its last call again, so several of its calls
     * can share one.
     */
    readonly values: Map<LiteVariable, LiteValue>;
    readonly caller?: Call;
    /** Which has called it. */
    readonly component?: Component;
    /** How many calls are around it. */
    readonly depth?: number;
}

/** A device has room for fewer. */
const MAX_DEPTH = 500;

/** A component that is about to run. */
export interface Place {
    readonly call: Call;
    readonly component: Component;
    readonly line?: ConnectionLine;
}

export interface SimulatorHost {
    /**
     * In milliseconds, as a wait adds its own to it. It may wrap at 32 bits: times are compared by
     * their difference.
     */
    getTick(): number;
    onLog(text: string, call: Call, component: Component): void;
    onCall(call: Call): void;
    onReturn(call: Call): void;
}

/** Nothing stands for a moment in which it can be held too. */
export type Work = Generator<Place | undefined, void>;

/**
 * Runs a program as the device does, and in the same order: `init` is its `ui_init`, and each `tick` its `ui_tick`. Before each component the work can be
 * held for as long as one likes.
 */
export class Simulator {
    readonly module: LiteModule;
    selectedPage: ProgramPage;
    readonly globals: Call['values'] = new Map();
    readonly pageCalls: ReadonlyMap<ProgramPage, Call>;
    private readonly pages: ReadonlyMap<ProgramPage, WrittenPage>;
    private readonly colors: readonly number[];
    /** The last call of each action: what its delays bring back belongs to that. */
    private readonly calls = new Map<Flow, Call>();
    /**
     * One entry for each delay: a wait that is met again before it is due moves the time instead
     * of adding a second one.
     */
    private readonly dueTimes = new Map<Delay, number>();
    /**
     * Loops whose rounds are being run right now. `goesOn` is set by a "continue" met during a
     * round and asks for one more.
     */
    private readonly runningLoops = new Map<WaitingLoop, { goesOn: boolean }>();
    /**
     * Empty at first, so the first look at a watch finds a difference and runs its steps.
     */
    private readonly watched = new Map<Watch, LiteValue>();
    private events: { widget: LiteWidget; name: string }[] = [];
    private component: Component | undefined;

    constructor(
        private readonly program: Program,
        compiled: object,
        { width, height }: { width: number; height: number },
        private readonly host: SimulatorHost
    ) {
        const properties = program.properties.list;
        // Properties are numbered from 1. They are evaluated without a call, so a flow's variables
        // come from its last one.
        const readProperty = (number: number) => this.evaluate(properties[number - 1]!.value);
        const module = new LiteModule(
            compiled,
            {
                getText: number => String(readProperty(number)),
                getFlag: number => isTrue(readProperty(number)),
                onEvent: (address, code) => this.noteEvent(address, code),
                getTick: () => host.getTick()
            },
            width,
            height
        );
        this.module = module;
        this.selectedPage = program.pages[0]!;
        writeLooks(module, program.looks);
        this.colors = writeColors(module, program.looks);
        this.pages = new Map(program.pages.map(page => [page, WrittenPage.write(module, page, program.properties)]));
        this.pageCalls = new Map(program.pages.map(page => [page, { flow: page.page, values: new Map() }]));
        // Pages stand among the calls too, so that start steps, delays and watches find their
        // variables by the flow.
        for (const call of this.pageCalls.values()) this.calls.set(call.flow, call);
    }

    *init(): Work {
        this.setTheme(0);
        // Globals come before the pages: a page's default that reads one would otherwise find no
        // value.
        this.setDefaults(this.globals, this.program.variables);
        for (const [{ locals }, { values }] of this.pageCalls) this.setDefaults(values, locals);
        for (const { flow, steps } of this.program.start) yield* this.run(steps, this.calls.get(flow)!);
    }

    *tick(x: number, y: number, isPressed: boolean): Work {
        const { program, module } = this;
        for (const delay of program.delays) {
            const due = this.dueTimes.get(delay);
            // Cutting the difference to 32 bits keeps the order when the tick wraps: due at
            // -2147483640 and now 2147483640 give -4294967280, which becomes 16, so there is still
            // time. At a difference of 0 the delay waits too.
            if (due === undefined || (due - this.host.getTick()) >> 0 >= 0) continue;
            // Removed before its steps run, so that they can set the same delay again.
            this.dueTimes.delete(delay);
            yield* this.run(delay.steps, this.calls.get(delay.flow)!);
        }
        for (const watch of program.watches) yield* this.look(watch);
        module.functions._pointerInput!(x, y, Number(isPressed));
        // Held for the whole tick, because a "show-page" among the steps can select another page
        // while the events of this one are still being run.
        const page = this.selectedPage;
        const written = this.pages.get(page)!;
        this.events = [];
        written.start();
        for (const { widget, name } of this.events)
            for (const event of page.events) if (event.widget === widget && event.events.includes(name)) yield* this.run(event.steps, this.pageCalls.get(page)!);
        // Asked for after the event steps, so what they have changed already counts. Without a
        // `selected` the answer is 0.
        written.show(({ selected }) => (selected ? Number(this.evaluate(selected.value)) | 0 : 0));
    }

    /**
     * Turns an address and a code from the module into a widget and the name of its event. An
     * address that is no widget of the selected page, or a code the widget doesn't list, is
     * dropped.
     */
    private noteEvent(address: number, code: number): void {
        const widget = this.pages.get(this.selectedPage)!.findWidget(address);
        const [name] = widget ? (Object.entries(getWidgetEvents(widget.widget)).find(([, event]) => event.code === code) ?? []) : [];
        if (widget && name) this.events.push({ widget, name });
    }

    private *look(watch: Watch): Work {
        const call = this.calls.get(watch.flow)!;
        const value = this.evaluate(watch.value, call);
        if (this.watched.get(watch) === value) return;
        // Stored before the steps run: if they change the value themselves, the next tick sees
        // that as a new change.
        this.watched.set(watch, value);
        yield* this.run(watch.steps, call);
    }

    // Steps

    private *run(steps: Steps, call: Call): Work {
        for (const step of steps) yield* this.runStep(step, call);
    }

    private *runStep(step: Step, call: Call): Work {
        switch (step.kind) {
            case 'component':
                // The pause comes first: until the work goes on, `this.component` is still the one
                // before.
                yield { call, component: step.component, ...(step.line && { line: step.line }) };
                this.component = step.component;
                return;
            case 'set':
                return this.write(step.variable, this.evaluate(step.value, call), call);
            case 'if': {
                const { steps } = step.cases.find(({ condition }) => isTrue(this.evaluate(condition, call))) ?? { steps: step.otherwise };
                return yield* this.run(steps, call);
            }
            case 'for': {
                const { variable, from, condition, next } = step.counter;
                // `from` is evaluated once, `condition` and `next` anew in each round, so they see
                // what the steps have written.
                for (this.write(variable, this.evaluate(from, call), call); this.evaluate(condition, call); this.write(variable, this.evaluate(next, call), call)) {
                    // Gives a moment to hold the work even if the steps contain no component; an
                    // endless loop could not be stopped otherwise.
                    yield undefined;
                    yield* this.run(step.steps, call);
                }
                return;
            }
            case 'run':
                return yield* this.run(step.routine.steps, call);
            case 'continue':
                return yield* this.continueLoop(step.loop, call);
            case 'wait':
                // The steps after a wait go on at once; those of the delay run when a tick finds
                // it due. The sum wraps as tick expects: 2147483640 + 100 becomes -2147483556.
                return void this.dueTimes.set(step.delay, (this.host.getTick() + Number(this.evaluate(step.milliseconds, call))) | 0);
            case 'log':
                return this.host.onLog(String(this.evaluate(step.text, call)), call, this.component!);
            case 'call':
                return yield* this.callAction(step.action, step.values, call);
            case 'show-page':
                return void (this.selectedPage = this.program.pages.find(({ page }) => page === step.page)!);
            case 'set-theme': {
                const name = this.evaluate(step.name, call);
                this.setTheme(this.program.looks.colors.themes.findIndex(theme => theme.name === name));
            }
        }
    }

    /**
     * Repeats a loop without nesting its rounds. The first "continue" starts the `while`; one met
     * during a round finds the loop running, sets `goesOn` and returns, so many rounds make the
     * stack no deeper. If a round ends without one, for example because it waits, the loop is
     * left, and a later "continue" takes it up again.
     */
    private *continueLoop(loop: WaitingLoop, call: Call): Work {
        const running = this.runningLoops.get(loop);
        if (running) {
            running.goesOn = true;
            return;
        }
        const state = { goesOn: true };
        this.runningLoops.set(loop, state);
        while (state.goesOn && this.evaluate(loop.counter.condition, call)) {
            state.goesOn = false;
            yield* this.run(loop.steps, call);
        }
        // Removed before `done`, so that a "continue" among those steps starts the loop anew.
        this.runningLoops.delete(loop);
        // Still true only if the condition has ended the loop; a round that merely stopped leaves
        // it false, and `done` has to wait.
        if (state.goesOn) yield* this.run(loop.done, call);
    }

    private *callAction(action: LiteAction, values: readonly Code[], caller: Call): Work {
        // All are calculated before a parameter is written: when an action that keeps its
        // variables calls itself, both calls share one map, and a later value could read a
        // parameter already replaced.
        const given = values.map(value => this.evaluate(value, caller));
        if (action.isNative) return;
        // Put back after the return, so that a log step that follows belongs to the calling
        // component and not to the last one inside the action.
        const { component } = this;
        const known = action.keepsVariables ? this.calls.get(action.action)?.values : undefined;
        const depth = (caller.depth ?? 0) + 1;
        // A page's call counts as 0, so the 500th nested call still runs and the next one throws.
        if (depth > MAX_DEPTH) throw new Error(`The action has called itself ${MAX_DEPTH} times without an end`);
        const call: Call = { flow: action.action, values: known ?? new Map(), caller, depth, ...(component && { component }) };
        // Must come before setDefaults, which evaluates without a call and finds the action's
        // variables here.
        this.calls.set(call.flow, call);
        // Parameters come before the locals, whose defaults may read them.
        for (const [index, parameter] of action.parameters.entries()) call.values.set(parameter, this.fit(given[index]!, parameter));
        this.setDefaults(call.values, action.locals);
        this.host.onCall(call);
        yield* this.run(action.steps, call);
        this.host.onReturn(call);
        this.component = component;
    }

    private setTheme(index: number): void {
        const { functions } = this.module;
        // A name that no theme has arrives as -1: the colors stay, and there is only a refresh.
        if (index >= 0) functions._setColors!(this.colors[index]!, this.program.looks.colors.list.length);
        functions._refresh!();
    }

    // Values

    evaluate(code: Code, call?: Call): LiteValue {
        const values: Values = {
            read: variable => this.placeOf(variable, call).get(variable)!,
            formatText: (format, parts) => this.module.formatText(format, parts)
        };
        return evaluateCode(code, values);
    }

    write(variable: LiteVariable, value: LiteValue, call?: Call): void {
        this.placeOf(variable, call).set(variable, this.fit(value, variable));
    }

    /**
     * A variable of the call's own flow is found in that very call, even if the flow has been
     * called again since. One of another flow, such as a page's variable used in an action, is
     * found in that flow's last call.
     */
    private placeOf({ place, flow }: LiteVariable, call: Call | undefined): Call['values'] {
        if (place === 'native' || place === 'global') return this.globals;
        // Widgets ask without a call: they name variables of pages only.
        return (call?.flow === flow ? call! : this.calls.get(flow!)!).values;
    }

    /**
     * Brings a value into the form its variable can hold: 2.7 becomes 2 in an integer, and
     * 3000000000 wraps to -1294967296. Native texts are not cut, as their size is not known here.
     */
    private fit(value: LiteValue, { type, size, place }: LiteVariable): LiteValue {
        if (type !== 'string') return convertValue(value, type);
        return place === 'native' ? value : cutText(String(value), sizeOfText(size));
    }

    private setDefaults(values: Call['values'], variables: readonly LiteVariable[]): void {
        // Zeros and empty texts first, so that no default reads a missing value. The two rounds
        // below then let a default read a variable listed later: with a = b + 1 and b = 5, the
        // first gives a = 1, the second a = 6.
        for (const variable of variables) values.set(variable, this.fit(variable.type === 'string' ? '' : 0, variable));
        // Some are calculated from others.
        for (const variable of [...variables, ...variables]) values.set(variable, this.fit(this.evaluate(this.program.defaults.get(variable)!), variable));
    }
}
