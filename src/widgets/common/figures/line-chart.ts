/*
 * Defines the line chart widget, the lines it holds, and what happens when it runs in a flow. At
 * build time the label, value and visible expressions of the lines go into the image as three
 * lists; at run time they are read back by position, so both sides must agree on the order. A run
 * hands x and the line values as one sample to the execution state, which outlives the run, and
 * then notes a change for the views. Stored charts pass through a conversion while they are still
 * JSON.
 */
import { humanize } from '../../../base/common/text.ts';
import { toStringLiteral } from '../../../flow/common/expression/template-literal.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import type { ComponentInput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { registerExecution } from '../../../pages/common/running/component-execution.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { executeWidget } from '../../../pages/common/widgets/widget-execution.ts';
import { makeStylePropertyInfo, migrateStyleProperty } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import { type ClassInfo, type JsonObject, makeClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import type { RectObject } from '../../../project/common/model/rect-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { forDashboards, VISUALISER_GROUP } from '../dashboard/dashboard-widget.ts';
import { labelOfLine, lineLabelProperty, makeRangeOption, makeSampleProperties, marginProperty, newChart } from './chart-properties.ts';
import { PlotlyLineChartExecutionState } from './line-chart-samples.ts';

/** Where the lists of expressions stand in the chart's part of the image. */
const LABELS = 0;
const VALUES = 8;
const VISIBLE = 16;

const text = <Name extends string>(name: Name) => ({ name, type: PropertyType.String, propertyGridGroup: 'specific' });
const flag = <Name extends string>(name: Name, displayName?: string) => ({
    name,
    type: PropertyType.Boolean,
    checkboxStyleSwitch: true,
    propertyGridGroup: 'specific',
    ...(displayName && { displayName })
});
const rangeEnd = <Name extends string>(name: Name, option: 'xAxisRangeOption' | 'yAxisRangeOption') =>
    makeExpressionProperty({ name, propertyGridGroup: 'specific', disabled: (chart: LineChartWidget) => chart[option] !== 'fixed' }, 'double');

/** Each new line of a chart has a colour of its own. They can be read on light and on dark pages. */
const LINE_COLORS = ['#4470ee', '#c28400', '#cc3b76', '#1a9fb8'];

export class LineChartLine extends QelObject {
    declare label?: string;
    declare color: string;
    declare value?: string;
    declare visible?: string;

    static override classInfo: ClassInfo<LineChartLine> = makeClassInfo({
        properties: [
            lineLabelProperty,
            { name: 'color', type: PropertyType.Color, propertyGridGroup: 'specific' },
            makeExpressionProperty({ name: 'value' }, 'double'),
            makeExpressionProperty({ name: 'visible' }, 'boolean')
        ],
        defaultValue: { color: '#333333', visible: 'true' },
        // The colour goes by how many lines there are already: none gives the first, three the
        // fourth, and four the first again, as 4 % 4 is 0.
        newItem: async list => newObject(getProjectStore(list), LineChartLine, { color: LINE_COLORS[list.length % LINE_COLORS.length] }),
        label: labelOfLine,
        listLabel: () => '',
        beforeLoadHook: (_line, json) => {
            // Lines stored without this key are shown. The value is the text of an expression,
            // hence 'true' and not a boolean.
            json.visible ??= 'true';
        }
    });
}
registerClass('LineChartLine', LineChartLine);

type RangeOption = 'floating' | 'fixed';

/** Records a sample each time it runs, and draws the latest as lines. */
export class LineChartWidget extends Widget {
    declare xValue?: string;
    declare lines: LineChartLine[];
    declare title?: string;
    declare displayModebar: 'hover' | 'always' | 'never';
    declare showLegend: boolean;
    declare showGrid: boolean;
    declare showZeroLines: boolean;
    declare showXAxis: boolean;
    declare xAxisTickSuffix?: string;
    declare xAxisRangeOption: RangeOption;
    declare xAxisRangeFrom?: string;
    declare xAxisRangeTo?: string;
    declare showYAxis: boolean;
    declare yAxisTickSuffix?: string;
    declare yAxisRangeOption: RangeOption;
    declare yAxisRangeFrom?: string;
    declare yAxisRangeTo?: string;
    /**
     * An expression, evaluated at each run that isn't a reset. When it gives undefined the samples
     * have no limit; when it gives 0 none is kept.
     */
    declare maxPoints?: string;
    declare margin: RectObject;
    declare marker?: string;
    declare markerStyle: Style;

    /**
     * Puts an optional reset input before those of the base class. Its type is open, since the
     * execution asks only whether there is a value.
     */
    override getInputs(): ComponentInput[] {
        return [{ name: 'reset', type: 'any', isSequenceInput: false, isOptionalInput: true }, ...super.getInputs()];
    }

    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // A missing expression is written as an empty text and not skipped, so that the same
        // position in each of the three lists belongs to the same line. The path looks like
        // lines[2].value.
        const writeList = (name: 'label' | 'value' | 'visible') =>
            writer.writeArray(this.lines, (line, index) => assets.writeExpression(writer, this, line[name] ?? '', `lines[${index}].${name}`));
        // LABELS, VALUES and VISIBLE count on this order: the list written first is read at 0, the
        // second at 8, the third at 16.
        writeList('label');
        writeList('value');
        writeList('visible');
    }

    static override classInfo: ClassInfo<LineChartWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: VISUALISER_GROUP,
        properties: [
            ...makeSampleProperties(LineChartLine),
            text('title'),
            {
                name: 'displayModebar',
                displayName: 'Display mode bar',
                type: PropertyType.Enum,
                enumItems: ['hover', 'always', 'never'].map(id => ({ id })),
                enumDisallowUndefined: true,
                propertyGridGroup: 'specific'
            },
            flag('showLegend'),
            flag('showGrid'),
            flag('showZeroLines'),
            flag('showXAxis', 'Show X axis'),
            text('xAxisTickSuffix'),
            makeRangeOption('xAxisRangeOption'),
            rangeEnd('xAxisRangeFrom', 'xAxisRangeOption'),
            rangeEnd('xAxisRangeTo', 'xAxisRangeOption'),
            flag('showYAxis', 'Show Y axis'),
            text('yAxisTickSuffix'),
            makeRangeOption('yAxisRangeOption'),
            rangeEnd('yAxisRangeFrom', 'yAxisRangeOption'),
            rangeEnd('yAxisRangeTo', 'yAxisRangeOption'),
            makeExpressionProperty({ name: 'maxPoints', propertyGridGroup: 'specific' }, 'integer'),
            marginProperty,
            makeExpressionProperty({ name: 'marker', propertyGridGroup: 'specific' }, 'float'),
            makeStylePropertyInfo('style', 'Default style'),
            makeStylePropertyInfo('markerStyle', 'Marker style')
        ],
        defaultValue: {
            ...newChart,
            displayModebar: 'hover',
            showLegend: true,
            showGrid: true,
            showZeroLines: true,
            showXAxis: true,
            xAxisRangeOption: 'floating',
            xAxisRangeFrom: '0',
            xAxisRangeTo: '10',
            showYAxis: true,
            yAxisRangeFrom: '0',
            yAxisRangeTo: '10',
            maxPoints: '40',
            marker: ''
        } as object,
        icon: 'material:show_chart',
        showTreeCollapseIcon: 'never',
        beforeLoadHook: (_chart, json) => convertOldChart(json)
    });
}
registerClass('LineChartWidget', LineChartWidget);

