/*
 * Shows the objects of a paste that clash with the receiving project as a table, and lets the user
 * settle each clash that isn't refused outright. The rows edit the pasted objects directly: the
 * chosen resolution and the new name are written to them, and whether a name is needed or wrong is
 * read back from them. The paste itself tells when all is resolved, which enables the button.
 * Nothing is pasted until the user confirms; cancelling just closes the dialog.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import { getClassName, getLabel, getObjectIcon } from '../../../project/common/model/labels.ts';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { InputField, SelectField } from '../../../ui/browser/property/fields.tsx';
import { type PastedObject, type Resolution, RESOLUTIONS } from './pasted-object.ts';
import type { ProjectPaste } from './project-paste.ts';
import './paste-conflicts.css';

/** Lets the user say what happens with each object whose name is taken. The panel belongs to what shows the project that gets them. */
export function showPasteConflicts(owner: HTMLElement | undefined, paste: ProjectPaste, run: () => void): void {
    // The panel is declared further down, which is fine as long as this runs after showDialog has
    // returned, as it does from a button. Called earlier, it would throw.
    const close = () => panel!.close();
    // Not one row after the other follows what happens to its object.
    const pasteAndClose = () =>
        runInAction(() => {
            // Pasting goes first: if it throws, the dialog stays open with what the user has
            // chosen.
            run();
            close();
        });
    const options = { id: 'resolve-paste-conflicts-dialog', title: 'Paste - Resolve Conflicts', width: 800, height: 600, modeless: true, owner };
    const [panel] = showDialog(<PasteConflicts paste={paste} onOk={pasteAndClose} onCancel={close} />, { floatingPanel: options });
}

const PasteConflicts = observer(function PasteConflicts({ paste, onOk, onCancel }: { paste: ProjectPaste; onOk: () => void; onCancel: () => void }) {
    // Each level adds 10 pixels to the left padding, so an object at level 2 stands 20 pixels
    // further in than one at level 0. An object with a refusal shows that text in place of the
    // choice. A flow fragment has no name to show, so its cell stays empty.
    return (
        <Dialog modal={false} okButtonText="Paste" okEnabled={() => paste.isResolved} onOk={onOk} onCancel={onCancel}>
            <p className="paste-direction">
                From {paste.origin.title} into {paste.store.title}
            </p>
            <table className="paste-conflicts">
                <thead>
                    <tr>
                        <th>Object Type</th>
                        <th>Object Name</th>
                        <th>Conflict Resolution</th>
                    </tr>
                </thead>
                <tbody>
                    {paste.conflicts.map(object => (
                        <tr key={object.staged.objID}>
                            <td style={{ paddingLeft: `calc(var(--space-3) + ${10 * object.level}px)` }}>
                                <Icon icon={iconOf(object)} size={16} />
                                {typeOf(object)}
                            </td>
                            <td>{object.staged instanceof FlowFragment ? '' : getLabel(object.staged)}</td>
                            <td>{object.refusal ?? <ConflictResolution object={object} />}</td>
                        </tr>
                    ))}
                </tbody>
            </table>
        </Dialog>
    );
});

/**
 * User widgets are pages too; the flag tells them apart, so the class alone is not enough.
 */
const isUserWidget = ({ staged }: PastedObject) => staged instanceof Page && staged.isUsedAsUserWidget;

/**
 * The special cases have to come before the class name, which would call a user widget a page and
 * wouldn't say that a variable is local.
 */
function typeOf(object: PastedObject): string {
    if (object.staged instanceof FlowFragment) return 'Flow Fragment';
    if (isUserWidget(object)) return 'User Widget';
    return object.isLocal ? 'Local Variable' : getClassName(object.staged);
}

function iconOf(object: PastedObject): string {
    if (isUserWidget(object)) return 'svg:user-widgets';
    // For objects without an icon of their own.
    return getObjectIcon(object.staged) ?? 'material:account_tree';
}

/**
 * Holds no state: a change goes to the pasted object, and the observer then shows the error and
 * the name field that follow from it. The cast of the value holds because the options are made
 * from the resolutions of the same object.
 */
const ConflictResolution = observer(function ConflictResolution({ object }: { object: PastedObject }) {
    const { resolution, resolutions, newName, error, needsName } = object;
    return (
        <div className="paste-conflict">
            <SelectField label="Resolution" value={resolution} onChange={value => runInAction(() => (object.resolution = value as Resolution))}>
                {resolutions.map(id => (
                    <option key={id} value={id}>
                        {RESOLUTIONS[id]}
                    </option>
                ))}
            </SelectField>
            {needsName && (
                <InputField label="Name" placeholder="Name" value={newName} invalid={error !== undefined} onChange={name => runInAction(() => (object.newName = name))} />
            )}
            {error && <p role="alert">{error}</p>}
        </div>
    );
});
