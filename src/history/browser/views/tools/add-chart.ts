/*
 * Turns the user's pick of waveforms into one new chart row. The call hands the owner a
 * specification for picking and returns at once; the row is written later, when onOk runs add.
 */
import { FORMAT_NUMBERS } from '../../../../charts/common/samples/waveform-formats.ts';
import { log } from '../../model/history-rows.ts';
import type { HistoryAppStore } from '../../model/history-owner.ts';
import { tellFailure } from '../../../../ui/browser/toast/tell-failure.ts';

/** Asks the user to choose waveforms, and shows them in one chart, in the order in which they were chosen. */
export function addChart(appStore: HistoryAppStore): void {
    const add = async () => {
        const history = appStore.history!;
        // The links follow the key order of the selection: ids 7 and then 3 give waveformLinks
        // with 7 before 3. This has to be read before the next line ends the picking.
        const message = JSON.stringify({ waveformLinks: [...appStore.selectedHistoryItems.keys()].map(id => ({ id })) });
        appStore.selectHistoryItems(undefined);
        history.reveal(await log(history.options.store, { oid: history.oid, type: 'instrument/chart', message }, { transaction: 'Add chart' }));
    };
    appStore.selectHistoryItems({
        historyItemType: 'chart',
        message: 'Select two or more waveform data items',
        emptyMessage: `There are no waveforms yet. Single measured numbers are drawn by a dashboard, such as the example "Data logger". A script makes a waveform from an instrument's answer with session.addChart({ data, format, ... }). Formats are: ${FORMAT_NUMBERS}.`,
        okButtonText: 'Add Chart',
        okButtonTitle: 'Add chart',
        loading: true,
        onOk: () => void tellFailure(add)
    });
}
