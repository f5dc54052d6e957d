import {
    describeStatus,
    VI_ATTR_SEND_END_EN,
    VI_ATTR_SUPPRESS_END_EN,
    VI_ERROR_TMO,
    VI_RS_ATTR_TCPIP_FIND_RSRC_MODE,
    VI_RS_ATTR_TCPIP_FIND_RSRC_TMO
} from './visa-constants.ts';
import { VisaLibrary } from './visa-dll.ts';
import { hasOnlyLines, type VisaAnswer, type VisaRequest, type VisaService } from './visa-service.ts';

const EVERYTHING = '?*';
const DESCRIPTOR_SIZE = 512;
const READ_SIZE = 32768;

/** In milliseconds. */
const OPEN_TIMEOUT = 2000;
const NETWORK_SEARCH_TIMEOUT = 1000;

/** All ways in which instruments on the network make themselves known. */
const ALL_NETWORK_SEARCHES = 7;

// `VisaProcess` starts this program. Code of others, which blocks and may crash, runs here alone.
let library: VisaLibrary | undefined;
let opening: Promise<number> | undefined;

/** The session by which the others are opened. What fails, such as for want of a library, is tried anew next time. */
function getDefaultSession(): Promise<number> {
    opening ??= openDefaultSession().catch(error => {
        opening = undefined;
        throw error;
    });
    return opening;
}

async function openDefaultSession(): Promise<number> {
    library ??= new VisaLibrary();
    const session = [0];
    await library.call('viOpenDefaultRM', session);
    return session[0]!;
}

const call = (...parameters: Parameters<VisaLibrary['call']>) => library!.call(...parameters);

/** Not every library knows every attribute, and all work without. */
const setAttribute = (object: number, attribute: number, value: number) => call('viSetAttribute', object, attribute, value).catch(() => {});

const toText = (descriptor: Buffer) => descriptor.toString('latin1', 0, descriptor.indexOf(0));

const service: VisaService = {
    async listResources(searchesNetwork) {
        const session = await getDefaultSession();
        if (searchesNetwork) {
            await setAttribute(session, VI_RS_ATTR_TCPIP_FIND_RSRC_TMO, NETWORK_SEARCH_TIMEOUT);
            await setAttribute(session, VI_RS_ATTR_TCPIP_FIND_RSRC_MODE, ALL_NETWORK_SEARCHES);
        }
        const [list, count, descriptor] = [[0], [0], Buffer.alloc(DESCRIPTOR_SIZE)];
        const resources: string[] = [];
        try {
            await call('viFindRsrc', session, EVERYTHING, list, count, descriptor);
            for (let found = 0; found < count[0]!; found++) {
                if (found > 0) await call('viFindNext', list[0], descriptor);
                resources.push(toText(descriptor));
            }
        } catch {
            // So it says when there is nothing, or nothing more.
        }
        return resources;
    },

    async open(resource) {
        const session = [0];
        const status = await call('viOpen', await getDefaultSession(), resource, 0, OPEN_TIMEOUT, session);
        // `call` gives it back, because reading and writing go on after it. There is no session now.
        if (status === VI_ERROR_TMO) throw new Error(describeStatus(status));
        if (hasOnlyLines(resource)) await setAttribute(session[0]!, VI_ATTR_SUPPRESS_END_EN, 0);
        else await setAttribute(session[0]!, VI_ATTR_SEND_END_EN, 1);
        return session[0]!;
    },

    async write(session, bytes) {
        const count = [0];
        let status: number;
        // An instrument that is busy takes it later.
        do status = await call('viWrite', session, bytes, bytes.length, count);
        while (status === VI_ERROR_TMO && count[0] === 0);
        if (count[0] !== bytes.length) throw new Error(status === VI_ERROR_TMO ? describeStatus(status) : `viWrite length fail: ${count[0]} vs ${bytes.length}`);
    },

    async read(session) {
        const [buffer, count] = [Buffer.allocUnsafe(READ_SIZE), [0]];
        const status = await call('viRead', session, buffer, buffer.length, count);
        return { bytes: buffer.subarray(0, count[0]), status };
    },

    async close(session) {
        await call('viClose', session);
    }
};

const running = new Set<Promise<void>>();

async function answer({ id, method, parameters }: VisaRequest): Promise<void> {
    const answer: VisaAnswer = { id };
    try {
        answer.result = await (service[method] as (...parameters: unknown[]) => Promise<unknown>)(...parameters);
    } catch (error) {
        answer.error = (error as Error).message;
    }
    if (process.connected) process.send!(answer);
}

process.on('message', (request: VisaRequest) => {
    const work = answer(request).finally(() => running.delete(work));
    running.add(work);
});

/** The application has ended. What it has sent last is still written, but nobody is waited for for long. */
process.on('disconnect', async () => {
    setTimeout(() => process.exit(), OPEN_TIMEOUT);
    await Promise.all(running);
    await opening?.then(session => call('viClose', session)).catch(() => {});
    process.exit();
});
