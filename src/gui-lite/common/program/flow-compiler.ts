/*
 * Walks the connection lines of a flow and gives back steps, putting the routines, delays and
 * waiting loops it meets into the shared ProgramParts. Callers begin at followOutput or follow;
 * each line then goes through enter, which decides whether its target is written in place, run as
 * a shared routine or left out, and compile follows the path from there. Decisions call
 * followOutput again for their branches, so the work recurses. Two records steer it: the walk
 * holds what already runs on this way, the active list what is still being compiled. Faulty input
 * is reported, and the work goes on to find more.
 */
import { CallActionActionComponent } from '../../../actions/common/basic/call-action.ts';
import { CommentActionComponent } from '../../../actions/common/basic/comment.ts';
import { DelayActionComponent } from '../../../actions/common/basic/delay.ts';
import { EndActionComponent } from '../../../actions/common/basic/end.ts';
import { IsTrueActionComponent } from '../../../actions/common/basic/is-true.ts';
import { LabelInActionComponent, LabelOutActionComponent } from '../../../actions/common/basic/labels.ts';
import { LogActionComponent } from '../../../actions/common/basic/log.ts';
import { LoopActionComponent } from '../../../actions/common/basic/loop.ts';
import { NoopActionComponent } from '../../../actions/common/basic/noop.ts';
import { SetVariableActionComponent } from '../../../actions/common/basic/set-variable.ts';
import { StartActionComponent } from '../../../actions/common/basic/start.ts';
import { SwitchActionComponent } from '../../../actions/common/basic/switch.ts';
import { WatchVariableActionComponent } from '../../../actions/common/basic/watch.ts';
import { SetColorThemeActionComponent } from '../../../actions/common/gui/appearance.ts';
import { ShowPageActionComponent } from '../../../actions/common/gui/show-page.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { getComponentName } from '../../../pages/common/components/component-names.ts';
import { type Code, defaultOf, isFraction } from '../values/code.ts';
import { compileBinary } from '../values/compile-expression.ts';
import { convertTo, toCondition } from '../values/convert-code.ts';
import { FlowGraph, SEQUENCE } from './flow-graph.ts';
import type { ProgramParts } from './program-parts.ts';
import type { Counter, Delay, Routine, Step, Steps, WaitingLoop } from './steps.ts';

/** They only let the flow pass. */
const PASSING = [StartActionComponent, LabelInActionComponent, WatchVariableActionComponent, NoopActionComponent, EndActionComponent, CommentActionComponent];

/** What one walk has met so far. */
type Walk = Set<Component>;

/** A component that is to be compiled where it stands, and the line that has led to it. */
interface Entry {
    component: Component;
    /**
     * Undefined where no line was followed: at the start of a routine, and after a jump from one
     * label to another.
     */
    line: ConnectionLine | undefined;
}

/** Of branches inside branches. */
const MAX_DEPTH = 200;

/**
 * Turns a flow into statements, by following its lines. Within one walk a component counts once: where two lines of it lead to the same one, it runs
 * once. Each branch of a decision is a walk of its own.
 */
export class FlowCompiler {
    private readonly graph: FlowGraph;
    /**
     * The walk is missing until the routine's steps are finished, so a routine found here without
     * one is still being compiled.
     */
    private readonly routines = new Map<Component, Routine & { walk?: Walk }>();
    private readonly loops = new Map<Component, WaitingLoop>();
    /**
     * Keyed by component, so that a further arrival waits for the same steps instead of compiling
     * them again.
     */
    private readonly delays = new Map<Component, Delay>();
    /** The components that are being compiled, from the outermost on. */
    private active: Component[] = [];
    /**
     * Counts nested calls of compile, not the length of a path: components in a row cost no depth.
     */
    private depth = 0;

    constructor(
        private readonly flow: Flow,
        private readonly parts: ProgramParts
    ) {
        this.graph = new FlowGraph(flow);
    }

