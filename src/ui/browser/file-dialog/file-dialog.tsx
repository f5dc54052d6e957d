/*
 * Draws a FileDialogModel as a dialog with places, a path field, the entries of the folder, and a
 * name field with a choice of filters. The model holds the folder, the marks, the typed name and
 * the message; the components observe it and hand clicks and keys back to it, so they keep almost
 * no state of their own. Accepting asks the model for paths: only when it gives some is the folder
 * remembered and the caller answered, otherwise the dialog stays as it is or shows another folder.
 */
import { observer } from 'mobx-react-lite';
import { useContext, useLayoutEffect, useRef, type KeyboardEvent, type SyntheticEvent } from 'react';
import { formatDateTimeLong } from '../../../base/common/dates.ts';
import { formatBytes } from '../../../base/common/sizes.ts';
import { validators } from '../../../base/common/validators.ts';
import type { FolderEntry } from '../../../platform/common/files/files-service.ts';
import { IconAction } from '../action/actions.tsx';
import { AlertDanger } from '../alert/alert.tsx';
import { Dialog, SubmitDialog } from '../dialog/dialog.tsx';
import { showGenericDialog } from '../generic-dialog/show-generic-dialog.tsx';
import { Icon } from '../icon/icon.tsx';
import { isCommandHeld } from '../keys-and-buttons.ts';
import { List, type ListNode } from '../list/list.tsx';
import { Checkbox } from '../property/check-controls.tsx';
import type { FileDialogModel } from './file-dialog-model.ts';
import './file-dialog.css';

/**
 * Texts of the OK button by kind of request, for callers that give no label.
 */
const ACCEPT = { open: 'Open', save: 'Save', folder: 'Select' };

export interface FileDialogProps {
    model: FileDialogModel;
    title: string;
    buttonLabel?: string | undefined;
    /** Without paths: the user cancelled. Called again at hiding. */
    onAnswer: (paths?: string[]) => void;
}

export const FileDialog = observer(({ model, title, buttonLabel, onAnswer }: FileDialogProps) => {
    const accept = async () => {
        const paths = await model.accept();
        // No paths means that the model has opened a folder, has something to say, or was not
        // allowed to replace a file.
        if (!paths) return false;
        // Comes before the answer, so that a dialog opened in response to it already begins in
        // this folder.
        model.leave(paths);
        onAnswer(paths);
        return true;
    };
    const nameField = useRef<HTMLInputElement>(null);
    // Keys from the list and from the fields bubble up to here, so what is meant for the list
    // alone has to ask where the key was pressed.
    const onKeyDown = (event: KeyboardEvent) => {
        const isInList = (event.target as Element).closest('[role=listbox]') !== null;
        // No name in a list begins so: this is a path, and goes on in the field.
        if (isInList && /^[/~\\]$/.test(event.key)) {
            // The key itself is not prevented: the focus moves during keydown, so the browser
            // enters the character in the field. With the old name selected, the character
            // replaces it instead of being added to it.
            nameField.current!.focus();
            nameField.current!.select();
        }
        // Alt+Up goes to the parent folder from anywhere in the layout, Backspace only from the
        // list, because in a field it has to delete text.
        if (!(event.altKey && event.key === 'ArrowUp') && !(event.key === 'Backspace' && isInList)) return;
        event.preventDefault();
        void model.up();
    };
    const { kind, filters = [] } = model.request;
    return (
        <Dialog
            title={title}
            size="large"
            className="file-dialog"
            backdrop="static"
            okButtonText={buttonLabel ?? ACCEPT[kind]}
            onOk={accept}
            onCancel={() => onAnswer()}
            additionalFooterControl={
                <Checkbox checked={model.showsHidden} onChange={shows => (model.showsHidden = shows)}>
                    Hidden files
                </Checkbox>
            }
        >
            <div className="file-dialog-layout" onKeyDown={onKeyDown}>
                <Places model={model} />
                <div className="file-dialog-main">
                    <PathBar model={model} />
                    <Entries model={model} />
                    {model.message && <AlertDanger>{model.message}</AlertDanger>}
                    <div className="file-dialog-name">
                        <label htmlFor="file-dialog-name">Name</label>
                        <input
                            ref={nameField}
                            id="file-dialog-name"
                            data-first-focus={kind === 'save' ? 'stem' : undefined}
                            value={model.name}
                            onChange={event => model.type(event.target.value)}
                        />
                        {filters.length > 0 && (
                            <select
                                aria-label="File type"
                                value={filters.indexOf(model.filter!)}
                                onChange={event => model.chooseFilter(filters[Number(event.target.value)])}
                            >
                                {filters.map((filter, index) => (
                                    <option key={filter.name} value={index}>
                                        {filter.name}
                                    </option>
                                ))}
                            </select>
                        )}
                    </div>
                </div>
            </div>
        </Dialog>
    );
});

/**
 * A place is marked as current only if exactly its folder is shown, not one inside it. Undefined
 * in place of false leaves the attribute out.
 */
