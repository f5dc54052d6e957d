/*
 * Compiles the pages and actions of a project into one Program that both the simulator and the
 * code for the device can follow. The compiler first declares variables and actions, then follows
 * the flows from start components, watches and widget events, while ProgramParts collects the
 * routines, loops and delays that come up on the way. What depends on the whole, such as the flags
 * of actions and the names of routines, is settled once all flows are compiled. Mistakes don't
 * stop the compiler: they gather in Problems, and reportProblems() writes them out and decides
 * whether the program may run.
 */
import { StartActionComponent } from '../../../actions/common/basic/start.ts';
import { WatchVariableActionComponent } from '../../../actions/common/basic/watch.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import type { Action } from '../../../pages/common/pages/action.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { findAction } from '../../../project/common/project/assets.ts';
import { partsOf } from '../../../project/common/project/project-parts.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { type Code, defaultOf, type LiteVariable } from '../values/code.ts';
import { toCondition } from '../values/convert-code.ts';
import { FlowCompiler } from './flow-compiler.ts';
import { SEQUENCE } from './flow-graph.ts';
import { compilePage, type LitePage, type LiteWidget } from './pages.ts';
import { Problems } from './problems.ts';
import { ProgramParts } from './program-parts.ts';
import { Properties } from './properties.ts';
import type { Delay, LiteAction, Routine, Step, Steps, WaitingLoop, Watch } from './steps.ts';
import { Looks } from './styles.ts';
import { Variables } from './variables.ts';

/** What happens at events of a widget. */
export interface EventSteps {
    readonly widget: LiteWidget;
    readonly events: readonly string[];
    readonly steps: Steps;
}

/**
 * Its events are one flat list: those of nested widgets follow those of the widget around them.
 */
export interface ProgramPage extends LitePage {
    readonly locals: readonly LiteVariable[];
    readonly events: readonly EventSteps[];
}

/** A project as the device runs it. The code for the device says the same, and so does the simulator. */
export interface Program {
    readonly project: Project;
    readonly problems: Problems;
    readonly variables: readonly LiteVariable[];
    /** What variables begin with. */
    readonly defaults: ReadonlyMap<LiteVariable, Code>;
    readonly pages: readonly ProgramPage[];
    readonly actions: readonly LiteAction[];
    /**
     * Pages whose start components lead to no steps are left out.
     */
    readonly start: readonly { flow: Flow; steps: Steps }[];
    readonly watches: readonly Watch[];
    /**
     * Routines with a single use are here too, but only those with more uses get a flow_ name.
     */
    readonly routines: readonly Routine[];
    readonly loops: readonly WaitingLoop[];
    readonly delays: readonly Delay[];
    readonly properties: Properties;
    readonly looks: Looks;
}

/** Compiles the pages and actions that a build has; without lists, all of them. */
export function compileProgram(project: Project, used: { pages?: readonly Page[]; actions?: readonly Action[] } = {}): Program {
    const problems = new Problems();
    // Only a list that isn't given is replaced: an empty list of pages stays empty, and is then
    // reported as a problem.
    const { pages = project.userPages, actions = partsOf(project).actions ?? [] } = used;
    return new ProgramCompiler(project, problems, pages, actions).compile();
}

/** Everything that is wrong with the program is told, each at its place. Answers whether it can run. */
export function reportProblems({ project, problems }: Program): boolean {
    for (const { type, text, object } of problems.messages) getProjectStore(project).outputSectionsStore.write(Section.OUTPUT, type, text, object);
    // A message of any type counts, so a single one is enough to keep the program from running.
    return problems.messages.length === 0;
}

/**
 * Good for one compile(): the numbers, routines and delays in its parts keep growing and are not
 * reset.
 */
class ProgramCompiler {
    private readonly variables: Variables;
    private readonly looks: Looks;
    private readonly properties = new Properties();
    private readonly actions: Map<Action, LiteAction>;
    private readonly parts: ProgramParts;
    /**
     * One for each flow, so that its starts, watches and widget events all go through the same
     * compiler.
     */
    private readonly compilers = new Map<Flow, FlowCompiler>();

    constructor(
        private readonly project: Project,
        private readonly problems: Problems,
        private readonly pages: readonly Page[],
        actions: readonly Action[]
    ) {
        // This makes the global variables known; those of pages and actions follow below, before
        // compile() reads the first expression.
        this.variables = new Variables(project, problems);
        this.looks = new Looks(project, problems);
        // Expressions find only what is known.
        const locals = pages.map(page => this.variables.ofFlow(page));
        // All actions are declared without steps before any is compiled, so that a call can point
        // to an action that comes later in the list, or to the one that it is in.
        this.actions = new Map(actions.map(action => [action, this.declareAction(action)]));
        this.parts = new ProgramParts(this.variables, problems, pages, this.actions);
        if (locals.length === 0) problems.report(project, 'The project needs a page');
    }

