/*
 * Makes web requests for a page and answers in two ways: status and content type are the result of
 * the call, and the body follows through the stream. Closing the stream aborts the request at
 * either stage. A failure before the response rejects the call, and a later one can only be told
 * by the end of the stream.
 */
import type { Pages } from '../../platform/node/messages/pages.ts';
import type { ByteStream } from '../../platform/common/messages/stream.ts';
import { httpService } from '../common/network/http-service.ts';

export function serveHttpRequests(pages: Pages): void {
    pages.serve(httpService, {
        request: async (page, { url, ...options }, streamId) => {
            const stream = page.stream(streamId);
            const control = new AbortController();
            void stream.closed.then(() => control.abort());
            try {
                const response = await fetch(url, { ...options, signal: control.signal });
                // Not awaited, so that the page learns the status before the body is complete.
                void sendBody(response, stream);
                return { status: response.status, statusText: response.statusText, contentType: response.headers.get('content-type') ?? '' };
            } catch (error) {
                stream.end();
                throw explain(error as Error, url);
            }
        }
    });
}

/** The cause says more than "fetch failed", but not always enough. */
function explain(error: Error, url: string): Error {
    // fetch wraps network failures in a general error and puts the real one into its cause.
    const cause = error.cause instanceof Error ? error.cause : error;
    const { protocol, port } = URL.canParse(url) ? new URL(url) : {};
    if (cause.message === 'bad port') return new Error(`Port ${port} belongs to another service: web requests don't go there`);
    if (cause.message.startsWith('not implemented')) return new Error(`"${protocol}" is not the beginning of a web address`);
    return cause;
}

async function sendBody({ body }: Response, stream: ByteStream): Promise<void> {
    try {
        // A response without a body, such as a 204, just ends the stream.
        for await (const chunk of body ?? []) await stream.write(chunk);
        stream.end();
    } catch (error) {
        stream.end((error as Error).message);
    }
}
