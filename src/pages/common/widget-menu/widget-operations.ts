import { BoundingRectBuilder } from '../../../base/common/bounding-rect-builder.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import type { JsonObject, ObjectRect } from '../../../project/common/model/class-info.ts';
import { findClass } from '../../../project/common/model/class-registry.ts';
import { getClassInfo, getParentNotObservable } from '../../../project/common/model/object-tree.ts';
import type { QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { replaceObjects } from '../../../project/common/undo/commands.ts';
import { setValues } from '../../../project/common/undo/update-command.ts';
import { getClassFromType } from '../components/component-class.ts';
import { getFlow } from '../flows/get-flow.ts';
import type { Page } from '../pages/page.ts';
import type { Widget } from '../widgets/widget.ts';

/* What users do with selected widgets that stand side by side. Each operation answers the widget that it has made. */

export function getBoundingRect(widgets: readonly Widget[]): ObjectRect {
    const bounds = new BoundingRectBuilder();
    for (const widget of widgets) bounds.addRect(widget);
    return bounds.getRect();
}

/** Makes the places of the widgets relative to the corner of the rectangle. */
export function repositionWidgets(store: ProjectStore, widgets: readonly Widget[], { left, top }: ObjectRect): void {
    for (const widget of widgets) store.updateObject<Widget>(widget, { left: widget.left - left, top: widget.top - top });
}

/** Copies of the widgets, relative to the rectangle that holds them. */
export function createWidgets(widgets: readonly Widget[]): { boundingRect: ObjectRect; widgets: JsonObject[] } {
    const boundingRect = getBoundingRect(widgets);
    const { left, top } = boundingRect;
    const copies = inOrder(widgets).map(widget => ({ ...objectToJS(widget), left: widget.left - left, top: widget.top - top }));
    return { boundingRect, widgets: copies };
}

export function putInSelect(widget: Widget): Widget {
    return wrap([widget], rect => {
        const select = newHolder(getProjectStore(widget), 'Select', rect);
        return { outermost: select, holder: select };
    });
}

export function putInContainer(widgets: readonly Widget[]): Widget {
    return wrap(widgets, rect => {
        const container = newHolder(getProjectStore(widgets[0]!), 'Container', rect);
        return { outermost: container, holder: container };
    });
}

export function putInList(widgets: readonly Widget[]): Widget {
    const store = getProjectStore(widgets[0]!);
    return wrap(widgets, rect => {
        const list = newHolder(store, 'List', rect);
        const holder = newHolder(store, 'Container', { ...rect, left: 0, top: 0 });
        setValues(list, { itemWidget: holder });
        return { outermost: list, holder };
    });
}

/** Makes a user widget of the widgets and shows it in their place. */
export function createUserWidgetPage(widgets: readonly Widget[], name: string): Widget {
    const store = getProjectStore(widgets[0]!);
    const { boundingRect, widgets: components } = createWidgets(widgets);
    const { width, height } = boundingRect;
    const page = newObject(store, findClass('Page') as QelObjectClass<Page>, {
        name,
        left: 0,
        top: 0,
        width,
        height,
        components,
        isUsedAsUserWidget: true
    });
    store.addObject(store.project!.userWidgets, page);
    return replaceWithUserWidgetPage(widgets, name);
}

/** Shows the user widget of that name, whether it is there already or not, in the place of the widgets. */
export function replaceWithUserWidgetPage(widgets: readonly Widget[], name: string): Widget {
    const userWidget = newWidget(getProjectStore(widgets[0]!), 'UserWidgetWidget', { ...getBoundingRect(widgets), userWidgetPageName: name });
    return getProjectStore(widgets[0]!).undoManager.inGroup(() => {
        // The widgets are gone for good, and with them what refers to them.
        for (const widget of widgets) getClassInfo(widget).deleteObjectRefHook?.(widget);
        return replaceObjects(inOrder(widgets), userWidget);
    });
}

/** Resizes the widget, and what it holds in proportion. */
export function resizeWidget(widget: Widget, width: number, height: number): void {
    const store = getProjectStore(widget);
    const [fx, fy] = [width / (widget.width || width), height / (widget.height || height)];
    const resizeChildren = (parent: Widget) => {
        for (const child of childrenOf(parent)) {
            const scaled = { left: child.left * fx, top: child.top * fy, width: child.width * fx, height: child.height * fy };
            const values = Object.fromEntries(Object.entries(scaled).map(([name, value]) => [name, Math.floor(value)]));
            store.updateObject<Widget>(child, values);
            resizeChildren(child);
        }
    };
    store.undoManager.inGroup(() => {
        store.updateObject<Widget>(widget, { width, height });
        resizeChildren(widget);
    });
}

type Values = { [name: string]: unknown };

function newWidget(store: ProjectStore, type: string, values: Values): Widget {
    return newObject(store, getClassFromType(store, type) as QelObjectClass<Widget>, { ...values, type });
}

/** A widget with a list for others. */
type Holder = Widget & { widgets: Widget[] };

const newHolder = (store: ProjectStore, type: string, rect: ObjectRect): Holder => newWidget(store, type, { ...rect }) as Holder;

/** Puts the widgets into a new one that takes their place, in one undo step. They keep their order, which says what covers what. */
function wrap(widgets: readonly Widget[], make: (rect: ObjectRect) => { outermost: Widget; holder: Holder }): Widget {
    const rect = getBoundingRect(widgets);
    const { outermost, holder } = make(rect);
    const moved = inOrder(widgets);
    const store = getProjectStore(moved[0]!);
    return store.undoManager.inGroup(() => {
        holder.widgets.push(...moved);
        replaceObjects(moved, outermost, holder.widgets);
        repositionWidgets(store, moved, rect);
        takePlaceInGroups(outermost, moved);
        return outermost;
    });
}

/** A group frames what stands in the flow itself: now the new widget, with the others in it. */
function takePlaceInGroups(outermost: Widget, moved: readonly Widget[]): void {
    const ids = new Set(moved.map(({ objID }) => objID));
    for (const group of getFlow(outermost)?.componentGroups ?? []) {
        const others = group.components.filter(id => !ids.has(id));
        if (others.length === group.components.length) continue;
        getProjectStore(group).updateObject(group, { components: [...others, outermost.objID] });
    }
}

function inOrder(widgets: readonly Widget[]): Widget[] {
    const parent = getParentNotObservable(widgets[0]!);
    const chosen = new Set(widgets);
    return Array.isArray(parent) ? (parent as Widget[]).filter(widget => chosen.has(widget)) : [...widgets];
}

function childrenOf(widget: Widget): readonly Widget[] {
    const { childWidgets } = getClassInfo(widget);
    return childWidgets ? (widget as unknown as Record<string, Widget[]>)[childWidgets]! : [];
}
