import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { Component } from '../../../pages/common/components/component.ts';
import { Flow } from '../../../pages/common/flows/flow.ts';
import { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import { type ClipboardData, clipboardDataToObject, objectsOf } from '../../../project/common/clipboard/clipboard-data.ts';
import type { CopiedKind } from '../../../project/common/clipboard/project-clipboard.ts';
import { confirm, reportError } from '../../../project/common/dialogs/project-dialogs.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { projectFilesService } from '../../../project/common/store/project-files-service.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { findEditorSession, findSessionOf } from '../session/editor-session.ts';
import { showPasteConflicts } from './paste-conflicts.tsx';
import { ProjectPaste } from './project-paste.ts';
import { findRefusal, findRefusalOfClass } from './refusal.ts';
import { canTakeAlong, findTakenAlong, putBackInOrigin } from './taken-along.ts';

const files = mainProcess.client(projectFilesService);

/** A search that is over sooner shows no dialog. In milliseconds. */
const PATIENCE = 250;

/**
 * What can't be in this project is refused before anybody is asked. The rest can bring along what it needs, as long as its project is being
 * edited, in whatever window.
 */
export async function pasteFromOtherProject(store: ProjectStore, copied: CopiedKind, text: string, pasteAsUsual: () => void): Promise<void> {
    const { classInfo, className, originProjectFilePath: origin, originProjectType } = copied;
    const refusal = findRefusalOfClass(classInfo, originProjectType, store) ?? findRefusalOfAll(store, clipboardDataToObject(store, text));
    if (refusal) return reportError(refusal);
    const isEdited = origin !== undefined && (findSessionOf(origin) !== undefined || (await files.isEdited(origin)));
    if (!isEdited || !canTakeAlong(className, classInfo)) return pasteAsUsual();
    const question = 'Do you want to paste with all the dependencies?';
    confirm(question, 'Clipboard content is from the different project.', () => void tellFailure(() => pasteWithDependencies(store, origin, text)), pasteAsUsual);
}

const activeFlowOf = (store: ProjectStore): Flow | undefined => {
    const { object } = findEditorSession(store)!.editorsStore.activeEditor ?? {};
    return object instanceof Flow ? object : undefined;
};

/** Nothing when some of the objects can be pasted. */
function findRefusalOfAll(store: ProjectStore, data: ClipboardData): string | undefined {
    const copied = objectsOf(data);
    const fragment = FlowFragment.from(store, copied);
    const refusals = (fragment ? [fragment] : copied).map(object => findRefusal(object, store, activeFlowOf(store)));
    return refusals.every(refusal => refusal !== undefined) ? refusals[0] : undefined;
}

async function pasteWithDependencies(store: ProjectStore, originPath: string, text: string): Promise<void> {
    const session = findEditorSession(store)!;
    const isFound = showProgress();
    let paste: ProjectPaste;
    try {
        const origin = findSessionOf(originPath)?.store ?? (await readOrigin(originPath));
        const taken = await findTakenAlong(origin, putBackInOrigin(origin, clipboardDataToObject(origin, text)));
        const pasteFragment = (fragment: FlowFragment): readonly QelObject[] => session.editorsStore.activeEditor?.state?.pasteFragment?.(fragment, text) ?? [];
        paste = new ProjectPaste(origin, taken, store, activeFlowOf(store), pasteFragment);
    } finally {
        isFound();
    }
    const run = () => {
        const pasted = paste.run();
        // The canvas has shown them already.
        if (!pasted.some(object => object instanceof Component)) session.navigationStore.showObjects(pasted.slice(0, 1));
    };
    if (paste.conflicts.length) showPasteConflicts(session, paste, run);
    else run();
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
