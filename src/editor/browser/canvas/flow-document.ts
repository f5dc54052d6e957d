import { rectContains, rectOverlap } from '../../../base/common/geometry.ts';
import { Component } from '../../../pages/common/components/component.ts';
import type { FlowDocumentLike } from '../../../pages/common/components/flow-context.ts';
import type { Point } from '../../../pages/common/drawing/transform.ts';
import { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { getLinesFrom } from '../../../pages/common/flows/line-ends.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { SelectWidget } from '../../../widgets/common/containers/select.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import { getParent, isProperAncestor, type QelNode } from '../../../project/common/model/object-tree.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { isStanding } from '../../../project/common/undo/refusals.ts';
import { isLVGLProject } from '../../../project/common/project/project-types.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import { type FlowObject, isFlowObject } from './flow-tab-state.ts';
import { getObjectFromPoint, type HitTestResult } from './hit-test.ts';
import { getObjectBoundingRect } from './object-rects.ts';

/** The end of a line at a component: the name is that of an output, or of an input. */
export interface Connector {
    component: Component;
    name: string;
}

/** The page or action on a canvas, as gestures see it. */
export class FlowDocument implements FlowDocumentLike {
    constructor(private readonly context: EditorFlowContext) {}

    get flow(): Flow {
        return this.context.flow;
    }

    get projectStore(): ProjectStore {
        return this.context.projectStore;
    }

    /** Objects of other pages, which user widgets show, don't count, nor what was deleted and has not gone from the canvas yet. */
    findObjectById(id: string): { object: FlowObject } | undefined {
        const object = this.projectStore.getObjectFromObjectId(id);
        return isFlowObject(object) && isStanding(object) && isProperAncestor(object, this.flow) ? { object } : undefined;
    }

    objectFromPoint(point: Point): HitTestResult | undefined {
        return getObjectFromPoint(this.context, point);
    }

    /** At any depth, in the order in which they are drawn. */
    get drawnComponents(): readonly Component[] {
        const components = [...visitObjects(this.flow.components)].filter(object => object instanceof Component);
        const isShown = (component: Component) => !component.isHiddenInEditorDeep && (component instanceof Widget || !this.context.frontFace);
        return components.filter(component => isShown(component) && !this.isInOtherBranch(component));
    }

    /** Of a select widget only one child can be seen. */
    private isInOtherBranch(component: Component): boolean {
        for (let child = component, around = child.componentAround; around; child = around, around = child.componentAround)
            if (around instanceof SelectWidget && around.widgets[around.getSelectedIndex(this.context)] !== child) return true;
        return false;
    }

    /**
     * What a band over the page selects: whole objects that stand side by side. Where it covers parts of several containers, those of the
     * one with the most win.
     */
    getObjectsInsideRect(rect: ObjectRect): readonly FlowObject[] {
        const groups = this.context.frontFace ? [] : this.flow.componentGroups;
        const bunches = new Map<QelNode | undefined, FlowObject[]>();
        let largest: FlowObject[] = [];
        for (const object of [...groups, ...this.drawnComponents]) {
            if (!rectContains(rect, getObjectBoundingRect(object))) continue;
            const place = this.getPlace(object);
            const bunch = bunches.get(place) ?? [];
            bunches.set(place, bunch);
            bunch.push(object);
            if (bunch.length > largest.length) largest = bunch;
        }
        return largest.length === 1 && this.isOutsideOfPage(largest[0]) ? [] : largest;
    }

    /** In LVGL projects the widgets of a page stand in its screen. */
    private getPlace(object: FlowObject): QelNode | undefined {
        const list = getParent(object);
        const screen = this.flow instanceof Page ? this.flow.lvglScreenWidget : undefined;
        return screen && list && getParent(list) === screen ? this.flow.components : list;
    }

    /** Such an LVGL widget can't be seen, and is found only by those who have selected it elsewhere. */
    isOutsideOfPage(object: FlowObject): boolean {
        return object instanceof Widget && isLVGLProject(object) && !rectOverlap(this.flow.rect, getObjectBoundingRect(object));
    }

    connectionExists(source: Connector, target: Connector): boolean {
        return getLinesFrom(source.component).some(
            line => line.output === source.name && line.target === target.component.objID && line.input === target.name
        );
    }

    connect(source: Connector, target: Connector): ConnectionLine {
        return this.projectStore.addObject(this.flow.connectionLines, this.newLine(source, target));
    }

    newLine(source: Connector, target: Connector): ConnectionLine {
        const ends = { source: source.component.objID, output: source.name, target: target.component.objID, input: target.name };
        return newObject(this.projectStore, ConnectionLine, ends);
    }
}
