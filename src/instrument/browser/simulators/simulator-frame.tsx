import { useEffect, useRef } from 'react';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import type { ByteStream } from '../../../platform/common/messages/stream.ts';
import { webSimulatorDebuggerEvent, webSimulatorsService } from '../../common/web-simulators-service.ts';
import './simulator-frame.css';

const service = mainProcess.client(webSimulatorsService);

/** What a simulator says. The messages are those that extensions are written for. */
interface SimulatorMessage {
    msgId?: unknown;
    simulatorID?: unknown;
    scpiOutputBuffer?: unknown;
    debuggerOutputBuffer?: unknown;
}

/** Passes on what a simulator and those who speak with it say, until the answer is called. */
function connectSimulator(id: string, frame: HTMLIFrameElement): () => void {
    let instrument: ByteStream | undefined;
    let flowDebugger: ByteStream | undefined;
    const tell = (msgId: string, data?: Uint8Array) => frame.contentWindow?.postMessage({ msgId: `web-simulator-connection-${msgId}`, ...(data && { data }) }, '*');
    const passOn = async (stream: ByteStream, msgId: string) => {
        try {
            for await (const bytes of stream) tell(msgId, bytes);
        } catch {
            // The main process tells who needs to know.
        }
    };
    const start = () => {
        instrument = mainProcess.openStream();
        void passOn(instrument, 'scpi-write');
        service.attach(id, instrument.id).catch(console.error);
    };
    const startDebugger = async () => {
        flowDebugger?.end();
        const stream = (flowDebugger = mainProcess.openStream());
        tell('debugger-client-connected');
        service.attachDebugger(id, stream.id).catch(console.error);
        await passOn(stream, 'debugger-write');
        if (flowDebugger !== stream) return;
        flowDebugger = undefined;
        tell('debugger-client-disconnected');
    };
    const hear = ({ source, data }: MessageEvent<SimulatorMessage | null>) => {
        // Others may send messages to this window too.
        if (source !== frame.contentWindow || data?.simulatorID !== id) return;
        if (data.msgId === 'web-simulator-loaded') start();
        else if (data.msgId === 'web-simulator-write-scpi-buffer') write(instrument, data.scpiOutputBuffer);
        else if (data.msgId === 'web-simulator-write-debugger-buffer') write(flowDebugger, data.debuggerOutputBuffer);
    };
    addEventListener('message', hear);
    const stopHearing = mainProcess.on(webSimulatorDebuggerEvent, wanted => wanted === id && void startDebugger());
    return () => {
        removeEventListener('message', hear);
        stopHearing();
        instrument?.end();
        flowDebugger?.end();
    };
}

/** How many bytes a simulator may be ahead of whoever listens to it. */
const MOST_AHEAD = 64 << 20;
const ahead = new WeakMap<ByteStream, number>();

/** Bytes come in whatever form the simulator has them. One that never ends is cut off. */
function write(stream: ByteStream | undefined, buffer: unknown): void {
    if (!stream || !(ArrayBuffer.isView(buffer) || buffer instanceof ArrayBuffer || Array.isArray(buffer))) return;
    const length = Array.isArray(buffer) ? buffer.length : buffer.byteLength;
    const before = ahead.get(stream) ?? 0;
    if (before + length > MOST_AHEAD) return stream.end('The simulator says more than anybody reads');
    ahead.set(stream, before + length);
    const bytes = ArrayBuffer.isView(buffer) ? new Uint8Array(buffer.buffer, buffer.byteOffset, length) : new Uint8Array(buffer);
    stream.write(bytes).then(
        () => void ahead.set(stream, ahead.get(stream)! - length),
        () => {}
    );
}

/** The page of a simulator. Others have written it: it comes from an origin of its own and can reach nothing of the application. */
export function SimulatorFrame({ id, address, title }: { id: string; address: string; title: string }) {
    const frame = useRef<HTMLIFrameElement>(null);
    useEffect(() => connectSimulator(id, frame.current!), [id]);
    return <iframe ref={frame} className="simulator-frame" title={title} src={`${address}?id=${encodeURIComponent(id)}`} sandbox="allow-scripts allow-forms allow-modals" />;
}
