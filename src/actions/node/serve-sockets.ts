/*
 * Opens TCP connections and listening servers for pages and joins each socket to a stream of the
 * page that asked. The stream given to listen is also the server's handle: accept finds the server
 * by it, and the server closes when it does. Incoming sockets queue in the server until accept
 * takes them and joins each to a stream of its own.
 */
import { once } from 'node:events';
import { connect, createServer, type Server, type Socket } from 'node:net';
import { endWhenLost, LOOKS_AFTER_SILENCE } from '../../base/node/quiet-connection.ts';
import type { ByteStream } from '../../platform/common/messages/stream.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { socketsService } from '../common/network/sockets-service.ts';
import { describeNetworkError } from './describe-network-error.ts';
import { joinDuplex } from './join-duplex.ts';

export function serveSockets(pages: Pages): void {
    const servers = new WeakMap<ByteStream, ListeningServer>();
    pages.serve(socketsService, {
        connect: async (page, host, port, streamId) => {
            const stream = page.stream(streamId);
            const socket = connect({ host, port, noDelay: true, ...LOOKS_AFTER_SILENCE });
            endWhenLost(socket);
            void joinDuplex(socket, stream);
            await new Promise<unknown>((resolve, reject) => {
                socket.once('connect', resolve).once('error', error => reject(new Error(describeNetworkError(error))));
                // A socket destroyed before it connects can close without an error, and the page
                // would then wait forever. After a connect this rejection changes nothing, because
                // the promise is already settled.
                socket.once('close', () => reject(new Error('The connection was given up')));
            });
        },
        listen: async (page, options, streamId) => {
            const stream = page.stream(streamId);
            const server = new ListeningServer(stream);
            servers.set(stream, server);
            await server.listen(options);
        },
        accept: async (page, serverId, streamId) => {
            const stream = page.stream(streamId);
            const socket = await servers.get(page.stream(serverId))?.accept();
            // Null tells the page that the server is unknown or has closed.
            if (!socket) return null;
            void joinDuplex(socket, stream);
            return { ipAddress: socket.localAddress ?? '', port: socket.localPort ?? 0 };
        }
    });
}

/** Keeps connections until the page takes them. */
class ListeningServer {
    private readonly server: Server;
    private readonly waiting: Socket[] = [];
    /**
     * Set while an accept waits, which begins only with an empty queue. There is room for one
     * waiter, so accepts have to follow one another.
     */
    private take: ((socket: Socket | undefined) => void) | undefined;
    private isClosed = false;

    constructor(stream: ByteStream) {
        // Paused sockets leave incoming data unread while they queue.
        this.server = createServer({ noDelay: true, pauseOnConnect: true, ...LOOKS_AFTER_SILENCE }, socket => this.add(socket));
        this.server.on('error', error => stream.end(error.message));
        void this.closeWith(stream);
    }

    async listen({ port, ipAddress, maxConnections }: { port: number; ipAddress?: string | undefined; maxConnections: number }): Promise<void> {
        this.server.maxConnections = maxConnections;
        this.server.listen({ port, host: ipAddress });
        // Rejects too if the server emits an error first, such as for a port in use.
        await once(this.server, 'listening');
    }

    accept(): Promise<Socket | undefined> {
        const socket = this.waiting.shift();
        if (socket || this.isClosed) return Promise.resolve(socket);
        return new Promise(resolve => (this.take = resolve));
    }

    private add(socket: Socket): void {
        // One that fails while it waits has ended when it is taken.
        socket.on('error', () => {});
        endWhenLost(socket);
        this.waiting.push(socket);
        if (!this.take) return;
        const { take } = this;
        // Cleared before the call, so that the next connection stays in the queue until another
        // accept.
        this.take = undefined;
        take(this.waiting.shift());
    }

    /** Connections that were taken go on. */
    private async closeWith(stream: ByteStream): Promise<void> {
        await stream.closed;
        // Set first, so that later accepts answer at once. Closing the server only stops new
        // connections, so queued ones are destroyed here and a waiting accept is released with
        // undefined.
        this.isClosed = true;
        this.server.close();
        for (const socket of this.waiting.splice(0)) socket.destroy();
        this.take?.(undefined);
    }
}
