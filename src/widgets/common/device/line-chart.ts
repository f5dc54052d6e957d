/*
 * Charts values as lines, with a preview for the editor and two sets of data for the device.
 * `draw` evaluates title, switches and range, but takes the curves from computed samples. The
 * build is split: `buildFlowWidgetSpecific` writes 16-bit fields such as data indexes, margins and
 * styles, and `buildFlowComponentSpecific` writes the point limit and the expressions of the X
 * value and the lines. The properties, defaults and conversion of old JSON come from the module
 * for line chart properties.
 */
import { WIDGET_TYPE_LINE_CHART } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { getThemedColor } from '../../../assets/common/colors/themed-color.ts';
import type { ComponentInput } from '../../../pages/common/components/connectors.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { evalProperty, getBooleanValue, getNumberValue } from '../../../pages/common/drawing/property-values.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import type { RectObject } from '../../../project/common/model/rect-object.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { VISUALISER_GROUP } from '../dashboard/dashboard-widget.ts';
import { DeviceWidget, notForLite } from './device-widget.ts';
import { convertOldLineChart, lineChartDefaults, type LineChartEmbeddedLine, lineChartLimits, lineChartProperties } from './line-chart-properties.ts';
import { type ChartLine, paintLineChart } from './painters/line-chart.ts';

/**
 * Both numbers are written into the image by `buildFlowWidgetSpecific`, so they are part of its
 * format.
 */
const FIXED_RANGE = 0;
const FLOATING_RANGE = 1;

/** Of the lines in the editor. */
const SAMPLE_POINTS = 40;

export const getSampleValues = (line: number): number[] =>
    Array.from({ length: SAMPLE_POINTS }, (_, point) => 5 + (4 - (line % 4)) * Math.sin(point / 6 + line));

/** Collects values while it runs, and draws the latest as lines. */
export class LineChartEmbeddedWidget extends DeviceWidget {
    declare xValue?: string;
    declare lines: LineChartEmbeddedLine[];
    declare showTitle?: string;
    declare showLegend?: string;
    declare showXAxis?: string;
    declare showYAxis?: string;
    declare showGrid?: string;
    declare title?: string;
    declare yAxisRangeOption?: 'floating' | 'fixed';
    declare yAxisRangeFrom?: string | number;
    declare yAxisRangeTo?: string | number;
    declare maxPoints?: number;
    declare margin: RectObject;
    declare marker?: string;
    declare titleStyle: Style;
    declare legendStyle: Style;
    declare xAxisStyle: Style;
    declare yAxisStyle: Style;
    declare markerStyle: Style;

    override getInputs(): ComponentInput[] {
        // `reset` comes ahead of the inherited inputs and is optional, so it may stay unconnected.
        return [{ name: 'reset', type: 'any', isSequenceInput: false, isOptionalInput: true }, ...super.getInputs()];
    }

    /**
     * An empty title gives undefined. Without flow support the property is plain text and not an
     * expression, so it is returned as it stands.
     */
    getTitle(flowContext: FlowContext): unknown {
        if (!this.title) return undefined;
        return hasFlowSupport(this) ? evalProperty(flowContext, this, 'title') : this.title;
    }

    override draw(surface: Surface, flowContext: FlowContext): void {
        const isShown = (name: `show${'Title' | 'Legend' | 'XAxis' | 'YAxis' | 'Grid'}`) => getBooleanValue(flowContext, this, name, false);
        // Missing sides count as 0, but `margin` itself has to be there: destructuring undefined
        // throws.
        const { top = 0, right = 0, bottom = 0, left = 0 } = this.margin;
        const range = (name: `yAxisRange${'From' | 'To'}`, otherwise: number) => getNumberValue(flowContext, this, name, otherwise);
        // A hidden title is undefined, while a shown one without text is an empty string, which
        // lets the painter tell them apart.
        paintLineChart(surface, {
            title: isShown('showTitle') ? String(this.getTitle(flowContext) ?? '') : undefined,
            showLegend: isShown('showLegend'),
            showXAxis: isShown('showXAxis'),
            showYAxis: isShown('showYAxis'),
            showGrid: isShown('showGrid'),
            places: Array.from({ length: SAMPLE_POINTS }, (_, index) => index),
            lines: this.lines.map((line, index) => this.getSample(flowContext, line, index)),
            yRange: this.yAxisRangeOption === 'fixed' ? { from: range('yAxisRangeFrom', 0), to: range('yAxisRangeTo', 10) } : undefined,
            margin: { top, right, bottom, left },
            style: getDrawnStyle(this.style),
            titleStyle: getDrawnStyle(this.titleStyle),
            legendStyle: getDrawnStyle(this.legendStyle),
            xAxisStyle: getDrawnStyle(this.xAxisStyle),
            yAxisStyle: getDrawnStyle(this.yAxisStyle),
            markerStyle: getDrawnStyle(this.markerStyle)
        });
    }

