/*
 * Builds a history row from chart samples or from what a widget shows, and adds it to the history
 * of an instrument. The item type picked in the editor is written into the built flow as a byte,
 * and the execution reads that byte to choose how the row is made. Everything is evaluated and
 * checked first; only the adding is left for `runLater`. The id of the new row then goes out
 * before the sequence continues.
 */
import { FORMAT_CHOICES, WaveformFormat } from '../../../charts/common/samples/waveform-formats.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { type ComponentOutput, optionalOutput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ComponentExecution, type HostState, registerExecution } from '../../../pages/common/running/component-execution.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { HistoryItemData } from '../../../widgets/common/figures/history-item-data.ts';
import { runLater } from '../outside/run-later.ts';
import { ReachedStepActionComponent } from '../step-action-component.ts';
import { flowInstruments, type HistoryRow } from './instrument-value.ts';

/**
 * These numbers are stored in built flows and compared when they run, so a flow built with one
 * numbering can't be run with another.
 */
const ITEM_TYPE_NONE = 0;
const ITEM_TYPE_QEL_CHART = 1;
const ITEM_TYPE_WIDGET = 2;

/** The properties of a chart in the order in which they are read, with what a message calls each. */
const CHART_PROPERTIES = {
    chartDescription: ['string', 'description'],
    chartData: ['blob', 'data'],
    chartSamplingRate: ['float', 'sampling rate'],
    chartOffset: ['double', 'offet'],
    chartScale: ['double', 'scale'],
    chartFormat: ['string', 'format', '"float", "double", "rigol-byte", "rigol-word", "csv"'],
    chartUnit: ['string', 'unit', '"voltage", "current", "watt", "power", "time", "frequency", "joule"'],
    chartColor: ['string', 'color'],
    chartColorInverse: ['string', 'color inverse'],
    chartLabel: ['string', 'label'],
    chartMajorSubdivisionHorizontal: ['integer', 'major subdivision horizontal'],
    chartMajorSubdivisionVertical: ['integer', 'major subdivision vertical'],
    chartMinorSubdivisionHorizontal: ['integer', 'minor subdivision horizontal'],
    chartMinorSubdivisionVertical: ['integer', 'minor subdivision vertical'],
    chartHorizontalScale: ['double', 'horizontal scale'],
    chartVerticalScale: ['double', 'vertical scale']
} as const satisfies Record<string, readonly [type: string, what: string, formText?: string]>;
/**
 * Taken from the keys of the table, so a property added there is at once known to the editor, to
 * the reading loop and to the types.
 */
type ChartProperty = keyof typeof CHART_PROPERTIES;

type ItemType = 'chart' | 'widget';
/**
 * Disables a property unless its item type is the chosen one. While nothing is chosen, `itemType`
 * is undefined and the properties of both kinds are disabled.
 */
const onlyFor = (wanted: ItemType) => ({ propertyGridGroup: 'specific', disabled: ({ itemType }: { itemType?: ItemType }) => itemType !== wanted });

/** Puts samples, or what a widget shows, into the history of an instrument. */
export class AddToInstrumentHistoryActionComponent extends ReachedStepActionComponent {
    declare instrument: string;
    declare itemType?: ItemType;
    declare widget: string;

    override getOutputs(): ComponentOutput[] {
        const [sequence, ...others] = super.getOutputs();
        return [sequence!, optionalOutput('id', 'string'), ...others];
    }

    override buildFlowComponentSpecific(_assets: BuildAssets, writer: ImageWriter): void {
        // The execution reads this as its parameter 0, so both must agree on size and place. For
        // example "widget" is written as 2; with no choice made 0 is written, which the execution
        // refuses as an invalid item type.
        writer.writeUint8(this.itemType === 'chart' ? ITEM_TYPE_QEL_CHART : this.itemType === 'widget' ? ITEM_TYPE_WIDGET : ITEM_TYPE_NONE);
    }

    static override classInfo: ClassInfo<AddToInstrumentHistoryActionComponent> = makeDerivedClassInfo<any>(ReachedStepActionComponent.classInfo, {
        properties: [
            makeExpressionProperty({ name: 'instrument', propertyGridGroup: 'specific' }, 'object:Instrument'),
            {
                name: 'itemType',
                type: PropertyType.Enum,
                enumItems: [
                    { id: 'chart', label: 'QEL-Chart' },
                    { id: 'widget', label: 'Widget' }
                ],
                propertyGridGroup: 'specific'
            },
            ...Object.entries(CHART_PROPERTIES).map(([name, [type, , formText]]) => makeExpressionProperty({ name, formText, ...onlyFor('chart') }, type)),
            makeExpressionProperty({ name: 'widget', ...onlyFor('widget') }, 'widget')
        ],
        icon: 'material:playlist_add',
        componentPaletteGroupName: 'Instrument',
        componentHeaderColor: '#FDD0A2',
        // Brings saved components to the present form before they load: the item types "plotly"
        // and "tabulator" both become "widget", and the value of `plotlyWidget` goes to `widget`.
        // Without this the item type would match neither choice and be built as 0.
        beforeLoadHook: (_component, json) => {
            if (json.itemType === 'plotly' || json.itemType === 'tabulator') json.itemType = 'widget';
            if (json.plotlyWidget !== undefined) json.widget = takeKey(json, 'plotlyWidget');
        }
    });
}
registerClass('AddToInstrumentHistoryActionComponent', AddToInstrumentHistoryActionComponent);

