import type { StartNotice } from '../../platform/common/application-info.ts';
import { error, info, warn } from '../../ui/browser/toast/toast.tsx';

/** Tells what went differently at this start; a notice stays until it is closed. */
export function showStartNotices(notices: readonly StartNotice[]): void {
    const show = { info, warning: warn, error };
    for (const { kind, text } of notices) show[kind](text, { autoClose: false });
}
