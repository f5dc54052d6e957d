/*
 * Two tab views over lists of found messages: one for a text search with optional replacing, one
 * for the references to an object. Both take their section from the session's output sections
 * store and share a stepper that selects the next or previous result. In the search view an edit
 * is first written to the shared UI state and then the search is started again, so the state and
 * not the component holds the parameters. Replacing changes the objects in one undo group and then
 * searches anew, which brings the list in line with the changed texts.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { Message } from '../../../project/common/model/message.ts';
import { type OutputSection, Section } from '../../../project/common/messages/output-sections.ts';
import { replacePattern } from '../../../project/common/search/pattern-search.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { draw } from '../../../ui/browser/icon/named-icons.tsx';
import { type EditorSession, useEditorSession } from '../session/editor-session.ts';
import { registerPanel } from '../session/layout/panel-registry.ts';
import { TABS } from '../session/layout/tabs.ts';
import type { UIStateStore } from '../session/ui-state/ui-state-store.ts';
import { Messages, useMessagesPanel } from './messages.tsx';
import { getHeldValue } from './held-value.ts';
import { startSearch } from '../session/searches.ts';

const MATCH_CASE_ICON = draw(
    <>
        <path d="M2.5 18 7 6l4.5 12M4 14h6M21 11v7" />
        <circle cx="17.5" cy="14.5" r="3.5" />
    </>
);
const MATCH_WHOLE_WORD_ICON = draw(
    <>
        <path d="M10.5 7.5v7M14 3.5v11M2.5 17v3.5h19V17" />
        <circle cx="7" cy="11" r="3.5" />
        <circle cx="17.5" cy="11" r="3.5" />
    </>
);

/**
 * Works on the property that the found object stands for: its owner and name say where to write,
 * its value is what the pattern is applied to.
 */
function replaceIn(message: Message, { store, uiState }: EditorSession): void {
    const held = getHeldValue(message.object);
    // When no held value is found, this is undefined as well, so the one check below covers both
    // cases.
    const replaced = held && replacePattern(held.value, uiState.searchParameters);
    // Compared with undefined and not by truth: an empty string, left when the whole text is
    // replaced by nothing, still has to be written.
    if (replaced !== undefined) store.updateObject(held!.owner, { [held!.name]: replaced });
}

const SearchPanel = observer(function SearchPanel() {
    const session = useEditorSession();
    const { store, uiState } = session;
    const section = store.outputSectionsStore.getSection(Section.SEARCH);
    // startSearch gets just the session, so the new values must be in the UI state before it is
    // called. Assigning them inside one action lets observers see them together.
    const change = (values: Partial<UIStateStore>) => {
        runInAction(() => Object.assign(uiState, values));
        startSearch(session);
    };
    const replace = (messages: readonly Message[]) => {
        // The group makes Replace All one undo step, however many objects it changes. The new
        // search waits until the loop is over, because the messages at hand are results of the old
        // one.
        store.undoManager.inGroup(() => messages.forEach(message => replaceIn(message, session)));
        startSearch(session);
    };
    // Read while rendering, so the observer renders again when one of them changes; the inputs are
    // controlled by these values.
    const { searchPattern, searchMatchCase, searchMatchWholeWord, replaceEnabled, replaceText } = uiState;
    const { selectedMessage, messages } = section;
    return (
        <div className="search-panel">
            <div className="search-panel-bar">
                <IconAction
                    icon={replaceEnabled ? 'material:expand_less' : 'material:expand_more'}
                    title="Toggle Replace"
                    selected={replaceEnabled}
                    onClick={() => change({ replaceEnabled: !replaceEnabled })}
                />
                <input type="text" aria-label="Search in the project" placeholder="Search" data-first-focus value={searchPattern} onChange={event => change({ searchPattern: event.target.value })} />
                <IconAction icon={MATCH_CASE_ICON} title="Match Case" selected={searchMatchCase} onClick={() => change({ searchMatchCase: !searchMatchCase })} />
                <IconAction icon={MATCH_WHOLE_WORD_ICON} title="Match Whole Word" selected={searchMatchWholeWord} onClick={() => change({ searchMatchWholeWord: !searchMatchWholeWord })} />
                <IconAction icon="material:refresh" title="Refresh Search Results" enabled={searchPattern !== ''} onClick={() => startSearch(session)} />
                <Steps section={section} />
            </div>
            {replaceEnabled && (
                <div className="search-panel-bar search-panel-indented">
                    <input type="text" aria-label="Replace" placeholder="Replace" value={replaceText} onChange={event => change({ replaceText: event.target.value })} />
                    <IconAction icon="material:find_replace" title="Replace Selected" enabled={selectedMessage !== undefined} onClick={() => replace([selectedMessage!])} />
                    <IconAction icon="material:published_with_changes" title="Replace All" enabled={messages.numSearchResults > 0} onClick={() => replace(messages.searchResults)} />
                </div>
            )}
            <Messages section={section} empty={searchPattern ? `"${searchPattern}" was found nowhere in this project.` : 'Finds a text wherever it stands in this project.'} />
        </div>
    );
});
registerPanel('search', SearchPanel, { id: TABS.SEARCH, name: 'Search' });

/**
 * The stepper used here is a constant declared further down. That works because it is read when
 * the view renders, after the whole module has been evaluated.
 */
const ReferencesPanel = observer(function ReferencesPanel() {
    const section = useEditorSession().store.outputSectionsStore.getSection(Section.REFERENCES);
    return (
        <div className="search-panel">
            <div className="search-panel-bar">
                <Steps section={section} />
            </div>
            <Messages section={section} empty="Right-click an object and choose Find All References." />
        </div>
    );
});
registerPanel('references', ReferencesPanel, { id: TABS.REFERENCES, name: 'References' });

/** From one result to the next, also when none is selected yet. */
const Steps = observer(function Steps({ section }: { section: OutputSection }) {
    const { navigationStore } = useEditorSession();
    const panel = useMessagesPanel(section);
    const { selectedMessage, messages } = section;
    // With results a, b, c and b selected, 1 gives c and -1 gives a. At c the index is 3 and at a
    // it is -1; plain indexing gives undefined for both, so stepping stops at the ends and doesn't
    // wrap round. Without a selection, forward starts at the first result and backward at the
    // last.
    const find = (by: 1 | -1): Message | undefined => {
        const results = messages.searchResults;
        return selectedMessage ? results[results.indexOf(selectedMessage) + by] : results.at(by === 1 ? 0 : -1);
    };
    // While results come, they are only counted.
    const canStep = (by: 1 | -1) => (selectedMessage ? find(by) !== undefined : messages.numSearchResults > 0);
    // Answers a handler for one direction. The assertion on the result of find leans on canStep,
    // which enables the button just when there is something to go to.
    const step = (by: 1 | -1) => () => {
        section.selectMessage(find(by)!);
        navigationStore.setSelectedPanel(panel);
    };
    return (
        <>
            <IconAction icon="material:arrow_downward" title="Next Result" enabled={canStep(1)} onClick={step(1)} />
            <IconAction icon="material:arrow_upward" title="Previous Result" enabled={canStep(-1)} onClick={step(-1)} />
        </>
    );
});