    /** The steps to which an output leads, or all of them. */
    followOutput(component: Component, output?: string): Steps {
        // Without an output name the lines count whatever output they leave from, which is what
        // compileDelay relies on.
        return this.follow(output === undefined ? this.graph.getAllLines(component) : this.graph.getLines(component, output));
    }

    getLines(component: Component, output: string): readonly ConnectionLine[] {
        return this.graph.getLines(component, output);
    }

    /** The steps that begin with each of the lines, one after the other. */
    follow(lines: readonly ConnectionLine[]): Steps {
        // Each line starts with an empty walk, so a component that two of these lines lead to is
        // compiled for both. In compile, by contrast, the lines of one component share a walk.
        return lines.flatMap(line => this.arrive(line, new Set()));
    }

    private arrive(line: ConnectionLine, walk: Walk): Steps {
        return this.finish(this.enter(line, walk), walk);
    }

    private visit(component: Component, line: ConnectionLine | undefined, walk: Walk): Steps {
        return this.finish(this.enterComponent(component, line, walk), walk);
    }

    private finish(entered: Steps | Entry, walk: Walk): Steps {
        // Steps are an array and have no 'component' key, so this test tells an Entry from
        // finished steps.
        return 'component' in entered ? this.compile(entered, walk) : entered;
    }

    /**
     * Answers with finished steps, or with an Entry that the caller still has to compile. Leaving
     * that to the caller lets compile take the last line in its own loop instead of recursing.
     */
    private enter(line: ConnectionLine, walk: Walk): Steps | Entry {
        const target = line.targetComponent!;
        if (!(target instanceof LoopActionComponent)) return this.enterComponent(target, line, walk);
        // Has to come before the 'next' case below: in a waiting loop the line into 'next' has
        // steps of its own, which move the counter and continue the loop.
        if (this.graph.waitsInside(target)) return this.arriveAtWaitingLoop(target, line);
        // The body ends there.
        return line.input === 'next' ? [] : this.enterComponent(target, line, walk);
    }

    /** Where several ways meet, what follows is written once, unless that depends on the way. */
    private enterComponent(component: Component, line: ConnectionLine | undefined, walk: Walk): Steps | Entry {
        // A Delay is let through again because a further arrival only adds a 'wait' step; what
        // follows it is compiled once, in compileDelay.
        if (walk.has(component) && !(component instanceof DelayActionComponent)) return [];
        // A branch of a decision has a fresh walk, so its way back to something before the
        // decision shows only in this list. Behind a Delay the list starts empty, which is why
        // such a return is allowed there.
        if (this.active.includes(component)) {
            this.parts.problems.report(component, 'The flow comes back here without a Delay: the device would do nothing else any more');
            return [];
        }
        if (!this.graph.isMeetingPoint(component) || component instanceof DelayActionComponent) return { component, line };
        const routine = this.getRoutine(component);
        const met = [...(routine.walk ?? [])];
        // A routine runs its whole content. If it covers C and D and this walk has already met D,
        // running it would repeat D, so the component is compiled in place, where the walk leaves
        // D out.
        if (met.some(other => walk.has(other))) return { component, line };
        // The caller's walk takes over what the routine runs, so that later lines of the same walk
        // don't run it a second time.
        for (const other of met) walk.add(other);
        // Counts only the 'run' steps: a routine whose arrivals were all compiled in place stays
        // at 0.
        routine.uses++;
        return [{ kind: 'run', routine }];
    }

    private getRoutine(component: Component): Routine & { walk?: Walk } {
        let routine = this.routines.get(component);
        if (!routine) {
            routine = { name: '', flow: this.flow, steps: [], uses: 0 };
            // Registered before its steps exist: a way back through a Delay asks for the same
            // routine while it is still being compiled, and gets this object, whose steps are
            // filled in afterwards.
            this.routines.set(component, routine);
            this.parts.routines.push(routine);
            const walk: Walk = new Set();
            routine.steps = this.compile({ component, line: undefined }, walk);
            routine.walk = walk;
        }
        return routine;
    }

