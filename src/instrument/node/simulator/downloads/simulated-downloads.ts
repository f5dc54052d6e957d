import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { makeDownloads } from './offered.ts';

export interface SimulatedDownloadsOptions {
    /** 0 takes any free port. */
    port?: number;
    host?: string;
}

/** What the maker of the simulated instrument offers online: firmware, scripts and pictures of connectors. */
export class SimulatedDownloads {
    /** By their paths. One that is taken out is "404 Not Found". */
    readonly files: Map<string, string | Uint8Array>;
    /** The paths that were asked for. */
    readonly requests: string[] = [];
    readonly #server: Server;
    readonly #origin: string;

    private constructor(server: Server, origin: string) {
        this.#server = server;
        this.#origin = origin;
        this.files = makeDownloads(origin);
        server.on('request', ({ url = '' }, response) => {
            const path = decodeURI(url);
            this.requests.push(path);
            const content = this.files.get(path);
            response.writeHead(content === undefined ? 404 : 200, { 'content-type': typeOf(path) }).end(content ?? 'Not found');
        });
    }

    static async start({ port = 0, host = '127.0.0.1' }: SimulatedDownloadsOptions = {}): Promise<SimulatedDownloads> {
        const server = createServer();
        await new Promise<void>((resolve, reject) => void server.once('error', reject).listen(port, host, resolve));
        return new SimulatedDownloads(server, `http://${host}:${(server.address() as AddressInfo).port}`);
    }

    /** What the settings of the application ask for. */
    get address(): string {
        return `${this.#origin}/downloads.json`;
    }

    async close(): Promise<void> {
        this.#server.closeAllConnections();
        await new Promise(resolve => this.#server.close(resolve));
    }
}

function typeOf(path: string): string {
    if (path.endsWith('.json')) return 'application/json';
    return path.endsWith('.png') ? 'image/png' : /\.(srec|res)$/.test(path) ? 'application/octet-stream' : 'text/plain; charset=utf-8';
}
