/*
 * Holds a rectangle, an optional style name and a list of components, with the metadata by which
 * they are loaded and edited. Raw JSON passes through the load hook first, which brings an older
 * key to the name that the property list declares. `Page` uses the class as the type of its
 * `portrait`.
 */
import { takeKey } from '../../../project/common/file/take-key.ts';
import { type ClassInfo, makeClassInfo, type ObjectRect } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { Component } from '../components/component.ts';

/** What a page is on upright displays. Kept for older projects; nothing builds it. */
export class PageOrientation extends QelObject {
    declare x: number;
    declare y: number;
    declare width: number;
    declare height: number;
    declare style?: string;
    declare components: Component[];

    /**
     * Renames `x` and `y` to the `left` and `top` that `Page.rect` gives too: x 10, y 20 become
     * left 10, top 20.
     */
    get rect(): ObjectRect {
        return { left: this.x, top: this.y, width: this.width, height: this.height };
    }

    static override classInfo: ClassInfo<PageOrientation> = makeClassInfo({
        properties: [
            { name: 'x', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'y', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'width', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'height', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'style', type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'allStyles', propertyGridGroup: 'style' },
            { name: 'components', type: PropertyType.Array, typeClass: Component, hideInPropertyGrid: true }
        ],
        // Without `widgets` the JSON keeps its `components`. When both are there, `widgets` wins,
        // even as an empty list, since `[]` is truthy.
        beforeLoadHook: (_orientation, json) => {
            const widgets = takeKey(json, 'widgets');
            if (widgets) json.components = widgets;
        }
    });
}
registerClass('PageOrientation', PageOrientation);
