/*
 * Describes a gauge for dashboards through its properties, its defaults and one step on load, and
 * registers it by name. The class has no drawing or build method of its own; its fields are
 * declarations that `classInfo` gives a type and a first value.
 */
import { makeDataPropertyInfo, makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { RectObject } from '../../../project/common/model/rect-object.ts';
import { forDashboards, VISUALISER_GROUP } from '../dashboard/dashboard-widget.ts';

/** One value on a dial, and as a number. */
export class GaugeWidget extends Widget {
    declare title: string;
    /**
     * An expression kept as text, as is `maxRange`, so the defaults are '0' and '1' and not
     * numbers.
     */
    declare minRange?: string;
    declare maxRange?: string;
    declare color: string;
    declare margin: RectObject;

    static override classInfo: ClassInfo<GaugeWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: VISUALISER_GROUP,
        properties: [
            makeDataPropertyInfo('data'),
            { name: 'title', type: PropertyType.String, propertyGridGroup: 'specific' },
            makeExpressionProperty({ name: 'minRange', propertyGridGroup: 'specific' }, 'float'),
            makeExpressionProperty({ name: 'maxRange', propertyGridGroup: 'specific' }, 'float'),
            { name: 'color', type: PropertyType.Color, propertyGridGroup: 'specific' },
            { name: 'margin', type: PropertyType.Object, typeClass: RectObject, propertyGridGroup: 'specific', enumerable: false }
        ],
        defaultValue: {
            left: 0,
            top: 0,
            width: 160,
            height: 160,
            title: '',
            minRange: '0',
            maxRange: '1',
            color: '#008000',
            margin: { top: 50, right: 0, bottom: 0, left: 0 }
        } as object,
        icon: 'material:speed',
        showTreeCollapseIcon: 'never',
        // Saved ranges may be numbers, while the properties are expressions held as strings: 10
        // becomes "10". The `typeof` test leaves strings and absent values alone and still
        // converts 0, which a test for a truthy value would skip.
        beforeLoadHook: (_gauge, json) => {
            for (const name of ['minRange', 'maxRange']) if (typeof json[name] === 'number') json[name] = String(json[name]);
        }
    });
}
// Stands after the class body, so the static `classInfo` is already set when the class is
// registered.
registerClass('GaugeWidget', GaugeWidget);
