/*
 * Defines and registers a slider for device pages. In the editor it evaluates the value and both
 * ends of the range through the flow context, with a fall-back for each, and hands the numbers to
 * the painter. The build writes no numbers, just the indices of the data items for the two ends.
 */
import { WIDGET_TYPE_SLIDER } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getNumberValue } from '../../../pages/common/drawing/property-values.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { INPUT_GROUP } from '../dashboard/dashboard-widget.ts';
import { DeviceWidget, notForLite, presetStyles } from './device-widget.ts';
import { paintSlider } from './painters/slider.ts';

export class SliderWidget extends DeviceWidget {
    /**
     * An expression kept as text, like `max`: `draw` evaluates it and the build refers to it by
     * index.
     */
    declare min?: string;
    declare max?: string;

    /**
     * The fall-backs fit together: 0.5 in a range from 0 to 1 lies in the middle. Each applies on
     * its own, though, so if only `max` is known, as 100, the value stays 0.5 and lies close to
     * the lower end.
     */
    override draw(surface: Surface, flowContext: FlowContext): void {
        paintSlider(surface, {
            value: getNumberValue(flowContext, this, 'data', 0.5),
            min: getNumberValue(flowContext, this, 'min', 0),
            max: getNumberValue(flowContext, this, 'max', 1),
            style: getDrawnStyle(this.style)
        });
    }

    /**
     * Both fields are signed 16-bit indices with nothing to tell them apart, so min has to stay
     * before max.
     */
    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        writer.writeInt16(assets.getWidgetDataItemIndex(this, 'min'));
        writer.writeInt16(assets.getWidgetDataItemIndex(this, 'max'));
    }

    static override classInfo: ClassInfo<SliderWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        componentPaletteGroupName: INPUT_GROUP,
        flowComponentId: WIDGET_TYPE_SLIDER,
        properties: [
            makeDataPropertyInfo('data', {}, 'integer'),
            makeDataPropertyInfo('min'),
            makeDataPropertyInfo('max'),
            makeStylePropertyInfo('style', 'Default style')
        ],
        defaultValue: { left: 0, top: 0, width: 120, height: 32 },
        // Needs the store to find the preset style, which is why it can't stand in `defaultValue`.
        componentDefaultValue: store => presetStyles(store, { style: 'slider' }),
        icon: 'material:tune'
    });
}
registerClass('SliderWidget', SliderWidget);
