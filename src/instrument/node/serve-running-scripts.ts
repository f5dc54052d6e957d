import type { Pages } from '../../platform/node/messages/pages.ts';
import { runningScriptsMirror, runningScriptsService } from '../common/running-scripts.ts';

/** A script ends with its page at the latest. */
export function serveRunningScripts(pages: Pages): void {
    const mirror = pages.mirror(runningScriptsMirror);
    pages.serve(runningScriptsService, {
        began: (page, rowId) => {
            mirror.change({ [rowId]: true });
            page.own(() => mirror.state[rowId] && mirror.change({ [rowId]: false }));
        },
        ended: (_, rowId) => mirror.change({ [rowId]: false })
    });
}
