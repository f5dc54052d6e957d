import type { ExpressionScope, ProjectScope, TypedName } from '../../../flow/common/expression/expression-scope.ts';
import { getProjectScope } from '../../../flow/common/expression/project-scope.ts';
import { Component } from '../../../pages/common/components/component.ts';
import type { ComponentInput } from '../../../pages/common/components/connectors.ts';
import type { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';

export interface WidgetItem {
    widget: Component;
    /** Nothing serves the item until its component has been written. */
    isServed: boolean;
    componentIndex: number;
    /** The place of the property or output; for an event that calls an action, the index of the action's flow. */
    position: number;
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

/** What a flow consists of for the engine, and the numbers of all that. */
export class FlowNumbers {
    /** In the order of the document, which is that of their numbers. */
    readonly components: readonly Component[];
    /** In the order of their numbers, which they get when they are first asked for. */
    readonly componentInputs: { component: Component; input: ComponentInput }[] = [];
    readonly widgetDataItems = new WidgetItems();
    readonly widgetActions = new WidgetItems();
    private readonly componentIndexes: ReadonlyMap<Component, number>;
    private readonly componentsById: ReadonlyMap<string, Component>;
    private readonly inputIndexes = new NameIndexes();
    private readonly scopes = new Map<Component, ExpressionScope>();
    private readonly project: ProjectScope;
    private readonly variables: readonly TypedName[];
    /** Those that carry values, by the ids of the components that they leave. */
    private readonly lines = new Map<string, ConnectionLine[]>();

    constructor(
        readonly flow: Flow,
        readonly index: number
    ) {
        this.project = getProjectScope(getProject(flow));
        this.variables = flow.userPropertiesAndLocalVariables;
        const isPart = (object: object): object is Component =>
            object instanceof Component && getClassInfo(object).isFlowExecutableComponent !== false;
        this.components = [...visitObjects(flow)].filter(isPart);
        this.componentIndexes = new Map(this.components.map((component, position) => [component, position]));
        this.componentsById = new Map(this.components.map(component => [component.objID, component]));
        for (const line of flow.connectionLines) {
            if (line.disabled) continue;
            const lines = this.lines.get(line.source);
            if (lines) lines.push(line);
            else this.lines.set(line.source, [line]);
        }
    }

    getComponentIndex(component: Component): number {
        return this.componentIndexes.get(component) ?? -1;
    }

    /** What the expressions of a component can name. Components work their connectors out anew each time, so they are asked once. */
    getScope(component: Component): ExpressionScope {
        let scope = this.scopes.get(component);
        if (!scope) {
            const { inputs, outputs } = component;
            scope = { project: this.project, component, inputs, outputs, localVariables: this.variables };
            this.scopes.set(component, scope);
        }
        return scope;
    }

    /** -1 for a name that the component doesn't have. */
    getInputIndex(component: Component, inputName: string): number {
        return this.inputIndexes.getOrMake(component, inputName, () => {
            const input = (this.getScope(component).inputs as readonly ComponentInput[]).find(({ name }) => name === inputName);
            return input ? this.componentInputs.push({ component, input }) - 1 : -1;
        });
    }

    /** The lines that carry what leaves the output, with the numbers of where they lead; those are -1 where that is missing. */
    findLines(component: Component, outputName: string): { line: ConnectionLine; targetComponentIndex: number; targetInputIndex: number }[] {
        const lines = this.lines.get(component.objID)?.filter(({ output }) => output === outputName) ?? [];
        return lines.map(line => {
            const target = this.componentsById.get(line.target);
            return {
                line,
                targetComponentIndex: target ? this.getComponentIndex(target) : -1,
                targetInputIndex: target ? this.getInputIndex(target, line.input) : -1
            };
        });
    }
}
