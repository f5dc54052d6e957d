import type { FlowObject } from '../../../flow/common/flow-of-object.ts';
import { Variable } from '../../../flow/common/variables/variable.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { Component } from '../components/component.ts';
import { ComponentGroup } from './component-group.ts';
import { ConnectionLine } from './connection-line.ts';
import { UserProperty } from './user-property.ts';

/** Components and the lines between them: the program of a page, a user widget or a user action. */
export abstract class Flow extends QelObject implements FlowObject {
    /** Those that stand in the flow itself; widgets may hold others. */
    declare components: Component[];
    declare connectionLines: ConnectionLine[];
    declare localVariables: Variable[];
    declare componentGroups: ComponentGroup[];
    declare userProperties: UserProperty[];

    get userPropertiesAndLocalVariables(): readonly (UserProperty | Variable)[] {
        return [...this.userProperties, ...this.localVariables];
    }

    static override classInfo: ClassInfo<Flow> = makeClassInfo({
        isFlow: true,
        defaultValue: { components: [], connectionLines: [], localVariables: [], componentGroups: [] },
        properties: [
            { name: 'components', type: PropertyType.Array, typeClass: Component, hideInPropertyGrid: true },
            { name: 'connectionLines', type: PropertyType.Array, typeClass: ConnectionLine, hideInPropertyGrid: true },
            { name: 'localVariables', type: PropertyType.Array, typeClass: Variable, hideInPropertyGrid: true },
            { name: 'componentGroups', type: PropertyType.Array, typeClass: ComponentGroup, hideInPropertyGrid: true },
            {
                name: 'userProperties',
                type: PropertyType.Array,
                typeClass: UserProperty,
                hideInPropertyGrid: true,
                enumerable: false,
                partOfNavigation: false
            }
        ]
    });
}
cacheGetters(Flow, ['userPropertiesAndLocalVariables']);
