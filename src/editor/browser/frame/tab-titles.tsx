/*
 * Fills in what the layout shows on its tabs and answers clicks on them. renderTabTitle runs while
 * the layout draws a tab and puts small observer components into the render values, so a later
 * change of messages, run state or editors redraws just that title and not the layout. Output
 * sections get a mark and a count, editors their own title, and other tabs in a tab set lose their
 * icon. Closing and the context menu find their editor through the same lookup by tab id as the
 * editor title.
 */
import { Actions, type ITabRenderValues, type Node, TabNode, TabSetNode } from 'flexlayout-react';
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { MouseEvent } from 'react';
import { type OutputSection, Section } from '../../../project/common/messages/output-sections.ts';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { showContextMenu } from '../../../ui/browser/menu/context-menu.tsx';
import type { EditorSession } from '../session/editor-session.ts';
import type { Editor } from '../session/editors/editor.ts';
import './tab-titles.css';

/**
 * Keys are the component names that the layout's tabs carry. A name that isn't listed gives
 * undefined, which sends renderTabTitle on to its other cases.
 */
const SECTIONS: Readonly<Record<string, Section | undefined>> = {
    checksMessages: Section.CHECKS,
    outputMessages: Section.OUTPUT,
    search: Section.SEARCH,
    references: Section.REFERENCES
};

/** Titles that tell more than a name follow by themselves what they tell of. */
export function renderTabTitle(session: EditorSession, node: TabNode, values: ITabRenderValues): void {
    // A tab without a component becomes an empty string, so the lookup below has a key and the
    // comparisons after it fail.
    const component = node.getComponent() ?? '';
    const section = SECTIONS[component];
    if (section !== undefined) {
        const shown = session.store.outputSectionsStore.getSection(section);
        values.leading = <SectionMark session={session} section={shown} />;
        values.content = <SectionTitle session={session} section={shown} />;
    } else if (component === 'logs') values.leading = <LogsMark session={session} />;
    else if (component === 'editor') values.content = <EditorTitle session={session} node={node} />;
    // Where titles stand side by side, words are enough.
    else if (node.getParent() instanceof TabSetNode) {
        // Clearing the leading value removes the icon. Tabs whose parent is something else, such
        // as a border, keep theirs.
        values.leading = undefined;
        if (node.getName().startsWith(SHARED_WORD)) values.content = <ShortenedTitle name={node.getName()} />;
    }
}

/** Begins the titles of several tabs: where there is little room, it would be all that is left of each. */
const SHARED_WORD = 'User ';

/**
 * Expects a name that begins with the shared word, since it cuts by length: "User Actions" becomes
 * "User " and "Actions". Both halves stay in the document, each in its own span, so styles can
 * treat them apart.
 */
const ShortenedTitle = ({ name }: { name: string }) => (
    <span className="tab-shortened">
        <span>{SHARED_WORD}</span>
        <span>{name.slice(SHARED_WORD.length)}</span>
    </span>
);

/**
 * Errors hide warnings here: 2 errors and 3 warnings count as 2, no errors and 3 warnings as 3.
 * SectionTitle shows the hidden number separately.
 */
const countOf = ({ showsSearchResults, messages, numErrors, numWarnings }: OutputSection): number =>
    showsSearchResults ? messages.numSearchResults : numErrors || numWarnings;

const SectionTitle = observer(function SectionTitle({ session: { uiState }, section }: { session: EditorSession; section: OutputSection }) {
    const { id, name, numErrors, numWarnings } = section;
    // With 2 errors and 3 warnings the title reads "Name (2)", followed by a warning icon and
    // "(3)". With warnings alone they are already the count, so the second part is left out.
    const count = countOf(section);
    // Who looks for something wants to know that there is nothing, too.
    const isCounted = count > 0 || (id === Section.SEARCH && uiState.searchPattern !== '');
    return (
        <>
            {isCounted ? `${name} (${count})` : name}
            {numErrors > 0 && numWarnings > 0 && (
                <span className="tab-warnings">
                    <Icon icon="material:warning" size={16} className="tab-mark-warning" />
                    {`(${numWarnings})`}
                </span>
            )}
        </>
    );
});

/**
 * The order of the tests sets the priority: loading, then search results, which get no mark, then
 * errors, then warnings. The check mark is what remains.
 */
const SectionMark = observer(function SectionMark({ session: { store }, section }: { session: EditorSession; section: OutputSection }) {
    const { loading, showsSearchResults, numErrors, numWarnings, id } = section;
    if (loading) return <Loader size={14} />;
    if (showsSearchResults) return null;
    if (numErrors) return <Icon icon="material:error" size={16} className="tab-mark-error" />;
    if (numWarnings) return <Icon icon="material:warning" size={16} className="tab-mark-warning" />;
    // The built look needs the last successful build to be of the present revision, so the next
    // change of the project takes it away. The test for undefined keeps a missing build from
    // matching.
    const isBuilt = id === Section.OUTPUT && store.lastSuccessfulBuildRevision !== undefined && store.lastSuccessfulBuildRevision === store.lastRevision;
    return <Icon icon="material:check" size={16} className={isBuilt ? 'tab-mark-built' : 'tab-mark-fine'} />;
});

/**
 * Without a runtime the error is undefined as well, so nothing is shown.
 */
const LogsMark = observer(function LogsMark({ session }: { session: EditorSession }) {
    return session.runModes.runtime?.error === undefined ? null : <Icon icon="material:error" size={16} className="tab-mark-error" />;
});

const editorOf = ({ editorsStore }: EditorSession, node: Node): Editor | undefined => editorsStore.getEditorByTabId(node.getId());

/** In italics while the next object may take the editor's place. */
const EditorTitle = observer(function EditorTitle({ session, node }: { session: EditorSession; node: TabNode }) {
    // The list is observed, the map behind it isn't.
    void session.editorsStore.editors.length;
    // Read anew in each render; until an editor is registered for the tab, the name of the node
    // stands in and is shown in italics too.
    const editor = editorOf(session, node);
    const title = editor?.title ?? node.getName();
    return editor?.permanent ? title : <em>{title}</em>;
});

/** A click with the middle button closes an editor. */
export function closeEditorTab(session: EditorSession, node: Node): void {
    // Tabs that hold no editor are left alone.
    const editor = editorOf(session, node);
    if (editor) session.editorsStore.closeEditor(editor);
}

export function showTabMenu(session: EditorSession, node: Node, event: MouseEvent): void {
    // A tab set can be clicked as well as a tab; it has no editor and so gets an empty menu.
    const editor = node instanceof TabNode ? editorOf(session, node) : undefined;
    // The assertions hold because the entry is offered only when there is an editor. The config is
    // written to the tab after keepOpen, so it is taken from the editor's new state.
    const keepOpen = () => {
        runInAction(() => editor!.keepOpen());
        session.editorsStore.tabsModel.doAction(Actions.updateNodeAttributes(editor!.tabId, { config: editor!.getConfig() }));
    };
    showContextMenu(event, editor && !editor.permanent ? [{ text: 'Keep Tab Open', onClick: keepOpen }] : []);
}
