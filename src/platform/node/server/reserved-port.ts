import type { Server as HttpServer } from 'node:http';
import { type AddressInfo, createServer, type Server, type Socket } from 'node:net';
import { randomText } from '../../../base/node/random-text.ts';
import { APPLICATION_HOST } from '../../common/origins.ts';
import { ConnectionLimit } from './connection-limit.ts';
import type { Identity } from './guard.ts';

/** How often another port is tried when somebody else has the one that the system gave. */
const ATTEMPTS = 100;

/**
 * The port and the secret of this start. Windows are opened on it while most of the application is still being loaded:
 * their first requests wait until there is somebody to answer them.
 */
export class ReservedPort {
    readonly port: number;
    /** What follows a host name in visible addresses. */
    readonly suffix: string;
    readonly connections = new ConnectionLimit();
    #server: Server;
    #twin: Server | undefined;
    #early: Socket[] = [];
    #identity: Identity | undefined;

    /**
     * Behind the application's own windows the host stands alone. Visible addresses carry the port, and a word that is new
     * each time: a browser gives the cookie of a host to all its ports, and another program may have one of them. It also
     * looks for such a host on the other loopback address first, where nobody else may have the port then.
     */
    static async open(withPort: boolean, port = 0): Promise<ReservedPort> {
        for (let attempt = 1; ; attempt++) {
            const server = await listen('127.0.0.1', port);
            try {
                return new ReservedPort(server, withPort, withPort ? await listenBeside(server) : undefined);
            } catch (error) {
                server.close();
                if (port !== 0 || attempt === ATTEMPTS) throw error;
            }
        }
    }

    private constructor(server: Server, withPort: boolean, twin: Server | undefined) {
        this.#server = server;
        this.#twin = twin;
        this.port = portOf(server);
        this.suffix = withPort ? `:${this.port}` : '';
        for (const holder of [server, twin]) {
            if (!holder) continue;
            holder.on('connection', socket => {
                this.#early.push(socket.on('error', () => {}));
                this.connections.admit(socket);
            });
        }
    }

    /** Made when it is first asked for, so that the start of the browser doesn't wait for it. */
    get identity(): Identity {
        return (this.#identity ??= {
            host: this.suffix ? `${randomText(8, 'hex')}.${APPLICATION_HOST}${this.suffix}` : APPLICATION_HOST,
            cookieName: `__Host-brivon-${this.port}`,
            secret: randomText(32, 'base64url'),
            callWord: randomText(32, 'base64url')
        });
    }

    /** Gives the port to the server, and with it everybody who has come already. */
    handOver(server: HttpServer): void {
        server.on('connection', socket => this.connections.admit(socket));
        const pass = (socket: Socket) => {
            server.emit('connection', socket);
            socket.resume();
        };
        server.listen(this.#server, () => this.#early.splice(0).forEach(pass));
        this.#twin?.removeAllListeners('connection').on('connection', pass);
    }

    /** Whoever has come already would keep the process alive. */
    close(): void {
        this.#server.close();
        this.#twin?.close();
        for (const socket of this.#early.splice(0)) socket.destroy();
    }
}

async function listen(host: string, port: number): Promise<Server> {
    const server = createServer({ pauseOnConnect: true });
    await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, host, resolve));
    return server;
}

/** Takes the same port of the other loopback address, where the system has one. */
function listenBeside(server: Server): Promise<Server | undefined> {
    return listen('::1', portOf(server)).catch((error: NodeJS.ErrnoException) => {
        if (error.code === 'EADDRNOTAVAIL' || error.code === 'EAFNOSUPPORT') return undefined;
        throw error;
    });
}

const portOf = (server: Server): number => (server.address() as AddressInfo).port;
