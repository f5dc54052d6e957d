import { getCopiedKind, getCopiedText } from '../../../project/common/clipboard/project-clipboard.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { canTakeAlong } from './taken-along.ts';

/** Pastes as the view does it, unless the objects come from another open project and are to bring along what they need there. */
export function paste(store: ProjectStore, pasteAsUsual: (text: string) => void): void {
    const copied = getCopiedKind();
    const origin = copied?.originProjectFilePath;
    // Taken now: something else may be copied while the user is asked.
    const text = getCopiedText();
    if (!origin || origin === store.filePath || !canTakeAlong(copied.className)) return pasteAsUsual(text);
    void import('./paste-with-dependencies.tsx').then(({ askHowToPaste }) => askHowToPaste(store, origin, text, () => pasteAsUsual(text)));
}
