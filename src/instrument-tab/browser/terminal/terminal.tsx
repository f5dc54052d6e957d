/*
 * Lays out a terminal for one instrument: its history, the lines still queued, the command input
 * and optional bars, with the commands catalog beside them on demand. `Terminal` owns the
 * `TerminalState` and the ref of the input field and hands both to `Conversation`, while the
 * catalog reaches the same two through `catalogHost`. A command picked in the catalog and a queued
 * line taken back for editing therefore go the same way: into `state.command`, then the focus
 * moves to the field. Sending a line and running a shortcut both bring the history back to the
 * present.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useRef, useState } from 'react';
import { HistoryView, type HistoryViewProps } from '../../../history/browser/views/history-view.tsx';
import type { IShortcut } from '../../../shortcuts/common/shortcut.ts';
import { VerticalHeaderWithBody } from '../../../ui/browser/header/header.tsx';
import { Splitter } from '../../../ui/browser/splitter/splitter.tsx';
import { CommandsBrowser } from '../commands/commands-browser.tsx';
import type { InstrumentAppStore } from '../instrument-app-store.ts';
import { AppBar } from '../layout/app-bar.tsx';
import { executeShortcut } from '../scripts/execute-shortcut.ts';
import { CommandInput, type CommandInputProps } from './command-input.tsx';
import { QueuedLines } from './queued-lines.tsx';
import { ShortcutsToolbar } from './shortcuts-toolbar.tsx';
import { TerminalState } from './terminal-state.ts';
import './terminal.css';

export interface TerminalProps {
    appStore: InstrumentAppStore;
    /** For a terminal that stands outside the instrument's tab. */
    showConnectionStatusBar?: boolean;
    showShortcuts?: boolean;
    /** Offers the commands catalog. */
    showHelp?: boolean;
    showSideBar?: HistoryViewProps['showSideBar'];
}

/** What was said with the instrument, the line for what comes next and, if wanted, the commands that there are. */
export const Terminal = observer(function Terminal(props: TerminalProps) {
    const { appStore, showHelp } = props;
    // The initializer runs on the first render only, so a half-typed line survives later renders.
    // It also ties the state to the instrument of that first render: another `appStore` needs a
    // new mount.
    const [state] = useState(() => new TerminalState(appStore.instrument));
    const field = useRef<HTMLInputElement>(null);
    // Assigning `command` is all the catalog has to do, the setter does the rest. The object is
    // new on every render, but it closes over `state` and `field`, which stay the same.
    const catalogHost = {
        set command(command: string) {
            state.command = command;
            // Enter sends it.
            field.current?.focus();
        }
    };
    // The flag lives in the store, so a terminal without `showHelp` has to ignore it, or it would
    // open a catalog that it gives no means to close.
    const isHelpVisible = showHelp === true && appStore.helpVisible;
    // The conversation keeps its place in the splitter, and so its views, when the catalog comes and goes.
    return (
        <Splitter
            type="vertical"
            sizes={isHelpVisible ? '50%|50%' : '100%'}
            persistId={isHelpVisible ? 'instrument/window/terminal/splitter' : undefined}
            childrenOverflow="hidden|hidden"
        >
            <Conversation {...props} state={state} field={field} />
            {isHelpVisible && <CommandsBrowser appStore={appStore} host={catalogHost} terminalState={state} />}
        </Splitter>
    );
});

const Conversation = observer(function Conversation({ state, field, ...props }: TerminalProps & Pick<CommandInputProps, 'state' | 'field'>) {
    const { appStore, showHelp } = props;
    // Keeps its identity as long as `appStore` does. The promise of the run is dropped on purpose
    // with `void`: the toolbar doesn't wait for the shortcut to end.
    const execute = useCallback(
        (shortcut: IShortcut) => {
            appStore.history?.showPresent();
            void executeShortcut(appStore, shortcut);
        },
        [appStore]
    );
    // Replaces whatever stands in the input at that moment.
    const edit = (line: string) => {
        state.command = line;
        field.current?.focus();
    };
    return (
        <VerticalHeaderWithBody>
            {props.showConnectionStatusBar && <AppBar appStore={appStore} />}
            <HistoryView appStore={appStore} persistId="instrument/window/history" showSideBar={props.showSideBar} />
            <QueuedLines queue={appStore.lineQueue} onEdit={edit} />
            <CommandInput
                instrument={appStore.instrument}
                state={state}
                queue={appStore.lineQueue}
                field={field}
                onSend={() => appStore.history?.showPresent()}
                onToggleHelp={showHelp ? appStore.toggleHelpVisible : undefined}
                isHelpVisible={appStore.helpVisible}
            />
            {props.showShortcuts && <ShortcutsToolbar appStore={appStore} executeShortcut={execute} />}
        </VerticalHeaderWithBody>
    );
});
