/*
 * Fills the list of revisions in the state of Changes with what the main process reads from git.
 * The state is marked as busy first; list and flags then change in one action, so observers see
 * them together.
 */
import { runInAction } from 'mobx';
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import type { Changes } from '../common/changes.ts';
import { projectHistoryService } from '../common/project-history-service.ts';
import { MEMORY, type Revision, STAGED, UNSTAGED } from '../common/revisions.ts';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';

const history = mainProcess.client(projectHistoryService);

/** Reads the list of revisions; unless that is forced, only until git has answered once. */
export async function refreshRevisions(changes: Changes, force = true): Promise<void> {
    const { _state: state } = changes;
    // While a read is running, even a forced call returns at once, without waiting for it.
    if (state.revisionsRefreshing || (!force && state.revisionsGitRefreshed)) return;
    runInAction(() => (state.revisionsRefreshing = true));
    const revisions = await readRevisions(getProjectStore(changes).filePath).catch(error => {
        console.warn('Git tells nothing of this project:', error);
        return undefined;
    });
    runInAction(() => {
        state.revisionsGitRefreshed = revisions !== undefined;
        // After a failure the list is MEMORY and UNSTAGED, and an unforced call may try again.
        state.revisions = [MEMORY, ...(revisions ?? [UNSTAGED])];
        state.revisionsRefreshing = false;
    });
}

async function readRevisions(projectFilePath: string | undefined): Promise<Revision[]> {
    if (!projectFilePath) throw new Error('It has no file yet.');
    const { commits, isModified, isStaged } = await history.read(projectFilePath);
    // comparePair takes the next entry as the state before, so this order matters.
    return [...(isModified ? [UNSTAGED] : []), ...(isStaged ? [STAGED] : []), ...commits];
}
