import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import type { FlowContext } from '../drawing/flow-context.ts';

declare module '../../../project/common/project/project-parts.ts' {
    interface Collections {
        allStyles: Style;
    }
}

/** How widgets look: a named style of the project, or the own one of a widget. */
export class Style extends QelObject {
    declare name?: string;
    /** The named style that this one begins with. */
    declare useStyle?: string;

    /** Names for style sheets: the style's own, and those of the conditional styles that apply now. */
    getClassNames(_flowContext: FlowContext): string[] {
        return [];
    }

    static override classInfo: ClassInfo<Style> = makeClassInfo({
        defaultValue: {},
        properties: [
            { name: 'name', type: PropertyType.String },
            { name: 'useStyle', type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'allStyles' }
        ]
    });
}
registerClass('Style', Style);
