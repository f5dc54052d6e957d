import type { LookupAddress } from 'node:dns';
import { BlockList } from 'node:net';
import { networkInterfaces } from 'node:os';
import { fetchBytes } from '../../base/node/fetch-url.ts';
import type { ProjectFiles } from '../common/store/project-files.ts';
import type { WebContent } from '../common/store/project-files-service.ts';
import { agreeForProject, isAgreedForProject } from './project-agreements.ts';
import { nodeProjectFiles } from './project-files.ts';

/** The kind of agreement. */
const OWN_NETWORK = 'own network';

const ownNetwork = new BlockList();
for (const [start, bits] of [['0.0.0.0', 8], ['10.0.0.0', 8], ['100.64.0.0', 10], ['127.0.0.0', 8], ['169.254.0.0', 16], ['172.16.0.0', 12], ['192.168.0.0', 16]] as const)
    ownNetwork.addSubnet(start, bits, 'ipv4');
for (const [start, bits] of [['::', 127], ['fc00::', 7], ['fe80::', 10]] as const) ownNetwork.addSubnet(start, bits, 'ipv6');

type Family = 'ipv4' | 'ipv6';

/** Bits that all addresses of one network have in common in IPv6, whatever a computer says of its own. */
const NETWORK_BITS = 64;

/** In the networks of the computer's own interfaces, devices have addresses of the whole world too. */
function isNear(address: string, family: Family): boolean {
    const near = new BlockList();
    // Of both kinds: an address in IPv6 can stand for one in IPv4.
    for (const { cidr, family: own } of Object.values(networkInterfaces()).flatMap(found => found ?? [])) {
        const [start, bits] = (cidr ?? '').split('/');
        if (start) near.addSubnet(start, own === 'IPv6' ? Math.min(Number(bits), NETWORK_BITS) : Number(bits), own.toLowerCase() as Family);
    }
    return near.check(address, family);
}

const isOwn = ({ address, family }: LookupAddress): boolean => {
    const name = family === 6 ? 'ipv6' : 'ipv4';
    return ownNetwork.check(address, name) || isNear(address, name);
};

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
        if (addresses.some(isOwn) && !(await isAgreedForProject(OWN_NETWORK, projectPath, host))) throw new NeedsAgreement(host);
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
