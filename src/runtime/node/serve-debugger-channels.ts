import type { WebSimulators } from '../../instrument/node/transports/web-simulator/web-simulators.ts';
import type { ByteStream } from '../../platform/common/messages/stream.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { debuggerChannelService } from '../common/remote/debugger-channel-service.ts';
import { openTcpChannel } from './tcp-channel.ts';

const DEBUGGER_TCP_PORT = 3333;

/** Connects pages to the debuggers of instruments and of their simulators. A connection ends with its page. */
export function serveDebuggerChannels(pages: Pages, simulators: WebSimulators): void {
    pages.serve(debuggerChannelService, {
        open: async (page, place, streamId) => {
            const stream = page.stream(streamId);
            if ('simulator' in place) {
                const simulator = await simulators.openDebugger(place.simulator);
                void passOn(stream, simulator);
                void passOn(simulator, stream);
                return;
            }
            const write = (text: string) => stream.write(Buffer.from(text, 'latin1')).catch(() => {});
            const channel = await openTcpChannel(place.address, DEBUGGER_TCP_PORT, write, error => stream.end(error));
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

/** Until one of them ends, and the other with it. */
async function passOn(from: ByteStream, to: ByteStream): Promise<void> {
    try {
        for await (const chunk of from) await to.write(chunk);
    } catch {
        // Its page has gone.
    }
    to.end();
}
