/*
 * Ties the events of a connection to a component in two ways: a handler of type "flow" gives the
 * component an output for its event, one of type "action" lets the event call an action. When the
 * project is built, `writeEventActions` writes a number for each event, and `callEventAction`
 * finds it again by its position, so both need the same events in the same order.
 * `describeHandler` makes the record by which handlers are edited and checked, and keeps the lines
 * of the flow in step with them.
 */
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import { getComponent } from '../../../pages/common/components/component-around.ts';
import { dataOutput, type ComponentOutput } from '../../../pages/common/components/connectors.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import type { ComponentExecution } from '../../../pages/common/running/component-execution.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import type { Message } from '../../../project/common/model/message.ts';
import { propertyMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { movesWithin } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject, type QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { findAction } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { hasNotFlowSupport } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { askForEventHandler, HANDLER_TYPES } from '../../../pages/common/widgets/new-event-handler.ts';

/** Something that happens to a connection, and what comes with it. */
export interface ConnectionEvent {
    id: string;
    label: string;
    valueType: string;
}

/** Makes an event of a connection an output of the component that has the handler. */
export abstract class ConnectionEventHandler extends QelObject {
    /**
     * The `id` of an event, and at the same time the name of the output that its lines start from.
     * So a new name means that lines have to be rerouted.
     */
    declare eventName: string;
    declare handlerType: 'flow' | 'action';
    /**
     * Counts only while `handlerType` is "action": the check, the label and the build pass over it
     * otherwise.
     */
    declare action?: string;
}

type Handlers = readonly ConnectionEventHandler[];
/**
 * Takes a list as well as a handler, because a handler that is still to be made has no place in
 * the tree. Without a component around it, or without handlers there, the list is empty.
 */
const handlersOf = (object: QelObject | QelObject[]): Handlers => (getComponent(object) as unknown as { eventHandlers?: Handlers } | undefined)?.eventHandlers ?? [];

/** The outputs of a component with handlers, in the order of these. */
export function getEventOutputs(handlers: Handlers, events: readonly ConnectionEvent[]): ComponentOutput[] {
    // A handler whose event isn't among `events` keeps its output, with the type "any".
    return handlers
        .filter(({ handlerType }) => handlerType === 'flow')
        .map(({ eventName }) => dataOutput(eventName, events.find(({ id }) => id === eventName)?.valueType ?? 'any'));
}

/** Writes for each event the flow of the action that it calls; -1 for none. It stands behind the outputs of the events. */
export function writeEventActions(component: Component & { eventHandlers: Handlers }, events: readonly ConnectionEvent[], assets: BuildAssets, writer: ImageWriter): void {
    // Goes through the events and not the handlers, so that the place of a number depends on the
    // events alone. Of three events where only the second calls an action with flow 7, the numbers
    // are -1, 7, -1.
    for (const { id, valueType } of events) {
        const handler = component.eventHandlers.find(({ eventName, handlerType }) => eventName === id && handlerType === 'action');
        const action = handler && findAction(getProject(component), handler.action);
        // What calls the action looks this type up by its name.
        if (action) assets.getTypeIndex(valueType);
        // An action that is native or can't be found gets -1 like an event without a handler, so
        // nothing is called for it when the event comes.
        writer.writeInt32(action && action.implementationType !== 'native' ? assets.getCalledFlowIndex(action, component) : -1);
    }
}

/** Calls the action of an event with what has happened; false when there is none. `offset` is the place of the actions. */
export async function callEventAction(context: ComponentExecution, offset: number, events: readonly ConnectionEvent[], id: string, value: unknown): Promise<boolean> {
    const index = events.findIndex(event => event.id === id);
    // Each number takes four bytes: the event at index 2 is read at `offset + 8`. It is read
    // without a sign, so -1 comes back as 4294967295, and `| 0` makes it -1 again. Without that,
    // an event with no action would look like one with a very high flow index.
    const flow = index < 0 ? -1 : context.getUint32Param(offset + index * 4) | 0;
    if (flow >= 0) await context.callHandler(flow, value, events[index]!.valueType);
    return flow >= 0;
}

/** The record of the handlers for one kind of connection. */
export function describeHandler<T extends ConnectionEventHandler>(events: readonly ConnectionEvent[], getClass: () => QelObjectClass<T>): ClassInfo<T> {
    // An event has one handler at most, so those that other handlers have are left out. `own` is
    // the handler being edited: its event stays in the list, or its present value would be missing
    // from the choice.
    const getFreeEvents = (handlers: Handlers, own?: ConnectionEventHandler) =>
        events.filter(({ id }) => !handlers.some(handler => handler !== own && handler.eventName === id)).map(({ id, label }) => ({ id, label }));
    // Finds the lines by the name that the handler has now, so it must run before a new name is
    // set.
    const deleteLines = (handler: ConnectionEventHandler) => {
        const component = getComponent(handler);
        if (component) getFlow(component)?.deleteConnectionLinesFromOutput(component, handler.eventName);
    };
    const classInfo: ClassInfo<ConnectionEventHandler> = makeClassInfo({
        defaultValue: { handlerType: 'flow' },
        properties: [
            {
                name: 'eventName',
                type: PropertyType.Enum,
                displayName: 'Event',
                enumItems: handler => getFreeEvents(handlersOf(handler), handler),
                enumDisallowUndefined: true
            },
            { name: 'handlerType', type: PropertyType.Enum, enumItems: HANDLER_TYPES, enumDisallowUndefined: true, disabled: hasNotFlowSupport },
            {
                name: 'action',
                type: PropertyType.ObjectReference,
                referencedObjectCollectionPath: 'actions',
                disabled: ({ handlerType }) => handlerType !== 'action'
            }
        ],
        listLabel: ({ eventName, handlerType, action }) => `${eventName} ${handlerType}${handlerType === 'action' ? `: ${action ?? ''}` : ''}`,
        // No `own` is given here, so only events that have no handler yet are offered.
        newItem: list => newHandler(list, getFreeEvents(handlersOf(list)), getClass()),
        check: checkHandler,
        // Runs while the handler still has its old values; the second argument brings the new
        // ones. Only a handler of type "flow" has lines to look after. Turning it into an action
        // deletes them, even if the event changes too; otherwise a new event takes them along,
        // from the output with the old name to that with the new one.
        updateObjectValueHook: (handler, { handlerType, eventName }) => {
            if (handler.handlerType !== 'flow') return;
            const component = getComponent(handler);
            if (handlerType === 'action') deleteLines(handler);
            else if (component && eventName && eventName !== handler.eventName)
                getFlow(component)?.rerouteConnectionLinesOutput(component, handler.eventName, eventName);
        },
        // The lines go with the handler, except where the component as a whole is only moved: then
        // it keeps its handlers, and the lines are still wanted.
        deleteObjectRefHook: (handler, options) => {
            const component = getComponent(handler);
            if (handler.handlerType === 'flow' && component && !movesWithin(component, options)) deleteLines(handler);
        }
    });
    return classInfo as unknown as ClassInfo<T>;
}

function checkHandler(handler: ConnectionEventHandler, messages: Message[]): void {
    if (handler.handlerType !== 'action') return;
    if (!handler.action) messages.push(propertyNotSetMessage(handler, 'action'));
    checkObjectReference(handler, 'action', messages);
    // Told to the user here because the build writes -1 for a native action, and the event would
    // pass without a sound.
    if (findAction(getProject(handler), handler.action)?.implementationType === 'native')
        messages.push(propertyMessage(handler, 'action', 'An action in the code of the device is not called by this event: choose "Flow", and call the action from there'));
}

/**
 * The project store is found through the list, as there is no handler yet to ask. When the dialog
 * brings no values, nothing is made.
 */
async function newHandler(
    list: QelObject[],
    events: { id: string; label: string }[],
    handlerClass: QelObjectClass<ConnectionEventHandler>
): Promise<ConnectionEventHandler | undefined> {
    const values = await askForEventHandler(list, events);
    return values && newObject(getProjectStore(list), handlerClass, values);
}
