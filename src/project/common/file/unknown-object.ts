import { messageOf } from '../../../base/common/error-message.ts';
import { Message, MessageType } from '../model/message.ts';
import { type ClassInfo, makeClassInfo } from '../model/class-info.ts';
import { registerClass } from '../model/class-registry.ts';
import { QelObject } from '../model/qel-object.ts';

/** An object of a class that this version doesn't know or can't make. It holds its JSON as it was read, and gives it back so. */
export class UnknownObject extends QelObject {
    /** Why an object of a known class could not be made. */
    _reason?: string = undefined;

    static override classInfo: ClassInfo<UnknownObject> = makeClassInfo({
        label: object => String(object._qel_values.name ?? object._qel_values.type ?? 'Unknown object'),
        properties: [],
        check: (object, messages) => {
            if (object._reason) messages.push(new Message(MessageType.ERROR, `Can't be read, and is kept as it is: ${object._reason}`, object));
        }
    });
}
registerClass('UnknownObject', UnknownObject);

export function makeUnknownObject(error?: unknown): UnknownObject {
    const object = new UnknownObject();
    if (error !== undefined) object._reason = messageOf(error);
    return object;
}
