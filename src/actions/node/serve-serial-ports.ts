import { loadSerialPort } from '../../instrument/node/transports/serial-port-library.ts';
import { SerialInterface } from '../../instrument/node/transports/serial-interface.ts';
import type { ByteStream } from '../../platform/common/messages/stream.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { type SerialParameters, serialService } from '../common/serial/serial-service.ts';

export function serveSerialPorts(pages: Pages): void {
    pages.serve(serialService, {
        list: async () => {
            const ports = await loadSerialPort().list();
            return ports.map(({ path, manufacturer, serialNumber, productId }) => ({ path, manufacturer, serialNumber, productId }));
        },
        open: (page, parameters, streamId) => openPort(parameters, page.stream(streamId))
    });
}

/** The same way to a port that instruments have: it writes in pieces that slow devices can take. */
function openPort(serialParameters: SerialParameters, stream: ByteStream): Promise<void> {
    return new Promise((resolve, reject) => {
        let error = 'disconnected';
        const port = new SerialInterface({
            connectionParameters: { serialParameters } as never,
            connected: resolve,
            setError: (_, text) => (error = text),
            onData: bytes => {
                port.pause();
                const resume = () => port.resume();
                void stream.write(bytes.slice()).then(resume, resume);
            },
            disconnected: () => {
                // Once the port was open, only the stream can tell.
                reject(new Error(error));
                stream.end(error);
            }
        });
        port.connect();
        void passOn(stream, port);
    });
}

async function passOn(stream: ByteStream, port: SerialInterface): Promise<void> {
    try {
        // A slow line must not keep a run from ending.
        for await (const chunk of stream) await Promise.race([port.write(chunk), stream.closed]);
    } catch {
        // The page has gone.
    }
    port.disconnect();
}
