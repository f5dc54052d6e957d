/*
 * Switches the live plotter of a connection on and off, and turns selected answers into a chart.
 * The plotter is driven through the connection, while the conversion is a request to the main
 * process, which gets only the ids of the rows.
 */
import { observer } from 'mobx-react-lite';
import { mainProcess } from '../../../../platform/browser/messages/main-process.ts';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { draw } from '../../../../ui/browser/icon/named-icons.tsx';
import { tellFailure } from '../../../../ui/browser/toast/tell-failure.ts';
import { info } from '../../../../ui/browser/toast/toast.tsx';
import { plotterService } from '../../../common/plotter/plotter-service.ts';
import type { History } from '../../model/history.ts';
import type { HistoryAppStore } from '../../model/history-owner.ts';

const service = mainProcess.client(plotterService);

const PLOTTER_ICON = draw(<path d="M4 3.5V20h16.5M7 15l3-6 3 4 3-7 3 5" />);
const CONVERT_TO_CHART = draw(<path d="M3.5 5h8M3.5 9h8M3.5 13h4M11 20V11M11 20h9.5M13 17l2.5-4 2 2.5 3-5" />);

/** For instruments that send lines of numbers of their own accord: shows them as a chart, while they come or afterwards. */
export const PlotterTools = observer(function PlotterTools({ appStore, history }: { appStore: HistoryAppStore; history: History }) {
    const { connection } = appStore.instrument;
    const { isPlotterEnabled, isConnected } = connection;
    // Switching off goes through the general abort of a long operation. A connection without
    // enablePlotter does nothing here, and its button is disabled anyway.
    const toggle = () => (isPlotterEnabled ? connection.abortLongOperation() : connection.enablePlotter?.());
    return (
        <>
            <IconAction
                icon={PLOTTER_ICON}
                title="Show/Hide Plotter"
                selected={isPlotterEnabled}
                enabled={isConnected && connection.enablePlotter !== undefined}
                onClick={() => void tellFailure(toggle)}
            />
            {history.selection.canConvertToChart && (
                <IconAction icon={CONVERT_TO_CHART} title="Create chart from selected items" onClick={() => void tellFailure(() => convertToChart(appStore, history))} />
            )}
        </>
    );
});

async function convertToChart({ instrument }: HistoryAppStore, { selection }: History): Promise<void> {
    // Other types in the selection are passed over: a note and two answers give two ids. They are
    // collected before the selection is emptied, since afterwards there would be none to read.
    const ids = selection.items.filter(({ type }) => type === 'instrument/answer').map(({ id }) => id);
    selection.selectItems([]);
    // A falsy result only brings up this hint; a rejected request goes on to tellFailure in the
    // click handler.
    if (!(await service.convertToChart(instrument.id, ids))) info('No data found that can be converted into a graph.');
}
