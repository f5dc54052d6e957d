import { formatDateTimeLong } from '../../../base/common/dates.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { filesService } from '../../../platform/common/files/files-service.ts';
import type { IShortcut } from '../../../shortcuts/common/shortcut.ts';
import { showMessageBox } from '../../../ui/browser/dialog/message-box.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { unsavedCopies, UnsavedCopy } from '../../../ui/browser/unsaved-copy/unsaved-copy.ts';
import { keyOfRecords } from '../../../ui/browser/view-state.ts';
import type { ScriptsModel } from './scripts-model.ts';

interface Copy {
    /** When it was written. */
    time: number;
    /** What was stored when the change began. */
    before: string;
    code: string;
}

const nameOf = ({ id }: IShortcut): string => keyOfRecords(`script/${id}`);

export function keepUnsavedScript(model: ScriptsModel): UnsavedCopy {
    return new UnsavedCopy({
        get name() {
            return model.selectedScript && nameOf(model.selectedScript);
        },
        get title() {
            return model.selectedScript?.name ?? '';
        },
        get unsaved() {
            return model.modified && model.code;
        },
        async getContent() {
            const { code, codeBefore: before } = model;
            return [JSON.stringify({ time: Date.now(), before, code } satisfies Copy)];
        }
    });
}

/** Offers what was not saved of a script when a window ended unexpectedly. */
export async function offerUnsavedScript(model: ScriptsModel, script: IShortcut): Promise<void> {
    const name = nameOf(script);
    const path = await unsavedCopies.find(name);
    if (!path || model.modified) return;
    await tellFailure(async () => {
        const { time, before, code } = JSON.parse(await mainProcess.client(filesService).readText(path)) as Copy;
        const detail = `They are from ${formatDateTimeLong(new Date(time))}, when the window ended unexpectedly.`;
        const buttons = ['Discard Them', 'Restore Them'];
        const answer = await showMessageBox({ type: 'warning', message: `"${script.name}" has changes that were not saved.`, detail, buttons, defaultId: 1, cancelId: 1 });
        if (answer === 0) await unsavedCopies.drop(name);
        else if (model.selectedScript?.id === script.id) model.restore(code, before);
    });
}
