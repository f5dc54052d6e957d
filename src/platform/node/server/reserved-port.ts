import { randomBytes } from 'node:crypto';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { APPLICATION_HOST } from '../../common/origins.ts';
import type { Identity } from './guard.ts';

type Answer = (request: IncomingMessage, response: ServerResponse) => void;

/**
 * The port and the secret of this start. Windows are opened on it while most of the application is still being loaded:
 * their first requests wait until there is somebody to answer them.
 */
export class ReservedPort {
    readonly server: Server;
    readonly port: number;
    readonly identity: Identity;
    /** What follows a host name in visible addresses. */
    readonly suffix: string;
    #early: Parameters<Answer>[] = [];
    #answer: Answer = (...request) => void this.#early.push(request);

    /**
     * Behind the application's own windows the host stands alone. Visible addresses carry the port, and a word that is new
     * each time: a browser gives the cookie of a host to all its ports, and another program may have one of them.
     */
    static async open(withPort: boolean, port = 0): Promise<ReservedPort> {
        const server = createServer();
        await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, '127.0.0.1', resolve));
        return new ReservedPort(server, withPort);
    }

    private constructor(server: Server, withPort: boolean) {
        this.server = server;
        this.port = (server.address() as AddressInfo).port;
        this.suffix = withPort ? `:${this.port}` : '';
        this.identity = {
            host: withPort ? `${randomBytes(8).toString('hex')}.${APPLICATION_HOST}${this.suffix}` : APPLICATION_HOST,
            cookieName: `__Host-brivon-${this.port}`,
            secret: randomBytes(32).toString('base64url')
        };
        server.on('request', (request, response) => this.#answer(request, response));
    }

    answerWith(answer: Answer): void {
        this.#answer = answer;
        for (const request of this.#early.splice(0)) answer(...request);
    }
}
