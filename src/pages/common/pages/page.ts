import { type ClassInfo, makeDerivedClassInfo, type ObjectRect } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { Flow } from '../flows/flow.ts';

declare module '../../../project/common/project/project-parts.ts' {
    interface Collections {
        pages: Page;
        userPages: Page;
        userWidgets: Page;
    }

    interface ProjectParts {
        userPages: Page[];
        userWidgets: Page[];
    }
}

/** A screen, or a piece of one that other pages place as a user widget. */
export class Page extends Flow {
    declare id?: number;
    declare name: string;
    declare description?: string;
    declare style?: string;
    declare usedIn?: string[];
    declare closePageIfTouchedOutside?: boolean;
    declare left: number;
    declare top: number;
    declare width: number;
    declare height: number;
    declare scaleToFit?: boolean;
    declare isUsedAsUserWidget?: boolean;
    declare dataContextOverrides?: string;
    declare createAtStart?: boolean;
    declare deleteOnScreenUnload?: boolean;

    get rect(): ObjectRect {
        const { left, top, width, height } = this;
        return { left, top, width, height };
    }

    get pageRect(): ObjectRect {
        return this.rect;
    }

    static override classInfo: ClassInfo<Page> = makeDerivedClassInfo(Flow.classInfo, {
        properties: [
            { name: 'id', type: PropertyType.Number, isOptional: true, unique: true },
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'description', type: PropertyType.MultilineText },
            { name: 'style', type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'allStyles' },
            {
                name: 'usedIn',
                type: PropertyType.ConfigurationReference,
                referencedObjectCollectionPath: 'settings/build/configurations'
            },
            { name: 'closePageIfTouchedOutside', type: PropertyType.Boolean },
            { name: 'left', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'top', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'width', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'height', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'scaleToFit', type: PropertyType.Boolean },
            { name: 'isUsedAsUserWidget', type: PropertyType.Boolean, hideInPropertyGrid: true },
            { name: 'dataContextOverrides', type: PropertyType.JSON },
            { name: 'createAtStart', type: PropertyType.Boolean },
            { name: 'deleteOnScreenUnload', type: PropertyType.Boolean }
        ]
    });
}
registerClass('Page', Page);