    /** Goes from component to component, however long the path is. Only what branches off is compiled inside. */
    private compile(first: Entry, walk: Walk): Steps {
        const { length } = this.active;
        const steps: Step[] = [];
        // 200 calls may be nested. The next one is reported and gives no steps, which also stops
        // the recursion.
        if (++this.depth > MAX_DEPTH) this.parts.problems.report(first.component, 'The path has too many branches up to here: let an action do a part of it');
        else
            for (let next: Steps | Entry = first; 'component' in next; ) {
                const { component, line }: Entry = next;
                walk.add(component);
                this.active.push(component);
                const own = this.compileComponent(component, walk);
                steps.push({ kind: 'component', component, line }, ...own.steps);
                const lines: readonly ConnectionLine[] = own.goesOn ? this.graph.getLines(component) : [];
                // All lines but the last are compiled to their end in nested calls, and the loop
                // takes up the last one itself. Of the lines a, b and c, a and b recurse and c
                // becomes next, so a long chain of single lines stays at one depth.
                for (const line of lines.slice(0, -1)) steps.push(...this.arrive(line, walk));
                next = lines.length > 0 ? this.enter(lines.at(-1)!, walk) : [];
                if (!('component' in next)) steps.push(...next);
            }
        this.depth--;
        // Cuts the list back to its length at entry, since the loop has pushed every component of
        // the path and not just the first.
        this.active.length = length;
        return steps;
    }

    private goOn(component: Component, walk: Walk): Steps {
        return this.graph.getLines(component).flatMap(line => this.arrive(line, walk));
    }

    private compileComponent(component: Component, walk: Walk): { steps: Steps; goesOn: boolean } {
        // Here compile follows the SEQUENCE lines afterwards. A missing step is dropped but the
        // path still goes on, so problems further along are found as well.
        const goOn = (...steps: (Step | undefined)[]) => ({ steps: steps.filter(step => step !== undefined), goesOn: true });
        // For components that deal with their outputs themselves; compile then follows none of
        // their lines.
        const end = (steps: Steps) => ({ steps, goesOn: false });
        if (component instanceof SetVariableActionComponent) return goOn(...component.entries.map(entry => this.compileEntry(component, entry)));
        if (component instanceof IsTrueActionComponent) return goOn(this.compileBranches(component));
        if (component instanceof SwitchActionComponent) return goOn(this.compileSwitch(component));
        if (component instanceof LoopActionComponent) return end(this.compileLoop(component, walk));
        if (component instanceof DelayActionComponent) return end(this.compileDelay(component));
        if (component instanceof LogActionComponent) return goOn(this.compileLog(component));
        if (component instanceof CallActionActionComponent) return goOn(this.compileCall(component));
        // The jump keeps the walk, so what comes after the other label belongs to the same way and
        // is not repeated.
        if (component instanceof LabelOutActionComponent) return end(component.labelInComponent ? this.visit(component.labelInComponent, undefined, walk) : []);
        if (component instanceof ShowPageActionComponent) return goOn(this.compileShowPage(component));
        if (component instanceof SetColorThemeActionComponent) return goOn(this.compileTheme(component));
        if (!PASSING.some(passing => component instanceof passing)) this.parts.problems.report(component, `The device has no ${getComponentName(component.type)}`);
        return goOn();
    }

    // The components

    private compileEntry(component: Component, entry: SetVariableActionComponent['entries'][number]): Step | undefined {
        const { variables } = this.parts;
        const variable = variables.findTarget(component, entry.variable, entry, 'variable');
        const value = variables.compile(component, entry.value, entry, 'value');
        return variable && value && this.compileAssignment(variable, value, () => this.parts.problems.report(entry, `A text can't be stored in "${variable.name}"`));
    }

    private compileAssignment(variable: Counter['variable'], value: Code, refuse: () => void): Step | undefined {
        const converted = convertTo(value, variable.type);
        if (!converted) return void refuse();
        return { kind: 'set', variable, value: converted };
    }

