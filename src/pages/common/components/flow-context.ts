import type { Point } from '../../../base/common/geometry.ts';
import type { DataContext } from '../../../flow/common/data-context.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { Component } from './component.ts';

/** The style of a page element, by the names that the document object model uses. */
export type ElementStyle = Record<string, string | number | undefined>;

/**
 * All that a view works with which draws a page, a flow or a component: in the editor, in a running project, and where two
 * versions are compared. Each of these makes its own; what draws knows this contract alone.
 */
export interface FlowContext {
    readonly projectStore: ProjectStore;
    readonly containerId: string;
    /** The page or action that is shown. */
    readonly flow: QelObject;
    readonly document?: FlowDocumentLike;
    readonly viewState: ViewStateLike;
    /** Present while a running flow is shown. */
    readonly flowState?: FlowStateLike;
    /** The project runs, though what is shown may belong to no flow that does. */
    readonly isRuntimeActive?: boolean;
    /** The debugger holds the running project. */
    readonly isDebuggerPaused?: boolean;
    /** The running project writes from right to left. */
    readonly isRTL?: boolean;
    /** The widgets of a page are shown as its device shows them, without its program. */
    readonly frontFace: boolean;
    /** Where the timeline of the page stands while it is being edited, in seconds. */
    readonly timelinePosition?: number;
    readonly dataContext: DataContext;
    readonly editorOptions: { center?: { x: number; y: number }; disableUpdateComponentGeometry?: boolean };
    /** The pages and user widgets around what is being drawn, from the outermost on: what contains itself is drawn once. */
    readonly enclosingPages: readonly QelObject[];
    overrideDataContext(overrides: Record<string, unknown> | undefined): FlowContext;
    /** The same view inside the flow that a component has started, such as the page of a user widget. */
    overrideFlowState(component: Component): FlowContext;
    /** The same view inside another page. */
    enterPage(page: QelObject): FlowContext;
}

export interface FlowDocumentLike {
    findObjectById(id: string): { readonly object: QelObject } | undefined;
}

export interface ViewStateLike {
    readonly transform: { readonly scale: number; readonly translate: Point; pageToOffsetRect(rect: ObjectRect): ObjectRect };
    /** How far the selection has been dragged; the project follows when it is let go. */
    readonly dragOffset?: Point | undefined;
    /** The component that is being dragged in and belongs to no flow yet. */
    readonly dragComponent?: Component | undefined;
    isObjectIdSelected(id: string): boolean;
}

/** What views ask of a flow that runs. */
export interface FlowStateLike {
    readonly flow: QelObject;
    /** The component that has started the flow, such as a user widget, and the flow in which it stands. */
    readonly component?: Component | undefined;
    readonly parentFlowState?: FlowStateLike | undefined;
    readonly timelinePosition: number;
    readonly isRunning: boolean;
    getComponentState(component: Component): { executionState?: unknown; asyncState?: boolean } | undefined;
    getInputValue(component: Component, inputName: string): unknown;
    /** The name of the bitmap that flows know by its number, counted from 1. */
    getBitmapName(number: number): string | undefined;
    /** The value of an expression property, followed as it changes. */
    evalProperty(flowContext: FlowContext, object: QelObject, propertyName: string): { value: unknown; valueType: string } | undefined;
    /** Lets a widget write into an assignable property. Answers false for a value that can't be of the type that the place has. */
    assignProperty(flowContext: FlowContext, component: Component, propertyName: string, value: unknown): boolean;
    executeWidgetAction(flowContext: FlowContext, widget: Component, eventName: string, value: unknown, valueType: string): void;
}
