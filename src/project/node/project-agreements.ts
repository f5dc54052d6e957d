import { isAbsolute } from 'node:path';
import { rememberAnswers } from '../../base/common/remember-answers.ts';
import { findAgreements, followAgreements, isAgreed, rememberAgreement } from '../../platform/node/agreements.ts';
import { type Agreements, DASHBOARD, OWN_PROJECT } from '../common/store/agreements.ts';
import { nodeProjectFiles } from './project-files.ts';
import { identifyInClone } from './repositories.ts';

/*
 * What the user has agreed to for one project. That is known by its content, which follows his own changes: another project may take its
 * place, as among downloads. What he pulls into his clone of a repository is known by its place there. One that has no file, as in a
 * scrapbook, is known by its address.
 */

export async function isAgreedForProject(kind: string, projectPath: string, ...target: string[]): Promise<boolean> {
    await takeOver(projectPath);
    const agreed = await Promise.all((await findIdentities(projectPath)).map(identity => isAgreed(kind, identity, ...target)));
    if (!agreed.includes(true)) return false;
    // What has changed on one of the two ways goes on from there on the other.
    if (agreed.includes(false)) await agreeForProject(kind, projectPath, ...target);
    return true;
}

export async function agreeForProject(kind: string, projectPath: string, ...target: string[]): Promise<void> {
    for (const identity of await findIdentities(projectPath)) await rememberAgreement(kind, identity, ...target);
}

async function findIdentities(path: string): Promise<string[]> {
    const clone = isAbsolute(path) ? identifyInClone(path) : undefined;
    return [await identify(path), ...(clone === undefined ? [] : [clone])];
}

export const isOwnProject = (projectPath: string): Promise<boolean> => isAgreedForProject(OWN_PROJECT, projectPath);

/** Every project was taken for the user's own once. Those that were opened here until then stay that: he is asked nothing new about them. */
export async function keepFormerProjects(paths: readonly string[]): Promise<void> {
    if (await isAgreed(TAKEN_OVER, OWN_PROJECT)) return;
    for (const path of paths) {
        const identity = await identify(path).catch(() => path);
        if (identity !== path) await rememberAgreement(OWN_PROJECT, identity);
    }
    await rememberAgreement(TAKEN_OVER, OWN_PROJECT);
}

const digests = new Map<string, { stamp: string; digest: string }>();

async function identify(path: string): Promise<string> {
    // Many pictures of a project can come from one device.
    const { stamp } = (isAbsolute(path) && (await nodeProjectFiles.findVersion(path, false))) || {};
    if (stamp === undefined) return path;
    const known = digests.get(path);
    if (known?.stamp === stamp) return known.digest;
    const { digest } = (await nodeProjectFiles.findVersion(path, true))!;
    digests.set(path, { stamp, digest: digest! });
    return digest!;
}

const TAKEN_OVER = 'known by its content';

/** Agreements went by the project's path once. Those count for what lies there when they are first asked for. */
const takeOver = rememberAnswers(
    async (path: string): Promise<'later' | 'done'> => {
        const identity = await identify(path);
        if (identity === path) return 'later';
        if (await isAgreed(TAKEN_OVER, path)) return 'done';
        const agreements = await findAgreements(path);
        for (const [kind, , ...rest] of agreements) await rememberAgreement(kind!, identity, ...rest);
        if (agreements.length > 0) await rememberAgreement(TAKEN_OVER, path);
        return 'done';
    },
    answer => answer === 'later'
);

/** For whoever works with projects without a page. */
export const nodeAgreements: Agreements = {
    has: digest => isAgreed(DASHBOARD, digest),
    add: digest => rememberAgreement(DASHBOARD, digest),
    follow: followAgreements
};
