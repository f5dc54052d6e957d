/*
 * Rewrites the JSON of a widget in place before the widget is loaded from it. Old action and
 * output properties become entries of eventHandlers, types that begin with "Local." become user
 * widgets with a layout, and style names become style objects. The widget itself serves to look up
 * the events and properties of its class. Missing styles come last, so they fill just what neither
 * the file nor the earlier steps have set.
 */
import { wireSourceChanged } from '../../../project/common/file/create-object.ts';
import { isJsonObject } from '../../../project/common/file/object-loader.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import type { JsonObject } from '../../../project/common/model/class-info.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { Widget } from './widget.ts';
import { getWidgetEvents, type WidgetEvents } from './widget-events.ts';
import { migrateStyleProperty } from './widget-properties.ts';

/** Brings the JSON of an older widget up to date. */
export function convertOldWidget(widget: Widget, json: JsonObject, project: Project | undefined): void {
    // The list has to be there first, since turnIntoHandlers searches it and pushes into it.
    json.eventHandlers ??= [];
    turnIntoHandlers(widget, json);
    // For example, "Local.Gauge" becomes the type "UserWidgetWidget" with the layout "Gauge".
    if (typeof json.type === 'string' && json.type.startsWith('Local.')) {
        json.layout = json.type.slice('Local.'.length);
        json.type = 'UserWidgetWidget';
    }
    convertStyle(json);
    if (project && !project.projectTypeTraits.isDashboard && !project.projectTypeTraits.isLVGL) addMissingStyles(widget, json);
}

/** Events were once properties of their own, and outputs had the names of these. */
function turnIntoHandlers(widget: Widget, json: JsonObject): void {
    if (json.action === undefined && !json.asOutputProperties?.length) return;
    const events = eventsOf(widget);
    const findEvent = (oldName: string) => Object.keys(events).find(name => events[name]!.oldName === oldName);
    const handlers: JsonObject[] = json.eventHandlers;

    const eventOfAction = findEvent('action');
    if (json.action && eventOfAction) {
        const action: unknown = takeKey(json, 'action');
        const isSame = (handler: JsonObject) =>
            handler.eventName === eventOfAction && handler.handlerType === 'action' && handler.action === action;
        if (!handlers.some(isSame)) handlers.push({ eventName: eventOfAction, handlerType: 'action', action });
    }
    // What has no event stays as it was read.
    if (!Object.keys(events).length || !json.asOutputProperties) return;
    for (const oldName of takeKey(json, 'asOutputProperties') as string[]) {
        const eventName = findEvent(oldName);
        // A name without an event, or an event that already has a flow handler, adds nothing. With
        // CLICKED_EVENT, the output "action" becomes a flow handler for CLICKED.
        if (!eventName || handlers.some(handler => handler.eventName === eventName && handler.handlerType === 'flow')) continue;
        handlers.push({ eventName, handlerType: 'flow' });
        wireSourceChanged(widget, oldName, eventName);
    }
}

/**
 * A failure is logged and counts as no events, so the conversion goes on and the old action and
 * outputs stay in the JSON.
 */
function eventsOf(widget: Widget): WidgetEvents {
    try {
        return getWidgetEvents(widget);
    } catch (error) {
        console.error(error);
        return {};
    }
}

function convertStyle(json: JsonObject): void {
    migrateStyleProperty(json, 'style');
    if (isJsonObject(json.style) && typeof json.style.padding === 'number') delete json.style.padding;
    if ('activeStyle' in json) delete json.activeStyle;
    const className: unknown = 'className' in json ? takeKey(json, 'className') : undefined;
    // A class name wins over whatever style was converted above: the object is replaced, not
    // merged.
    if (className) json.style = { useStyle: className };
}

/** A device needs all values of a style. The style that has them is called "default". */
function addMissingStyles(widget: Widget, json: JsonObject): void {
    for (const { name, typeClass, isOptional } of getClassInfo(widget).properties)
        if (typeClass === 'Style' && !isOptional) json[name] ||= { useStyle: 'default' };
}
