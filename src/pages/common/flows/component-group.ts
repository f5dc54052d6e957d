/*
 * Keeps a captioned frame around components of a flow without storing any place for it. The frame
 * is computed from wherever the members are drawn, so moving the group means shifting its members,
 * after which the frame follows. Members are held as ids and looked up at each use; those that
 * can't be found or don't stand directly in the flow are passed over. The class information at the
 * end connects this to loading, selecting, moving, copying and deleting.
 */
import { BoundingRectBuilder } from '../../../base/common/bounding-rect-builder.ts';
import { rectExpand } from '../../../base/common/geometry.ts';
import { type ClassInfo, makeClassInfo, type ObjectRect } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { Component } from '../components/component.ts';
import { getDrawnRect } from '../drawing/drawn-rect.ts';
import type { Flow } from './flow.ts';
import { getFlow } from './get-flow.ts';

const MARGIN = 20;
/**
 * The frame of a group without usable members, which would otherwise have no bounds to be drawn or
 * selected by.
 */
const EMPTY: ObjectRect = { left: 0, top: 0, width: 100, height: 100 };
/** How descriptions are set under components. */
const LINE_HEIGHT = 14;
/**
 * An estimate that spares measuring the text.
 */
const CHARACTER_WIDTH = 7;

/** A frame with a caption around components, which it names by their `objID`. */
export class ComponentGroup extends QelObject {
    /**
     * `declare` creates no field of its own, so a value already set under this name isn't
     * overwritten.
     */
    declare description: string;
    declare components: string[];

    get flow(): Flow | undefined {
        return getFlow(this);
    }

    /** The members that stand in the flow itself; others are left out. */
    get componentObjects(): Component[] {
        // Without a flow no component passes the test, and the list is empty.
        const { flow } = this;
        const { _objectsMap } = getProject(this);
        const members = this.components.map(id => _objectsMap.get(id) as Component | undefined);
        return members.filter(component => component !== undefined && flow?.isTopLevel(component)) as Component[];
    }

    get boundingRect(): ObjectRect {
        // No shift for anyone: the frame at rest.
        return this.getBoundingRect(() => undefined);
    }

    /** The frame while some of the members are on their way to another place. */
    getBoundingRect(shiftOf: (component: Component) => { x: number; y: number } | undefined): ObjectRect {
        const { componentObjects } = this;
        if (!componentObjects.length) return EMPTY;
        const withDescriptions = getProjectStore(this).uiStateStore?.showComponentDescriptions ?? false;
        const bounds = new BoundingRectBuilder();
        for (const component of componentObjects) {
            const { left, top, width, height } = getDrawnRect(component);
            const { x, y } = shiftOf(component) ?? { x: 0, y: 0 };
            // The description hangs below its component, so it adds to the height only.
            bounds.addRect({ left: left + x, top: top + y, width, height: height + (withDescriptions ? descriptionHeight(component, width) : 0) });
        }
        // Added once around the whole, after all members are joined.
        return rectExpand(bounds.getRect(), MARGIN);
    }

    /** Members keep places of their own: the group moves by moving them. */
    moveTo({ left, top }: Partial<ObjectRect>): void {
        // The frame is read once, before any member moves, since it changes with them. A side that
        // isn't given yields a distance of 0, and width and height are ignored.
        const { boundingRect, componentObjects } = this;
        const dx = (left ?? boundingRect.left) - boundingRect.left;
        const dy = (top ?? boundingRect.top) - boundingRect.top;
        // Leaves before an undo group is opened for nothing.
        if (dx === 0 && dy === 0) return;
        const store = getProjectStore(this);
        // One group for all updates. Members get the distance added to their own position, because
        // the frame also includes margin and descriptions.
        store.undoManager.inGroup(() => {
            for (const component of componentObjects)
                store.updateObject(component, { left: component.left + dx, top: component.top + dy });
        });
    }

    static override classInfo: ClassInfo<ComponentGroup> = makeClassInfo({
        defaultValue: { description: '', components: [] },
        properties: [
            { name: 'description', type: PropertyType.String, propertyGridGroup: 'general' },
            { name: 'components', type: PropertyType.JSON, hideInPropertyGrid: true }
        ],
        // Only what can be drawn can be mended or deleted.
        beforeLoadHook: (_group, json) => {
            // Changes the JSON in place, so that later code can rely on an array of strings:
            // `['a', 5]` becomes `['a']`, and anything but an array becomes empty.
            const { components, description } = json;
            json.components = Array.isArray(components) ? components.filter(id => typeof id === 'string') : [];
            if (typeof description !== 'string') json.description = '';
        },
        label: ({ description }) => description || 'Group',
        isSelectable: () => true,
        // Needs at least one group, and the first must be in a flow: that flow handles them all.
        objectsToClipboardData: groups => getFlow(groups[0]!)!.objectsToClipboardData(groups),
        isMoveable: () => true,
        getRect: group => group.boundingRect,
        // Only the position has an effect; the size follows from the members.
        setRect: (group, rect) => group.moveTo(rect),
        // It has gone already when its last member was deleted before it.
        deleteObjectFilterHook: group => getProject(group)._objectsMap.holds(group),
        // Replaces each id by what `ids` gives for it, in the same order.
        rewire: (group, ids) => {
            group.components = group.components.map(id => ids.component(id));
        }
    });
}
// Runs as the module is loaded, so the module must be imported before the class is looked up by
// name.
registerClass('ComponentGroup', ComponentGroup);

function descriptionHeight(component: Component, width: number): number {
    const { description } = component as { description?: string };
    // One line more than the text is estimated to fill: 25 characters at a width of 70, so 10 to a
    // line, take 3 lines and give 14 + 42 = 56. No description takes no room.
    return description ? LINE_HEIGHT + LINE_HEIGHT * Math.max(1, Math.ceil(description.length / (width / CHARACTER_WIDTH))) : 0;
}
