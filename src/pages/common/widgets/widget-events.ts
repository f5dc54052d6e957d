import { CLICK_EVENT_STRUCT_NAME } from '../../../flow/common/types/system-structures.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { isQelGuiLiteProject } from '../../../project/common/project/project-types.ts';
import type { EventHandler } from './event-handler.ts';
import type { Widget } from './widget.ts';
import type { Hook } from '../../../project/common/model/class-info.ts';

declare module '../../../project/common/model/class-info.ts' {
    interface ClassInfo<T> {
        widgetEvents?: WidgetEvents | Hook<[widget: T], WidgetEvents>;
        /** The type of an event's value, where it depends on the widget. */
        overrideEventParamExpressionType?(widget: T, eventName: string): string | undefined;
    }
}

/** The events of a widget by name. */
export type WidgetEvents = Readonly<Record<string, WidgetEvent>>;

export interface WidgetEvent {
    /** The engine's number for the event. */
    readonly code: number;
    /** The value type of what the event carries. */
    readonly paramExpressionType: string;
    /** The property that held this event in older files. */
    readonly oldName?: string;
}

/** In the order of their numbers. */
const LITE_EVENTS: WidgetEvents = Object.fromEntries(
    ['PRESSED', 'PRESSING', 'PRESS_LOST', 'SHORT_CLICKED', 'SINGLE_CLICKED', 'DOUBLE_CLICKED', 'TRIPLE_CLICKED']
        .concat(['LONG_PRESSED', 'LONG_PRESSED_REPEAT', 'CLICKED', 'RELEASED', 'HOVER_OVER', 'HOVER_LEAVE'])
        .map((name, code) => [name, { code, paramExpressionType: 'null' }])
);

/** A click, for widgets that have no events of their own. */
export const CLICKED_EVENT: WidgetEvents = {
    CLICKED: { code: 1, paramExpressionType: `struct:${CLICK_EVENT_STRUCT_NAME}`, oldName: 'action' }
};

export const commonWidgetEvents = (widget: QelObject): WidgetEvents => (isQelGuiLiteProject(widget) ? LITE_EVENTS : CLICKED_EVENT);

export function getWidgetEvents(widget: QelObject): WidgetEvents {
    const { widgetEvents = {} } = getClassInfo(widget);
    return typeof widgetEvents === 'function' ? widgetEvents(widget) : widgetEvents;
}

/** The events that no other handler of the widget has. */
export function getFreeEvents(widget: Widget, handler?: EventHandler): string[] {
    const taken = new Set(widget.eventHandlers.filter(other => other !== handler).map(({ eventName }) => eventName));
    return Object.keys(getWidgetEvents(widget)).filter(name => !taken.has(name));
}
