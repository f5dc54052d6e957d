import type { IncomingMessage } from 'node:http';
import { randomText } from '../../../base/node/random-text.ts';
import { GATE_PATH, SANDBOX } from '../../common/foreign-pages.ts';
import { fileAnswer } from './folder-files.ts';
import { GATE_PAGE } from './gate-page.ts';
import { decodePath, type HttpAnswer } from './routes.ts';

type ContentSource = (path: string) => HttpAnswer | undefined | Promise<HttpAnswer | undefined>;

/**
 * Serves what others have written (help pages, previews, web simulators) from an origin of its own, for a sandboxed
 * frame: such a page can run its scripts and reach nothing of the application. Each source has an address that can't
 * be guessed.
 */
export class ContentHost {
    readonly host: string;
    #applicationHost: string;
    #mayOpenWindows: boolean;
    #sources = new Map<string, ContentSource>();

    /** In the application's own windows, links to other places need none: see `ForeignFrames`. */
    constructor(host: string, applicationHost: string, mayOpenWindows = false) {
        this.host = host;
        this.#applicationHost = applicationHost;
        this.#mayOpenWindows = mayOpenWindows;
    }

    /** Serves the files of a folder; the answer is the address of the folder, ending with "/". */
    serveFolder(folder: string): { url: string; close: () => void } {
        return this.serve(path => fileAnswer(folder, path));
    }

    /** The same for pages that load parts of themselves by script, as programs do: to the browser, a sandboxed frame is a stranger to its own files. */
    serveProgram(folder: string): { url: string; close: () => void } {
        return this.serve(async path => {
            const answer = await fileAnswer(folder, path);
            return answer && { ...answer, headers: { ...answer.headers, 'access-control-allow-origin': '*' } };
        });
    }

    serve(source: ContentSource): { url: string; close: () => void } {
        const word = randomText(16, 'base64url');
        this.#sources.set(word, source);
        return { url: `http://${this.host}/${word}/`, close: () => this.#sources.delete(word) };
    }

    async answer(request: Pick<IncomingMessage, 'method'>, url: URL): Promise<HttpAnswer | undefined> {
        if (url.pathname === GATE_PATH) return { type: 'text/html; charset=utf-8', body: GATE_PAGE, headers: this.#gateHeaders };
        const [, word = '', ...path] = url.pathname.split('/');
        const source = request.method === 'GET' ? this.#sources.get(word) : undefined;
        return source?.(decodePath(path.join('/')));
    }

    /** The one page here that is our own. */
    get #gateHeaders(): Record<string, string> {
        return {
            'content-security-policy': [
                "default-src 'none'",
                "script-src 'unsafe-inline'",
                "style-src 'unsafe-inline'",
                `frame-src http://${this.host}`,
                `frame-ancestors http://${this.#applicationHost}`,
                "base-uri 'none'",
                "form-action 'none'"
            ].join('; ')
        };
    }

    /** For every answer of this host. */
    get headers(): Record<string, string> {
        return {
            'content-security-policy': [
                `sandbox ${this.#mayOpenWindows ? SANDBOX : SANDBOX.replace(' allow-popups', '')}`,
                `default-src http://${this.host} 'unsafe-inline' 'unsafe-eval' data: blob:`,
                `frame-ancestors http://${this.#applicationHost} http://${this.host}`,
                "base-uri 'none'",
                "form-action 'none'"
            ].join('; '),
            'x-content-type-options': 'nosniff',
            'referrer-policy': 'no-referrer',
            'cache-control': 'no-cache'
        };
    }
}