    /**
     * The two flags and the steps are only placeholders here: compile() fills them in on this same
     * object, which call steps may already hold.
     */
    private declareAction(action: Action): LiteAction {
        const isNative = action.implementationType === 'native';
        // This also makes the parameters known to expressions. A native action has no steps here
        // that could use locals, so its locals are dropped below.
        const { parameters, locals } = this.variables.ofFlow(action);
        for (const property of action.userProperties) if (property.assignable) this.problems.report(property, 'An action of the device can only read what it is given');
        return { action, name: action.name, isNative, parameters, locals: isNative ? [] : locals, keepsVariables: false, copiesTexts: false, steps: [] };
    }

    compile(): Program {
        const { project, problems, properties, looks, parts } = this;
        // The delays and the like are numbered in this order.
        for (const action of this.actions.values()) if (!action.isNative) action.steps = this.compileStart(action.action);
        // The widgets come before the starts and watches of pages. Another order would give other
        // numbers to what the flows add to the parts.
        const pages = this.pages.map(page => this.compilePage(page));
        const start = this.pages.map(flow => ({ flow, steps: this.compileStart(flow) })).filter(({ steps }) => steps.length > 0);
        const watches = this.pages.flatMap(page => this.compileWatches(page));
        const program = { project, problems, variables: this.variables.global, pages, actions: [...this.actions.values()], start, watches, properties, looks };
        // Needs the locals of pages and actions, so it comes after both are made. A default that
        // can't be compiled still adds its problem in time for reportProblems().
        const defaults = this.compileDefaults(program);
        const { routines, loops, delays } = parts;
        // The uses of routines and the lists of loops and delays are complete only now that every
        // flow has been followed. Doing this inside the loop over the actions above would miss
        // calls to actions that are still without steps.
        for (const action of program.actions) {
            action.keepsVariables = isUsedOutside(action, { routines, loops, delays });
            action.copiesTexts = !isOneStep(action.steps);
            if (alwaysCall(action.steps, action)) problems.report(action.action, 'The action calls itself each time, without an end: the device would run out of memory');
        }
        // Filtered before it is numbered, so the names have no gaps: routines with 1, 2 and 3 uses
        // leave the first as it is and call the others flow_1 and flow_2.
        for (const [index, routine] of routines.filter(({ uses }) => uses > 1).entries()) routine.name = `flow_${index + 1}`;
        return { ...program, defaults, routines, loops, delays };
    }

    private compilerOf(flow: Flow): FlowCompiler {
        let compiler = this.compilers.get(flow);
        if (!compiler) this.compilers.set(flow, (compiler = new FlowCompiler(flow, this.parts)));
        return compiler;
    }

    /**
     * Several start components run one after the other, in the order in which the flow holds them.
     */
    private compileStart(flow: Flow): Steps {
        return flow.components.filter(component => component instanceof StartActionComponent).flatMap(component => this.compilerOf(flow).followOutput(component));
    }

    private compileWatches(flow: Flow): Watch[] {
        return flow.components.flatMap(component => {
            if (!(component instanceof WatchVariableActionComponent)) return [];
            const steps = this.compilerOf(flow).followOutput(component, SEQUENCE);
            // A watch that leads nowhere is dropped before its expression is compiled, so a
            // mistake in it isn't reported. The name is taken only once there is a value, which
            // keeps the numbers of watches free of gaps.
            const value = steps.length > 0 ? this.variables.compile(component, component.variable, component, 'variable') : undefined;
            return value ? [{ name: this.parts.nameOne('watch'), flow, value, steps }] : [];
        });
    }

    /**
     * Parameters are left out, as each call brings their values. A variable without a default of
     * its own, or with one that fails to compile, begins with the default of its type.
     */
    private compileDefaults({ variables, pages, actions }: Pick<Program, 'variables' | 'pages' | 'actions'>): Program['defaults'] {
        const all = [...variables, ...[...pages, ...actions].flatMap(({ locals }) => locals)];
        return new Map(all.map(variable => [variable, this.variables.compileDefault(variable) ?? defaultOf(variable.type)]));
    }

    // Pages

