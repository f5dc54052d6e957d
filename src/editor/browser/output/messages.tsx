import { observer } from 'mobx-react-lite';
import { type MouseEvent, useMemo } from 'react';
import { type Message, MessageType } from '../../../project/common/messages/message.ts';
import type { OutputSection } from '../../../project/common/messages/output-sections.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import { getObjectIcon } from '../../../project/common/model/labels.ts';
import type { PatternParameters } from '../../../project/common/search/pattern-search.ts';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { showContextMenu } from '../../../ui/browser/menu/context-menu.tsx';
import { Tree, type TreeNode } from '../../../ui/browser/tree/tree.tsx';
import { useEditorSession } from '../editor-session.ts';
import type { SelectionPanel } from '../navigation/navigation-store.ts';
import { getNavigationObject } from '../navigation/places.ts';
import { registerPanel } from '../panels/panel-registry.ts';
import { collectMessagesText } from './messages-text.ts';
import { previewReplacement } from './replace-preview.ts';
import './messages.css';

/** A huge value would hold up the tree. */
const LONGEST_TEXT = 1000;

interface MessageNode extends TreeNode {
    message?: Message;
    children: readonly this[];
}

const ICONS: Partial<Record<MessageType, { icon: string; look: string }>> = {
    [MessageType.ERROR]: { icon: 'material:error', look: 'error' },
    [MessageType.WARNING]: { icon: 'material:warning', look: 'warning' },
    [MessageType.INFO]: { icon: 'material:info', look: 'info' }
};

/** The messages of one section as a tree. Selecting one shows what it speaks of. */
export const Messages = observer(function Messages({ section }: { section: OutputSection }) {
    const { navigationStore } = useEditorSession();
    const { messages, showsSearchResults, selectedMessage } = section;
    const panel = useMemo<SelectionPanel>(
        () => ({
            get selectedObject() {
                return section.selectedObject && getNavigationObject(section.selectedObject);
            },
            get selectedPlace() {
                return section.selectedObject;
            }
        }),
        [section]
    );
    const toNode = (message: Message): MessageNode => ({
        id: message.id,
        label: <MessageContent section={section} message={message} />,
        text: message.text,
        children: message.messages?.map(toNode) ?? [],
        selected: message.id === selectedMessage?.id,
        selectable: !showsSearchResults || message.type === MessageType.SEARCH_RESULT,
        expanded: true,
        message
    });
    const onContextMenu = (node: MessageNode, event: MouseEvent) => {
        if (showsSearchResults) return;
        const copy = (start?: Message) => () => void navigator.clipboard.writeText(collectMessagesText(messages.messages, start));
        showContextMenu(event, [
            { text: 'Copy', onClick: copy(node.message) },
            { text: 'Copy All', onClick: copy() }
        ]);
    };
    return (
        <div className="output-messages" onFocus={() => navigationStore.setSelectedPanel(panel)}>
            <Tree<MessageNode>
                label={section.name}
                rootNode={{ id: 'root', label: '', children: messages.messages.map(toNode) }}
                showOnlyChildren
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
    const own = section.showsSearchResults ? (type === MessageType.SEARCH_RESULT ? { icon: 'material:search', look: 'info' } : undefined) : ICONS[type];
    const icon = own?.icon ?? (object ? getObjectIcon(object) : section.showsSearchResults ? undefined : 'material:folder');
    const isPreview = section.id === Section.SEARCH && uiState.replaceEnabled && type === MessageType.SEARCH_RESULT;
    return (
        <span className={`output-message output-message-${own?.look ?? 'group'}`}>
            {icon && <Icon icon={icon} size={16} />}
            <span>{isPreview ? <Preview message={message} parameters={uiState.searchParameters} /> : text.length > LONGEST_TEXT ? `${text.slice(0, LONGEST_TEXT)}...` : text}</span>
        </span>
    );
});

const Preview = ({ message, parameters }: { message: Message; parameters: PatternParameters }) =>
    previewReplacement(message, parameters).map(({ text, kind }, index) => (
        <span key={index} className={kind && `output-message-${kind}`}>
            {text}
        </span>
    ));

const panelOf = (id: Section) =>
    function SectionPanel() {
        return <Messages section={useEditorSession().store.outputSectionsStore.getSection(id)} />;
    };
registerPanel('checksMessages', panelOf(Section.CHECKS));
registerPanel('outputMessages', panelOf(Section.OUTPUT));
