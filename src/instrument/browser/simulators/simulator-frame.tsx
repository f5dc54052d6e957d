/*
 * Shows a simulator's page and carries bytes between it and the main process. Once the page says
 * that it has loaded, a stream is opened and attached for the instrument; a second one is opened
 * whenever the main process announces a debugger for this simulator. What arrives on a stream
 * becomes a message to the page, and what the page writes goes into the matching stream, as long
 * as the unread bytes stay below a limit.
 */
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { MOST_AHEAD } from '../../../platform/common/foreign-pages.ts';
import type { ByteStream } from '../../../platform/common/messages/stream.ts';
import { type Conversation, ForeignPage } from '../../../ui/browser/foreign-page/foreign-page.tsx';
import { webSimulatorDebuggerEvent, webSimulatorsService } from '../../common/web-simulators-service.ts';

const service = mainProcess.client(webSimulatorsService);

/** Passes on what a simulator and those who speak with it say. The messages are those that extensions are written for. */
function connectSimulator(id: string, tellPage: (message: object) => void): Conversation {
    let instrument: ByteStream | undefined;
    let flowDebugger: ByteStream | undefined;
    // The `data` key is left out altogether when there are no bytes, as for the debugger's
    // connecting and disconnecting.
    const tell = (msgId: string, data?: Uint8Array) => tellPage({ msgId: `web-simulator-connection-${msgId}`, ...(data && { data }) });
    const passOn = async (stream: ByteStream, msgId: string) => {
        try {
            for await (const bytes of stream) tell(msgId, bytes);
        } catch {
            // The main process tells who needs to know.
        }
    };
    const start = () => {
        instrument = mainProcess.openStream();
        // Reading begins before the stream is attached, and isn't awaited because it lasts as long
        // as the stream.
        void passOn(instrument, 'scpi-write');
        service.attach(id, instrument.id).catch(console.error);
    };
    const startDebugger = async () => {
        // There is one debugger at a time: a new one ends the stream of the one before.
        flowDebugger?.end();
        const stream = (flowDebugger = mainProcess.openStream());
        tell('debugger-client-connected');
        service.attachDebugger(id, stream.id).catch(console.error);
        await passOn(stream, 'debugger-write');
        // If a newer debugger has taken over, the variable holds its stream. Clearing it or
        // telling the page of a disconnection would then cut off the newer one.
        if (flowDebugger !== stream) return;
        flowDebugger = undefined;
        tell('debugger-client-disconnected');
    };
    const stopHearing = mainProcess.on(webSimulatorDebuggerEvent, wanted => wanted === id && void startDebugger());
    return {
        hear({ msgId, simulatorID, scpiOutputBuffer, debuggerOutputBuffer }) {
            // Messages that name another simulator are ignored.
            if (simulatorID !== id) return;
            if (msgId === 'web-simulator-loaded') start();
            else if (msgId === 'web-simulator-write-scpi-buffer') write(instrument, scpiOutputBuffer);
            else if (msgId === 'web-simulator-write-debugger-buffer') write(flowDebugger, debuggerOutputBuffer);
        },
        end(reason) {
            stopHearing();
            instrument?.end(reason);
            flowDebugger?.end(reason);
        }
    };
}

/** How many bytes each simulator is ahead of whoever listens to it. */
const ahead = new WeakMap<ByteStream, number>();

/** One that never ends is cut off. */
function write(stream: ByteStream | undefined, bytes: unknown): void {
    if (!stream || !(bytes instanceof Uint8Array)) return;
    const before = ahead.get(stream) ?? 0;
    // Counts the new bytes before they are written, so a stream that is at the limit exactly still
    // passes and one byte more ends it.
    if (before + bytes.length > MOST_AHEAD) return stream.end('The simulator says more than anybody reads');
    ahead.set(stream, before + bytes.length);
    // The count falls again when a write completes: 100 bytes on an idle stream raise it to 100,
    // and back to 0 afterwards. It is read afresh there, since other writes may have changed it
    // meanwhile. After a failed write it stays as it is.
    stream.write(bytes).then(
        () => void ahead.set(stream, ahead.get(stream)! - bytes.length),
        () => {}
    );
}

/**
 * The id travels in the query of the address, encoded so that characters such as & or # can't
 * break it up.
 */
export const SimulatorFrame = ({ id, address, title }: { id: string; address: string; title: string }) => (
    <ForeignPage title={title} address={`${address}?id=${encodeURIComponent(id)}`} converse={tell => connectSimulator(id, tell)} />
);