const Places = observer(({ model }: { model: FileDialogModel }) => (
    <nav className="file-dialog-places" aria-label="Places">
        {model.places.map(place => (
            <button
                key={place.path}
                type="button"
                title={place.path}
                aria-current={place.path === model.folder.path || undefined}
                onClick={() => void model.visit(place.path)}
            >
                <Icon icon={place.icon} size={18} />
                <span>{place.name}</span>
            </button>
        ))}
    </nav>
));

/**
 * The path field keeps its own text, and the model hears of it only at Enter. Its key is the path,
 * so a move to another folder makes a new input with the new path; after a failed visit the path
 * is the same, and what was typed stays there to be corrected.
 */
const PathBar = observer(({ model }: { model: FileDialogModel }) => {
    const field = useRef<HTMLInputElement>(null);
    const { path, parent } = model.folder;
    const go = (event: KeyboardEvent) => {
        if (event.key !== 'Enter') return;
        event.preventDefault();
        // Enter means "go there" in this field; passed on, it could reach a handler of the dialog
        // around it as well.
        event.stopPropagation();
        void model.visit(field.current!.value);
    };
    // Slashes are refused because the name is joined to the present folder: "a/b" would point into
    // another one. The empty handler takes the rejection of the name dialog, and no folder is made
    // then. Failures of the creation itself are caught in the model and become its message.
    const createFolder = () =>
        showGenericDialog({
            dialogDefinition: { title: 'New Folder', size: 'small', fields: [{ name: 'name', validators: [validators.required, validators.invalidCharacters('/\\')] }] },
            values: { name: '' }
        }).then(
            ({ values }) => model.createFolder(values.name.trim()),
            () => {}
        );
    return (
        <div className="file-dialog-path">
            <IconAction icon="material:arrow_upward" title="Parent folder (Alt+Up)" enabled={parent !== undefined} onClick={() => void model.up()} />
            <input key={path} ref={field} aria-label="Folder" defaultValue={path} onKeyDown={go} />
            <IconAction icon="material:create_new_folder" title="New folder" onClick={() => void createFolder()} />
        </div>
    );
});

/**
 * The name serves as id, since it is unique within a folder and is what the model marks by. The
 * entry goes along for drawing and for the double-click.
 */
interface EntryNode extends ListNode {
    id: string;
    entry: FolderEntry;
}

const Entries = observer(({ model }: { model: FileDialogModel }) => {
    const submit = useContext(SubmitDialog);
    // The callback for selecting passes on only the node, so the held keys are noted here just
    // before. Nothing drawn depends on them, hence a ref and not state.
    const keys = useRef({ toggle: false, extend: false });
    const area = useRef<HTMLDivElement>(null);
    const { path } = model.folder;
    // Every folder has a list of its own; the keyboard goes on in the new one.
    useLayoutEffect(() => {
        // A change of folder replaces the list, and if it had the focus, the browser puts that
        // back on the body. Only then is it taken, so someone typing in the name field is not
        // interrupted.
        if (document.activeElement === document.body) area.current!.querySelector<HTMLElement>('[role=listbox]')!.focus();
    }, [path]);
    const nodes = model.entries.map((entry): EntryNode => ({ id: entry.name, label: entry.name, entry, selected: model.isSelected(entry.name) }));
    const noteKeys = ({ nativeEvent }: SyntheticEvent<Element, MouseEvent | globalThis.KeyboardEvent>) => {
        // Runs in the capture phase, before the list's own handlers, so `selectNode` finds the
        // keys of the same click or key press. The model ignores both flags unless the request
        // allows several files.
        keys.current = { toggle: isCommandHeld(nativeEvent), extend: nativeEvent.shiftKey };
    };
    // The text for an empty list is given only once a folder has been read; until then the folder
    // would be called empty while it is still loading. A double-click enters a folder but submits
    // the dialog on a file, which the click before it has marked.
    return (
        <div
            ref={area}
            className="file-dialog-entries"
            data-first-focus={model.request.kind === 'save' ? undefined : ''}
            onClickCapture={noteKeys}
            onKeyDownCapture={noteKeys}
        >
            <List
                key={path}
                label="Files and folders"
                nodes={nodes}
                empty={model.isReady ? 'Nothing to show here.' : undefined}
                renderNode={({ entry }) => <Entry entry={entry} />}
                selectNode={node => model.select(node.id, keys.current)}
                onDoubleClick={({ entry }) => (entry.isFolder ? void model.enterFolder(entry.name) : submit())}
            />
        </div>
    );
});

/**
 * Folders have no size to show, but their span stays, so that each row has the same number of
 * parts.
 */
const Entry = ({ entry }: { entry: FolderEntry }) => (
    <div className="file-dialog-entry">
        <Icon icon={entry.isFolder ? 'material:folder' : 'material:insert_drive_file'} size={18} />
        <span title={entry.name}>{entry.name}</span>
        <span>{entry.isFolder ? '' : formatBytes(entry.size)}</span>
        <span dir="auto">{formatDateTimeLong(entry.modified)}</span>
    </div>
);
