/*
 * Shows the command catalog in two panes: on the left a search with its results or the tree, on
 * the right the forms and the help of the selected node. The panes don't call each other. The left
 * one changes the search text and the selection in `terminalState`, and the right one is redrawn
 * because it observes `selectedNode` there. A copied command leaves through `host.command`.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react';
import type { SyntaxEntry } from '../../../instrument/common/scpi/mnemonic-tree.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { EmptyState, nothingCalled } from '../../../ui/browser/empty-state/empty-state.tsx';
import { Body, ToolbarHeader, VerticalHeaderWithBody } from '../../../ui/browser/header/header.tsx';
import { HelpPage } from '../../../ui/browser/help-page/help-page.tsx';
import { List } from '../../../ui/browser/list/list.tsx';
import { SearchInput } from '../../../ui/browser/property/search-input.tsx';
import { Splitter } from '../../../ui/browser/splitter/splitter.tsx';
import { Tree } from '../../../ui/browser/tree/tree.tsx';
import type { InstrumentAppStore } from '../instrument-app-store.ts';
import { writeInShort } from '../terminal/complete-command.ts';
import type { FoundNode, TerminalState } from '../terminal/terminal-state.ts';
import type { CommandNode } from './commands-tree.ts';
import { CommandSyntax } from './command-syntax.tsx';
import './commands-browser.css';

interface CommandsBrowserProps {
    appStore: InstrumentAppStore;
    /** Gets the commands that are copied. */
    host: { command: string };
    /**
     * Shared by both panes, so they must get the same object for a selection on the left to appear
     * on the right.
     */
    terminalState: TerminalState;
    /** Where the width of the list is kept. */
    persistId?: string;
    className?: string;
    style?: CSSProperties;
}

/** The commands of the instrument: found by name or in their tree, filled in, and explained. */
export const CommandsBrowser = observer(function CommandsBrowser(props: CommandsBrowserProps) {
    // The default key is for the outer splitter only; the one inside `SelectedCommand` keeps its
    // sizes under keys of its own.
    const { persistId = 'instrument/window/commands-browser/splitter1', className, style } = props;
    return (
        <Splitter type="horizontal" sizes="240px|100%" persistId={persistId} childrenOverflow="hidden|hidden" className={className} style={style}>
            <CommandsList terminalState={props.terminalState} />
            <SelectedCommand {...props} />
        </Splitter>
    );
});

/**
 * Keeps no state of its own. An empty search text shows the whole tree, any other text the flat
 * list of `foundNodes`; both report a click through the same `selectNode`.
 */
const CommandsList = observer(function CommandsList({ terminalState }: { terminalState: TerminalState }) {
    const { searchText = '', foundNodes, linkCommandInputWithDocumentationBrowser: isLinked } = terminalState;
    // One action covers both changes, so observers don't draw the new text with the old selection.
    // The text has to be set before the first node is selected.
    const search = (text: string) =>
        runInAction(() => {
            // Setting the same text again would move the selection from the user's node back to
            // the first one.
            if (text === searchText) return;
            terminalState.searchText = text;
            terminalState.selectFirstNode();
        });
    // The arrow keys walk through the nodes while the focus stays in the search field. Other keys
    // return early and keep their usual effect, so typing still works.
    const onKeyDown = (event: KeyboardEvent) => {
        if (event.key === 'ArrowDown') terminalState.selectNextNode();
        else if (event.key === 'ArrowUp') terminalState.selectPreviousNode();
        else return;
        // Otherwise the arrow key would also move the cursor within the search text.
        event.preventDefault();
    };
    const selectNode = (node: CommandNode | FoundNode) => terminalState.selectNode(node);
    return (
        <VerticalHeaderWithBody>
            <ToolbarHeader className="commands-search">
                <IconAction
                    icon="material:link"
                    title="Link the command input with the documentation browser"
                    selected={isLinked}
                    onClick={() => (terminalState.linkCommandInputWithDocumentationBrowser = !isLinked)}
                />
                <SearchInput searchText={searchText} onChange={event => search(event.target.value)} onKeyDown={onKeyDown} onClear={() => search('')} />
            </ToolbarHeader>
            <Body className="commands-list">
                {searchText ? (
                    <List label="Commands" nodes={foundNodes} empty={nothingCalled(searchText, () => search(''))} selectNode={selectNode} />
                ) : (
                    <Tree<CommandNode> label="Commands" rootNode={terminalState.commandsTree} empty="Nothing is known of this instrument's commands." selectNode={selectNode} showOnlyChildren />
                )}
            </Body>
        </VerticalHeaderWithBody>
    );
});

/** Pixels. Beside a script there are fewer: then the help of a command stands below its parameters. */
const ROOM_FOR_BOTH = 480;

/**
 * Draws up to two forms, as a node can have a command, a query, both or neither. A node with
 * neither leaves the forms empty and gets a blank help pane.
 */
const SelectedCommand = observer(function SelectedCommand({ appStore, host, terminalState }: CommandsBrowserProps) {
    const { selectedNode } = terminalState;
    const { commandSyntax, querySyntax } = selectedNode ?? {};
    // The command and the query share one help pane: the page of the command comes first, that of
    // the query only when the command gives none.
    const helpPage = commandSyntax?.url ?? querySyntax?.url;
    // `selectedNode` is the one from the last drawing, so it still names the user's node after the
    // assignment to `host.command` has had its effects.
    const copyCommand = (syntax: SyntaxEntry, parametersText: string) => {
        host.command = writeInShort(syntax, terminalState.searchText ?? '') + parametersText;
        // The search may follow the command line, but the user is still at this command.
        terminalState.selectNode(selectedNode);
    };
    // This outer element stays mounted when the layout changes, while the splitter inside gets a
    // new key and is replaced. That is why the width is measured here.
    const area = useRef<HTMLDivElement>(null);
    // Starts side by side until a width is known. A width of 479 stacks the panes, 480 puts them
    // side by side, and 0 leaves the layout as it was.
    const [isNarrow, setNarrow] = useState(false);
    useLayoutEffect(() => {
        // Hidden, it has no width.
        const observer = new ResizeObserver(([entry]) => entry!.contentRect.width > 0 && setNarrow(entry!.contentRect.width < ROOM_FOR_BOTH));
        // Observing also reports the present size once, so no separate first measurement is
        // needed.
        observer.observe(area.current!);
        return () => observer.disconnect();
    }, []);
    return (
        <div ref={area} className="vertical-layout">
            <Splitter
                key={String(isNarrow)}
                type={isNarrow ? 'vertical' : 'horizontal'}
                // However large the window becomes, the help has its part of it.
                sizes="40%|60%"
                persistId={`instrument/window/commands-browser/${isNarrow ? 'narrow' : 'splitter2'}`}
                childrenOverflow="auto|hidden"
            >
                <div className="command-syntaxes">
                    {!selectedNode && <EmptyState text="Choose a command to see its parameters and its help" />}
                    {[commandSyntax, querySyntax].map(
                        syntax =>
                            syntax && (
                                <CommandSyntax key={syntax.name} appStore={appStore} commandSyntax={syntax} copyCommand={copyCommand} />
                            )
                    )}
                </div>
                {helpPage ? <HelpPage address={helpPage} /> : <div />}
            </Splitter>
        </div>
    );
});
