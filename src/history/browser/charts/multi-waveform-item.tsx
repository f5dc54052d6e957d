/*
 * Draws several stored waveforms as a stack over one time axis. The row's message holds links;
 * reading linkedWaveforms loads the rows they name, and each one found is paired with a value axis
 * that respects its link. The longest waveform gives the time axis its length and rate. The chart
 * watches the store for changes to its waveforms, counts those it could not find, and disposes of
 * the loaded ones itself.
 */
import { computed, computedStruct, makeObservable, observableRef, runInAction } from 'mobx';
import type { ReactNode } from 'react';
import { TIME_UNIT } from '../../../base/common/units.ts';
import type { ChartMode } from '../../../charts/browser/stack/chart-mode.ts';
import type { ChartsController } from '../../../charts/browser/stack/charts-controller.ts';
import type { Store } from '../../../platform/common/database/store.ts';
import { activityLogStore } from '../../common/activity-log-store.ts';
import { readRecord } from '../../common/history-conditions.ts';
import { ItemWithIcon } from '../items/item-head.tsx';
import { HistoryItem, type HistoryItemView, type HistoryRow } from '../model/history-item.ts';
import { getHistoryItemById, registerHistoryItem } from '../model/history-items.ts';
import type { HistoryAppStore } from '../model/history-owner.ts';
import { logGet } from '../model/history-rows.ts';
import { showChartDialog } from './chart-dialog.tsx';
import { type ChartData, ChartPreview } from './chart-preview.tsx';
import { ChartSettings } from './chart-settings.ts';
import { HistoryChartsController } from './history-charts-controller.ts';
import { WaveformAxisModel, type WaveformLink, WaveformTimeAxisModel } from './waveform-axes.ts';
import { Waveform } from './waveform-item.tsx';
import { WaveformToolbar } from './waveform-toolbar.tsx';

/** A window can draw so many in a few seconds. */
const MOST_WAVEFORMS = 800;

/** A waveform in a chart, and how it is shown there. */
export interface LinkedWaveform {
    waveformLink: WaveformLink;
    waveform: Waveform;
    yAxisModel: WaveformAxisModel;
}

/** Several waveforms over one time axis. The row names them, and keeps how the chart is shown. */
export class MultiWaveform extends HistoryItem implements ChartData {
    readonly isZoomable = true;
    readonly xAxisUnit = TIME_UNIT;
    readonly xAxisModel = new WaveformTimeAxisModel(this);
    private loaded: readonly Waveform[] = [];
    /** How many of the linked waveforms are gone, as far as it is known. */
    missingCount = 0;
    /**
     * The list asked for last. It is compared by content to avoid asking twice, and by identity to
     * recognise an answer that comes too late.
     */
    private asked: readonly string[] | undefined;
    private settings: ChartSettings | undefined;
    private charts: ChartsController | undefined;
    private unwatch: (() => void) | undefined;

    constructor(store: Store, row: HistoryRow, data?: Uint8Array) {
        super(store, row, data);
        // Links are compared by value, so a message that changes in some other part leaves the
        // loaded waveforms and their axes alone.
        makeObservable<this, 'loaded'>(this, { loaded: observableRef, missingCount: observableRef, waveformLinks: computedStruct, linkedWaveforms: computed, longestWaveform: computed });
    }

    /** In old rows the message is the list itself. */
    get waveformLinks(): WaveformLink[] {
        // The bare list is wrapped so that it can be read as a record: [{"id":"7"}] becomes
        // {"waveformLinks":[{"id":"7"}]}.
        const links = this.message.startsWith('[') ? readRecord(`{"waveformLinks":${this.message}}`).waveformLinks : this.messageObject.waveformLinks;
        // Anything but a list counts as no links. Of 1000 links the first 800 are kept, and the
        // missing ones are counted among those.
        return Array.isArray(links) ? links.slice(0, MOST_WAVEFORMS) : [];
    }

    /** From top to bottom. Those whose rows are gone are left out; all are missing until they are loaded. */
    get linkedWaveforms(): LinkedWaveform[] {
        const links = this.waveformLinks;
        // Asks for the rows as a side effect. The observable loaded, read below, brings this
        // getter back when they are there.
        this.load(links.map(({ id }) => id));
        return links.flatMap(waveformLink => {
            const waveform = this.loaded.find(({ id }) => id === waveformLink.id);
            // Each run makes new axis models, and these hold the zoom. The getter has to stay
            // computed, or every read would start with a fresh zoom.
            return waveform ? [{ waveformLink, waveform, yAxisModel: new WaveformAxisModel(waveform, waveformLink) }] : [];
        });
    }

    private load(ids: readonly string[]): void {
        if (this.asked?.join() === ids.join()) return;
        // Set before anything is awaited, so reads in the meantime don't load the same list again.
        // A failed load leaves it set as well.
        this.asked = ids;
        const load = async () => {
            const items = await Promise.all(ids.map(id => this.loadWaveform(id)));
            // The links have changed while the rows were being read: a later call is in charge of
            // loaded, and this answer is dropped.
            if (this.asked !== ids) return;
            this.follow();
            this.loaded.forEach(waveform => waveform.dispose());
            runInAction(() => {
                // This drops rows that were not found and rows of another kind. Both count as
                // missing: three ids with one deleted row give a count of 1. One action changes
                // both fields, so no view sees the new list with the old count.
                this.loaded = items.filter(item => item instanceof Waveform);
                this.missingCount = ids.length - this.loaded.length;
            });
        };
        load().catch(error => console.error('The waveforms of a chart could not be read:', error));
    }

