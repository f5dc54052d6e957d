import { Component } from '../../../pages/common/components/component.ts';
import type { ComponentInput } from '../../../pages/common/components/connectors.ts';
import type { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';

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
    private readonly lines = new Map<string, ConnectionLine[]>();

    constructor(
        readonly flow: Flow,
        readonly index: number
    ) {
        const isPart = (object: object): object is Component =>
            object instanceof Component && getClassInfo(object).isFlowExecutableComponent !== false;
        this.components = [...visitObjects(flow)].filter(isPart);
        this.componentIndexes = new Map(this.components.map((component, position) => [component, position]));
        this.componentsById = new Map(this.components.map(component => [component.objID, component]));
        for (const line of flow.connectionLines) {
            if (line.disabled) continue;
            const key = `${line.source}\n${line.output}`;
            const lines = this.lines.get(key);
            if (lines) lines.push(line);
            else this.lines.set(key, [line]);
        }
    }

    getComponentIndex(component: Component): number {
        return this.componentIndexes.get(component) ?? -1;
    }

    /** -1 for a name that the component doesn't have. */
    getInputIndex(component: Component, inputName: string): number {
        return this.inputIndexes.getOrMake(component, inputName, () => {
            const input = component.inputs.find(({ name }) => name === inputName);
            return input ? this.componentInputs.push({ component, input }) - 1 : -1;
        });
    }

    /** The lines that carry what leaves the output, with the numbers of where they lead; those are -1 where that is missing. */
    findLines(component: Component, outputName: string): { line: ConnectionLine; targetComponentIndex: number; targetInputIndex: number }[] {
        return (this.lines.get(`${component.objID}\n${outputName}`) ?? []).map(line => {
            const target = this.componentsById.get(line.target);
            return {
                line,
                targetComponentIndex: target ? this.getComponentIndex(target) : -1,
                targetInputIndex: target ? this.getInputIndex(target, line.input) : -1
            };
        });
    }
}
