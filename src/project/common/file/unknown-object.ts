import { registerClass } from '../model/class-registry.ts';
import { type ClassInfo, makeClassInfo } from '../model/class-info.ts';
import { QelObject } from '../model/qel-object.ts';

/** An object of a class that this version doesn't know or can't make. It holds its JSON as it was read, and gives it back so. */
export class UnknownObject extends QelObject {
    static override classInfo: ClassInfo<UnknownObject> = makeClassInfo({
        label: object => String(object._qel_values.name ?? object._qel_values.type ?? 'Unknown object'),
        properties: []
    });
}
registerClass('UnknownObject', UnknownObject);
