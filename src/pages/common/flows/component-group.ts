import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';

/** A frame with a caption around components, which it names by their `objID`. */
export class ComponentGroup extends QelObject {
    declare description: string;
    declare components: string[];

    static override classInfo: ClassInfo<ComponentGroup> = makeClassInfo({
        defaultValue: { description: '', components: [] },
        properties: [
            { name: 'description', type: PropertyType.String, propertyGridGroup: 'general' },
            { name: 'components', type: PropertyType.JSON, hideInPropertyGrid: true }
        ],
        label: ({ description }) => description || 'Group',
        rewire: (group, ids) => {
            group.components = group.components.map(id => ids.component(id));
        }
    });
}
registerClass('ComponentGroup', ComponentGroup);
