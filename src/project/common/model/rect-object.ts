/*
 * Describes a rectangle's four side distances as observable numbers that default to 0, with one
 * property record built for each side.
 */
import { type ClassInfo, makeClassInfo } from './class-info.ts';
import { registerClass } from './class-registry.ts';
import { PropertyType } from './property-type.ts';
import { QelObject } from './qel-object.ts';

/** Distances from the four sides of a rectangle. */
export class RectObject extends QelObject {
    declare top: number;
    declare right: number;
    declare bottom: number;
    declare left: number;

    static override classInfo: ClassInfo<RectObject> = makeClassInfo({
        defaultValue: { top: 0, right: 0, bottom: 0, left: 0 },
        properties: (['top', 'right', 'bottom', 'left'] as const).map(name => ({ name, type: PropertyType.Number, defaultValue: 0 }))
    });
}
// Needed before use: the fields above are only declared, and this call makes the properties behind
// them.
registerClass('RectObject', RectObject);
