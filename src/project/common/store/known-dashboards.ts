import { getDigest } from '../../../base/common/digest.ts';
import { agreements } from './agreements.ts';
import type { FileVersion } from './file-version.ts';
import { isOwnProject } from './own-projects.ts';
import type { ProjectStore } from './project-store.ts';

/*
 * A dashboard runs as soon as it is opened, and flows can start programs. So one that was not made here runs only after the user has
 * agreed. It's known by its content, wherever the file is, and by that of all that it imports.
 */

/** Also true for a project that is being edited. */
export async function isKnownDashboard(store: ProjectStore): Promise<boolean> {
    const digest = await digestOfAll(store);
    return digest === undefined || agreements().has(digest);
}

export async function letDashboardRun(store: ProjectStore): Promise<void> {
    const digest = await digestOfAll(store);
    if (digest !== undefined) await agreements().add(digest);
}

/**
 * To be called for a package that was made of a project here, in the place of another one. It may do what the user has agreed to for both.
 * What a stranger has written doesn't become the user's own by that.
 */
export async function keepOwnDashboard(store: ProjectStore, content: Uint8Array, replaced?: FileVersion): Promise<void> {
    const isOwn = (await isKnownDashboard(store)) && (store.project?._fileDigest !== undefined || (await isOwnProject(store)));
    if (!isOwn) return;
    const digest = await getDigest(content);
    for (const before of [await store.fileVersion.get(), replaced]) if (before?.digest !== undefined && before.digest !== digest) await agreements().follow(before.digest, digest);
    await agreements().add((await digestOfAll(store, digest))!);
}

/** Whether the user has agreed to run what is made of all these contents. */
export async function areKnown(digests: readonly (string | undefined)[]): Promise<boolean> {
    for (const digest of digests) if (digest === undefined || !(await agreements().has(digest))) return false;
    return true;
}

export async function letRun(digests: readonly (string | undefined)[]): Promise<void> {
    for (const digest of digests) if (digest !== undefined) await agreements().add(digest);
}

/** Covers the file of the project and all others that were read for it. */
async function digestOfAll({ project, openProjectsManager }: ProjectStore, main = project?._fileDigest): Promise<string | undefined> {
    const others = openProjectsManager.openProjects.flatMap(other => (other.project === project ? [] : [other.project._fileDigest]));
    return main === undefined || others.length === 0 ? main : getDigest([main, ...others].join('\n'));
}
