/*
 * Describes what a line chart stores: the class of a single line, the property list of the chart,
 * the values a new chart starts with and the upgrade of older JSON. The chart's own module imports
 * these and puts them in its class info. In return, this one imports the chart as a type alone,
 * which adds no import cycle at run time. The switches are expressions kept as strings, so one
 * that is on is stored as 'true' and not as a boolean.
 */
import { checkExpression } from '../../../flow/common/expression/expression.ts';
import { checkPart } from '../../../pages/common/components/check-part.ts';
import { getComponent } from '../../../pages/common/components/component-around.ts';
import { makeDataPropertyInfo, makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { makeStylePropertyInfo, migrateStyleProperty } from '../../../pages/common/widgets/widget-properties.ts';
import { type ClassInfo, type JsonObject, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { labelOfLine, lineLabelProperty, makeRangeOption, makeSampleProperties, marginProperty, newChart } from '../figures/chart-properties.ts';
import type { LineChartEmbeddedWidget } from './line-chart.ts';

/** A line of the charts on devices. */
export class LineChartEmbeddedLine extends QelObject {
    declare label?: string;
    declare color: string;
    declare width?: number;
    declare value?: string;

    static override classInfo: ClassInfo<LineChartEmbeddedLine> = makeClassInfo({
        properties: [
            lineLabelProperty,
            { name: 'color', type: PropertyType.ThemedColor, referencedObjectCollectionPath: 'colors', propertyGridGroup: 'specific' },
            { name: 'width', displayName: 'Line width', type: PropertyType.Number, propertyGridGroup: 'specific' },
            makeExpressionProperty({ name: 'value' }, 'double')
        ],
        defaultValue: { color: '#333333', width: 1.5 },
        label: labelOfLine,
        listLabel: () => '',
        // Lines stored without a width get the one that new lines start with. A stored 0 is kept,
        // since `??=` replaces null and undefined alone.
        beforeLoadHook: (_line, json) => {
            json.width ??= 1.5;
        },
        check: (line, messages) => {
            // Expressions are checked in the context of the chart that holds the line; without one
            // there is nothing to check them against.
            const chart = getComponent(line);
            if (!chart) return;
            // An unset label or value is checked as an empty expression rather than skipped.
            for (const name of ['label', 'value']) checkPart(line, name, 'expression', (_, text) => checkExpression(chart, text ?? ''), messages);
        }
    });
}
registerClass('LineChartEmbeddedLine', LineChartEmbeddedLine);

/**
 * The ends of the Y range can be edited only while the range is 'fixed'. The generic parameter
 * preserves the literal name in the type of the list below.
 */
const rangeEnd = <Name extends string>(name: Name) =>
    makeDataPropertyInfo(name, { disabled: chart => (chart as LineChartEmbeddedWidget).yAxisRangeOption !== 'fixed' }, 'double');

/**
 * The line class has to be declared above, because it is passed on here while the module loads.
 */
export const lineChartProperties = [
    ...makeSampleProperties(LineChartEmbeddedLine),
    makeDataPropertyInfo('showTitle', {}, 'boolean'),
    makeDataPropertyInfo('showLegend', {}, 'boolean'),
    makeDataPropertyInfo('showXAxis', { displayName: 'Show X axis' }, 'boolean'),
    makeDataPropertyInfo('showYAxis', { displayName: 'Show Y axis' }, 'boolean'),
    makeDataPropertyInfo('showGrid', {}, 'boolean'),
    makeDataPropertyInfo('title', {}, 'string'),
    makeRangeOption('yAxisRangeOption'),
    rangeEnd('yAxisRangeFrom'),
    rangeEnd('yAxisRangeTo'),
    { name: 'maxPoints', type: PropertyType.Number, propertyGridGroup: 'specific' },
    marginProperty,
    makeDataPropertyInfo('marker', {}, 'float'),
    makeStylePropertyInfo('style', 'Default style'),
    makeStylePropertyInfo('titleStyle', 'Title style'),
    makeStylePropertyInfo('legendStyle', 'Legend style'),
    makeStylePropertyInfo('xAxisStyle', 'X axis style'),
    makeStylePropertyInfo('yAxisStyle', 'Y axis style'),
    makeStylePropertyInfo('markerStyle', 'Marker style')
] as const;

/**
 * Shared by several defaults, so it must not be changed in place; `yAxisStyle` copies it to add
 * its alignment.
 */
const usesDefault = { useStyle: 'default' };

export const lineChartDefaults = {
    ...newChart,
    showTitle: 'true',
    showLegend: 'true',
    showXAxis: 'true',
    showYAxis: 'true',
    showGrid: 'true',
    maxPoints: 40,
    marker: 'null',
    titleStyle: usesDefault,
    legendStyle: usesDefault,
    xAxisStyle: usesDefault,
    yAxisStyle: { ...usesDefault, alignHorizontal: 'right' },
    markerStyle: usesDefault
} as object;

/** Numbers, not expressions: the device takes 0 for a limit that isn't set. */
export const lineChartLimits = { yAxisRangeFrom: 0, yAxisRangeTo: 10 };

/**
 * Changes the JSON in place, before a chart is loaded from it. Just the absent options are filled,
 * so a stored 'false' survives.
 */
export function convertOldLineChart(json: JsonObject): void {
    for (const name of ['showTitle', 'showXAxis', 'showYAxis', 'showGrid']) json[name] ??= 'true';
    json.marker ??= 'null';
    for (const name of ['titleStyle', 'legendStyle', 'xAxisStyle', 'yAxisStyle', 'markerStyle']) migrateStyleProperty(json, name);
}
