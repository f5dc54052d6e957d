/*
 * Describes a slider with two ranges, one for the values that can be set and one for the scale
 * that the track shows. All its numbers are expressions of type double built by one helper. Stored
 * sliders without a separate view range get one from their limits.
 */
import { SLIDER_CHANGE_EVENT_STRUCT_NAME } from '../../../flow/common/types/system-structures.ts';
import { makeDataPropertyInfo, makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { changeEvent, forDashboards, getOuterClassName, INPUT_GROUP } from './dashboard-widget.ts';

/**
 * The type parameter keeps the literal name, so 'viewMin' stays that exact name in the type
 * instead of widening to string.
 */
const number = <Name extends string>(name: Name) => makeExpressionProperty({ name, propertyGridGroup: 'specific' }, 'double');

export class SliderDashboardWidget extends Widget {
    declare value?: string;
    /** What can be set. */
    declare min?: string;
    declare max?: string;
    declare step?: string;
    /** What the track shows. */
    declare viewMin?: string;
    declare viewMax?: string;
    declare enabled?: string;

    /** The names of its style stand on the control. */
    override getClassName(): string {
        return getOuterClassName(this);
    }

    static override classInfo: ClassInfo<SliderDashboardWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: INPUT_GROUP,
        properties: [
            makeDataPropertyInfo('data', { hideInPropertyGrid: true }),
            number('value'),
            number('min'),
            number('max'),
            number('step'),
            number('viewMin'),
            number('viewMax'),
            makeDataPropertyInfo('enabled')
        ],
        defaultValue: { left: 0, top: 0, width: 180, height: 20, min: '0', max: '100', step: '1', viewMin: '0', viewMax: '100' },
        icon: 'material:linear_scale',
        widgetEvents: changeEvent(SLIDER_CHANGE_EVENT_STRUCT_NAME),
        beforeLoadHook: (_slider, json) => {
            json.step ??= '1';
            // A slider stored with min '10' and max '50' and no view range shows a track from 10
            // to 50. Where a limit is itself missing, the view bound stays unset too.
            json.viewMin ??= json.min;
            json.viewMax ??= json.max;
        }
    });
}
registerClass('SliderDashboardWidget', SliderDashboardWidget);
