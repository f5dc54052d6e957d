import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';

/** What a widget changes into between two moments, in seconds. */
export class TimelineKeyframe extends QelObject {
    declare start: number;
    declare end: number;

    static override classInfo: ClassInfo<TimelineKeyframe> = makeClassInfo({
        properties: [
            { name: 'start', type: PropertyType.Number },
            { name: 'end', type: PropertyType.Number }
        ]
    });
}
registerClass('TimelineKeyframe', TimelineKeyframe);
