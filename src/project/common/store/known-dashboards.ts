import { bytesToHex } from '../../../base/common/bytes.ts';
import { provided } from '../../../base/common/provided.ts';
import type { Project } from '../project/project.ts';
import { projectFiles } from './project-files.ts';

/*
 * A dashboard package runs as soon as it is opened, and flows can start programs. So one that was not made here runs only after the user
 * has agreed. It's known by its content, wherever the file is.
 */

/** The kind of agreement that says so. */
export const DASHBOARD = 'dashboard';

/** Keeps the digests of known packages. */
export interface KnownDashboards {
    has(digest: string): Promise<boolean>;
    add(digest: string): Promise<void>;
}

const [known, provideKnownDashboards] = provided<KnownDashboards>({ has: async () => false, add: async () => {} });
export { provideKnownDashboards };

export async function getPackageDigest(content: Uint8Array): Promise<string> {
    const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', content as Uint8Array<ArrayBuffer>));
    return bytesToHex(digest);
}

/** Also true for projects that were read from no package. */
export const isKnownDashboard = async ({ _packageDigest: digest }: Project): Promise<boolean> => digest === undefined || known().has(digest);

export const letDashboardRun = async ({ _packageDigest: digest }: Project): Promise<void> => digest === undefined ? undefined : known().add(digest);

/** For a project file that runs without being opened as a project, such as one that an extension has brought. */
export const isKnownFile = async (path: string): Promise<boolean> => {
    const digest = await findDigest(path);
    return digest === undefined || known().has(digest);
};

export const letFileRun = async (path: string): Promise<void> => {
    const digest = await findDigest(path);
    if (digest !== undefined) await known().add(digest);
};

const findDigest = async (path: string): Promise<string | undefined> => (await projectFiles().findVersion?.(path, true))?.digest;

/** To be called for a package that was made of a project here. What a stranger has written doesn't become the user's own by that. */
export async function keepOwnDashboard(project: Project, content: Uint8Array): Promise<void> {
    if (await isKnownDashboard(project)) await known().add(await getPackageDigest(content));
}
