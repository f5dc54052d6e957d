/*
 * Describes a bar with two threshold lines, draws a sample of it in the editor and writes it into
 * the image for the device. The drawing uses fixed proportions, while the image gets indexes to
 * the data and styles from which the device works. What is written depends on the project version,
 * and which properties are required depends on flow support. Load and conversion hooks fill in
 * settings that older projects lack.
 */
import { WIDGET_TYPE_BAR_GRAPH } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { makeStylePropertyInfo, migrateStyleProperty } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { hasFlowSupport, isV3OrNewerProject } from '../../../project/common/project/project-types.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { VISUALISER_GROUP } from '../dashboard/dashboard-widget.ts';
import { DeviceWidget, getFlowDataIndex, notForLite, refreshRateProperty } from './device-widget.ts';
import { type BarOrientation, paintBarGraph } from './painters/bar-graph.ts';
import { rangeProperties } from './range.ts';

/**
 * The order is part of the image format: the position plus one is the number written for an
 * orientation. Append, but do not reorder.
 */
const ORIENTATIONS: readonly BarOrientation[] = ['left-right', 'right-left', 'top-bottom', 'bottom-top'];
/**
 * Lies above the orientation numbers 1 to 4, so adding it leaves them readable in the low bits.
 */
const HIDES_VALUE = 16;
/** How far the bar and the lines reach in the editor. */
const SAMPLE = 1 / 3;

/** A value as a bar from one edge of the widget, with two thresholds. */
export class BarGraphWidget extends DeviceWidget {
    declare orientation?: BarOrientation;
    declare displayValue?: boolean;
    declare line1Data?: string;
    declare line2Data?: string;
    declare min?: string;
    declare max?: string;
    declare refreshRate?: string;
    declare textStyle: Style;
    declare line1Style: Style;
    declare line2Style: Style;

    /**
     * Just the text follows the data. With a value of 80 the widget reads 80 while bar and lines
     * still stand at a third. A missing value reads 0, and with displayValue off there is no text
     * at all.
     */
    override draw(surface: Surface, { dataContext }: FlowContext): void {
        const { orientation, displayValue, data } = this;
        paintBarGraph(surface, {
            orientation,
            value: SAMPLE,
            line1: SAMPLE,
            line2: SAMPLE,
            text: displayValue ? String((data && dataContext.get(data)) || 0) : undefined,
            style: getDrawnStyle(this.style),
            textStyle: getDrawnStyle(this.textStyle),
            line1Style: getDrawnStyle(this.line1Style),
            line2Style: getDrawnStyle(this.line2Style)
        });
    }

    /**
     * The reader finds these fields by position, so their order and widths must not change on one
     * side alone. The sequence is five 16-bit indexes, three more in newer projects, and one
     * closing byte.
     */
    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        writer.writeInt16(assets.getStyleIndex(this, 'textStyle'));
        writer.writeInt16(assets.getWidgetDataItemIndex(this, 'line1Data'));
        writer.writeInt16(assets.getStyleIndex(this, 'line1Style'));
        writer.writeInt16(assets.getWidgetDataItemIndex(this, 'line2Data'));
        writer.writeInt16(assets.getStyleIndex(this, 'line2Style'));
        // Older projects get no placeholder for these three; the closing byte simply follows
        // earlier.
        if (isV3OrNewerProject(this)) {
            writer.writeInt16(assets.getWidgetDataItemIndex(this, 'min'));
            writer.writeInt16(assets.getWidgetDataItemIndex(this, 'max'));
            writer.writeInt16(getFlowDataIndex(assets, this, 'refreshRate'));
        }
        // Left-right with its value shown gives 0 + 1 = 1, and 17 with the value hidden. An
        // unknown or unset orientation gives -1 + 1 = 0, which falls through to 4, the number of
        // bottom-top; hidden, that is 20.
        const code = (ORIENTATIONS.indexOf(this.orientation!) + 1 || ORIENTATIONS.length) + (this.displayValue ? 0 : HIDES_VALUE);
        writer.writeUint8(code);
    }

    static override classInfo: ClassInfo<BarGraphWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        componentPaletteGroupName: VISUALISER_GROUP,
        flowComponentId: WIDGET_TYPE_BAR_GRAPH,
        properties: [
            { name: 'orientation', type: PropertyType.Enum, enumItems: ORIENTATIONS.map(id => ({ id })), propertyGridGroup: 'specific' },
            { name: 'displayValue', type: PropertyType.Boolean, propertyGridGroup: 'specific' },
            makeDataPropertyInfo('data'),
            makeDataPropertyInfo('line1Data', { displayName: 'Threshold1' }),
            makeDataPropertyInfo('line2Data', { displayName: 'Threshold2' }),
            ...rangeProperties,
            refreshRateProperty,
            makeStylePropertyInfo('style', 'Default style'),
            makeStylePropertyInfo('textStyle', 'Text style'),
            makeStylePropertyInfo('line1Style', 'Threshold1 style'),
            makeStylePropertyInfo('line2Style', 'Threshold2 style')
        ],
        defaultValue: { left: 0, top: 0, width: 64, height: 32, orientation: 'left-right' },
        icon: 'material:align_horizontal_left',
        // Old style properties are migrated in every project, the refresh rate is added just where
        // flows are supported. The text '0' is not empty, so it passes the check below.
        beforeLoadHook: (_graph, json, project?: Project) => {
            for (const name of ['textStyle', 'line1Style', 'line2Style']) migrateStyleProperty(json, name);
            if (project?.projectTypeTraits.hasFlowSupport) json.refreshRate ??= '0';
        },
        // The defaults apply to undefined properties alone, so limits already set survive. The
        // change goes through the store, not straight onto the object, so that the store knows of
        // it.
        convertToFlows: graph => {
            const { min = '0', max = '100', refreshRate = '250' } = graph;
            getProjectStore(graph).updateObject(graph, { min, max, refreshRate });
        },
        check: (graph, messages) => {
            // Without flows the limits and the refresh rate may stay unset, and just the data is
            // required.
            const needed = hasFlowSupport(graph) ? (['data', 'min', 'max', 'refreshRate'] as const) : (['data'] as const);
            for (const name of needed) if (!graph[name]) messages.push(propertyNotSetMessage(graph, name));
        }
    });
}
registerClass('BarGraphWidget', BarGraphWidget);
