/*
 * Shows how far a value has come between a minimum and a maximum, as a bar in the editor and as
 * data in a build. Drawing turns the value into a percentage and passes it to the painter with the
 * direction and style. Building writes indexes of the minimum and maximum instead, so the
 * percentage computed here serves only the drawing. Loading fills in what a stored widget lacks.
 */
import { WIDGET_TYPE_PROGRESS } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { evalProperty } from '../../../pages/common/drawing/property-values.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { VISUALISER_GROUP } from '../dashboard/dashboard-widget.ts';
import { DeviceWidget, notForLite } from './device-widget.ts';
import { paintProgress } from './painters/progress.ts';
import { rangeProperties, setDefaultRange } from './range.ts';

/** What is filled in the editor. */
const SAMPLE = 25;

/** How much of something is done. */
export class ProgressWidget extends DeviceWidget {
    declare min?: string;
    declare max?: string;
    declare orientation: 'horizontal' | 'vertical';

    /**
     * Without flow support the data is read as a percentage already, and min and max play no part.
     * With flows but no flow state there is nothing to evaluate, so the sample is shown.
     */
    getPercent(flowContext: FlowContext): number {
        if (!hasFlowSupport(this)) return Number((this.data && flowContext.dataContext.get(this.data)) ?? SAMPLE);
        if (!flowContext.flowState) return SAMPLE;
        const [min, max, value] = (['min', 'max', 'data'] as const).map(name => evalProperty(flowContext, this, name));
        // One missing value is enough to show an empty bar, since the formula below would give
        // NaN.
        if ([min, max, value].includes(undefined)) return 0;
        // For a value of 30 between 20 and 60 this gives 100 × 10 / 40 = 25.
        return (100 * (Number(value) - Number(min))) / (Number(max) - Number(min));
    }

    override draw(surface: Surface, flowContext: FlowContext): void {
        const isHorizontal = this.orientation === 'horizontal';
        paintProgress(surface, { isHorizontal, percent: this.getPercent(flowContext), style: getDrawnStyle(this.style) });
    }

    /**
     * The order and width of these writes are the binary layout: two 16-bit indexes, a byte that
     * is 0 for horizontal and 1 for vertical, and a zero byte, six bytes in all.
     */
    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        writer.writeInt16(assets.getWidgetDataItemIndex(this, 'min'));
        writer.writeInt16(assets.getWidgetDataItemIndex(this, 'max'));
        writer.writeUint8(this.orientation === 'horizontal' ? 0 : 1);
        writer.writeUint8(0);
    }

    static override classInfo: ClassInfo<ProgressWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        componentPaletteGroupName: VISUALISER_GROUP,
        flowComponentId: WIDGET_TYPE_PROGRESS,
        properties: [
            makeDataPropertyInfo('data', {}, 'integer'),
            ...rangeProperties,
            {
                name: 'orientation',
                type: PropertyType.Enum,
                enumItems: [{ id: 'horizontal' }, { id: 'vertical' }],
                enumDisallowUndefined: true,
                propertyGridGroup: 'specific'
            },
            makeStylePropertyInfo('style', 'Default style')
        ],
        defaultValue: { left: 0, top: 0, width: 128, height: 32 },
        icon: 'material:hourglass_bottom',
        // Only absent values are filled in, so a stored choice is kept. The direction follows from
        // the shape: 128 × 32 becomes horizontal, and a square becomes vertical.
        beforeLoadHook: (_progress, json, project?: Project) => {
            setDefaultRange(json, project);
            json.orientation ??= json.width > json.height ? 'horizontal' : 'vertical';
        }
    });
}
// Happens on import, so the class can be found by this name only once the module has been loaded.
registerClass('ProgressWidget', ProgressWidget);
