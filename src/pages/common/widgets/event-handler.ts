import { type ClassInfo, type EnumItem, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getClassInfo, getParent } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';

/** What a widget does at an event: "flow" makes the event an output of the widget, "action" calls a user action. */
export class EventHandler extends QelObject {
    declare eventName: string;
    declare handlerType: 'flow' | 'action';
    declare action?: string;
    declare userData?: number;

    static override classInfo: ClassInfo<EventHandler> = makeClassInfo({
        defaultValue: { handlerType: 'flow' },
        properties: [
            { name: 'eventName', type: PropertyType.Enum, displayName: 'Event', enumItems: eventsOfWidget, enumDisallowUndefined: true },
            {
                name: 'handlerType',
                type: PropertyType.Enum,
                enumItems: [
                    { id: 'flow', label: 'Flow' },
                    { id: 'action', label: 'Action' }
                ],
                enumDisallowUndefined: true
            },
            { name: 'action', type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'actions' },
            { name: 'userData', type: PropertyType.Number }
        ]
    });
}
registerClass('EventHandler', EventHandler);

function eventsOfWidget(handler: EventHandler): EnumItem[] {
    const widget = getParent(getParent(handler)!)!;
    const { widgetEvents = {} } = getClassInfo(widget);
    return Object.keys(typeof widgetEvents === 'function' ? widgetEvents(widget) : widgetEvents).map(id => ({ id }));
}
