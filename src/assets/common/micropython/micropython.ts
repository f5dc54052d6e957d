/*
 * Adds an optional part to project documents that holds one MicroPython script as text. The class
 * describes itself through classInfo and is registered as the module loads, so importing the
 * module is enough to make it known.
 */
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';

declare module '../../../project/common/project/project-parts.ts' {
    interface ProjectParts {
        micropython?: MicroPython;
    }
}

/** The script of a project for the bench instrument, which runs it beside the project's pages. */
export class MicroPython extends QelObject {
    /**
     * An empty text in a new object, and hidden in the property grid.
     */
    declare code: string;

    static override classInfo: ClassInfo<MicroPython> = makeClassInfo({
        defaultValue: { code: '' },
        icon: 'svg:micropython',
        label: () => 'MicroPython',
        properties: [{ name: 'code', type: PropertyType.MultilineText, hideInPropertyGrid: true }]
    });
}
registerClass('MicroPython', MicroPython);
