import type { LookupAddress } from 'node:dns';
import { fetchBytes } from '../../base/node/fetch-url.ts';
import { isInOwnNetwork } from '../../base/node/own-addresses.ts';
import type { ProjectFiles } from '../common/store/project-files.ts';
import type { WebContent } from '../common/store/project-files-service.ts';
import { agreeForProject, isAgreedForProject } from './project-agreements.ts';
import { nodeProjectFiles } from './project-files.ts';

/** The kind of agreement. */
const OWN_NETWORK = 'own network';

class NeedsAgreement extends Error {
    constructor(readonly host: string) {
        super(`Nobody has agreed to load something from "${host}"`);
    }
}

/**
 * Gives what a project names in the web. Instruments and other devices of the user's own network do what an address says, whoever asks
 * for it: so for each of them he must have agreed that this project does.
 */
export async function fetchForProject(url: string, projectPath: string): Promise<WebContent> {
    const check = async ({ host }: URL, addresses: readonly LookupAddress[]) => {
        if (addresses.some(isInOwnNetwork) && !(await isAgreedForProject(OWN_NETWORK, projectPath, host))) throw new NeedsAgreement(host);
    };
    try {
        return await fetchBytes(url, { check });
    } catch (error) {
        if (error instanceof NeedsAgreement) return { host: error.host };
        throw error;
    }
}

/** For programs: nobody can be asked there, but he can agree beforehand. */
export const projectFilesWithoutWindow = (agrees = false): ProjectFiles => ({
    ...nodeProjectFiles,
    async fetch(url, projectPath) {
        const content = agrees ? await fetchBytes(url) : await fetchForProject(url, projectPath);
        if (content instanceof Uint8Array) return content;
        throw new Error(`Nobody has agreed to load something from "${content.host}", in your own network. Do so in a window, or build with --yes.`);
    }
});

export const agreeToHost = (projectPath: string, host: string): Promise<void> => agreeForProject(OWN_NETWORK, projectPath, host);
