/*
 * Shows a value between two limits on a gauge, together with a threshold and a unit. For the
 * editor, `draw` evaluates the data properties against the flow context, resolves the styles and
 * passes the lot to the painter. For the device, the build writes indexes of data items and styles
 * instead of evaluated values. Two lists of names drive the build, and they also feed the property
 * declarations and the migration of stored JSON.
 */
import { WIDGET_TYPE_GAUGE } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { evalProperty } from '../../../pages/common/drawing/property-values.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { makeStylePropertyInfo, migrateStyleProperty } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { VISUALISER_GROUP } from '../dashboard/dashboard-widget.ts';
import { DeviceWidget, notForLite } from './device-widget.ts';
import { paintGauge } from './painters/gauge.ts';

/**
 * The order is also the written order in the built image, so moving or adding a name changes that
 * layout along with the property list, and the reader of the image must follow. `data` stays out
 * because it is declared by itself and not written here.
 */
const DATA = ['min', 'max', 'threshold', 'unit'] as const;
const STYLES = ['barStyle', 'valueStyle', 'ticksStyle', 'thresholdStyle'] as const;

/** A value on a half circle, and as a number. */
export class GaugeEmbeddedWidget extends DeviceWidget {
    declare min?: string;
    declare max?: string;
    declare threshold?: string;
    declare unit?: string;
    declare barStyle: Style;
    declare valueStyle: Style;
    declare ticksStyle: Style;
    declare thresholdStyle: Style;

    override draw(surface: Surface, flowContext: FlowContext): void {
        const valueOf = (name: 'data' | 'min' | 'max' | 'threshold' | 'unit') => evalProperty(flowContext, this, name);
        // The value, the limits and the threshold go to the painter unconverted. The unit becomes
        // text here, with null or undefined turned into an empty string instead of the word
        // 'undefined'.
        paintGauge(surface, {
            value: valueOf('data'),
            min: valueOf('min'),
            max: valueOf('max'),
            threshold: valueOf('threshold'),
            unit: String(valueOf('unit') ?? ''),
            style: getDrawnStyle(this.style),
            barStyle: getDrawnStyle(this.barStyle),
            valueStyle: getDrawnStyle(this.valueStyle),
            ticksStyle: getDrawnStyle(this.ticksStyle),
            thresholdStyle: getDrawnStyle(this.thresholdStyle)
        });
    }

    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // Four data indexes and then four style indexes, each a signed 16-bit number: 16 bytes in
        // a fixed order.
        for (const name of DATA) writer.writeInt16(assets.getWidgetDataItemIndex(this, name));
        for (const name of STYLES) writer.writeInt16(assets.getStyleIndex(this, name));
    }

    static override classInfo: ClassInfo<GaugeEmbeddedWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        componentPaletteGroupName: VISUALISER_GROUP,
        flowComponentId: WIDGET_TYPE_GAUGE,
        properties: [
            makeDataPropertyInfo('data'),
            ...DATA.map(name => makeDataPropertyInfo(name)),
            makeStylePropertyInfo('style', 'Default style'),
            makeStylePropertyInfo('barStyle', 'Bar style'),
            makeStylePropertyInfo('valueStyle', 'Value style'),
            makeStylePropertyInfo('ticksStyle', 'Ticks style'),
            makeStylePropertyInfo('thresholdStyle', 'Threshold style')
        ],
        defaultValue: { left: 0, top: 0, width: 128, height: 128 },
        icon: 'material:speed',
        beforeLoadHook: (_gauge, json) => {
            for (const name of STYLES) migrateStyleProperty(json, name);
        },
        check: (gauge, messages) => {
            // An unset limit, threshold or unit gets no message from this check; just the value
            // itself is required.
            if (!gauge.data) messages.push(propertyNotSetMessage(gauge, 'data'));
        }
    });
}
registerClass('GaugeEmbeddedWidget', GaugeEmbeddedWidget);
