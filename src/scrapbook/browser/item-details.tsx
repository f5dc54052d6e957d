/*
 * Shows the item selected in the open scrapbook: tools to use it, fields for its name and
 * description, and a table of what it holds. All of it reads the MobX store directly, so the
 * components are observers and draw themselves again when the item changes. Edits go straight back
 * to the store with each keystroke, and failures are told to the user through `tellFailure`.
 */
import { observer } from 'mobx-react-lite';
import { IconAction } from '../../ui/browser/action/actions.tsx';
import { Button } from '../../ui/browser/action/button.tsx';
import { AlertDanger } from '../../ui/browser/alert/alert.tsx';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { useFocusNotice } from '../../ui/browser/property/focus-notice.ts';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import type { StoredItem } from '../common/scrapbook-services.ts';
import { findDestination, insertItem, isAnythingCopied, openItemProject, pasteClipboardIntoItem } from './scrapbook-actions.ts';
import { model } from './scrapbook-manager.ts';
import type { ScrapbookItem } from './scrapbook-store.ts';

export const ItemDetails = observer(function ItemDetails() {
    const { selectedItem } = model.store;
    // The key makes React build the details anew for another item, so nothing of a visit to the
    // fields of the previous one is carried over.
    return selectedItem ? <Details key={selectedItem.id} item={selectedItem} /> : null;
});

const Details = observer(function Details({ item }: { item: ScrapbookItem }) {
    const { store } = model;
    // What is typed during one visit is one step.
    const visit = useFocusNotice(
        () => store.undoManager.setCombineCommands(true),
        () => store.undoManager.setCombineCommands(false)
    );
    // Both fields take the same pair of focus handlers, which sit on the labels and catch the
    // focus of the inputs inside. Without contents the item can't be read, and a warning takes the
    // place of the table; an empty list still gives a table, without rows.
    return (
        <div className="scrapbook-details">
            <ItemTools item={item} />
            <label {...visit}>
                Name:
                <input value={item.name} onChange={({ target }) => void tellFailure(() => store.setItemName(item, target.value))} />
            </label>
            <label {...visit}>
                Description:
                <textarea rows={3} value={item.description} onChange={({ target }) => void tellFailure(() => store.setItemDescription(item, target.value))} />
            </label>
            {item.contents ? <Resources contents={item.contents} /> : <AlertDanger>This item holds no project that can be read.</AlertDanger>}
        </div>
    );
});

/**
 * Each tool has its own condition besides a readable item: inserting needs a project to insert
 * into, pasting needs something copied, and opening needs nothing more. Inserting and pasting may
 * fail later on, so they run inside `tellFailure`.
 */
const ItemTools = observer(function ItemTools({ item }: { item: ScrapbookItem }) {
    const isReadable = item.contents !== undefined;
    return (
        <div role="toolbar" className="scrapbook-item-tools">
            <Button color="primary" size="small" title="Insert into Active Project" disabled={!isReadable || !findDestination()} onClick={() => void tellFailure(() => insertItem(item))}>
                Insert<span> into Active Project</span>
            </Button>
            <Button size="small" title="Open in Project Editor" disabled={!isReadable} onClick={() => openItemProject(item)}>
                Open<span> in Project Editor</span>
            </Button>
            <IconAction
                icon="material:content_paste"
                iconSize={16}
                title="Paste Clipboard Content into Select Scrapbook Item"
                enabled={isReadable && isAnythingCopied()}
                onClick={() => void tellFailure(() => pasteClipboardIntoItem(item))}
            />
        </div>
    );
});

/**
 * The group name is the key of a row, so a group may occur once. For a flow fragment the cell gets
 * `false`, which React draws as nothing, so its row has a heading and no names.
 */
const Resources = ({ contents }: { contents: NonNullable<StoredItem['contents']> }) => (
    <table className="scrapbook-resources">
        <caption>Resources in this scrapbook item:</caption>
        <tbody>
            {contents.map(({ groupName, icon, objects }) => (
                <tr key={groupName}>
                    <th scope="row">
                        <Icon icon={icon} size={16} />
                        {groupName}
                    </th>
                    <td>{groupName !== 'Flow Fragment' && objects.join(', ')}</td>
                </tr>
            ))}
        </tbody>
    </table>
);
