import { getCopiedKind, getCopiedText } from '../../../project/common/clipboard/project-clipboard.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

/** Pastes as the view does it. What comes from another project may have no place in this one, or need more of the other. */
export function paste(store: ProjectStore, pasteAsUsual: (text: string) => void): void {
    const copied = getCopiedKind();
    // Taken now: something else may be copied while the user is asked.
    const text = getCopiedText();
    if (!copied) return;
    const isOwn = copied.originProjectFilePath === store.filePath && copied.originProjectType === store.project!.settings.general.projectType;
    if (isOwn) return pasteAsUsual(text);
    void import('./paste-from-other-project.tsx').then(({ pasteFromOtherProject }) => pasteFromOtherProject(store, copied, text, () => pasteAsUsual(text)));
}
