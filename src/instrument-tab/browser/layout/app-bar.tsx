/*
 * Draws the bar above an instrument's pages: its picture and name, the controls of its connection,
 * script, history recording and file transfer, and at the end the buttons of the shown page.
 * `AppBar` hands the instrument or the whole store to small observer components, each of which
 * reads the observable state it needs and redraws on its own when that changes. Their buttons call
 * the instrument, its connection or the running script directly, and the bar then follows the
 * state that results. No state is kept here.
 */
import { observer } from 'mobx-react-lite';
import { openConnectDialog } from '../../../instrument/browser/connect/connection-dialog.tsx';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { sendFileToInstrument } from '../../../instrument/browser/upload/upload-dialog.tsx';
import { InstrumentPicture } from '../../../instrument/browser/page/instrument-card.tsx';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { Button } from '../../../ui/browser/action/button.tsx';
import { Toolbar } from '../../../ui/browser/header/header.tsx';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { InstrumentAppStore } from '../instrument-app-store.ts';
import { PAGE_IDS } from '../navigation/navigation-store.ts';
import type { InstrumentPage } from '../navigation/pages.ts';
import { showEditLabelDialog } from './edit-label-dialog.tsx';

interface AppBarProps {
    /**
     * The connection controls and the history button get just the instrument; the script and file
     * controls get the store, since what they show is kept there.
     */
    appStore: InstrumentAppStore;
    /** The shown page, whose buttons stand at the end. */
    page?: InstrumentPage | undefined;
}

/** The instrument, its connection, and what can be done on the shown page. */
export const AppBar = observer(function AppBar({ appStore, page }: AppBarProps) {
    const { instrument } = appStore;
    return (
        <div className="app-bar">
            <InstrumentPicture instrument={instrument} size={28} />
            <span className="app-bar-name" title={instrument.name}>
                [{instrument.id}] {instrument.name}
            </span>
            <IconAction icon="material:edit" iconSize={16} title="Edit Instrument Label" onClick={() => showEditLabelDialog(instrument)} />
            <ConnectionControls instrument={instrument} />
            <RunningShortcutControls appStore={appStore} />
            <RecordHistoryAction instrument={instrument} />
            <FileTransfer appStore={appStore} page={page} />
            <Toolbar className="app-bar-tools">{page?.renderToolbarButtons()}</Toolbar>
        </div>
    );
});

const ConnectionControls = observer(function ConnectionControls({ instrument }: { instrument: InstrumentObject }) {
    const { connection } = instrument;
    // Serves two buttons: Disconnect on an open connection and Abort on one that is still
    // changing. Both end in `switchOff`, and a failure is told to the user.
    const disconnect = () => void tellFailure(() => connection.switchOff());
    // The cases are tested in order: idle offers Connect, connected offers Disconnect, and
    // whatever remains is treated as a change in progress. Connect carries `data-first-focus`,
    // which `useFirstFocus` looks for, so the keyboard lands on it when there is no connection.
    if (connection.isIdle)
        return (
            <button type="button" data-first-focus className="button button-small button-success" onClick={() => openConnectDialog(instrument)}>
                Connect
            </button>
        );
    if (connection.isConnected)
        return (
            <>
                <span className="app-bar-interface" title={connection.interfaceInfo}>
                    {connection.interfaceInfo}
                </span>
                <Button size="small" onClick={disconnect}>
                    Disconnect
                </Button>
            </>
        );
    // Reached when the connection is neither idle nor connected, for example while it is being
    // made. The spinner stands beside a button that gives up the attempt.
    return (
        <>
            <Loader size={25} />
            <Button size="small" onClick={disconnect}>
                Abort
            </Button>
        </>
    );
});

/** A script can be stopped on every page of the tab. */
const RunningShortcutControls = observer(function RunningShortcutControls({ appStore }: AppBarProps) {
    const running = appStore.runningShortcut;
    // The bar has no room set aside for this: without a running script nothing is drawn. The
    // button is disabled once `isStopping` is true, so a second press can't ask for the stop again
    // while the first is under way.
    if (!running) return null;
    const { name, isStopping } = running;
    return (
        <div role="status" className="running-shortcut">
            <Loader size={16} />
            <span title={name}>{name}</span>
            <Button size="small" color="danger" disabled={isStopping} title={`Stop "${name}"`} onClick={() => running.stop()}>
                {isStopping ? 'Stopping…' : 'Stop'}
            </Button>
        </div>
    );
});

const RecordHistoryAction = observer(function RecordHistoryAction({ instrument }: { instrument: InstrumentObject }) {
    // Icon, title and color tell what a press will do, not what is going on: while history is
    // recorded the button shows a pause sign.
    const { recordHistory } = instrument;
    return (
        <IconAction
            icon={recordHistory ? 'material:pause' : 'material:play_arrow'}
            title={recordHistory ? 'Pause History Recording' : 'Resume History Recording'}
            color={recordHistory ? 'var(--danger)' : 'var(--success)'}
            onClick={() => void tellFailure(instrument.toggleRecordHistory)}
        />
    );
});

/** One file at a time. How far it is also stands in the history, so pages that show that have no room for it here. */
const FileTransfer = observer(function FileTransfer({ appStore: { instrument, history }, page }: AppBarProps) {
    // Both are needed: an open connection, and an instrument that has the file download property.
    // If either is missing, neither the button nor a status is drawn.
    if (!instrument.isConnected || !instrument.getFileDownloadProperty()) return null;
    // A status means that a transfer is going on, so it takes the place of the button and no
    // second file can be started from here. `history` may be absent, which counts as no transfer.
    const status = history?.sendFileStatus;
    if (!status)
        return (
            <Button color="primary" size="small" title="Send file to instrument" onClick={() => sendFileToInstrument(instrument)}>
                <Icon icon="material:file_upload" size={16} />
                Send File
            </Button>
        );
    // On the terminal and the start page the status is left out. With no page selected both
    // comparisons are false, and the status is shown here.
    const isHistoryShown = page?.id === PAGE_IDS.terminal || page?.id === PAGE_IDS.startPage;
    return isHistoryShown ? null : <span className="app-bar-transfer">{status}</span>;
});
