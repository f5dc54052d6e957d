/*
 * Combines the tab's selection with the passing state of the pointer into what is selected,
 * highlighted or moved on a canvas. The selection itself stays in the tab state, to which the
 * selecting methods write, while the drag offset, the hovered hit and the component being dragged
 * in are observables of this class from which computed values follow. For a move, the selection is
 * first reduced to the objects that have to move themselves, and these then get one common step.
 */
import { action, computed, makeObservable, observableRef } from 'mobx';
import { BoundingRectBuilder } from '../../../../base/common/bounding-rect-builder.ts';
import { Component } from '../../../../pages/common/components/component.ts';
import type { ViewStateLike } from '../../../../pages/common/components/flow-context.ts';
import type { Point, Transform } from '../../../../pages/common/drawing/transform.ts';
import { ComponentGroup } from '../../../../pages/common/flows/component-group.ts';
import { ConnectionLine } from '../../../../pages/common/flows/connection-line.ts';
import { getLinesFrom, getLinesTo } from '../../../../pages/common/flows/line-ends.ts';
import type { ResizeHandler } from '../../../../pages/common/widgets/resize-handlers.ts';
import { getWidgetParent, isRepeated } from '../../../../pages/common/widgets/widget-parent.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import { getClassInfo, getId, getParent, type QelNode } from '../../../../project/common/model/object-tree.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import type { FlowObject, FlowTabState } from '../flow-tab-state.ts';
import type { HitTestResult } from '../hit-test.ts';

export type MoveDirection = 'left' | 'up' | 'right' | 'down' | 'home-x' | 'end-x' | 'home-y' | 'end-y';

/** What concerns the view of an edited flow rather than the project. */
export class ViewState implements ViewStateLike {
    /**
     * Undefined means that nothing is dragged; an offset of zero still counts as dragging.
     */
    dragOffset: Point | undefined = undefined;
    /** While no gesture runs: what is under the pointer. */
    hoveredConnectionLines: HitTestResult | undefined = undefined;
    /** The component that is on its way from the palette; it belongs to no flow yet. */
    dragComponent: Component | undefined = undefined;

    constructor(private readonly tabState: FlowTabState) {
        // The observables are compared and tracked by reference, so a new offset or hit has to be
        // assigned as a whole; changing x or y inside the present one would notify nobody. The
        // type argument is there because selectedIds is private.
        makeObservable<this, 'selectedIds'>(this, {
            dragOffset: observableRef,
            hoveredConnectionLines: observableRef,
            dragComponent: observableRef,
            isDragging: computed,
            selectedObjects: computed,
            selectedIds: computed,
            highlightedLines: computed,
            setDragOffset: action,
            setHovered: action,
            setDragComponent: action
        });
    }

    get transform(): Transform {
        return this.tabState.transform;
    }

    get isDragging(): boolean {
        return this.dragOffset !== undefined;
    }

    /**
     * A component from the palette stands in for the whole selection while it is dragged, so
     * highlighting, resizing and moving see it without the tab state being changed.
     */
    get selectedObjects(): readonly FlowObject[] {
        return this.dragComponent ? [this.dragComponent] : this.tabState.selectedObjects;
    }

    private get selectedIds(): ReadonlySet<string> {
        return new Set(this.selectedObjects.map(getId));
    }

    /** While none is selected, those of the connector under the pointer, or the line there. */
    get highlightedLines(): readonly ConnectionLine[] {
        // Selected lines win over hovered ones. Without either, the empty result of the filter is
        // returned.
        const selected = this.selectedObjects.filter(object => object instanceof ConnectionLine);
        if (selected.length || !this.hoveredConnectionLines) return selected;
        const { object, connectionInput, connectionOutput } = this.hoveredConnectionLines;
        // A hovered line is its own answer. For a component the connector decides, with an input
        // taking precedence over an output, and a component hit away from its connectors
        // highlights nothing.
        if (object instanceof ConnectionLine) return [object];
        if (!(object instanceof Component)) return [];
        if (connectionInput) return getLinesTo(object).filter(({ input }) => input === connectionInput);
        return connectionOutput ? getLinesFrom(object).filter(({ output }) => output === connectionOutput) : [];
    }

    isObjectIdSelected(id: string): boolean {
        return this.selectedIds.has(id);
    }

    isObjectSelected(object: FlowObject): boolean {
        return this.isObjectIdSelected(getId(object));
    }

    selectObject(object: FlowObject): void {
        // The check keeps an object from being listed twice. It compares ids, whereas
        // deselectObject compares the objects themselves.
        if (!this.isObjectSelected(object)) this.selectObjects([...this.selectedObjects, object]);
    }

    deselectObject(object: FlowObject): void {
        this.tabState.selectObjects(this.selectedObjects.filter(other => other !== object));
    }

    /** Without those that may not be selected, such as locked widgets. */
    selectObjects(objects: readonly FlowObject[]): void {
        this.tabState.selectObjects(objects.filter(isSelectable));
    }

