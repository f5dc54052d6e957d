/*
 * Shows a history row whose file holds samples as a zoomable chart, a preview and a CSV export.
 * Once the transfer has succeeded, the message and the file length give a place, the samples are
 * opened from it, and the waveform, its length and its range follow. The range found on opening is
 * written back to the row, which then serves as the range before the samples are open. Settings
 * and the charts controller are made on first use and kept until the item is disposed. The
 * registration at the end decides which rows become such items.
 */
import { computed, computedStruct, makeObservable, runInAction } from 'mobx';
import type { ReactNode } from 'react';
import { TIME_UNIT, UNITS, UNKNOWN_UNIT } from '../../../base/common/units.ts';
import { exportSamples } from '../../../charts/browser/export-samples.tsx';
import { WaveformLineController } from '../../../charts/browser/lines/waveform-line-controller.tsx';
import { ChartController } from '../../../charts/browser/stack/chart-controller.ts';
import type { ChartMode } from '../../../charts/browser/stack/chart-mode.ts';
import type { ChartsController } from '../../../charts/browser/stack/charts-controller.ts';
import type { ChartWaveform } from '../../../charts/browser/stack/line-controller.ts';
import type { WaveformPlace } from '../../../charts/common/samples/samples-service.ts';
import type { Store } from '../../../platform/common/database/store.ts';
import { HISTORY_SAMPLES, samplesAddress } from '../../common/history-files-service.ts';
import { isRawFormat, isWaveformMessage, readWaveformDefinition, type WaveformDefinition } from '../../common/waveform-definition.ts';
import { csvNameOf } from '../files/csv-name.ts';
import { FileHistoryItem } from '../files/file-item.tsx';
import { changeMessageFields } from '../model/history-rows.ts';
import type { HistoryRow } from '../model/history-item.ts';
import { registerHistoryItem } from '../model/history-items.ts';
import { type ChartData, ChartPreview } from './chart-preview.tsx';
import { ChartSettings } from './chart-settings.ts';
import { HistoryChartsController } from './history-charts-controller.ts';
import { OpenedSamples } from './opened-samples.ts';
import { WaveformAxisModel, WaveformTimeAxisModel } from './waveform-axes.ts';
import { showWaveformDialog } from './waveform-dialog.tsx';
import { WaveformToolbar } from './waveform-toolbar.tsx';

/** A file whose bytes are the samples of one signal. Its message says how they are read. */
export class Waveform extends FileHistoryItem implements ChartData {
    override readonly canBePartOfMultiChart = true;
    readonly isZoomable = true;
    readonly xAxisUnit = TIME_UNIT;
    readonly xAxisModel = new WaveformTimeAxisModel(this);
    readonly yAxisModel = new WaveformAxisModel(this);
    /**
     * Both functions read the item when they are called, so the samples follow the current place,
     * and a range that is found goes back into the message through keepRange.
     */
    private readonly samples = new OpenedSamples(() => this.place, range => this.keepRange(range));
    private settings: ChartSettings | undefined;
    private charts: ChartsController | undefined;

    constructor(store: Store, row: HistoryRow, data?: Uint8Array) {
        super(store, row, data);
        // Comparing by structure matters for place: keepRange changes the definition in the
        // message, but format, offset and scale stay equal, so the place counts as unchanged and
        // is no reason to open the samples again.
        makeObservable<this, 'place'>(this, { waveformDefinition: computedStruct, place: computedStruct, waveform: computed });
    }

    get waveformDefinition(): WaveformDefinition {
        return readWaveformDefinition(this.messageObject);
    }

    /**
     * Where the samples are and how to decode them. It is undefined until the transfer has
     * succeeded, which also leaves exportCsv with nothing to write. The description takes only the
     * three fields that affect decoding, not the name, the unit or the kept range.
     */
    private get place(): WaveformPlace | undefined {
        if (!this.transferSucceeded) return undefined;
        const { format, offset, scale } = this.waveformDefinition;
        return { kind: HISTORY_SAMPLES, address: samplesAddress(this.store.storeName, this.id, this.fileLength), description: { format, offset, scale } };
    }

    /** Nothing until the samples are known. */
    get waveform(): ChartWaveform | undefined {
        const opened = this.samples.value;
        const { samplingRate, unitName } = this.waveformDefinition;
        return opened && { source: opened.source, length: opened.length, samplingRate, valueUnit: unitName };
    }

    /**
     * Zero while the samples are not yet known, so a caller cannot tell that apart from an empty
     * signal by the length alone.
     */
    get length(): number {
        return this.waveform?.length ?? 0;
    }

    get samplingRate(): number {
        return this.waveformDefinition.samplingRate;
    }

    /** The smallest and the largest value: as they were kept, until the samples are known. */
    get range(): { min: number; max: number } {
        const opened = this.samples.value;
        if (opened) return opened;
        const { cachedMinValue, cachedMaxValue, offset, scale, format } = this.waveformDefinition;
        // Raw formats keep the range as unscaled numbers. With offset 1 and scale 0.5, a kept 4
        // becomes 1 + 4 * 0.5 = 3. Other formats keep the value itself, and a missing one counts
        // as 0 before scaling.
        const toValue = (kept: number | null | undefined) => (isRawFormat(format) ? offset + (kept ?? 0) * scale : (kept ?? 0));
        return { min: toValue(cachedMinValue), max: toValue(cachedMaxValue) };
    }

