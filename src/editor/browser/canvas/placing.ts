import { makeObservable, observableRef, runInAction } from 'mobx';
import type { Component } from '../../../pages/common/components/component.ts';
import type { Point } from '../../../pages/common/drawing/transform.ts';
import { findComponentPlace } from '../../../pages/common/flows/component-place.ts';
import { setParent } from '../../../project/common/model/object-tree.ts';
import { addComponent, moveNewComponent } from './add-component.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import { getObjectBoundingRect } from './object-rects.ts';
import { SnapLines } from './snapping/snap-lines.ts';

interface PlacingPointer {
    clientX: number;
    clientY: number;
    shiftKey: boolean;
}

/** A component from the palette that follows the pointer over a canvas, until it is put down or carried away. */
export class ComponentPlacing {
    snapLines: SnapLines | undefined = undefined;
    #pointer: Point = { x: 0, y: 0 };

    constructor(private readonly context: EditorFlowContext) {
        makeObservable(this, { snapLines: observableRef });
    }

    canTake(component: Component): boolean {
        return findComponentPlace(this.context.flow, component) !== undefined;
    }

    /** The component comes under the pointer, and snaps to what is there unless Shift is held. */
    over(component: Component, { clientX, clientY, shiftKey }: PlacingPointer): void {
        const { viewState, flow } = this.context;
        const place = findComponentPlace(flow, component)!;
        if (viewState.dragComponent !== component) this.#begin(component, place);
        this.snapLines!.setEnabled(!shiftKey);
        const { x, y } = (this.#pointer = viewState.transform.clientToPagePoint({ x: clientX, y: clientY }));
        const { width, height } = getObjectBoundingRect(component);
        const { left, top } = this.snapLines!.dragSnap({ left: x - width / 2, top: y - height / 2, width, height });
        runInAction(() => moveNewComponent(component, place, { x: left, y: top }));
    }

    /** It goes into what holds widgets under the pointer, such as a panel. One undo step. */
    drop(): void {
        const { viewState, element, document } = this.context;
        const component = viewState.dragComponent;
        if (!component) return;
        const under = document.objectFromPoint(this.#pointer)?.object;
        runInAction(() => {
            this.#end();
            addComponent(this.context, component, component.absolutePositionPoint, under);
        });
        element?.focus();
    }

    leave(): void {
        if (this.context.viewState.dragComponent) runInAction(() => this.#end());
    }

    #begin(component: Component, place: Component[]): void {
        const { viewState } = this.context;
        // It is drawn as a part of the flow, though it isn't one yet.
        setParent(component, place);
        runInAction(() => {
            viewState.deselectAllObjects();
            viewState.setDragComponent(component);
            this.snapLines = new SnapLines();
            this.snapLines.find(this.context);
        });
    }

    #end(): void {
        this.context.viewState.setDragComponent(undefined);
        this.snapLines = undefined;
    }
}
