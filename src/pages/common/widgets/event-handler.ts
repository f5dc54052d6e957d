/*
 * Defines the handler that ties an event of a widget to a flow output or a user action. A handler
 * finds its widget through its parents and looks its event up there by name, so code and parameter
 * type aren't stored. Connection lines refer to an output by the event name; the update and delete
 * hooks therefore keep the lines of the flow in step with the handler.
 */
import { getFlow } from '../flows/get-flow.ts';
import type { Message } from '../../../project/common/model/message.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import { type ClassInfo, type EnumItem, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getClassInfo, movesWithin } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { hasNotFlowSupport, isNotLVGLProject } from '../../../project/common/project/project-types.ts';
import { newEventHandler } from './new-event-handler.ts';
import { getFreeEvents, getWidgetEvents, type WidgetEvent } from './widget-events.ts';
import { getWidget } from './widget-parent.ts';
import type { Widget } from './widget.ts';

/** What a widget does at an event: "flow" makes the event an output of the widget, "action" calls a user action. */
export class EventHandler extends QelObject {
    /**
     * With declare these are types only: real fields would be reset to undefined after the base
     * constructor has run.
     */
    declare eventName: string;
    declare handlerType: 'flow' | 'action';
    declare action?: string;
    declare userData?: number;

    /**
     * Undefined when the handler stands in no widget, or when the widget has no event of that
     * name.
     */
    get eventCode(): number | undefined {
        return this.event?.code;
    }

    get eventParamExpressionType(): string | undefined {
        const widget = getWidget(this);
        // The class of the widget has the first say, since the type can depend on the particular
        // widget; the general type of the event is the fallback.
        const ofWidget = widget && getClassInfo(widget).overrideEventParamExpressionType?.(widget, this.eventName);
        return ofWidget ?? this.event?.paramExpressionType;
    }

    private get event(): WidgetEvent | undefined {
        const widget = getWidget(this);
        return widget && getWidgetEvents(widget)[this.eventName];
    }

    static override classInfo: ClassInfo<EventHandler> = makeClassInfo({
        defaultValue: { handlerType: 'flow' },
        properties: [
            { name: 'eventName', type: PropertyType.Enum, displayName: 'Event', enumItems: eventChoice, enumDisallowUndefined: true },
            {
                name: 'handlerType',
                type: PropertyType.Enum,
                enumItems: [
                    { id: 'flow', label: 'Flow' },
                    { id: 'action', label: 'Action' }
                ],
                enumDisallowUndefined: true,
                disabled: hasNotFlowSupport
            },
            {
                name: 'action',
                type: PropertyType.ObjectReference,
                referencedObjectCollectionPath: 'actions',
                disabled: ({ handlerType }) => handlerType !== 'action'
            },
            { name: 'userData', type: PropertyType.Number, disabled: isNotLVGLProject }
        ],
        // A collapsed row reads like "CLICKED flow" or "CLICKED action: name"; an expanded one has
        // no label.
        listLabel: ({ eventName, handlerType, action }, isCollapsed) =>
            isCollapsed ? `${eventName} ${handlerType}${handlerType === 'action' ? `: ${action ?? ''}` : ''}` : '',
        newItem: list => newEventHandler(list, EventHandler),
        beforeLoadHook: (_handler, json) => {
            // JSON that names the event under "trigger" is brought to eventName before the object
            // is filled.
            if (json.trigger) json.eventName = takeKey(json, 'trigger');
            // Fills in only a missing or null value; a number that is there stays.
            json.userData ??= 0;
        },
        check: (handler, messages) => checkHandler(handler, messages),
        // Relies on running before the new values are written: the handler still has its old event
        // name, under which its lines are found.
        updateObjectValueHook: (handler, { handlerType, eventName }) => {
            const widget = getWidget(handler);
            // An action handler has no output, so neither a rename nor a change of type touches
            // any lines.
            if (!widget || handler.handlerType !== 'flow') return;
            // Goes before the rename: when both change at once, the output disappears and there is
            // nothing left to reroute.
            if (handlerType === 'action') deleteLines(widget, handler);
            else if (eventName && eventName !== handler.eventName)
                getFlow(widget)?.rerouteConnectionLinesOutput(widget, handler.eventName, eventName);
        },
        deleteObjectRefHook: (handler, options) => {
            const widget = getWidget(handler);
            // A move within the same widget also removes the handler for a moment, but its output
            // remains, so the lines must survive.
            if (widget && handler.handlerType === 'flow' && !movesWithin(widget, options)) deleteLines(widget, handler);
        }
    });
}
registerClass('EventHandler', EventHandler);

function deleteLines(widget: Widget, { eventName }: EventHandler): void {
    getFlow(widget)?.deleteConnectionLinesFromOutput(widget, eventName);
}

function checkHandler(handler: EventHandler, messages: Message[]): void {
    // A flow handler may still carry an action from before; it isn't used and isn't checked.
    if (handler.handlerType !== 'action') return;
    if (!handler.action) messages.push(propertyNotSetMessage(handler, 'action'));
    checkObjectReference(handler, 'action', messages);
}

/** The events that no other handler of the widget has. */
function eventChoice(handler: EventHandler): EnumItem[] {
    // The handler is passed along so that its own present event stays among the choices. Without a
    // widget there is nothing to choose from.
    const widget = getWidget(handler);
    return widget ? getFreeEvents(widget, handler).map(id => ({ id })) : [];
}
