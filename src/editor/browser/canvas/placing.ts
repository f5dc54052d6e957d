import { makeObservable, observableRef, runInAction } from 'mobx';
import type { Component } from '../../../pages/common/components/component.ts';
import type { Point } from '../../../pages/common/drawing/transform.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { setValues } from '../../../project/common/undo/update-command.ts';
import { allowChanges } from '../../../project/common/model/guarded-changes.ts';
import { setParent } from '../../../project/common/model/object-tree.ts';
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

    constructor(private readonly context: EditorFlowContext) {
        makeObservable(this, { snapLines: observableRef });
    }

    /** Actions have no place for widgets. */
    canTake(component: Component): boolean {
        return this.context.flow instanceof Page || !(component instanceof Widget);
    }

    /** The component comes under the pointer, and snaps to what is there unless Shift is held. */
    over(component: Component, { clientX, clientY, shiftKey }: PlacingPointer): void {
        const { viewState, flow } = this.context;
        if (viewState.dragComponent !== component) this.#begin(component);
        this.snapLines!.setEnabled(!shiftKey);
        const { x, y } = viewState.transform.clientToPagePoint({ x: clientX, y: clientY });
        const { width, height } = getObjectBoundingRect(component);
        const { left, top } = this.snapLines!.dragSnap({ left: x - width / 2, top: y - height / 2, width, height });
        const origin = component instanceof Widget ? flow.rect : { left: 0, top: 0 };
        this.#put(component, { x: left - origin.left, y: top - origin.top });
    }

    /** One undo step. */
    drop(): void {
        const { projectStore, flow, viewState, element } = this.context;
        const component = viewState.dragComponent;
        if (!component) return;
        runInAction(() => {
            this.#end();
            projectStore.addObject(flow.components, component);
            viewState.selectObjects([component]);
        });
        element?.focus();
    }

    leave(): void {
        if (this.context.viewState.dragComponent) runInAction(() => this.#end());
    }

    #begin(component: Component): void {
        const { viewState, flow } = this.context;
        // It is drawn as a part of the flow, though it isn't one yet.
        setParent(component, flow.components);
        runInAction(() => {
            viewState.deselectAllObjects();
            viewState.setDragComponent(component);
            this.snapLines = new SnapLines();
            this.snapLines.find(this.context);
        });
    }

    #put(component: Component, { x, y }: Point): void {
        runInAction(() => allowChanges(() => setValues(component, { left: Math.round(x), top: Math.round(y) })));
    }

    #end(): void {
        this.context.viewState.setDragComponent(undefined);
        this.snapLines = undefined;
    }
}
