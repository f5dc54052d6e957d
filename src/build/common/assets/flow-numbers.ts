import type { Expression } from '../../../flow/common/expression/expression.ts';
import type { ExpressionScope, NumberedNames, ProjectScope, TypedName } from '../../../flow/common/expression/expression-scope.ts';
import { getProjectScope } from '../../../flow/common/expression/project-scope.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import { Component } from '../../../pages/common/components/component.ts';
import type { ComponentInput } from '../../../pages/common/components/connectors.ts';
import type { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { readElements } from '../../../project/common/model/object-list.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { ComponentPlan } from './component-plan.ts';

export interface WidgetItem {
    widget: Component;
    /** Nothing serves the item until its component has been written. */
    isServed: boolean;
    componentIndex: number;
    /** The place of the property or output; for an event that calls an action, the index of the action's flow. */
    position: number;
}

/** A line as it stood when the build began. */
interface OutgoingLine {
    line: ConnectionLine;
    output: string;
    target: ComponentNumbers | undefined;
    input: string;
}

export interface LineTarget {
    targetComponentIndex: number;
    targetInputIndex: number;
}

const NONE: readonly never[] = [];

/** Most components have one of everything: an empty list would make room for sixteen when the first comes. */
export function append<T>(list: T[] | undefined, item: T): T[] {
    if (!list) return [item];
    list.push(item);
    return list;
}

/** What expressions can name. Most components have nothing but connectors of the system's own, such as "@seqin"; files may lack a name. */
function listNames(list: readonly TypedName[]): readonly string[] {
    let names: string[] | undefined;
    for (const { name } of list) if (name && !name.startsWith('@')) names = append(names, name);
    return names ?? NONE;
}

function hasNameIn(names: readonly string[], text: string): boolean {
    for (const name of names) if (text.includes(name)) return true;
    return false;
}

/** Gives a number to each pair of component and name. */
class NameIndexes {
    private readonly indexes = new Map<Component, Map<string, number>>();

    find(component: Component, name: string): number | undefined {
        return this.indexes.get(component)?.get(name);
    }

    getOrMake(component: Component, name: string, make: () => number): number {
        let ofComponent = this.indexes.get(component);
        if (!ofComponent) this.indexes.set(component, (ofComponent = new Map()));
        let index = ofComponent.get(name);
        if (index === undefined) ofComponent.set(name, (index = make()));
        return index;
    }
}

/** Data items or actions of the widgets in a flow: the records of widgets in the image name them by number. */
class WidgetItems {
    readonly items: WidgetItem[] = [];
    private readonly indexes = new NameIndexes();

    getIndex(widget: Component, name: string): number {
        const make = () => this.items.push({ widget, isServed: false, componentIndex: -1, position: -1 }) - 1;
        return this.indexes.getOrMake(widget, name, make);
    }

    /** Ties the item, if the widget has asked for it, to what serves it. */
    register(widget: Component, name: string, componentIndex: number, position: number): void {
        const index = this.indexes.find(widget, name);
        if (index !== undefined) Object.assign(this.items[index]!, { isServed: true, componentIndex, position });
    }
}

/** The words of expressions that mean the same everywhere in a project, because they name nothing that belongs to one component or flow. */
export class SharedWords {
    readonly values = new Map<Expression, readonly number[]>();
    readonly targets = new Map<Expression, readonly number[]>();
}

/** What a build knows of one component, and what the component's expressions can name. */
export class ComponentNumbers implements ExpressionScope {
    /** The lines that carry what leaves it. */
    lines: OutgoingLine[] | undefined;
    plan: ComponentPlan | undefined;
    /**
     * What only this component's place gives its meaning, or what has none. What was compiled for the dry run serves the real one:
     * numbers stay once they are given.
     */
    compiled: { expression: Expression; isTarget: boolean; words: readonly number[] }[] | undefined;
    private knownInputs: readonly ComponentInput[] | undefined;
    private inputNames: readonly string[] | undefined;
    private outputNames: readonly string[] | undefined;
    private inputIndexes: number[] | undefined;

    constructor(
        readonly flow: FlowNumbers,
        readonly component: Component,
        readonly index: number
    ) {}

    get project(): ProjectScope {
        return this.flow.project;
    }

    get localVariables(): NumberedNames {
        return this.flow.variableNames;
    }

    /** Components work their connectors out anew each time, so they are asked once, and only for what is needed. */
    get inputs(): readonly ComponentInput[] {
        return (this.knownInputs ??= this.component.inputs);
    }

    get outputs(): readonly TypedName[] {
        return this.component.outputs;
    }

    /** Whether the expression may name a connector of the component or a variable of its flow. Only targets can name outputs. */
    isNamedIn(expression: Expression, isTarget: boolean): boolean {
        if (typeof expression !== 'string') return false;
        this.inputNames ??= listNames(this.inputs);
        if (hasNameIn(this.inputNames, expression) || this.flow.variableNames.areIn(expression)) return true;
        return isTarget && hasNameIn((this.outputNames ??= listNames(this.outputs)), expression);
    }

    /** -1 for a name that the component doesn't have. */
    getInputIndex(inputName: string): number {
        const { inputs } = this;
        const position = inputs.findIndex(({ name }) => name === inputName);
        if (position < 0) return -1;
        this.inputIndexes ??= new Array<number>(inputs.length);
        return (this.inputIndexes[position] ??= this.flow.componentInputs.push({ component: this.component, input: inputs[position]! }) - 1);
    }
}

/** What a flow consists of for the engine, and the numbers of all that. */
export class FlowNumbers {
    /** In the order of the document, which is that of their numbers. */
    readonly components: readonly ComponentNumbers[];
    /** In the order of their numbers, which they get when they are first asked for. */
    readonly componentInputs: { component: Component; input: ComponentInput }[] = [];
    readonly widgetDataItems = new WidgetItems();
    readonly widgetActions = new WidgetItems();
    readonly project: ProjectScope;
    readonly variableNames: NumberedNames;
    private readonly byId = new Map<string, ComponentNumbers>();

    constructor(
        readonly flow: Flow,
        readonly index: number,
        readonly sharedWords: SharedWords
    ) {
        const project = getProject(flow);
        this.project = getProjectScope(project);
        this.variableNames = flow.variableNames;
        const components: ComponentNumbers[] = [];
        const add = (component: Component) => {
            if (getClassInfo(component).isFlowExecutableComponent === false) return;
            const numbers = new ComponentNumbers(this, component, components.length);
            components.push(numbers);
            this.byId.set(component.objID, numbers);
        };
        for (const component of readElements(flow.components)) {
            // Only widgets hold further components.
            if (component instanceof ActionComponent) add(component);
            else for (const object of visitObjects(component)) if (object instanceof Component) add(object);
        }
        this.components = components;
        for (const line of flow.connectionLines) {
            const source = line.disabled ? undefined : this.byId.get(line.source);
            if (source) source.lines = append(source.lines, { line, output: line.output, target: this.byId.get(line.target), input: line.input });
        }
    }

    find(component: QelObject): ComponentNumbers | undefined {
        return this.byId.get(component.objID);
    }

    /** The numbers of where the lines from an output lead. */
    findTargets({ lines }: ComponentNumbers, outputName: string, onMissing: (line: ConnectionLine) => void): readonly LineTarget[] {
        let targets: LineTarget[] | undefined;
        for (const { line, output, target, input } of lines ?? NONE) {
            if (output !== outputName) continue;
            const targetInputIndex = target?.getInputIndex(input) ?? -1;
            if (target && targetInputIndex >= 0) targets = append(targets, { targetComponentIndex: target.index, targetInputIndex });
            else onMissing(line);
        }
        return targets ?? NONE;
    }
}