    private compileBranches(component: IsTrueActionComponent): Step | undefined {
        const condition = this.parts.variables.compile(component, component.value, component, 'value');
        // Both branches are compiled even if the condition has failed, so that their problems are
        // reported too. What comes after the decision is not in here: compile takes the SEQUENCE
        // lines next.
        const [steps, otherwise] = ['True', 'False'].map(output => this.followOutput(component, output)) as [Steps, Steps];
        return condition && { kind: 'if', cases: [{ condition: toCondition(condition), steps }], otherwise };
    }

    private compileSwitch(component: SwitchActionComponent): Step | undefined {
        const cases = component.tests.flatMap(test => {
            const condition = this.parts.variables.compile(component, test.condition, test, 'condition');
            // A test without an output name keeps its case, with no steps. A test without a usable
            // condition loses its case, though its branch has been compiled by then.
            const steps = test.outputName ? this.followOutput(component, test.outputName) : [];
            return condition ? [{ condition: toCondition(condition), steps }] : [];
        });
        return cases.length > 0 ? { kind: 'if', cases, otherwise: [] } : undefined;
    }

    private compileLog(component: LogActionComponent): Step | undefined {
        const value = this.parts.variables.compile(component, component.value, component, 'value');
        return value && { kind: 'log', text: convertTo(value, 'string')! };
    }

    private compileCall(component: CallActionActionComponent): Step | undefined {
        const { calledAction, userPropertyValues } = component;
        const action = calledAction && this.parts.findAction(calledAction);
        if (calledAction && !action) this.parts.problems.report(component, `"${component.action}" is not part of what is built`);
        if (!action) return undefined;
        // Gives one value for each parameter, in the action's order. An empty, failed or
        // unconvertible expression is replaced by the default of the type, so that the values
        // after it keep their positions.
        const values = action.parameters.map(parameter => {
            const text = userPropertyValues.values[(parameter.object as { id?: string }).id!];
            const value = text ? this.parts.variables.compile(component, text) : undefined;
            const converted = value && convertTo(value, parameter.type);
            if (value && !converted) this.parts.problems.report(component, `"${parameter.name}" can't be a text`);
            return converted ?? defaultOf(parameter.type);
        });
        return { kind: 'call', action, values };
    }

    private compileShowPage(component: ShowPageActionComponent): Step | undefined {
        const page = this.parts.findPage(component.page);
        if (!page) this.parts.problems.report(component, component.page ? `There is no page "${component.page}"` : 'No page is chosen');
        return page && { kind: 'show-page', page };
    }

    private compileTheme(component: SetColorThemeActionComponent): Step | undefined {
        const name = this.parts.variables.compile(component, component.theme, component, 'theme');
        return name && { kind: 'set-theme', name: convertTo(name, 'string')! };
    }

    /** Its steps run later, so they are no part of what is being compiled. */
    private compileDelay(component: DelayActionComponent): Steps {
        // Nothing would run after the wait, so no delay is made and the time isn't even compiled.
        if (this.graph.getAllLines(component).length === 0) return [];
        let delay = this.delays.get(component);
        if (!delay) {
            delay = { name: this.parts.nameOne('delay'), flow: this.flow, steps: [] };
            this.delays.set(component, delay);
            this.parts.delays.push(delay);
            // The delay has to be in the map before this call: a flow that returns to this
            // component then gets a 'wait' for the same delay, where it would otherwise compile
            // without end.
            delay.steps = this.compileLater(() => this.followOutput(component));
        }
        const milliseconds = this.parts.variables.compile(component, component.milliseconds, component, 'milliseconds');
        if (milliseconds?.type === 'string') this.parts.problems.report(component, 'The time must be a number');
        if (!milliseconds) return [];
        return [{ kind: 'wait', delay, milliseconds: isFraction(milliseconds.type) ? { kind: 'convert', type: 'integer', operand: milliseconds } : milliseconds }];
    }