/**
 * Changes the JSON in place before the chart is loaded. The ??= steps leave a value that is there,
 * also false or an empty text.
 */
function convertOldChart(json: JsonObject): void {
    json.xValue ??= 'Date.now()';
    if (!json.lines) {
        // Without lines, the one value of the chart stands in data and becomes its single line.
        // For measuredVoltage the label is "Measured voltage" with the quotes, as a label is an
        // expression too. The load hook of the line adds visible.
        const value: unknown = takeKey(json, 'data');
        json.lines = [{ label: toStringLiteral(humanize(String(value ?? ''))), color: '#333333', value }];
    }
    for (const axis of ['xAxis', 'yAxis']) {
        // The option and both ends are set together: where the option is missing, ends that are
        // there are overwritten with 0 and 10.
        if (json[`${axis}RangeOption`]) continue;
        Object.assign(json, { [`${axis}RangeOption`]: 'floating', [`${axis}RangeFrom`]: '0', [`${axis}RangeTo`]: '10' });
    }
    for (const name of ['showLegend', 'showXAxis', 'showYAxis', 'showGrid', 'showZeroLines']) json[name] ??= true;
    json.displayModebar ??= 'hover';
    if (typeof json.maxPoints === 'number') json.maxPoints = String(json.maxPoints);
    migrateStyleProperty(json, 'markerStyle');
}

const isGiven = (value: unknown) => value !== undefined && value !== null;

registerExecution(LineChartWidget, context => {
    executeWidget(context);
    // Whatever value arrives, also null or false, counts as a reset. It is cleared at once, so
    // that it doesn't count for the next run again.
    const isReset = context.getInputValue('reset') !== undefined;
    if (isReset) context.clearInputValue('reset');
    // The first run makes the state and later ones go on with it; a new one each time would lose
    // the samples.
    const known = context.getComponentExecutionState<PlotlyLineChartExecutionState>();
    const state = known ?? new PlotlyLineChartExecutionState();
    if (!known) context.setComponentExecutionState(state);
    // Labels and visibility belong to the state and not to a sample. They are replaced at each
    // run, also at a reset, so the latest ones hold for older samples as well.
    state.labels = context.getExpressionListParam(LABELS);
    state.visible = context.getExpressionListParam(VISIBLE);
    if (isReset) state.clear();
    else {
        const maxPoints: number | undefined = context.evalProperty('maxPoints', ['integer', 'double']);
        // Without an x nothing is recorded. Once the state exists, a run whose line values are all
        // missing still adds a sample; they become NaN in its numbers.
        const xValue: unknown = context.evalProperty('xValue');
        const lineValues = context.getExpressionListParam(VALUES);
        // A chart may run once before there is anything to record.
        if (isGiven(xValue) && (known || lineValues.some(isGiven))) state.add({ xValue, lineValues }, maxPoints);
    }
    // Also needed after a reset, or the views wouldn't hear that the chart is empty.
    state.noteChange();
});
