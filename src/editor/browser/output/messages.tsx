/*
 * Draws the messages of an output section as a tree, with icons, a copy menu and, for searches, a
 * preview of the replacement. Messages gets its nodes from useMessageNodes and gives it the
 * function that draws a row, MessageContent. Focus inside the tree makes the section's panel the
 * selected one, which is how the property grid learns of the selected message. Importing the
 * module registers the panels for checks and output.
 */
import { observer } from 'mobx-react-lite';
import { type MouseEvent, useCallback, useMemo } from 'react';
import { type Message, MessageType } from '../../../project/common/model/message.ts';
import type { OutputSection } from '../../../project/common/messages/output-sections.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import { getHumanReadableObjectPath, getObjectIcon } from '../../../project/common/model/labels.ts';
import type { PatternParameters } from '../../../project/common/search/pattern-search.ts';
import type { Empty } from '../../../ui/browser/empty-state/empty-state.tsx';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { showContextMenu } from '../../../ui/browser/menu/context-menu.tsx';
import { Tree, type TreeNode } from '../../../ui/browser/tree/tree.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import type { SelectionPanel } from '../session/navigation/navigation-store.ts';
import { getNavigationObject } from '../session/navigation/places.ts';
import { registerPanel } from '../session/layout/panel-registry.ts';
import { TABS } from '../session/layout/tabs.ts';
import { useMessageNodes } from './message-nodes.ts';
import { collectMessagesText } from './messages-text.ts';
import { previewReplacement } from './replace-preview.ts';
import './messages.css';

/** A huge value would hold up the tree. */
const LONGEST_TEXT = 1000;

/**
 * Types left out here have no look of their own and are drawn as groups.
 */
const ICONS: Partial<Record<MessageType, { icon: string; look: string }>> = {
    [MessageType.ERROR]: { icon: 'material:error', look: 'error' },
    [MessageType.WARNING]: { icon: 'material:warning', look: 'warning' },
    [MessageType.INFO]: { icon: 'material:info', look: 'info' }
};

/** The root is no message. */
type ShownNode = TreeNode & { message?: Message };

/** Lets the properties show what the selected message speaks of. */
export const useMessagesPanel = (section: OutputSection): SelectionPanel =>
    useMemo(
        () => ({
            // A getter, so the memoized panel stays the same object while its answer follows the
            // section's selection.
            get selectedObject() {
                return section.selectedObject && getNavigationObject(section.selectedObject);
            },
            get selectedPlace() {
                return section.selectedObject;
            }
        }),
        [section]
    );

/** The messages of one section as a tree. Selecting one shows what it speaks of. */
export const Messages = observer(function Messages({ section, empty }: { section: OutputSection; empty: Empty }) {
    const { navigationStore } = useEditorSession();
    const { messages, showsSearchResults } = section;
    const panel = useMessagesPanel(section);
    // Has to stay the same function between renders: useMessageNodes makes a new MessageNodes when
    // it changes, and the nodes kept so far would be lost.
    const renderMessage = useCallback((message: Message) => <MessageContent section={section} message={message} />, [section]);
    const nodes = useMessageNodes(section, renderMessage);
    /** Beside the rows there is nothing to copy but all. */
    const onContextMenu = ({ message }: { message?: Message }, event: MouseEvent) => {
        event.preventDefault();
        // The surrounding div has the same handler. Without this, a click on a row would reach it
        // as well and ask for a menu without a message.
        event.stopPropagation();
        // Comes after preventDefault, so the browser's own menu stays away even where there is
        // nothing to offer.
        if (showsSearchResults || messages.numMessages === 0) return;
        // The messages are read on the click, not when the menu opens, so the text includes what
        // has arrived in between.
        const copy = (start?: Message) => () => void navigator.clipboard.writeText(collectMessagesText(messages.messages, start));
        showContextMenu(event, [...(message ? [{ text: 'Copy', onClick: copy(message) }] : []), { text: 'Copy All', onClick: copy() }]);
    };
    return (
        <div className="output-messages" onFocus={() => navigationStore.setSelectedPanel(panel)} onContextMenu={event => onContextMenu({}, event)}>
            <Tree<ShownNode>
                label={section.name}
                rootNode={{ id: 'root', label: '', children: nodes }}
                showOnlyChildren
                empty={section.loading ? undefined : empty}
                collapsable
                collapseSingleChild
                selectNode={({ message, selectable }) => message && selectable && section.selectMessage(message)}
                onContextMenu={onContextMenu}
            />
        </div>
    );
});

const MessageContent = observer(function MessageContent({ section, message }: { section: OutputSection; message: Message }) {
    const { uiState } = useEditorSession();
    const { text, object, type } = message;
    // In a search only the results themselves get an icon and look from here; their groups get
    // undefined and fall through to the icon of their object.
    const own = section.showsSearchResults ? (type === MessageType.SEARCH_RESULT ? { icon: 'material:search', look: 'info' } : undefined) : ICONS[type];
    // An error keeps its error icon even if it has an object. A group takes its object's icon, and
    // without an object it shows a folder, or nothing in a search.
    const icon = own?.icon ?? (object ? getObjectIcon(object) : section.showsSearchResults ? undefined : 'material:folder');
    const isPreview = section.id === Section.SEARCH && uiState.replaceEnabled && type === MessageType.SEARCH_RESULT;
    // Text of exactly 1000 characters is shown whole; at 1001 the first 1000 are followed by dots.
    // The preview is not shortened. The place is added only in the output section, for messages
    // that have both an icon of their own and an object.
    return (
        <span className={`output-message output-message-${own?.look ?? 'group'}`}>
            {icon && <Icon icon={icon} size={16} />}
            <span>{isPreview ? <Preview message={message} parameters={uiState.searchParameters} /> : text.length > LONGEST_TEXT ? `${text.slice(0, LONGEST_TEXT)}...` : text}</span>
            {section.id === Section.OUTPUT && own && object && <span className="output-message-place">{getHumanReadableObjectPath(object)}</span>}
        </span>
    );
});

/**
 * Pieces have no identity but their position, so the index is the key. Unchanged text has no kind
 * and gets no class.
 */
const Preview = ({ message, parameters }: { message: Message; parameters: PatternParameters }) =>
    previewReplacement(message, parameters).map(({ text, kind }, index) => (
        <span key={index} className={kind && `output-message-${kind}`}>
            {text}
        </span>
    ));

/**
 * Called once per panel while the module loads, so React sees the same component type on each
 * render. The section is looked up only during rendering, where the session is available.
 */
const panelOf = (id: Section, empty: string) =>
    function SectionPanel() {
        return <Messages section={useEditorSession().store.outputSectionsStore.getSection(id)} empty={empty} />;
    };
registerPanel('checksMessages', panelOf(Section.CHECKS, 'No problems found.'), { id: 'CHECKS', name: 'Checks' });
registerPanel('outputMessages', panelOf(Section.OUTPUT, 'Build or run the project to see messages here.'), { id: TABS.OUTPUT, name: 'Output' });
