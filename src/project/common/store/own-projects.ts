import { agreements } from './agreements.ts';
import type { FileVersion } from './file-version.ts';
import type { ProjectStore } from './project-store.ts';

/* What the user has made or changed himself is his own, and what he has agreed to for a project goes on with his changes. */

/** To be called when the user has made a file of a project, or lets one run that he edits. */
export async function keepOwnProject(version: Promise<FileVersion | undefined>): Promise<void> {
    const digest = (await version)?.digest;
    if (digest !== undefined) await agreements().keepOwn?.(digest);
}

/** Also true for one that has no file yet. */
export async function isOwnProject({ fileVersion, filePath = '' }: ProjectStore): Promise<boolean> {
    const { isOwn } = agreements();
    const digest = isOwn && (await fileVersion.get())?.digest;
    await following;
    return !isOwn || digest === undefined || isOwn(digest, filePath);
}

type Digest = string | undefined;
let following: Promise<void> = Promise.resolve();

/** To be called when a file was written here: what the user has agreed to for a project goes on with his own changes. */
export function followOwnChange(before: Digest | Promise<Digest>, after: Digest | Promise<Digest>): Promise<void> {
    const follow = async () => {
        const [old, written] = await Promise.all([before, after]);
        if (old !== undefined && written !== undefined && old !== written) await agreements().follow(old, written);
        if (written !== undefined) await agreements().keepOwn?.(written);
    };
    const last = following;
    const followed = last.then(follow);
    following = followed.catch(error => console.warn('What was agreed to is asked again:', error));
    return followed;
}

/** Completes when each project is known as it was saved last: who wants to know what the user has agreed to waits for that. */
export const ownChangesFollowed = (): Promise<void> => following;
