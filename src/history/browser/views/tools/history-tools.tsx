/*
 * Puts together the toolbar of a history from buttons that are there only when they apply. Each
 * part is an observer and reads the state of the app store or the selection while it is drawn, so
 * a change there redraws the part that read it. The handlers pass the history on to the functions
 * that open a dialog, start picking or write rows, and the asynchronous ones that could fail
 * unseen go through tellFailure.
 */
import { observer } from 'mobx-react-lite';
import { IconAction, TextAction } from '../../../../ui/browser/action/actions.tsx';
import { RECORD_AUDIO_ICON, RECORD_VIDEO_ICON } from '../../../../ui/browser/icon/named-icons.tsx';
import { tellFailure } from '../../../../ui/browser/toast/tell-failure.ts';
import type { History } from '../../model/history.ts';
import type { HistoryAppStore } from '../../model/history-owner.ts';
import { isKnownType } from '../../model/history-items.ts';
import { addChart } from './add-chart.ts';
import { addAudio, addNote, addVideo } from './add-items.ts';
import { attachFiles } from './attach-files.ts';
import { ExtensionTools } from './extension-tools.tsx';
import { PlotterTools } from './plotter-tools.tsx';
import './history-tools.css';

/** What can be done in a history, for the toolbar of its owner. It is empty while the owner asks to pick items. */
export const HistoryTools = observer(function HistoryTools({ appStore }: { appStore: HistoryAppStore }) {
    const { history } = appStore;
    // Leaving everything out during picking also keeps a second Add Chart from being started
    // before the first has ended.
    if (!history || appStore.selectHistoryItemsSpecification) return null;
    // The protocol decides how charts come about: with SCPI there is Add Chart, provided that the
    // chart type is known, and with anything else the plotter tools. The two are never shown
    // together.
    return (
        <>
            <IconAction icon="material:comment" title="Add Note" onClick={() => addNote(history)} />
            <IconAction icon={RECORD_AUDIO_ICON} title="Record Audio" onClick={() => addAudio(history)} />
            <IconAction icon={RECORD_VIDEO_ICON} title="Record Video from Camera" onClick={() => addVideo(history)} />
            {isKnownType('instrument/file-attachment') && (
                <IconAction icon="material:attach_file" title="Attach File" onClick={() => void tellFailure(() => attachFiles(history))} />
            )}
            {isKnownType('instrument/chart') && appStore.instrument.commandsProtocol === 'SCPI' && (
                <IconAction icon="material:insert_chart" title="Add Chart" onClick={() => addChart(appStore)} />
            )}
            {appStore.instrument.commandsProtocol !== 'SCPI' && <PlotterTools appStore={appStore} history={history} />}
            <ExtensionTools history={history} />
            <SelectionTools history={history} />
            <TrashAction appStore={appStore} />
        </>
    );
});

/**
 * An observer of its own, so that a changed selection needn't redraw the whole toolbar. The
 * selection itself decides what is allowed, and both buttons may show at once.
 */
const SelectionTools = observer(function SelectionTools({ history }: { history: History }) {
    const { canStorePermanently, canDelete } = history.selection;
    return (
        <>
            {canStorePermanently && (
                <IconAction
                    icon="material:save"
                    title="Store selected history items permanently"
                    onClick={() => void tellFailure(() => history.storeSelectedHistoryItemsPermanently())}
                />
            )}
            {canDelete && (
                <IconAction
                    icon="material:delete"
                    title="Delete selected history items"
                    onClick={() => void tellFailure(() => history.deleteSelectedHistoryItems())}
                />
            )}
        </>
    );
});

const TrashAction = observer(function TrashAction({ appStore: { deletedItemsHistory, navigationStore } }: { appStore: HistoryAppStore }) {
    // An owner without a history of deleted items counts as 0, which hides the button just as an
    // empty trash does.
    const count = deletedItemsHistory?.deletedCount ?? 0;
    if (count === 0) return null;
    return (
        <TextAction
            icon="material:delete"
            text={`Deleted Items (${count})`}
            title="Show deleted items"
            onClick={() => navigationStore.navigateToDeletedHistoryItems()}
        />
    );
});
