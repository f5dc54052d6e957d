/*
 * Shows a recorded data log as a stack of charts and exports it as CSV. The row's bytes get an
 * address, the address is sent to the main process for a description, and the axes, the texts and
 * the places of the columns are derived from that description. Reading the dlog getter is what
 * starts the request, so rendering alone sets everything going, and the MobX fields bring the view
 * back when answers come. Samples are opened column by column, and only when a chart reads them.
 * The item owns its settings and its current charts controller until dispose.
 */
import { computed, computedStruct, makeObservable, observableRef, runInAction } from 'mobx';
import type { ReactNode } from 'react';
import { formatDateTimeLong } from '../../../base/common/dates.ts';
import { roundNumber } from '../../../base/common/numbers.ts';
import type { Unit } from '../../../base/common/unit.ts';
import { FREQUENCY_UNIT, TIME_UNIT } from '../../../base/common/units.ts';
import { exportSamples } from '../../../charts/browser/export-samples.tsx';
import type { ChartMode } from '../../../charts/browser/stack/chart-mode.ts';
import type { ChartsController } from '../../../charts/browser/stack/charts-controller.ts';
import type { ChartWaveform } from '../../../charts/browser/stack/line-controller.ts';
import type { WaveformPlace } from '../../../charts/common/samples/samples-service.ts';
import { checkMime } from '../../../instrument/common/files/file-state.ts';
import { MIME_QEL_DLOG } from '../../../instrument/common/files/file-type.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import type { Store } from '../../../platform/common/database/store.ts';
import { type DlogDescription, EMPTY_DLOG, ScaleType } from '../../common/dlog/decode-dlog.ts';
import { columnPlace } from '../../common/dlog/dlog-columns.ts';
import { dlogUnitToBrivonUnit } from '../../common/dlog/dlog-units.ts';
import { HISTORY_SAMPLES, historyFilesService, samplesAddress } from '../../common/history-files-service.ts';
import { csvNameOf } from '../files/csv-name.ts';
import { FileHistoryItem } from '../files/file-item.tsx';
import type { HistoryRow } from '../model/history-item.ts';
import { registerHistoryItem } from '../model/history-items.ts';
import { type ChartData, ChartPreview } from './chart-preview.tsx';
import { ChartSettings } from './chart-settings.ts';
import { createDlogCharts } from './dlog-charts.ts';
import { HistoryChartsController } from './history-charts-controller.ts';
import { OpenedSamples } from './opened-samples.ts';
import { WaveformTimeAxisModel } from './waveform-axes.ts';
import { WaveformToolbar } from './waveform-toolbar.tsx';

const service = mainProcess.client(historyFilesService);

/** A recording of several quantities. The file itself says what they are. */
export class DlogWaveform extends FileHistoryItem implements ChartData {
    /** Null for what can't be read. */
    private described: DlogDescription | null | undefined;
    private asked = '';
    private readonly columns = new Map<number, OpenedSamples>();
    private settings: ChartSettings | undefined;
    private charts: { controller: ChartsController; dlog: DlogDescription } | undefined;

    constructor(store: Store, row: HistoryRow, data?: Uint8Array) {
        super(store, row, data);
        // The description is replaced as a whole and never changed in place, so a reference is
        // enough to observe. The address is compared by value: views hear of it only when it
        // really differs.
        makeObservable<this, 'described' | 'address'>(this, { described: observableRef, xAxisModel: computed, address: computedStruct });
    }

    /** Where its bytes are; nothing until they have come. */
    protected get address(): string | undefined {
        // The file's length goes into the address, so a file that has grown is described anew.
        return this.transferSucceeded ? samplesAddress(this.store.storeName, this.id, this.fileLength) : undefined;
    }

    /** The main process reads it; until then the recording is empty. */
    get dlog(): DlogDescription {
        const { address } = this;
        // Noted before the request goes out, so the many reads during the wait don't ask again.
        // The earlier description stays in place until the next one arrives, which keeps a growing
        // chart from going blank in between.
        if (address && address !== this.asked) {
            this.asked = address;
            this.describe(address).then(
                dlog => runInAction(() => (this.described = dlog)),
                error => {
                    // A failure counts as a file that can't be read. The address stays noted, so
                    // the same one is not asked for again.
                    console.error('A data log could not be read:', error);
                    runInAction(() => (this.described = null));
                }
            );
        }
        // Null and undefined both look like an empty recording here. Only fault tells them apart,
        // by looking at the field itself.
        return this.described ?? EMPTY_DLOG;
    }

    protected describe(address: string): Promise<DlogDescription | null> {
        return service.describeDlog(address);
    }

    get length(): number {
        return this.dlog.length;
    }

    get samplingRate(): number {
        // A step of 0.001 gives 1000 samples for each unit of x. On a logarithmic axis the unit is
        // one exponent of ten.
        return 1 / this.dlog.xAxis.step;
    }

    get xAxisUnit(): Unit {
        const unit = dlogUnitToBrivonUnit(this.dlog.xAxis.dlogUnit);
        // The description getter compares with TIME_UNIT by identity, so whatever unit is named
        // time has to become that very object.
        return unit.name === 'time' ? TIME_UNIT : unit;
    }

    get xAxisLabel(): string {
        return this.dlog.xAxis.label;
    }

    /** Of a logarithmic x axis, whose steps are exponents of ten. */
    private get firstExponent(): number | undefined {
        const { scaleType, range } = this.dlog.xAxis;
        return scaleType === ScaleType.LOGARITHMIC ? range.min : undefined;
    }

    get xAxisModel(): WaveformTimeAxisModel {
        const { firstExponent } = this;
        // With a first exponent, the axis shows the whole recording at first, instead of one
        // sample per pixel.
        return new WaveformTimeAxisModel(this, firstExponent === undefined ? undefined : { a: firstExponent, b: 0 });
    }

