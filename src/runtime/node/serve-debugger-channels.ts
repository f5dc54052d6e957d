import type { Pages } from '../../platform/node/messages/pages.ts';
import { debuggerChannelService } from '../common/remote/debugger-channel-service.ts';
import { openTcpChannel } from './tcp-channel.ts';

const DEBUGGER_TCP_PORT = 3333;

/** Connects pages to the debuggers of instruments. A connection ends with its page. */
export function serveDebuggerChannels(pages: Pages, port = DEBUGGER_TCP_PORT): void {
    pages.serve(debuggerChannelService, {
        open: async (page, address, streamId) => {
            const stream = page.stream(streamId);
            const write = (text: string) => stream.write(Buffer.from(text, 'latin1')).catch(() => {});
            const channel = await openTcpChannel(address, port, write, error => stream.end(error));
            const release = page.own(() => channel.close());
            void (async () => {
                try {
                    for await (const chunk of stream) channel.send(Buffer.from(chunk).toString('latin1'));
                } catch {
                    // The page has told why it ends, and nobody here needs to know.
                } finally {
                    release();
                    channel.close();
                }
            })();
        }
    });
}
