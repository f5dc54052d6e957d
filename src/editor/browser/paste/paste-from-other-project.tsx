/*
 * Decides what becomes of a clipboard text from another project: it is refused, pasted as usual,
 * or pasted with its dependencies if the user agrees. The checks run in order and each ends the
 * matter when it applies: the class, the objects themselves, whether the origin is being edited,
 * and whether this kind can bring anything along. Declining the question still pastes, in the
 * usual way.
 */
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import { type ClipboardData, clipboardDataToObject, objectsOf } from '../../../project/common/clipboard/clipboard-data.ts';
import type { CopiedKind } from '../../../project/common/clipboard/project-clipboard.ts';
import { confirm, reportError } from '../../../project/common/dialogs/project-dialogs.ts';
import { projectFilesService } from '../../../project/common/store/project-files-service.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { findSessionOf } from '../session/editor-session.ts';
import { editedProject, findActiveFlow, openOrigin, pasteWithDependencies } from './paste-with-dependencies.tsx';
import { findRefusal, findRefusalOfClass } from './refusal.ts';
import { canTakeAlong, putBackInOrigin } from './taken-along.ts';

const files = mainProcess.client(projectFilesService);

/**
 * What can't be in this project is refused before anybody is asked. The rest can bring along what it needs, as long as its project is being
 * edited, in whatever window.
 */
export async function pasteFromOtherProject(store: ProjectStore, copied: CopiedKind, text: string, pasteAsUsual: () => void): Promise<void> {
    const { classInfo, className, originProjectFilePath: origin, originProjectType } = copied;
    // The text is read into objects just when the class as such isn't refused.
    const refusal = findRefusalOfClass(classInfo, originProjectType, store) ?? findRefusalOfAll(store, clipboardDataToObject(store, text));
    if (refusal) return reportError(refusal);
    // Sessions of this window are looked at first; the main process is asked only if none of them
    // has the file. Without an origin path the answer is no.
    const isEdited = origin !== undefined && (findSessionOf(origin) !== undefined || (await files.isEdited(origin)));
    if (!isEdited || !canTakeAlong(className, classInfo)) return pasteAsUsual();
    const question = 'Do you want to paste with all the dependencies?';
    confirm(question, 'Clipboard content is from the different project.', () => void tellFailure(() => pasteAll(store, origin, text)), pasteAsUsual);
}

/**
 * The text is read once more, now with the origin's store, because what the objects refer to has
 * to be found in that project.
 */
const pasteAll = (store: ProjectStore, originPath: string, text: string): Promise<void> =>
    pasteWithDependencies(openOrigin(originPath), origin => putBackInOrigin(origin, clipboardDataToObject(origin, text)), editedProject(store, text));

/** Nothing when some of the objects can be pasted. */
function findRefusalOfAll(store: ProjectStore, data: ClipboardData): string | undefined {
    const copied = objectsOf(data);
    const fragment = FlowFragment.from(store, copied);
    // A piece of a flow is judged as one thing and not component by component.
    const refusals = (fragment ? [fragment] : copied).map(object => findRefusal(object, store, findActiveFlow(store)));
    // With two objects of which one is refused, the paste goes on; if both are, the first reason
    // is told. An empty list passes "every" too, but its first element is undefined, so that is no
    // refusal.
    return refusals.every(refusal => refusal !== undefined) ? refusals[0] : undefined;
}
