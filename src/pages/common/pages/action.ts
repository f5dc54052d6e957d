import { type ClassInfo, makeDerivedClassInfo, type ObjectRect } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { Flow } from '../flows/flow.ts';

const NOWHERE: ObjectRect = { left: 0, top: 0, width: 0, height: 0 };

declare module '../../../project/common/project/project-parts.ts' {
    interface Collections {
        actions: Action;
    }

    interface ProjectParts {
        actions: Action[];
    }
}

/** A program that widgets and flows call by its name; "native" ones live in the code of the device. */
export class Action extends Flow {
    declare id?: number;
    declare name: string;
    declare description?: string;
    declare implementationType?: 'flow' | 'native';
    declare implementation?: string;
    declare usedIn?: string[];

    get rect(): ObjectRect {
        return NOWHERE;
    }

    get pageRect(): ObjectRect {
        return NOWHERE;
    }

    static override classInfo: ClassInfo<Action> = makeDerivedClassInfo(Flow.classInfo, {
        icon: 'material:code',
        label: ({ name }) => name,
        properties: [
            { name: 'id', type: PropertyType.Number, isOptional: true, unique: true, propertyGridGroup: 'general' },
            { name: 'name', type: PropertyType.String, unique: true, propertyGridGroup: 'general' },
            { name: 'description', type: PropertyType.MultilineText, propertyGridGroup: 'general' },
            {
                name: 'implementationType',
                type: PropertyType.Enum,
                enumItems: [{ id: 'flow' }, { id: 'native' }],
                enumDisallowUndefined: true
            },
            { name: 'implementation', type: PropertyType.CPP },
            {
                name: 'usedIn',
                type: PropertyType.ConfigurationReference,
                referencedObjectCollectionPath: 'settings/build/configurations',
                propertyGridGroup: 'general'
            }
        ]
    });
}
registerClass('Action', Action);
