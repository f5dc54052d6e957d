/*
 * Keeps a record of which page holds which file, so that a second place is turned away or led to
 * the first. Files are known by their real path, pages by the path they used.
 */
import { realpath } from 'node:fs/promises';
import type { PageConnection } from '../../platform/node/messages/pages.ts';
import { projectFileWanted } from '../common/store/project-files-service.ts';

interface Holder {
    page: PageConnection;
    /** Under which the page knows the file: links lead to some by others. */
    path: string;
    disown(): void;
}

/**
 * A path that can't be resolved, such as that of a file that doesn't exist, stands for itself.
 */
const realPathOf = (path: string): Promise<string> => realpath(path).catch(() => path);

/** Knows which page edits which file: each is edited in one place at a time. */
export class EditedFiles {
    readonly #holders = new Map<string, Holder>();

    async claim(page: PageConnection, path: string): Promise<boolean> {
        const file = await realPathOf(path);
        const known = this.#holders.get(file);
        // Claiming again under the same path is fine; the same page with another link to the file
        // is refused.
        if (known) return known.page === page && known.path === path;
        const holder: Holder = { page, path, disown: () => {} };
        // Nothing is awaited between the lookup and this line, so two claims can't both succeed.
        this.#holders.set(file, holder);
        // It may have gone meanwhile.
        holder.disown = page.own(() => void this.#holders.delete(file));
        return true;
    }

    release(page: PageConnection, path: string): void {
        for (const [file, holder] of this.#holders) {
            if (holder.page !== page || holder.path !== path) continue;
            holder.disown();
            this.#holders.delete(file);
        }
    }

    async isEdited(path: string): Promise<boolean> {
        return this.#holders.has(await realPathOf(path));
    }

    async showWhereOpen(page: PageConnection, path: string, objID: string | null): Promise<'this page' | 'another page' | undefined> {
        const holder = this.#holders.get(await realPathOf(path));
        if (!holder || (holder.page === page && holder.path === path)) return undefined;
        // The holder is told its own path, the one it knows the file by.
        holder.page.emit(projectFileWanted, { filePath: holder.path, objID });
        return holder.page === page ? 'this page' : 'another page';
    }
}
