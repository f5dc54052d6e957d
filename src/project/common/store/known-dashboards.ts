import { getDigest } from '../../../base/common/digest.ts';
import { provided } from '../../../base/common/provided.ts';
import type { FileVersion } from './file-version.ts';
import type { ProjectStore } from './project-store.ts';

/*
 * A dashboard runs as soon as it is opened, and flows can start programs. So one that was not made here runs only after the user has
 * agreed. It's known by its content, wherever the file is, and by that of all that it imports.
 */

/** The kind of agreement that says so. */
export const DASHBOARD = 'dashboard';

/** The kind that says that the user has made a project, changed it or let it run where he edits it. */
export const OWN_PROJECT = 'own project';

/** Keeps the digests of known dashboards. */
export interface KnownDashboards {
    has(digest: string): Promise<boolean>;
    add(digest: string): Promise<void>;
    /** What the user has agreed to for the first content holds for the second one too. */
    follow(before: string, after: string): Promise<void>;
    /** Whether a project that is edited is the user's own. Absent where whatever is built is taken for that, as on the command line. */
    isOwn?(digest: string, path: string): Promise<boolean>;
    keepOwn?(digest: string): Promise<void>;
    /** What only this user's applications know: the mark of what they have written. Absent where nothing runs unasked. */
    getSecret?(): Promise<string>;
}

const [known, provideKnownDashboards] = provided<KnownDashboards>({ has: async () => false, add: async () => {}, follow: async () => {} });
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

/** To be called when the user has made a file of a project, or lets one run that he edits. */
export async function keepOwnProject(version: Promise<FileVersion | undefined>): Promise<void> {
    const digest = (await version)?.digest;
    if (digest !== undefined) await known().keepOwn?.(digest);
}

async function isOwnProject({ fileVersion, filePath = '' }: ProjectStore): Promise<boolean> {
    const { isOwn } = known();
    const digest = isOwn && (await fileVersion.get())?.digest;
    await following;
    return !isOwn || digest === undefined || isOwn(digest, filePath);
}

/**
 * To be called for a package that was made of a project here, in the place of another one. It may do what the user has agreed to for both.
 * What a stranger has written doesn't become the user's own by that.
 */
export async function keepOwnDashboard(store: ProjectStore, content: Uint8Array, replaced?: FileVersion): Promise<void> {
    const isOwn = (await isKnownDashboard(store)) && (store.project?._fileDigest !== undefined || (await isOwnProject(store)));
    if (!isOwn) return;
    const digest = await getDigest(content);
    for (const before of [await store.fileVersion.get(), replaced]) if (before?.digest !== undefined && before.digest !== digest) await known().follow(before.digest, digest);
    await known().add((await digestOfAll(store, digest))!);
}

/** Whether the user has agreed to run what is made of all these contents. */
export async function areKnown(digests: readonly (string | undefined)[]): Promise<boolean> {
    for (const digest of digests) if (digest === undefined || !(await known().has(digest))) return false;
    return true;
}

export async function letRun(digests: readonly (string | undefined)[]): Promise<void> {
    for (const digest of digests) if (digest !== undefined) await known().add(digest);
}

type Digest = string | undefined;
let following: Promise<void> = Promise.resolve();

/** To be called when a file was written here: what the user has agreed to for a project goes on with his own changes. */
export function followOwnChange(before: Digest | Promise<Digest>, after: Digest | Promise<Digest>): Promise<void> {
    const follow = async () => {
        const [old, written] = await Promise.all([before, after]);
        if (old !== undefined && written !== undefined && old !== written) await known().follow(old, written);
        if (written !== undefined) await known().keepOwn?.(written);
    };
    const last = following;
    const followed = last.then(follow);
    following = followed.catch(error => console.warn('What was agreed to is asked again:', error));
    return followed;
}

/** Completes when each project is known as it was saved last: who wants to know what the user has agreed to waits for that. */
export const ownChangesFollowed = (): Promise<void> => following;

/** Covers the file of the project and all others that were read for it. */
async function digestOfAll({ project, openProjectsManager }: ProjectStore, main = project?._fileDigest): Promise<string | undefined> {
    const others = openProjectsManager.openProjects.flatMap(other => (other.project === project ? [] : [other.project._fileDigest]));
    return main === undefined || others.length === 0 ? main : getDigest([main, ...others].join('\n'));
}
