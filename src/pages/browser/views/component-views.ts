import type { ComponentType, ReactNode } from 'react';
import type { Component } from '../../common/components/component.ts';
import type { FlowContext } from '../../common/components/flow-context.ts';

export interface ComponentViewProps<T extends Component> {
    component: T;
    flowContext: FlowContext;
    width: number;
    height: number;
    /** What the view of the base class draws; connectors, for widgets. A view puts it last, or leaves it out. */
    children: ReactNode;
}

export type ComponentView<T extends Component> = ComponentType<ComponentViewProps<T>>;

const views = new Map<object, ComponentView<any>>();

/** Tells how components of the class, and of its subclasses without a view of their own, are drawn. */
export function registerView<T extends Component>(componentClass: abstract new () => T, view: ComponentView<T>): void {
    views.set(componentClass, view);
}

/** The views from the class itself up to its bases. */
export function viewsOf(component: Component): ComponentView<Component>[] {
    const found: ComponentView<Component>[] = [];
    for (let type: object | null = component.constructor; type; type = Object.getPrototypeOf(type)) {
        const view = views.get(type);
        if (view) found.push(view);
    }
    return found;
}