    deselectAllObjects(): void {
        this.tabState.selectObjects([]);
    }

    setDragOffset(offset: Point | undefined): void {
        this.dragOffset = offset;
    }

    setHovered(hit: HitTestResult | undefined): void {
        const hovered = this.hoveredConnectionLines;
        // Two hits with the same three values count as equal even if they are separate objects.
        // Without this comparison, each pointer move that brings a new hit object would set off
        // the observers again. Undefined on both sides is equal too.
        const isSame =
            hovered?.object === hit?.object && hovered?.connectionInput === hit?.connectionInput && hovered?.connectionOutput === hit?.connectionOutput;
        if (!isSame) this.hoveredConnectionLines = hit;
    }

    setDragComponent(component: Component | undefined): void {
        this.dragComponent = component;
    }

    /** Only a single object can be resized. */
    getResizeHandlers(): readonly ResizeHandler[] {
        const [object, ...others] = this.selectedObjects;
        // With nothing selected, with several objects, or with a class that defines no handlers,
        // the result is an empty list.
        return object && !others.length ? (getClassInfo(object).getResizeHandlers?.(object) ?? []) : [];
    }

    /** By one unit, or to an edge of what is around the selected components. One undo step. */
    moveSelection(direction: MoveDirection): void {
        // The cast holds because getMoveable starts from components here and otherwise climbs to
        // the parents that repeat them.
        const components = getMoveable(this.selectedObjects.filter(object => object instanceof Component)) as Component[];
        const [first] = components;
        if (!first) return;
        const bounds = new BoundingRectBuilder();
        for (const { rect } of components) bounds.addRect(rect);
        const parent = getWidgetParent(first);
        // The edges of a parent make sense only if the components share it. Otherwise the
        // rectangle is undefined, getStep gives zero for the home and end directions, and the
        // method returns before an undo group is opened.
        const parentRect = components.every(component => getWidgetParent(component) === parent) ? parent?.rect : undefined;
        const { x, y } = getStep(direction, bounds.getRect(), parentRect);
        if (x === 0 && y === 0) return;
        // The same step goes to each component, so their distances from one another stay as they
        // are.
        getProjectStore(first).undoManager.inGroup(() => {
            for (const component of components) component.moveBy({ x, y });
        });
    }
}

/**
 * A class that doesn't say whether its objects are selectable counts as not selectable.
 */
export const isSelectable = (object: FlowObject): boolean => getClassInfo(object).isSelectable?.(object) ?? false;

/** What moves with the pointer or by key when these objects are selected, each once. What a list repeats takes the list along. */
export function getMoveable(objects: readonly FlowObject[]): FlowObject[] {
    const movers = objects.map(object => {
        // Climbs until the object is no longer repeated, since a repeated widget has no place of
        // its own to move to.
        while (isRepeated(object)) object = getParent(object) as FlowObject;
        return object;
    });
    // Two widgets of one list climb to the same object, which the set reduces to one. What can't
    // move is removed before withoutCarried runs, so a fixed container doesn't keep its selected
    // children from moving on their own.
    return withoutCarried([...new Set(movers)].filter(object => getClassInfo(object).isMoveable?.(object)));
}

/** What stands in another moving object, or belongs to a moving group, goes with that. */
function withoutCarried(objects: FlowObject[]): FlowObject[] {
    const moving = new Set<QelNode>(objects);
    // Members of a group are looked up through the group, apart from the walk up the tree below.
    const members = new Set<FlowObject>(objects.flatMap(object => (object instanceof ComponentGroup ? object.componentObjects : [])));
    const isCarried = (object: FlowObject) => {
        if (members.has(object)) return true;
        // The walk starts at the parent because the object itself is in the set. An ancestor that
        // moves carries a component along, but an object of another kind stays in the list and has
        // to be moved itself.
        for (let node = getParent(object); node; node = getParent(node)) if (moving.has(node)) return object instanceof Component;
        return false;
    };
    return objects.filter(object => !isCarried(object));
}

function getStep(direction: MoveDirection, { left, top, width, height }: ObjectRect, parent: ObjectRect | undefined): Point {
    // Rectangles count from the parent's corner, so home undoes the selection's own offset. In a
    // parent 300 wide, a selection at left 20 with width 50 gets -20 for home-x and 300 - 50 - 20
    // = 230 for end-x.
    const steps: Record<MoveDirection, Point> = {
        left: { x: -1, y: 0 },
        up: { x: 0, y: -1 },
        right: { x: 1, y: 0 },
        down: { x: 0, y: 1 },
        'home-x': { x: parent ? -left : 0, y: 0 },
        'end-x': { x: parent ? parent.width - width - left : 0, y: 0 },
        'home-y': { x: 0, y: parent ? -top : 0 },
        'end-y': { x: 0, y: parent ? parent.height - height - top : 0 }
    };
    return steps[direction];
}
