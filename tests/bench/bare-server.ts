import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { type WebSocket, WebSocketServer } from 'ws';
import type { openBrowser } from './plain-browser.ts';

/** What a page can ask in this time with nothing but a WebSocket, to compare our own pages with. */
export async function openBareServer(connected: (socket: WebSocket) => void) {
    const page = `<script>
        const socket = new WebSocket('ws://' + location.host);
        socket.onopen = () => globalThis.timeCalls = async count => {
            const start = performance.now();
            for (let call = 0; call < count; call++) {
                const answered = new Promise(resolve => socket.onmessage = resolve);
                socket.send(String(call));
                await answered;
            }
            return performance.now() - start;
        };
    </script>`;
    const server = createServer((_, response) => response.setHeader('content-type', 'text/html').end(page));
    new WebSocketServer({ server, perMessageDeflate: false }).on('connection', connected);
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    return { address: `http://127.0.0.1:${(server.address() as AddressInfo).port}/`, close: () => server.close() };
}

/** Opens a page that has a global function `timeCalls`, and answers how to call it. */
export async function openTimedPage(browser: ReturnType<typeof openBrowser>, address: string): Promise<(count: number) => Promise<number>> {
    const page = await browser.open(address);
    while (!(await page.evaluate('!!globalThis.timeCalls').catch(() => false)));
    return count => page.evaluate<number>(`timeCalls(${count})`);
}