    /** Others who read the database find the range, and how the samples are read, in the row. */
    private keepRange({ min, max }: { min: number; max: number }): void {
        const { waveformDefinition: known } = this;
        const { offset, scale } = known;
        // The inverse of toValue in range, and the two must change together: with offset 1 and
        // scale 0.5, the value 3 is kept as (3 - 1) / 0.5 = 4. A value that is not finite, such as
        // an infinite bound, is kept as 0.
        const toKept = (value: number) => (!Number.isFinite(value) ? 0 : isRawFormat(known.format) ? Math.round((value - offset) / scale) : value);
        const waveformDefinition = { ...known, cachedMinValue: toKept(min), cachedMaxValue: toKept(max) };
        // Without this comparison the row would be written again whenever the same range is
        // reported.
        if (known.cachedMinValue === waveformDefinition.cachedMinValue && known.cachedMaxValue === waveformDefinition.cachedMaxValue) return;
        changeMessageFields(this.store, this.id, { fields: { waveformDefinition } }).catch(error => console.error('The range of a waveform could not be kept:', error));
    }

    get xDivision(): number | undefined {
        return this.messageObject.horizontalScale ?? undefined;
    }

    /** Centres the divisions on the values. */
    get yDivision(): { offset: number; scale: number } | undefined {
        const scale = this.messageObject.verticalScale;
        // A missing scale and a scale of 0 both mean that there are no divisions, which also keeps
        // 0 out of the divisions below.
        if (!scale) return undefined;
        const { minValue, maxValue } = this.yAxisModel;
        const divisions = this.chartSettings.viewOptions.axesLines.majorSubdivision.vertical;
        // The range is widened to whole divisions before its middle is taken. For values from -3
        // to 5 and a scale of 2 that is -4 to 6, with the middle at 1. Ten divisions then start at
        // 1 - 20 / 2 = -9 and end at 11.
        const middle = (Math.floor(minValue / scale) * scale + Math.ceil(maxValue / scale) * scale) / 2;
        return { scale, offset: middle - (scale * divisions) / 2 };
    }

    /**
     * Made on first use, which may be a read of yDivision. Only then is the default zoom mode
     * copied to both states of the time axis, so later reads do not reset a mode that has changed
     * since.
     */
    get chartSettings(): ChartSettings {
        if (!this.settings) {
            this.settings = new ChartSettings(this);
            const zoomMode = this.settings.viewOptions.axesLines.defaultZoomMode ?? 'all';
            runInAction(() => Object.assign(this.xAxisModel.dynamic, { zoomMode }) && Object.assign(this.xAxisModel.fixed, { zoomMode }));
        }
        return this.settings;
    }

    /**
     * Holds one controller at a time. The same mode gives back the existing one; another mode
     * destroys it first, so callers must not go on using a controller from an earlier mode.
     */
    createChartsController(mode: ChartMode): ChartsController {
        if (this.charts?.mode === mode) return this.charts;
        this.charts?.destroy();
        const charts = new HistoryChartsController(mode, this.xAxisModel, this.chartSettings);
        charts.show([this.createChartController(charts, 'unknown', this.yAxisModel)]);
        this.xAxisModel.chartsController = charts;
        return (this.charts = charts);
    }

    /** A chart with the line of this waveform alone. */
    createChartController(charts: ChartsController, id: string, yAxisModel: WaveformAxisModel): ChartController {
        // The line gets a function instead of the waveform, so the chart can be built before the
        // samples are known.
        const chart = new ChartController(charts, id);
        chart.createYAxisController(yAxisModel);
        chart.lineControllers = [new WaveformLineController(chart, 'waveform-y', () => this.waveform)];
        return chart;
    }

    renderToolbar(charts: ChartsController): ReactNode {
        return <WaveformToolbar chartsController={charts} configure={() => this.openConfigurationDialog()} />;
    }

    openConfigurationDialog(): void {
        // The definition that the dialog hands back replaces the whole field in the message.
        showWaveformDialog(this.waveformDefinition, waveformDefinition =>
            changeMessageFields(this.store, this.id, { label: 'Edit waveform configuration', fields: { waveformDefinition } })
        );
    }

    override getPreviewElement(): ReactNode {
        return <ChartPreview data={this} />;
    }

    override readonly exportCsv = async (): Promise<void> => {
        const { place, length, samplingRate } = this;
        const { label, unitName } = this.waveformDefinition;
        if (!place) return;
        // Two header lines, names and then units, followed by an empty line. Without a label the
        // title of the value axis is used, and a unit name that is not in the table gets the
        // symbol of the unknown unit.
        const header = `Time,${label || this.yAxisModel.label}\n(s),(${(UNITS[unitName] ?? UNKNOWN_UNIT).unitSymbol})\n\n`;
        // The time step is the inverse of the sampling rate: 1000 samples per second give steps of
        // 0.001 s.
        await exportSamples({ header, step: 1 / samplingRate, length, columns: [place] }, csvNameOf(this));
    };

    override dispose(): void {
        super.dispose();
        // Reads the private fields and not chartSettings, which would create settings only to
        // dispose of them.
        this.settings?.dispose();
        this.charts?.destroy();
    }
}

registerHistoryItem({
    rank: 1,
    // Both conditions must hold. The pattern is open at its end, so any type that begins with one
    // of the two words matches.
    accepts: ({ type, message }) => /^instrument\/(file|received)/.test(type) && isWaveformMessage(message),
    create: (...row) => new Waveform(...row)
});
