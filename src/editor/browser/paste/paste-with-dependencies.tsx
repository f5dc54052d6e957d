import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { Component } from '../../../pages/common/components/component.ts';
import { Flow } from '../../../pages/common/flows/flow.ts';
import { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import { clipboardDataToObject } from '../../../project/common/clipboard/clipboard-data.ts';
import { confirm } from '../../../project/common/dialogs/project-dialogs.ts';
import { getClassName, getLabel } from '../../../project/common/model/labels.ts';
import { projectFilesService } from '../../../project/common/store/project-files-service.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { InputField, SelectField } from '../../../ui/browser/property/fields.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { findEditorSession, findSessionOf } from '../session/editor-session.ts';
import { type PastedObject, ProjectPaste, type Resolution, RESOLUTIONS } from './project-paste.ts';
import { findTakenAlong, putBackInOrigin } from './taken-along.ts';
import './paste-with-dependencies.css';

const files = mainProcess.client(projectFilesService);

/** A search that is over sooner shows no dialog. In milliseconds. */
const PATIENCE = 250;

/** Only a project that is being edited, in whatever window, is asked for what else is needed. */
export async function askHowToPaste(store: ProjectStore, origin: string, text: string, pasteAsUsual: () => void): Promise<void> {
    if (!findSessionOf(origin) && !(await files.isEdited(origin))) return pasteAsUsual();
    const question = 'Do you want to paste with all the dependencies?';
    confirm(question, 'Clipboard content is from the different project.', () => void tellFailure(() => pasteWithDependencies(store, origin, text)), pasteAsUsual);
}

async function pasteWithDependencies(store: ProjectStore, originPath: string, text: string): Promise<void> {
    const session = findEditorSession(store)!;
    const isFound = showProgress();
    let paste: ProjectPaste;
    try {
        const origin = findSessionOf(originPath)?.store ?? (await readOrigin(originPath));
        const taken = await findTakenAlong(origin, putBackInOrigin(origin, clipboardDataToObject(origin, text)));
        const { object } = session.editorsStore.activeEditor ?? {};
        paste = new ProjectPaste(origin, taken, store, object instanceof Flow ? object : undefined);
    } finally {
        isFound();
    }
    const run = () => {
        const pasted = paste.run();
        const components = pasted.filter(object => object instanceof Component);
        if (components.length) session.editorsStore.activeEditor?.state?.selectObjectsAndEnsureVisible?.(components);
        else session.navigationStore.showObjects(pasted.slice(0, 1));
    };
    if (!paste.conflicts.length) return run();
    const [panel] = showDialog(
        <ConflictsDialog
            paste={paste}
            onOk={() => {
                run();
                panel!.close();
            }}
            onCancel={() => panel!.close()}
        />,
        { floatingPanel: { id: 'resolve-paste-conflicts-dialog', title: 'Paste - Resolve Conflicts', width: 800, height: 600, modeless: true } }
    );
}

/** Another window edits the project: what it has saved counts. */
async function readOrigin(filePath: string): Promise<ProjectStore> {
    const store = ProjectStore.create({ type: 'read-only' });
    await store.openFile(filePath);
    return store;
}

/** Answers what ends it. */
function showProgress(): () => void {
    let element: HTMLElement | undefined;
    const timer = setTimeout(() => {
        [, element] = showDialog(
            <Dialog title="Searching for dependencies ..." size="small" cancelDisabled>
                <Loader centered />
            </Dialog>
        );
    }, PATIENCE);
    return () => {
        clearTimeout(timer);
        element?.remove();
    };
}

const ConflictsDialog = observer(function ConflictsDialog({ paste, onOk, onCancel }: { paste: ProjectPaste; onOk: () => void; onCancel: () => void }) {
    return (
        <Dialog modal={false} okButtonText="Paste" okEnabled={() => paste.isResolved} onOk={onOk} onCancel={onCancel}>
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
                            <td>{typeOf(object)}</td>
                            <td>{object.staged instanceof FlowFragment ? '' : getLabel(object.staged)}</td>
                            <td>{object.refusal ?? <ConflictResolution object={object} />}</td>
                        </tr>
                    ))}
                </tbody>
            </table>
        </Dialog>
    );
});

function typeOf({ staged, isLocal }: PastedObject): string {
    if (staged instanceof FlowFragment) return 'Flow Fragment';
    if (staged instanceof Page && staged.isUsedAsUserWidget) return 'User Widget';
    return isLocal ? 'Local Variable' : getClassName(staged);
}

const ConflictResolution = observer(function ConflictResolution({ object }: { object: PastedObject }) {
    const { resolution, newName, error, needsName } = object;
    return (
        <div className="paste-conflict">
            <SelectField label="Resolution" value={resolution} onChange={value => runInAction(() => (object.resolution = value as Resolution))}>
                {Object.entries(RESOLUTIONS).map(([id, label]) => (
                    <option key={id} value={id}>
                        {label}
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
