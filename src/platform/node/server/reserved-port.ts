import type { Server as HttpServer } from 'node:http';
import { type AddressInfo, createServer, type Server, type Socket } from 'node:net';
import { APPLICATION_HOST } from '../../common/origins.ts';
import type { Identity } from './guard.ts';

/**
 * The port and the secret of this start. Windows are opened on it while most of the application is still being loaded:
 * their first requests wait until there is somebody to answer them.
 */
export class ReservedPort {
    readonly port: number;
    /** What follows a host name in visible addresses. */
    readonly suffix: string;
    #server: Server;
    #early: Socket[] = [];
    #identity: Identity | undefined;

    /**
     * Behind the application's own windows the host stands alone. Visible addresses carry the port, and a word that is new
     * each time: a browser gives the cookie of a host to all its ports, and another program may have one of them.
     */
    static async open(withPort: boolean, port = 0): Promise<ReservedPort> {
        const server = createServer({ pauseOnConnect: true });
        await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, '127.0.0.1', resolve));
        return new ReservedPort(server, withPort);
    }

    private constructor(server: Server, withPort: boolean) {
        this.#server = server;
        this.port = (server.address() as AddressInfo).port;
        this.suffix = withPort ? `:${this.port}` : '';
        server.on('connection', socket => this.#early.push(socket.on('error', () => {})));
    }

    get identity(): Identity {
        return (this.#identity ??= {
            host: this.suffix ? `${randomText(8, 'hex')}.${APPLICATION_HOST}${this.suffix}` : APPLICATION_HOST,
            cookieName: `__Host-brivon-${this.port}`,
            secret: randomText(32, 'base64url')
        });
    }

    /** Gives the port to the server, and with it everybody who has come already. */
    handOver(server: HttpServer): void {
        server.listen(this.#server, () => {
            for (const socket of this.#early.splice(0)) {
                server.emit('connection', socket);
                socket.resume();
            }
        });
    }

    close(): void {
        this.#server.close();
    }
}

/** Node's own library for this takes longer to load than anything else that the first window needs. */
function randomText(bytes: number, encoding: 'hex' | 'base64url'): string {
    return Buffer.from(crypto.getRandomValues(new Uint8Array(bytes))).toString(encoding);
}