    /**
     * Steps behind a Delay or in a waiting loop run on their own, so coming back to a component
     * above them is no endless circle. The depth is not reset, because the calls nest all the
     * same.
     */
    private compileLater(compile: () => Steps): Steps {
        const { active } = this;
        this.active = [];
        const steps = compile();
        this.active = active;
        return steps;
    }

    // Loops

    private compileLoop(component: LoopActionComponent, walk: Walk): Steps {
        const counter = this.compileCounter(component);
        // Body and 'done' are compiled even without a counter, so that their problems show; the
        // steps are then dropped.
        const steps = this.goOn(component, walk);
        const done = this.graph.getLines(component, 'done').flatMap(line => this.arrive(line, walk));
        return counter ? [{ kind: 'for', counter, steps }, ...done] : [];
    }

    private arriveAtWaitingLoop(component: LoopActionComponent, line: ConnectionLine): Steps {
        const loop = this.getWaitingLoop(component);
        if (!loop) return [];
        const { variable, from, next } = loop.counter;
        // The input chooses the value: 'next' moves the counter on, any other starts again at
        // from. With from 1 and step 2, the first arrival sets 1 and the end of that round sets 3.
        return [{ kind: 'component', component, line }, { kind: 'set', variable, value: line.input === 'next' ? next : from }, { kind: 'continue', loop }];
    }

    private getWaitingLoop(component: LoopActionComponent): WaitingLoop | undefined {
        const known = this.loops.get(component);
        const counter = known ? undefined : this.compileCounter(component);
        // Covers two cases: a known loop is given back, and a failed counter gives undefined. The
        // failure isn't remembered, so each arrival tries again.
        if (!counter) return known;
        const loop: WaitingLoop = { name: this.parts.nameOne('loop'), flow: this.flow, counter, steps: [], done: [] };
        // Has to precede the two compilations below, because a line from the body into 'next' asks
        // for this loop again.
        this.loops.set(component, loop);
        this.parts.loops.push(loop);
        loop.steps = this.compileLater(() => this.followOutput(component, SEQUENCE));
        loop.done = this.compileLater(() => this.followOutput(component, 'done'));
        return loop;
    }

    private compileCounter(component: LoopActionComponent): Counter | undefined {
        const { variables, problems } = this.parts;
        const variable = variables.findTarget(component, component.variable, component, 'variable');
        // All three are compiled before any is checked, so that each faulty one gets its report.
        const [from, to, step] = (['from', 'to', 'step'] as const).map(name => variables.compile(component, component[name], component, name));
        if (!variable || !from || !to || !step) return undefined;
        if ([variable, from, to, step].some(({ type }) => type === 'string')) return void problems.report(component, 'A loop needs numbers');
        const value: Code = { kind: 'variable', type: variable.type, variable };
        // A step written as a number settles the direction now: -2 gives "value >= to", and 0 does
        // too. For any other step both comparisons are kept, and isRising chooses between them at
        // run time. Either way the end value itself still belongs to the loop.
        const constant = readNumber(step);
        const compare = (operator: string) => compileBinary(operator, value, to);
        const isRising = compileBinary('>', step, defaultOf('integer'));
        return {
            variable,
            from,
            condition: constant === undefined ? { kind: 'conditional', type: 'boolean', test: isRising, yes: compare('<='), no: compare('>=') } : compare(constant > 0 ? '<=' : '>='),
            step: constant ?? step,
            next: compileBinary('+', value, step)
        };
    }
}

/** The number that an expression always gives, if it is written as one. */
function readNumber(code: Code): number | undefined {
    if (code.kind === 'literal') return Number(code.value);
    // A negative number is a unary around a literal: for -3 the inner call gives 3 and the sign is
    // applied below. '~' and '!' are left to run time, as the operand's value is not their result.
    if (code.kind !== 'unary' || code.operator === '~' || code.operator === '!') return undefined;
    const operand = readNumber(code.operand);
    return operand === undefined ? undefined : code.operator === '-' ? -operand : operand;
}