    /** The editor knows no values yet: it shows what lines will look like. */
    private getSample(flowContext: FlowContext, line: LineChartEmbeddedLine, index: number): ChartLine {
        // The path addresses the line by position, so `index` has to be its place in `this.lines`.
        // If evaluation gives null or undefined, the label's expression is shown as written.
        const label = String(evalProperty(flowContext, this, `lines[${index}].label`) ?? line.label ?? '');
        const values = getSampleValues(index);
        return { label, color: getThemedColor(getProjectStore(this), line.color).colorValue, width: line.width ?? 1.5, values };
    }

    /**
     * The order of the writes is the layout: six data indexes, the range mode, two limits, four
     * margins, the marker, five styles and the component index, which makes 20 fields of 16 bits
     * or 40 bytes. A new field in the middle would shift the ones behind it for the reader.
     */
    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        const { margin } = this;
        const writeData = (...names: string[]) => names.forEach(name => writer.writeInt16(assets.getWidgetDataItemIndex(this, name)));
        writeData('title', 'showTitle', 'showLegend', 'showXAxis', 'showYAxis', 'showGrid');
        writer.writeInt16(this.yAxisRangeOption === 'fixed' ? FIXED_RANGE : FLOATING_RANGE);
        writeData('yAxisRangeFrom', 'yAxisRangeTo');
        // Position, not name, identifies a side in the image, so this order has to stay even
        // though the painter's object lists the top first.
        for (const side of ['left', 'top', 'right', 'bottom'] as const) writer.writeInt16(margin[side] ?? 0);
        writeData('marker');
        for (const name of ['titleStyle', 'legendStyle', 'xAxisStyle', 'yAxisStyle', 'markerStyle']) writer.writeInt16(assets.getStyleIndex(this, name));
        writer.writeUint16(assets.getComponentIndex(this));
    }

    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // The chart is the context for these expressions, also for those of its lines. An unset
        // one is written as an empty expression, so the record keeps its shape.
        const writeExpression = (expression: string | undefined) => writer.writeObjectOffset(() => assets.writeExpression(writer, this, expression ?? ''));
        writer.writeUint32(this.maxPoints ?? 0);
        writeExpression(this.xValue);
        writer.writeArray(this.lines, line => {
            writeExpression(line.label);
            writer.writeUint16(assets.getColorIndex(line, 'color'));
            // Fills the colour index up to four bytes, so the float behind it keeps its 32-bit
            // alignment.
            writer.writeUint16(0);
            writer.writeFloat(line.width ?? 0);
            writeExpression(line.value);
        });
    }

    static override classInfo: ClassInfo<LineChartEmbeddedWidget> = makeDerivedClassInfo(Widget.classInfo, {
        // Its values are expressions, which only flows have.
        enabledInComponentPalette: (projectType, store) => notForLite.enabledInComponentPalette(projectType) && (store?.projectTypeTraits.hasFlowSupport ?? true),
        componentPaletteGroupName: VISUALISER_GROUP,
        flowComponentId: WIDGET_TYPE_LINE_CHART,
        properties: [...lineChartProperties],
        defaultValue: lineChartDefaults,
        componentDefaultValue: () => lineChartLimits,
        icon: 'material:show_chart',
        showTreeCollapseIcon: 'never',
        // Covers the chart's own entries; the line class has a hook for missing widths.
        beforeLoadHook: (_chart, json) => convertOldLineChart(json)
    });
}
registerClass('LineChartEmbeddedWidget', LineChartEmbeddedWidget);
