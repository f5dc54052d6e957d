import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { Transform } from '../../../pages/common/drawing/transform.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import type { EditorState } from '../editors/editor-registry.ts';

/** How far the user is with a page or action: the part that is in view, and what is selected. */
export class FlowTabState implements EditorState {
    transform: Transform;
    selection: readonly QelObject[] = [];
    frontFace = false;

    constructor(readonly flow: Flow) {
        const { left, top, width, height } = flow.rect;
        this.transform = new Transform({ translate: { x: -(left + width / 2), y: -(top + height / 2) } });
        makeObservable(this, { transform: observableRef, selection: observableRef, frontFace: observable, selectedObjects: computed, selectObjects: action });
    }

    /** What was deleted meanwhile is selected no more. */
    get selectedObjects(): readonly QelObject[] {
        return this.selection;
    }

    selectObjects(objects: readonly QelNode[]): void {
        this.selection = objects.filter(object => object instanceof QelObject);
    }

    selectObjectsAndEnsureVisible(objects: readonly QelNode[]): void {
        this.selectObjects(objects);
    }
}