    private compilePage(page: Page): ProgramPage {
        const { looks, properties, problems } = this;
        const compiled = compilePage(page, { looks, properties, problems, compile: (widget, name, text) => this.variables.compile(widget, text, widget, name) });
        // The events come after the widgets are compiled, because compileToggle() reads the
        // finished is_checked property.
        return { ...compiled, locals: this.variables.ofFlow(page).locals, events: compiled.widgets.flatMap(widget => this.compileEvents(page, widget)) };
    }

    /**
     * The order matters where several entries answer the same event: the toggle comes first, then
     * the actions, then the flow, so that handlers find the variable already changed.
     */
    private compileEvents(page: Page, widget: LiteWidget): EventSteps[] {
        const ofActions = widget.widget.eventHandlers.filter(({ handlerType }) => handlerType === 'action');
        return [
            ...this.compileToggle(widget),
            ...ofActions.flatMap(({ eventName, action: name }) => {
                // Looks in the actions of this build only: a handler whose action is not among
                // them gets no entry.
                const action = this.actions.get(findAction(this.project, name) as Action);
                return action ? [{ widget, events: [eventName], steps: [callWithDefaults(action)] }] : [];
            }),
            ...this.compileFlowEvents(page, widget),
            ...widget.children.flatMap(child => this.compileEvents(page, child))
        ];
    }

    /** A switch turns its variable around, before anybody hears of it. */
    private compileToggle(widget: LiteWidget): EventSteps[] {
        const value = widget.properties.is_checked?.value;
        // Only a plain variable can take the new value. A switch that shows an expression, such as
        // the opposite of a variable, is left without a toggle.
        if (widget.kind !== 'switch' || value?.kind !== 'variable') return [];
        const step: Step = { kind: 'set', variable: value.variable, value: { kind: 'unary', type: 'boolean', operator: '!', operand: toCondition(value) } };
        return [{ widget, events: ['CLICKED'], steps: [step] }];
    }

    /** Events that lead to the same component run it in the same way. */
    private compileFlowEvents(page: Page, widget: LiteWidget): EventSteps[] {
        const compiler = this.compilerOf(page);
        // Keyed by the component that a line leads to. If CLICKED and PRESSED both lead to one
        // component, the result is a single entry with two events, and its steps are compiled
        // once, from the first line found.
        const targets = new Map<QelObject, { events: string[]; steps: Steps }>();
        for (const { eventName, handlerType } of widget.widget.eventHandlers) {
            if (handlerType === 'action') continue;
            for (const line of compiler.getLines(widget.widget, eventName)) {
                const target = targets.get(line.targetComponent!);
                if (!target) targets.set(line.targetComponent!, { events: [eventName], steps: compiler.follow([line]) });
                else if (!target.events.includes(eventName)) target.events.push(eventName);
            }
        }
        return Array.from(targets.values(), target => ({ widget, ...target }));
    }
}

/**
 * A widget has no values to pass, so each parameter gets the default of its type, in the order of
 * the parameters.
 */
const callWithDefaults = (action: LiteAction): Step => ({ kind: 'call', action, values: action.parameters.map(({ type }) => defaultOf(type)) });

/** Whether the steps call the action whatever happens, also by way of others. */
function alwaysCall(steps: Steps, action: LiteAction, known = new Set<LiteAction | Routine>()): boolean {
    // Looks only at calls and runs on the top level: what is inside an if, a for or behind a wait
    // may not happen, or not at once. If A calls B and B calls A, asking for A goes through B and
    // answers true. The known set ends the search where others go in circles without reaching A.
    return steps.some(step => {
        const next = step.kind === 'call' ? step.action : step.kind === 'run' ? step.routine : undefined;
        if (!next || known.has(next)) return false;
        known.add(next);
        return next === action || alwaysCall(next.steps, action, known);
    });
}

/**
 * Component markers do nothing by themselves and don't count. No step at all passes as one, while
 * a lone if, for, run or call doesn't, since it leads to further steps.
 */
function isOneStep(steps: Steps): boolean {
    const [first, ...others] = steps.filter(({ kind }) => kind !== 'component');
    return others.length === 0 && (first === undefined || ['log', 'set', 'set-theme'].includes(first.kind));
}

/** Whether steps that run by themselves use variables of the action. */
function isUsedOutside({ action, parameters, locals }: LiteAction, { routines, loops, delays }: Pick<Program, 'routines' | 'loops' | 'delays'>): boolean {
    // Delays and loops always count, routines only when several steps run them. An action without
    // variables has nothing to keep, whatever its flow contains.
    const parts = [...routines.filter(({ uses }) => uses > 1), ...delays, ...loops];
    return parameters.length + locals.length > 0 && parts.some(({ flow }) => flow === action);
}
