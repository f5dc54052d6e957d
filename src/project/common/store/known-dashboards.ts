import { getDigest } from '../../../base/common/digest.ts';
import { provided } from '../../../base/common/provided.ts';
import type { ProjectStore } from './project-store.ts';

/*
 * A dashboard runs as soon as it is opened, and flows can start programs. So one that was not made here runs only after the user has
 * agreed. It's known by its content, wherever the file is, and by that of all that it imports.
 */

/** The kind of agreement that says so. */
export const DASHBOARD = 'dashboard';

/** Keeps the digests of known dashboards. */
export interface KnownDashboards {
    has(digest: string): Promise<boolean>;
    add(digest: string): Promise<void>;
    /** What only this user's applications know: the mark of what they have written. Absent where nothing runs unasked. */
    getSecret?(): Promise<string>;
}

const [known, provideKnownDashboards] = provided<KnownDashboards>({ has: async () => false, add: async () => {} });
export { provideKnownDashboards };

export const getSecret = async (): Promise<string | undefined> => known().getSecret?.();

/** Also true for a project that is being edited. */
export async function isKnownDashboard(store: ProjectStore): Promise<boolean> {
    const digest = await digestOfAll(store);
    return digest === undefined || known().has(digest);
}

export async function letDashboardRun(store: ProjectStore): Promise<void> {
    const digest = await digestOfAll(store);
    if (digest !== undefined) await known().add(digest);
}

/** To be called for a package that was made of a project here. What a stranger has written doesn't become the user's own by that. */
export async function keepOwnDashboard(store: ProjectStore, content: Uint8Array): Promise<void> {
    if (await isKnownDashboard(store)) await known().add((await digestOfAll(store, await getDigest(content)))!);
}

/** Whether the user has agreed to run what is made of all these contents. */
export async function areKnown(digests: readonly (string | undefined)[]): Promise<boolean> {
    for (const digest of digests) if (digest === undefined || !(await known().has(digest))) return false;
    return true;
}

export async function letRun(digests: readonly (string | undefined)[]): Promise<void> {
    for (const digest of digests) if (digest !== undefined) await known().add(digest);
}

/** To be called when a file was written here: what the user has agreed to goes on with his own changes. */
export async function followOwnChange(before: string | undefined, after: string | undefined): Promise<void> {
    if (before !== after && (await areKnown([before]))) await letRun([after]);
}

/** Covers the file of the project and all others that were read for it. */
async function digestOfAll({ project, openProjectsManager }: ProjectStore, main = project?._fileDigest): Promise<string | undefined> {
    const others = openProjectsManager.openProjects.flatMap(other => (other.project === project ? [] : [other.project._fileDigest]));
    return main === undefined || others.length === 0 ? main : getDigest([main, ...others].join('\n'));
}
