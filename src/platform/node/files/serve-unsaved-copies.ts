import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { mkdir, open, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { readFileStart, renameFile } from '../../../base/node/files.ts';
import { type CopyOfFile, unsavedCopiesService } from '../../common/files/unsaved-copies-service.ts';
import type { PageConnection, Pages } from '../messages/pages.ts';

const ASIDE = '.aside';

/** Answers how to remove the copy of something that is gone. */
export function serveUnsavedCopies(pages: Pages, userDataFolder: string): (name: string) => Promise<void> {
    // Projects were the first of which there were copies.
    const folder = join(userDataFolder, 'unsaved-projects');
    const copyOf = (name: string) => join(folder, createHash('sha256').update(name).digest('hex').slice(0, 32));
    const noteOf = (name: string) => `${copyOf(name)}.saving`;
    const editors = new Map<string, { page: PageConnection; disown(): void }>();
    const release = (name: string) => {
        editors.get(name)?.disown();
        editors.delete(name);
    };
    const removeNote = (name: string) => rm(noteOf(name), { force: true });
    const remove = async (name: string) => {
        for (const file of [copyOf(name), noteOf(name)]) await rm(file, { force: true });
    };
    pages.serve(unsavedCopiesService, {
        find: async (page, name) => {
            if ((editors.get(name)?.page ?? page) !== page) return undefined;
            const { size } = await stat(copyOf(name)).catch(() => ({ size: 0 }));
            if (size > 0) return copyOf(name);
            // The application may have ended between the two.
            await removeNote(name);
            return undefined;
        },
        findOfRenamed: async (_page, path, stamp) => {
            for (const file of await readdir(folder).catch(() => [])) {
                const copy = join(folder, file);
                const { path: old, version } = /^\w+(\.aside)?$/.test(file) ? await readHead(copy) : {};
                if (old === undefined || version?.stamp !== stamp) continue;
                // Of one that was set aside another project has the old place, and may be edited there.
                const isAside = file.endsWith(ASIDE);
                if (!isAside && (editors.has(old) || existsSync(old))) continue;
                await renameFile(copy, copyOf(path));
                if (!isAside) await removeNote(old);
                return copyOf(path);
            }
            return undefined;
        },
        setAside: async (_page, path) => {
            await renameFile(copyOf(path), `${copyOf(`${path} ${Date.now()}`)}${ASIDE}`);
            await removeNote(path);
        },
        prepare: async (page, name) => {
            if (editors.get(name)?.page !== page) {
                release(name);
                editors.set(name, { page, disown: page.own(() => editors.delete(name)) });
            }
            await mkdir(folder, { recursive: true, mode: 0o700 });
            // Whoever replaces a file gives the new one its permissions.
            await (await open(copyOf(name), 'a', 0o600)).close();
            return copyOf(name);
        },
        noteSaving: async (_page, name, note) => {
            if (!existsSync(copyOf(name))) return;
            await writeFile(noteOf(name), note, { mode: 0o600 });
            // An earlier save may have dropped both meanwhile.
            if (!existsSync(copyOf(name))) await removeNote(name);
        },
        findSaving: (_page, name) => readFile(noteOf(name), 'utf8').catch(() => undefined),
        drop: async (page, name) => {
            if (editors.get(name)?.page === page) release(name);
            await remove(name);
        }
    });
    return remove;
}

const LONGEST_HEAD = 1 << 16;

/** Nothing for the copy of something else than a file. */
async function readHead(copy: string): Promise<CopyOfFile> {
    try {
        const start = await readFileStart(copy, LONGEST_HEAD);
        return JSON.parse(start.toString().split('\n')[0]!) as CopyOfFile;
    } catch {
        return {};
    }
}
