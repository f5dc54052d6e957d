import { humanize } from '../../../base/common/text.ts';
import { type Values, validators } from '../../../base/common/validators.ts';
import { notify, showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import type { QelObject, QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { EventHandler } from './event-handler.ts';
import { getFreeEvents } from './widget-events.ts';
import { getWidget } from './widget-parent.ts';

/** The type of the dialog field in which a user action is chosen or made. */
export const USER_ACTION_FIELD = 'user-action';

/** What an event can lead to: an output of the component, or a user action. */
export const HANDLER_TYPES = [
    { id: 'flow', label: 'Flow' },
    { id: 'action', label: 'Action' }
];

/** Asks for an event that the widget doesn't handle yet, and what it does. */
export async function newEventHandler(list: QelObject[], handlerClass: QelObjectClass<EventHandler>): Promise<EventHandler | undefined> {
    const { isLVGL } = getProjectStore(list).projectTypeTraits;
    const events = getFreeEvents(getWidget(list)!).map(id => ({ id, label: humanize(id) }));
    const values = await askForEventHandler(list, events, isLVGL);
    return values && newObject(getProjectStore(list), handlerClass, values);
}

/** Answers the values of a new handler of one of the events; nothing when there are none left. */
export async function askForEventHandler(list: QelObject[], events: { id: string; label: string }[], hasUserData = false) {
    const store = getProjectStore(list);
    const { hasFlowSupport } = store.projectTypeTraits;
    if (!events.length) {
        notify('All event handlers are already defined');
        return undefined;
    }
    const { values } = await showGenericDialog(store, {
        dialogDefinition: {
            title: 'New Event Handler',
            fields: [
                { name: 'eventName', displayName: 'Event', type: 'enum', enumItems: events, validators: [validators.required] },
                {
                    name: 'handlerType',
                    type: 'enum',
                    enumItems: HANDLER_TYPES,
                    visible: () => hasFlowSupport,
                    formText: 'Flow: the event gets an output, from which you draw a line. Action: it calls a user action.'
                },
                {
                    name: 'action',
                    type: USER_ACTION_FIELD,
                    validators: [validators.required],
                    visible: ({ handlerType }: Values) => handlerType === 'action',
                    ...(!hasFlowSupport && { formText: 'A C function that you write in the firmware. Run does not call it. To do without C, turn on "Flow support" in the settings.' })
                },
                { name: 'userData', type: 'number', validators: [validators.number], visible: () => hasUserData }
            ]
        },
        okButtonText: 'Add',
        // What most are made for; LVGL has dozens before it.
        values: { eventName: (events.find(({ id }) => id === 'CLICKED') ?? events[0]!).id, handlerType: hasFlowSupport ? 'flow' : 'action', userData: 0 },
        modal: true,
        backdrop: 'static'
    });
    const { eventName, handlerType, action, userData } = values;
    return { eventName, handlerType, action, ...(hasUserData && { userData }) };
}
