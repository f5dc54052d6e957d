import { makeDataPropertyInfo, makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { forDashboards, VISUALISER_GROUP } from '../dashboard/dashboard-widget.ts';

const FORMATS = 'Possible values: "float", "double", "rigol-byte", "rigol-word", "csv"';
const UNIT_NAMES = 'Possible values: "voltage", "current", "watt", "power", "time", "frequency", "joule"';

/** What is told of each waveform, in the order in which a build writes it. */
const FIELDS = [
    makeExpressionProperty({ name: 'chartData', displayName: 'Chart data' }, 'any'),
    makeExpressionProperty({ name: 'format', formText: FORMATS }, 'string'),
    makeExpressionProperty({ name: 'samplingRate' }, 'integer'),
    makeExpressionProperty({ name: 'unitName', displayName: 'Unit', formText: UNIT_NAMES }, 'string'),
    makeExpressionProperty({ name: 'color', displayName: 'Color' }, 'string'),
    makeExpressionProperty({ name: 'label' }, 'string'),
    makeExpressionProperty({ name: 'offset' }, 'double'),
    makeExpressionProperty({ name: 'scale' }, 'double')
].map(field => ({ ...field, isOptional: true }));

/** One waveform of a chart with several. */
export class WaveformDefinition extends QelObject {
    declare chartData?: string;
    declare format?: string;
    declare samplingRate?: string;
    declare unitName?: string;
    declare color?: string;
    declare label?: string;
    declare offset?: string;
    declare scale?: string;

    static override classInfo: ClassInfo<WaveformDefinition> = makeClassInfo({
        properties: FIELDS,
        defaultValue: {},
        label: ({ label }) => label ?? '',
        listLabel: ({ label }) => label ?? ''
    });
}
registerClass('WaveformDefinition', WaveformDefinition);

type ChartType = 'single' | 'multi' | 'dlog' | 'history-item';

const isNot =
    (...types: ChartType[]) =>
    ({ chartType }: QELChartWidget) =>
        !types.includes(chartType);

/** Waveforms as the history of instruments shows them. */
export class QELChartWidget extends Widget {
    declare chartType: ChartType;
    declare chartData?: string;
    declare format?: string;
    declare samplingRate?: string;
    declare unitName?: string;
    declare color?: string;
    declare label?: string;
    declare offset?: string;
    declare scale?: string;
    declare charts: WaveformDefinition[];
    declare historyItemID?: string;

    static override classInfo: ClassInfo<QELChartWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: VISUALISER_GROUP,
        properties: [
            makeDataPropertyInfo('data', { hideInPropertyGrid: true }),
            {
                name: 'chartType',
                displayName: 'Chart mode',
                type: PropertyType.Enum,
                enumItems: [
                    { id: 'single', label: 'Single chart' },
                    { id: 'multi', label: 'Multiple charts' },
                    { id: 'dlog', label: 'QEL DLOG' },
                    { id: 'history-item', label: 'Instrument History Item' }
                ],
                enumDisallowUndefined: true,
                propertyGridGroup: 'specific'
            },
            ...FIELDS.map(field => ({
                ...field,
                propertyGridGroup: 'specific',
                ...(field.name === 'unitName' && { displayName: 'Unit name' }),
                disabled: field.name === 'chartData' ? isNot('single', 'dlog') : isNot('single')
            })),
            {
                name: 'charts',
                type: PropertyType.Array,
                typeClass: WaveformDefinition,
                propertyGridGroup: 'specific',
                partOfNavigation: false,
                enumerable: false,
                hasExpressionProperties: true,
                defaultValue: [],
                disabled: isNot('multi')
            },
            makeExpressionProperty(
                { name: 'historyItemID', displayName: 'History item ID', propertyGridGroup: 'specific', disabled: isNot('history-item') },
                'string'
            )
        ],
        defaultValue: { left: 0, top: 0, width: 480, height: 320, chartType: 'single', charts: [] },
        icon: 'material:ssid_chart',
        getAdditionalFlowProperties: chart =>
            chart.charts.flatMap((_, index) => FIELDS.map(field => ({ ...field, name: `charts[${index}].${field.name}` })))
    });
}
registerClass('QELChartWidget', QELChartWidget);
