import type { Pages } from '../../platform/node/messages/pages.ts';
import type { ByteStream } from '../../platform/common/messages/stream.ts';
import { httpService } from '../common/network/http-service.ts';
import { whenEnded } from './when-ended.ts';

export function serveHttpRequests(pages: Pages): void {
    pages.serve(httpService, {
        request: async (page, { url, ...options }, streamId) => {
            const stream = page.stream(streamId);
            const control = new AbortController();
            void whenEnded(stream).then(() => control.abort());
            try {
                const response = await fetch(url, { ...options, signal: control.signal });
                void sendBody(response, stream);
                return { status: response.status, statusText: response.statusText };
            } catch (error) {
                stream.end();
                // The cause says more than "fetch failed".
                throw (error as Error).cause ?? error;
            }
        }
    });
}

async function sendBody({ body }: Response, stream: ByteStream): Promise<void> {
    try {
        for await (const chunk of body ?? []) await stream.write(chunk);
        stream.end();
    } catch (error) {
        stream.end((error as Error).message);
    }
}