    get isZoomable(): boolean {
        return this.fileState.state !== 'live';
    }

    override get description(): ReactNode {
        const { length, startTime, xAxis } = this.dlog;
        if (length === 0) return undefined;
        const { xAxisUnit: unit, firstExponent } = this;
        const start = startTime === undefined ? '' : `Start time: ${formatDateTimeLong(new Date(startTime))}, `;
        // The exponents are turned back into values here. With a first exponent of 1, a step of
        // 0.1 and 21 values, the factor is 10 ** 0.1, about 1.259, and the maximum is 10 ** (1 +
        // 20 * 0.1) = 1000.
        if (firstExponent !== undefined) return `${start}Step: ×${roundNumber(10 ** xAxis.step, 4)}, Max: ${unit.formatValue(10 ** (firstExponent + (length - 1) * xAxis.step), 4)}`;
        const step = unit.formatValue(xAxis.step, 4);
        // Between n values lie n - 1 steps: 1001 values with a step of 0.001 last 1, not 1.001.
        const end = unit.formatValue((length - 1) * xAxis.step, 4);
        if (unit !== TIME_UNIT) return `${start}Step: ${step}, Max: ${end}`;
        return `${start}Period: ${step}, Sample rate: ${FREQUENCY_UNIT.formatValue(1 / xAxis.step, 1)}, Duration: ${end}`;
    }

    private get chartSettings(): ChartSettings {
        return (this.settings ??= new ChartSettings(this));
    }

    createChartsController(mode: ChartMode): ChartsController {
        const { dlog } = this;
        // A controller serves as long as both the mode and the description object are the same.
        // Each new description therefore builds new charts, and the old controller is destroyed
        // first.
        if (this.charts?.controller.mode === mode && this.charts.dlog === dlog) return this.charts.controller;
        this.charts?.controller.destroy();
        // Read once and kept: outside a reaction a computed getter may build another model at each
        // read, and then the controller would be set on one that the charts don't use.
        const { xAxisModel } = this;
        const controller = new HistoryChartsController(mode, xAxisModel, this.chartSettings, dlog.bookmarks);
        xAxisModel.chartsController = controller;
        controller.show(createDlogCharts(controller, dlog, (column, unit) => this.readColumn(column, unit)));
        this.charts = { controller, dlog };
        return controller;
    }

    private readColumn(column: number, valueUnit: string): ChartWaveform | undefined {
        let samples = this.columns.get(column);
        // One holder per column, kept when the charts are rebuilt. It calls placeOf at each read,
        // so it notices a new address by itself and goes on giving the old samples until the new
        // ones are there.
        if (!samples) this.columns.set(column, (samples = new OpenedSamples(() => this.placeOf(column))));
        const opened = samples.value;
        // Undefined until the samples have come. Reading the value is also what asks for them.
        return opened && { source: opened.source, length: opened.length, samplingRate: this.samplingRate, valueUnit };
    }

    private placeOf(column: number): WaveformPlace | undefined {
        const { address, dlog } = this;
        // There is no place before the bytes have come, nor for a column that the current
        // description doesn't have.
        return address && dlog.yAxes[column] ? { kind: HISTORY_SAMPLES, address, description: columnPlace(dlog, column) } : undefined;
    }

    renderToolbar(charts: ChartsController): ReactNode {
        return <WaveformToolbar chartsController={charts} />;
    }

    /** Why there is no chart. A recording that goes on may still get its first values. */
    private get fault(): string | undefined {
        const { length, yAxes } = this.dlog;
        // Undefined means that no answer has come yet, which is no fault. The check has to stand
        // before the one for null, or a slow answer could not be told from a damaged file.
        if (length > 0 || this.described === undefined || this.fileState.state === 'live') return undefined;
        if (this.described === null) return "The file is damaged, or no data log: it can't be read.";
        return yAxes.length > 0 ? 'The file ends before its first values.' : "The file is damaged: it doesn't say what was recorded.";
    }

    override getPreviewElement(): ReactNode {
        const { fault } = this;
        if (fault) return <div className="file-failure">{fault}</div>;
        return <ChartPreview data={this} content={this.dlog} />;
    }

    override readonly exportCsv = async (): Promise<void> => {
        const { yAxes, xAxis, length } = this.dlog;
        // A logarithm belongs to the picture, not to the values.
        const linear = { ...this.dlog, yAxisScaleType: ScaleType.LINEAR };
        const columns = yAxes.map((_, column): WaveformPlace => ({ kind: HISTORY_SAMPLES, address: this.address!, description: columnPlace(linear, column) }));
        // The x axis comes first, then the columns in the order of yAxes, as in the list of places
        // above. A missing label is replaced by the name of the unit.
        const names = [xAxis.label || this.xAxisUnit.name, ...yAxes.map(yAxis => yAxis.label || dlogUnitToBrivonUnit(yAxis.dlogUnit).name)];
        // On a logarithmic axis the step is an exponent, so it means nothing without the first
        // one. For a linear axis firstExponent is undefined.
        await exportSamples({ header: names, step: xAxis.step, firstExponent: this.firstExponent, length, columns }, csvNameOf(this));
    };

    override dispose(): void {
        super.dispose();
        // Settings and charts are made on demand; an item that was never drawn has neither.
        this.settings?.dispose();
        this.charts?.controller.destroy();
    }
}

registerHistoryItem({
    rank: 2,
    // The pattern is open at its end, so instrument/file-download is accepted too. The type alone
    // is not enough: the message must also name the MIME type of a data log.
    accepts: ({ type, message }) => /^instrument\/(file|received)/.test(type) && checkMime(message, [MIME_QEL_DLOG]),
    create: (...row) => new DlogWaveform(...row)
});