/**
 * Puts the samples into `data` and all that describes them into a JSON message.
 */
function makeChartRow(context: ComponentExecution): HistoryRow {
    const values = {} as Record<ChartProperty, any>;
    for (const [name, [, what]] of Object.entries(CHART_PROPERTIES)) {
        const value: unknown = context.evalProperty(name);
        // Only undefined and null count as absent, so an offset of 0 or an empty label passes. The
        // first absent property in the order of the table ends the loop and names itself: without
        // a sampling rate the message is "Invalid Chart sampling rate property".
        if (value === undefined || value === null) throw new Error(`Invalid Chart ${what} property`);
        values[name as ChartProperty] = value;
    }
    const data = values.chartData as Uint8Array;
    // The cast above checks nothing at run time. A text or a plain array of numbers gets through
    // the loop and is stopped here, before its length is used.
    if (!(data instanceof Uint8Array)) throw new Error('Invalid Chart data property');
    // A format name that isn't among the choices is no error but falls back to `NUMBER_ARRAY`. The
    // unit is put into small letters, so "Voltage" and "voltage" give the same `unitName`.
    // `dataLength` counts bytes, not samples: 1200 bytes give 1200, whatever the format.
    const message = {
        state: 'success',
        fileType: { mime: 'application/qel-raw' },
        description: values.chartDescription,
        waveformDefinition: {
            samplingRate: values.chartSamplingRate,
            format: FORMAT_CHOICES.find(({ flowName }) => flowName === values.chartFormat)?.format ?? WaveformFormat.NUMBER_ARRAY,
            unitName: String(values.chartUnit).toLowerCase(),
            color: values.chartColor,
            colorInverse: values.chartColorInverse,
            label: values.chartLabel,
            offset: values.chartOffset,
            scale: values.chartScale
        },
        viewOptions: {
            axesLines: {
                type: 'fixed',
                majorSubdivision: { horizontal: values.chartMajorSubdivisionHorizontal, vertical: values.chartMajorSubdivisionVertical },
                minorSubdivision: { horizontal: values.chartMinorSubdivisionHorizontal, vertical: values.chartMinorSubdivisionVertical }
            }
        },
        horizontalScale: values.chartHorizontalScale,
        verticalScale: values.chartVerticalScale,
        dataLength: data.length
    };
    return { type: 'instrument/file-download', message: JSON.stringify(message), data };
}

/**
 * The widget itself decides the type of the row and its message; no bytes go along. The checks run
 * from the handle to the widget's state, since each needs the one before.
 */
function makeWidgetRow(context: ComponentExecution): HistoryRow {
    const handle: unknown = context.evalProperty('widget');
    if (!handle) throw new Error('Invalid widget property');
    if (!context.getWidgetHandleInfo(handle as number)) throw new Error('Invalid widget handle');
    const state = context.getWidgetState<HostState & { getInstrumentItemData?(): HistoryItemData }>(handle as number);
    // A widget qualifies by having `getInstrumentItemData`, whatever its kind; one that has no
    // state yet fails in the same way.
    if (!state?.getInstrumentItemData) throw new Error('Invalid Plotly widget execution state');
    const { itemType, message } = state.getInstrumentItemData();
    return { type: itemType, message: JSON.stringify(message) };
}

registerExecution(AddToInstrumentHistoryActionComponent, context => {
    // Just the id is needed here, so the instrument needn't be connected. A missing or null
    // instrument ends in the same error as one without a string id.
    const id: unknown = (context.evalProperty('instrument') as { id?: unknown } | undefined)?.id;
    if (typeof id !== 'string') throw new Error('Invalid instrument property');
    const itemType = context.getUint8Param(0);
    if (itemType !== ITEM_TYPE_QEL_CHART && itemType !== ITEM_TYPE_WIDGET) throw new Error('Invalid item type');
    // Made before `runLater`, so the row holds the values of the moment when the step was reached,
    // and a bad property throws from the step itself.
    const row = itemType === ITEM_TYPE_QEL_CHART ? makeChartRow(context) : makeWidgetRow(context);
    runLater(context, async later => {
        // If adding fails, neither output is reached.
        later.propagateValue('id', await flowInstruments().addToHistory(id, row));
        later.propagateValueThroughSeqout();
    });
});
