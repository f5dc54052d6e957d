import { variableTypeProperty } from '../../../flow/common/types/value-type-property.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';

/** A parameter of a user widget or a user action. */
export class UserProperty extends QelObject {
    declare id: string;
    declare name: string;
    declare displayName?: string;
    declare type: string;
    declare assignable: boolean;

    static override classInfo: ClassInfo<UserProperty> = makeClassInfo({
        properties: [
            { name: 'id', type: PropertyType.String, hideInPropertyGrid: true },
            { name: 'name', type: PropertyType.String },
            { name: 'displayName', type: PropertyType.String },
            variableTypeProperty,
            { name: 'assignable', type: PropertyType.Boolean, checkboxStyleSwitch: true }
        ]
    });
}
registerClass('UserProperty', UserProperty);
