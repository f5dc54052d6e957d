/*
 * Serves the build folders of this process to pages, which hold a number in place of a folder.
 * Opening stores the folder under the page and a new number, later calls look it up there, and
 * release, or the end of the page, takes it out again. Files arrive in parts that are collected
 * until a call without a part writes them.
 */
import { joinBytes } from '../../base/common/bytes.ts';
import type { PageConnection, Pages } from '../../platform/node/messages/pages.ts';
import { type BuildFolder, buildFoldersService } from '../common/build-folder.ts';
import { buildFolders } from './expected-folders.ts';

/** Lets pages build projects into folders. One that goes meanwhile keeps nobody waiting. */
export function serveBuildFolders(pages: Pages): void {
    const open = new Map<string, { folder: BuildFolder; parts: Uint8Array[]; disown(): void }>();
    let lastId = 0;
    const find = (page: PageConnection, id: number) => {
        // The key contains the calling page, so the number of another page's folder isn't found.
        const found = open.get(`${page.id}/${id}`);
        if (!found) throw new Error('The folder is not open');
        return found;
    };
    pages.serve(buildFoldersService, {
        findUnexpected: (_page, ...place) => buildFolders.findUnexpected(...place),
        expect: (_page, ...place) => buildFolders.expect(...place),
        open: async (page, path, projectPath) => {
            const folder = await buildFolders.open(path, projectPath);
            const id = ++lastId;
            const key = `${page.id}/${id}`;
            const disown = page.own(() => {
                open.delete(key);
                void folder.release();
            });
            open.set(key, { folder, parts: [], disown });
            return id;
        },
        findOthersFiles: (page, id, files) => find(page, id).folder.findOthersFiles(files),
        write: async (page, id, { path, part }) => {
            const { folder, parts } = find(page, id);
            // Taking the parts out empties the shared array, so the next file starts with none.
            // There is one list per folder: the parts of a file must all arrive, and be closed by
            // this call, before those of another.
            if (!part) return folder.write(path, joinBytes(parts.splice(0)));
            parts.push(part);
            return undefined;
        },
        finish: (page, id) => find(page, id).folder.finish(),
        release: async (page, id) => {
            const { folder, disown } = find(page, id);
            disown();
            open.delete(`${page.id}/${id}`);
            await folder.release();
        },
        readFlowEngine: (_page, name) => buildFolders.readFlowEngine(name)
    });
}
