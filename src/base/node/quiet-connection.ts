import { createRequire } from 'node:module';
import type { Socket } from 'node:net';

/**
 * For `connect`: after ten quiet seconds the system looks whether the other side is still there. If nobody answers, the
 * connection ends with an error some ten seconds later. Without that it would seem to be open for ever.
 */
export const LOOKS_AFTER_SILENCE = { keepAlive: true, keepAliveInitialDelay: 10_000 } as const;

/** For how long what was sent may stay without a sign that it has arrived, in milliseconds. */
const LIMIT = 20_000;

const LOOK_INTERVAL = 2000;

/** What the system knows of what is on its way. */
export interface Delivery {
    /** So often in a row it has tried in vain. */
    failures: number;
    /** So many milliseconds ago the other side was heard, if only by a receipt. */
    silence: number;
}

/**
 * Ends a connection with an error soon after something was sent and nobody is there any more. The system doesn't look after
 * silence then, and would go on trying for a quarter of an hour. Who is there and doesn't read may take his time.
 */
export function endWhenLost(socket: Socket, look: (file: number) => Delivery | undefined = lookAtDelivery): void {
    const begin = () => {
        const timer = setInterval(() => {
            const file = (socket as unknown as { _handle?: { fd?: number } })._handle?.fd ?? -1;
            const delivery = file < 0 ? undefined : look(file);
            if (!delivery) clearInterval(timer);
            else if (delivery.failures > 1 && delivery.silence > LIMIT)
                socket.destroy(Object.assign(new Error('Nobody receives what is sent'), { code: 'ETIMEDOUT' }));
        }, LOOK_INTERVAL).unref();
    };
    if (socket.connecting) socket.once('connect', begin);
    else begin();
}

const TCP = 6;
/** `struct tcp_info` of Linux, whose beginning stays as it is. */
const TCP_INFO = { name: 11, size: 60, retransmits: 2, probes: 3, sinceData: 52, sinceReceipt: 56 };
/** Of macOS, in seconds: how long the system itself tries. */
const TCP_RXT_CONNDROPTIME = 0x80;

/** Nothing where the system gives up by itself after such a time: Windows does, and macOS when it is told to. */
function lookAtDelivery(file: number): Delivery | undefined {
    try {
        if (process.platform === 'darwin') findOptions().set(file, TCP, TCP_RXT_CONNDROPTIME, new Uint32Array([LIMIT / 1000]), 4);
        return process.platform === 'linux' ? readInfo(file) : undefined;
    } catch (error) {
        console.warn('A lost connection will be noticed late:', error);
        return undefined;
    }
}

function readInfo(file: number): Delivery | undefined {
    const info = Buffer.alloc(TCP_INFO.size);
    if (findOptions().get(file, TCP, TCP_INFO.name, info, new Uint32Array([info.length])) !== 0) return undefined;
    return {
        failures: Math.max(info[TCP_INFO.retransmits]!, info[TCP_INFO.probes]!),
        silence: Math.min(info.readUInt32LE(TCP_INFO.sinceData), info.readUInt32LE(TCP_INFO.sinceReceipt))
    };
}

interface SocketOptions {
    get(file: number, level: number, name: number, value: Uint8Array, length: Uint32Array): number;
    set(file: number, level: number, name: number, value: Uint32Array, length: number): number;
}
let options: SocketOptions | undefined;

/** Node has no way to them. */
function findOptions(): SocketOptions {
    if (options) return options;
    const koffi = createRequire(import.meta.url)('koffi') as typeof import('koffi');
    const system = koffi.load(null);
    return (options = {
        get: system.func('int getsockopt(int file, int level, int name, void *value, void *length)') as SocketOptions['get'],
        set: system.func('int setsockopt(int file, int level, int name, const void *value, uint32_t length)') as SocketOptions['set']
    });
}
