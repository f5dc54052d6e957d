/*
 * Tells pages through a mirror which scripts are running, by the id of their row; a script ends
 * when a page says so or when its own page goes.
 */
import type { Pages } from '../../platform/node/messages/pages.ts';
import { runningScriptsMirror, runningScriptsService } from '../common/running-scripts.ts';

/** A script ends with its page at the latest. */
export function serveRunningScripts(pages: Pages): void {
    const mirror = pages.mirror(runningScriptsMirror);
    const running = new Map<string, () => void>();
    const end = (rowId: string) => {
        // Withdraws the page's claim; without an entry this does nothing.
        running.get(rowId)?.();
        running.delete(rowId);
        mirror.change({ [rowId]: false });
    };
    pages.serve(runningScriptsService, {
        began: (page, rowId) => {
            mirror.change({ [rowId]: true });
            running.set(rowId, page.own(() => end(rowId)));
        },
        ended: (_, rowId) => end(rowId)
    });
}
