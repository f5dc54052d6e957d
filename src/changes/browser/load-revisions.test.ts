/*
 * Compares an open project with two files from another folder, running the real loading and
 * diffing over files held in a map. Both the differences and the path as the loaded project then
 * names it are checked, since the path has to be rewritten before the diff.
 */
import { expect, test, vi } from 'vitest';
import { provideProjectFiles } from '../../project/common/store/project-files.ts';
import { ProjectStore } from '../../project/common/store/project-store.ts';
import { atOnce } from '../../project/common/work-in-slices.ts';
import '../common/changes.ts';
import { diffProjects } from '../common/diff.ts';
import { getHashFromFilePath, MEMORY } from '../common/revisions.ts';
import { getBeforeAndAfterProject } from './load-revisions.ts';

// Only revisions from Git are fetched through the main process. Those used here are files and the
// open project, so an empty object will do. Vitest lifts the call above the imports.
vi.mock('../../platform/browser/messages/main-process.ts', () => ({ mainProcess: {} }));

test('a project in another folder that names the same files doesn\'t differ, and one that names another file says so from here', async () => {
    // The ids are the same in each project, so the path is all that can differ.
    const withFile = (filePath: string) => {
        const general = { objID: 'general', resourceFiles: [{ objID: 'file', filePath }] };
        return JSON.stringify({ objID: 'project', settings: { objID: 'settings', general, build: { objID: 'build', destinationFolder: 'out' } } });
    };
    // Seen from /new, "../old/notes.txt" is the file that /old/a.qel-project calls "notes.txt".
    const files = new Map([
        ['/old/a.qel-project', withFile('notes.txt')],
        ['/old/b.qel-project', withFile('other.txt')],
        ['/new/a.qel-project', withFile('../old/notes.txt')],
        ['/old/notes.txt', ''],
        ['/old/other.txt', '']
    ]);
    provideProjectFiles({ exists: async (path: string) => files.has(path), read: async (path: string) => new TextEncoder().encode(files.get(path)) } as never);
    const store = ProjectStore.create({ type: 'project-editor' });
    await store.openFile('/new/a.qel-project');
    const compare = async (path: string) => {
        const pair = { revisionBefore: { hash: getHashFromFilePath(path), message: '' }, revisionAfter: MEMORY };
        const { projectBefore, projectAfter } = await getBeforeAndAfterProject(store, pair, () => {});
        return { changes: atOnce(diffProjects(projectBefore, projectAfter)).changes, file: projectBefore!.settings.general.resourceFiles[0]!.filePath };
    };
    expect(await compare('/old/a.qel-project')).toEqual({ changes: [], file: '../old/notes.txt' });
    // "other.txt" becomes "../old/other.txt", which the open project doesn't name: one change
    // remains, whatever its record looks like.
    expect(await compare('/old/b.qel-project')).toEqual({ changes: [expect.anything()], file: '../old/other.txt' });
});
