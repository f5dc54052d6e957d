/*
 * Gives pages UDP sockets, where several streams can share one bound port. Opening looks for a
 * socket by IP version and port, or makes one, and adds the stream to its users. Datagrams that
 * arrive are encoded once and passed to the streams that are ready for them; sending finds the
 * socket through the stream. When the last stream closes, the socket leaves the map and is closed.
 */
import { createSocket, type Socket } from 'node:dgram';
import { networkInterfaces } from 'node:os';
import type { ByteStream } from '../../platform/common/messages/stream.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { encodeDatagram, type UdpOptions, udpService } from '../common/network/udp-service.ts';

/**
 * How many routers a multicast datagram may pass. The usual default of 1 would keep it in the
 * local network.
 */
const MULTICAST_TTL = 128;

export function serveUdp(pages: Pages): void {
    const bound = new Map<string, SharedSocket>();
    const users = new WeakMap<ByteStream, SharedSocket>();
    pages.serve(udpService, {
        open: async (page, options, streamId) => {
            const stream = page.stream(streamId);
            const key = (port: number | undefined) => `${options.isIPv6 ? 6 : 4}/${port}`;
            // IPv4 on port 6000 has the key "4/6000". With only a sharedPort, a socket already
            // bound there is used; if there is none, a new one gets a free port from the system
            // and isn't entered in the map.
            let socket = bound.get(key(options.port ?? options.sharedPort));
            if (!socket) {
                const made = (socket = new SharedSocket(options.isIPv6, options.port));
                if (options.port) bound.set(key(options.port), made);
                made.onClosed = () => {
                    // The comparison spares an entry that belongs to another socket, and does
                    // nothing for one that was never entered.
                    if (bound.get(key(options.port)) === made) bound.delete(key(options.port));
                };
            }
            users.set(stream, socket);
            await socket.use(stream, options);
        },
        send: (page, streamId, payload, port, address) => {
            const socket = users.get(page.stream(streamId));
            if (!socket) throw new Error('The socket has been closed');
            return socket.send(payload, port, address);
        }
    });
}

/** A bound socket, for as long as somebody uses it. */
class SharedSocket {
    onClosed: () => void = () => {};
    private readonly socket: Socket;
    private readonly ready: Promise<void>;
    private readonly streams = new Set<ByteStream>();
    /** How many have joined each group. */
    private readonly members = new Map<string, number>();
    /** Those that haven't taken the last message yet. */
    private readonly slow = new Set<ByteStream>();

    constructor(
        private readonly isIPv6: boolean,
        port: number | undefined
    ) {
        this.socket = createSocket({ type: isIPv6 ? 'udp6' : 'udp4', reuseAddr: port !== undefined });
        this.ready = new Promise((resolve, reject) => this.socket.once('listening', resolve).once('error', reject));
        // Callers of use get the failure from their own await; this handler only keeps the promise
        // from counting as unhandled.
        this.ready.catch(() => {});
        this.socket.on('error', error => this.fail(error));
        this.socket.on('message', (payload, { address, port }) => this.receive(encodeDatagram({ payload, address, port })));
        this.socket.bind(port);
    }

    /** Completes when the socket listens and has joined the group. */
    async use(stream: ByteStream, { group, iface, isBroadcast }: UdpOptions): Promise<void> {
        this.streams.add(stream);
        let leave = () => {};
        void stream.closed.then(() => {
            // Leaving has to come before the stream is deleted, because join's callback reads the
            // number of streams to see whether others remain.
            leave();
            this.streams.delete(stream);
            if (this.streams.size === 0) this.close();
        });
        try {
            // The options below need a bound socket. They then hold for everyone who shares it.
            await this.ready;
            if (isBroadcast || group) {
                this.socket.setBroadcast(true);
                this.socket.setMulticastLoopback(false);
            }
            if (group) leave = this.join(group, iface && findInterface(iface, this.isIPv6));
        } catch (error) {
            stream.end();
            throw error;
        }
    }

    send(payload: Uint8Array, port: number, address: string): Promise<void> {
        // A send that throws at once, as on a closed socket, also rejects the promise.
        return new Promise((resolve, reject) => this.socket.send(payload, port, address, error => (error ? reject(error) : resolve())));
    }

    /**
     * Counts the users of each pair of group and interface, since joining the same pair twice on
     * one socket fails. With two users the count goes to 2; the first to leave makes it 1 and the
     * membership stays.
     */
    private join(group: string, iface: string | undefined): () => void {
        const key = `${group} ${iface}`;
        const count = this.members.get(key) ?? 0;
        this.socket.setMulticastTTL(MULTICAST_TTL);
        if (iface) this.socket.setMulticastInterface(iface);
        // Comes before the count is raised, so a failed join isn't counted.
        if (count === 0) this.socket.addMembership(group, iface);
        this.members.set(key, count + 1);
        return () => {
            const left = this.members.get(key)! - 1;
            this.members.set(key, left);
            // With one stream left, the socket is about to be closed, which ends its memberships
            // anyway.
            if (left === 0 && this.streams.size > 1) this.socket.dropMembership(group, iface);
        };
    }

    /** Who can't follow loses messages, as it is with UDP. */
    private receive(datagram: Uint8Array): void {
        for (const stream of this.streams) if (!this.slow.has(stream)) void this.pass(stream, datagram);
    }

    private async pass(stream: ByteStream, datagram: Uint8Array): Promise<void> {
        // Marked before anything is awaited, so a datagram that arrives during the write is
        // dropped for this stream alone, and the others still get it.
        this.slow.add(stream);
        await stream.write(datagram).catch(() => {});
        this.slow.delete(stream);
    }

    private fail(error: Error): void {
        // Ending the streams leads to the closing of the socket through the handlers set up in
        // use.
        for (const stream of this.streams) stream.end(error.message);
    }

    private close(): void {
        this.onClosed();
        this.socket.close();
    }
}

/** An address stands for itself. A name that no interface has leaves the choice to the system. */
function findInterface(iface: string, isIPv6: boolean): string | undefined {
    if (/[.:]/.test(iface)) return iface;
    const addresses = networkInterfaces()[iface];
    // The form for IPv6 names the interface as a scope: "eth0" gives "::%eth0".
    if (isIPv6) return addresses && `::%${iface}`;
    return addresses?.find(({ family }) => family === 'IPv4')?.address;
}
