import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import type { IShortcut } from '../../../shortcuts/common/shortcut.ts';
import { VerticalHeaderWithBody } from '../../../ui/browser/header/header.tsx';
import { Splitter } from '../../../ui/browser/splitter/splitter.tsx';
import { CommandsBrowser } from '../commands/commands-browser.tsx';
import type { InstrumentAppStore } from '../instrument-app-store.ts';
import { AppBar } from '../layout/app-bar.tsx';
import { executeShortcut } from '../scripts/execute-shortcut.ts';
import { CommandInput } from './command-input.tsx';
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
    /** Search, calendar and the like beside the history. */
    showSideBar?: boolean;
}

/** What was said with the instrument, the line for what comes next and, if wanted, the commands that there are. */
export const Terminal = observer(function Terminal(props: TerminalProps) {
    const { appStore, showHelp } = props;
    const [state] = useState(() => new TerminalState(appStore.instrument));
    const isHelpVisible = showHelp === true && appStore.helpVisible;
    // The conversation keeps its place in the splitter, and so its views, when the catalog comes and goes.
    return (
        <Splitter
            type="vertical"
            sizes={isHelpVisible ? '50%|50%' : '100%'}
            persistId={isHelpVisible ? 'instrument/window/terminal/splitter' : undefined}
            childrenOverflow="hidden|hidden"
        >
            <Conversation {...props} state={state} />
            {isHelpVisible && <CommandsBrowser appStore={appStore} host={state} terminalState={state} />}
        </Splitter>
    );
});

const Conversation = observer(function Conversation({ state, ...props }: TerminalProps & { state: TerminalState }) {
    const { appStore, showHelp } = props;
    const execute = useCallback((shortcut: IShortcut) => void executeShortcut(appStore, shortcut), [appStore]);
    return (
        <VerticalHeaderWithBody>
            {props.showConnectionStatusBar && <AppBar appStore={appStore} />}
            <div className="terminal-history" />
            <CommandInput
                instrument={appStore.instrument}
                state={state}
                onToggleHelp={showHelp ? appStore.toggleHelpVisible : undefined}
                isHelpVisible={appStore.helpVisible}
            />
            {props.showShortcuts && <ShortcutsToolbar appStore={appStore} executeShortcut={execute} />}
        </VerticalHeaderWithBody>
    );
});
