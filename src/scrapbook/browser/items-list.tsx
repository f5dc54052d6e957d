/*
 * Shows the items of the open scrapbook file as a list, with buttons that make an item from the
 * clipboard and delete the selected one. The components keep no state of their own: they read the
 * shared model and, as observers, render again when what they read there changes. Selecting a row
 * goes to the store's select, while the buttons go through tellFailure to the actions.
 */
import { observer } from 'mobx-react-lite';
import { Panel } from '../../editor/browser/panels/panel.tsx';
import { IconAction } from '../../ui/browser/action/actions.tsx';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { List } from '../../ui/browser/list/list.tsx';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { createItemFromClipboard, deleteItem, isAnythingCopied } from './scrapbook-actions.ts';
import { model } from './scrapbook-manager.ts';
import type { ScrapbookItem } from './scrapbook-store.ts';

/**
 * The hint for an open file without items. With no file open the list gets no hint, as there is
 * nothing to paste into.
 */
const EMPTY = { icon: 'material:content_paste', text: 'Copy something in a project, then paste it here.' };

export const ItemsList = observer(function ItemsList() {
    const { store, selectedFile } = model;
    const { items, selectedItem } = store;
    // Pasting needs an open file because the new item is written to it at once. Deleting is
    // enabled with a selection, which is what lets the click handler assert selectedItem.
    const buttons = (
        <>
            <IconAction
                icon="material:content_paste"
                iconSize={16}
                title="Create a New Scrapbook Item from the Clipboard"
                enabled={selectedFile !== undefined && isAnythingCopied()}
                onClick={() => void tellFailure(createItemFromClipboard)}
            />
            <IconAction icon="material:delete" iconSize={16} title="Delete this item" enabled={selectedItem !== undefined} onClick={() => void tellFailure(() => deleteItem(selectedItem!))} />
        </>
    );
    return (
        <Panel title="Items" buttons={buttons}>
            <List
                label="Items"
                className="scrapbook-items"
                nodes={items.map(item => ({ id: item.id, text: item.name, selected: item === selectedItem, item }))}
                selectNode={({ item }) => store.select(item)}
                renderNode={({ item }) => <ItemRow item={item} />}
                empty={selectedFile === undefined ? undefined : EMPTY}
            />
        </Panel>
    );
});

/** The name, and what the item holds. */
const ItemRow = observer(function ItemRow({ item: { name, contents } }: { item: ScrapbookItem }) {
    // Without contents just the name shows. A 'Flow Fragment' group shows its icon alone, while
    // another group adds its object names, such as "Small, Large".
    return (
        <div className="scrapbook-item" title={name}>
            <span className="row-text">{name}</span>
            <span className="scrapbook-item-contents">
                {contents?.map(({ groupName, icon, objects }) => (
                    <span key={groupName} title={groupName}>
                        <Icon icon={icon} size={14} />
                        {groupName !== 'Flow Fragment' && objects.join(', ')}
                    </span>
                ))}
            </span>
        </div>
    );
});