    /** The waveforms are items of their own: no list keeps them current. */
    private follow(): void {
        const updateObject = ({ id, message }: { id: string; message?: string }) => {
            // Looked up at the time of the change, so the one watch also serves lists that are
            // loaded later.
            const waveform = this.loaded.find(each => each.id === id);
            if (waveform && message !== undefined) runInAction(() => (waveform.message = message));
        };
        const readAnew = () => this.loaded.forEach(({ id }) => void logGet(this.store, id).then(row => row && updateObject(row)));
        // Started once, after the first rows have come; they are fresh, so the initial query is
        // skipped. Creations and deletions are ignored here.
        this.unwatch ??= this.store.watch({ createObject() {}, updateObject, deleteObject() {}, readAnew }, { oid: this.oid ?? undefined, skipInitialQuery: true }).unwatch;
    }

    /** Charts in notebooks may name rows of the history. An id from before the chart's own was the notebook's: its row was deleted. */
    private loadWaveform = async (id: string): Promise<HistoryItem | undefined> =>
        (await getHistoryItemById(this.store, id)) ??
        (this.store === activityLogStore || Number(id) < Number(this.id) ? undefined : getHistoryItemById(activityLogStore, id));

    get longestWaveform(): Waveform | undefined {
        // Time decides, not the number of samples: 1000 samples at 100 per second last 10 s and
        // win over 5000 at 1000 per second, which last 5 s. Of equals the first stays.
        const duration = ({ length, samplingRate }: Waveform) => length / samplingRate;
        return this.linkedWaveforms.map(({ waveform }) => waveform).reduce<Waveform | undefined>((longest, each) => (longest && duration(longest) >= duration(each) ? longest : each), undefined);
    }

    get length(): number {
        return this.longestWaveform?.length ?? 0;
    }

    get samplingRate(): number {
        // Without waveforms the rate is 1, so the time axis divides 0 by 1 and ends at 0.
        return this.longestWaveform?.samplingRate ?? 1;
    }

    get xDivision(): number | undefined {
        return this.linkedWaveforms[0]?.waveform.xDivision;
    }

    /** Without any of its own, a chart begins with the look of its first waveform. */
    private get chartSettings(): ChartSettings {
        // Made once. The first waveform's look counts only if that waveform is loaded by the time
        // the settings are first needed.
        return (this.settings ??= new ChartSettings(this, this.linkedWaveforms[0]?.waveform.chartSettings.viewOptions));
    }

    createChartsController(mode: ChartMode): ChartsController {
        this.charts?.destroy();
        const charts = new HistoryChartsController(mode, this.xAxisModel, this.chartSettings);
        // The same waveform may be linked twice, and both links then find the same item. The index
        // keeps the ids of their charts apart.
        charts.show(this.linkedWaveforms.map(({ waveform, yAxisModel }, index) => waveform.createChartController(charts, `${waveform.id}-${index}`, yAxisModel)));
        this.xAxisModel.chartsController = charts;
        return (this.charts = charts);
    }

    renderToolbar(charts: ChartsController): ReactNode {
        return <WaveformToolbar chartsController={charts} configure={() => showChartDialog(this)} />;
    }

    override get info(): ReactNode {
        return 'Chart';
    }

    override getListItemElement(appStore: HistoryAppStore, viewType: HistoryItemView): ReactNode {
        const { linkedWaveforms, missingCount, waveformLinks } = this;
        // True while the rows are still being read, and also when all of them are gone. In the
        // first case the count is still 0 and an empty frame holds the place; in the second only
        // the line about deleted waveforms is shown.
        const isEmpty = linkedWaveforms.length === 0 && waveformLinks.length > 0;
        const chart = isEmpty ? <div className="item-preview chart-preview chart-preview-stack" /> : <ChartPreview data={this} content={linkedWaveforms} className="chart-preview-stack" />;
        const preview = missingCount === 0 ? chart : (
            <>
                {!isEmpty && chart}
                <div className="chart-missing">
                    Deleted waveforms: {missingCount} of {waveformLinks.length}
                </div>
            </>
        );
        if (viewType === 'thumbs') return preview;
        return (
            <ItemWithIcon appStore={appStore} historyItem={this} icon="material:insert_chart" className="file-item">
                {preview}
            </ItemWithIcon>
        );
    }

    override dispose(): void {
        // The watch ends first, so no change of a row reaches waveforms that are being disposed
        // of.
        this.unwatch?.();
        this.settings?.dispose();
        this.charts?.destroy();
        for (const waveform of this.loaded) waveform.dispose();
    }
}

registerHistoryItem({ accepts: ['instrument/chart'], create: (...row) => new MultiWaveform(...row) });
