import type { IncomingMessage } from 'node:http';
import type { Readable } from 'node:stream';

/** What a route answers: any size; a stream is sent as it comes. */
export interface HttpAnswer {
    status?: number;
    type: string;
    body: string | Uint8Array | Readable;
    /** Lets the browser keep the answer and ask whether it still holds. */
    etag?: string;
    headers?: Record<string, string>;
}

export interface HttpRequest {
    /** What follows the route's own path, decoded: "/history/data/" asked as "/history/data/17" gives "17". */
    rest: string;
    query: URLSearchParams;
    /** The body of a POST, read as it comes. */
    body: IncomingMessage;
}

interface Route {
    method: string;
    path: string;
    handler: Handler;
    isForElements?: boolean;
}

type Handler = (request: HttpRequest) => HttpAnswer | undefined | Promise<HttpAnswer | undefined>;

/** An error that the page is told with this status. */
export class HttpError extends Error {
    readonly status: number;

    constructor(status: number, message: string) {
        super(message);
        this.status = status;
    }
}

/** The addresses under which the main process gives and takes what is too large for a message. */
export class HttpRoutes {
    #routes: Route[] = [];

    /** Answers all that begins with `path`, asked with `mainProcess.fetch`; the longest path that fits wins. Without an answer the page gets a 404. */
    get(path: string, handler: Handler): void {
        this.#add({ method: 'GET', path, handler });
    }

    post(path: string, handler: Handler): void {
        this.#add({ method: 'POST', path, handler });
    }

    /** Pictures and scripts, which elements of pages load. Foreign markup may make a page ask for them too. */
    getForElements(path: string, handler: Handler): void {
        this.#add({ method: 'GET', path, handler, isForElements: true });
    }

    isForElements(method: string, url: URL): boolean {
        return this.#find(method, url)?.isForElements === true;
    }

    async answer(method: string, url: URL, body: IncomingMessage): Promise<HttpAnswer | undefined> {
        const route = this.#find(method, url);
        return route?.handler({ rest: decodePath(url.pathname.slice(route.path.length)), query: url.searchParams, body });
    }

    #find(method: string, url: URL): Route | undefined {
        return this.#routes.find(route => route.method === method && url.pathname.startsWith(route.path));
    }

    #add(route: Route) {
        this.#routes.push(route);
        this.#routes.sort((a, b) => b.path.length - a.path.length);
    }
}

/** The whole body of a request, up to a limit. */
export async function readBody(body: IncomingMessage, limit: number): Promise<Buffer> {
    // Each piece takes its place at once: to join those of a long body at its end would hold up everybody.
    let bytes = Buffer.allocUnsafeSlow(Math.min(Number(body.headers?.['content-length'] ?? 0), limit));
    let size = 0;
    // A body that is refused is not cut off: the page must get the answer.
    for await (const chunk of body.iterator({ destroyOnReturn: false }) as AsyncIterable<Buffer>) {
        const end = size + chunk.length;
        if (end > limit) throw new HttpError(413, `The body is larger than ${limit} bytes`);
        if (end > bytes.length) bytes = Buffer.concat([bytes.subarray(0, size)], Math.min(2 * end, limit));
        bytes.set(chunk, size);
        size = end;
    }
    return bytes.subarray(0, size);
}

/** A malformed address is the asking side's mistake. */
export function decodePath(path: string): string {
    try {
        return decodeURIComponent(path);
    } catch {
        throw new HttpError(400, 'The address is malformed');
    }
}
