/*
 * Gives running projects access to an instrument. The user chooses and connects one, and the
 * object that comes back wraps its connection for queries, commands and uploads. The debugger is
 * reached apart from that, by an address and over a stream of the main process.
 */
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { selectInstrument } from '../../../instrument/browser/select-instrument.tsx';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { debuggerChannelService } from '../../common/remote/debugger-channel-service.ts';
import { type InstrumentAccess, provideInstrumentAccess, type TargetInstrument } from '../../common/remote/instrument-access.ts';

const service = mainProcess.client(debuggerChannelService);

const access: InstrumentAccess = {
    async chooseInstrument() {
        const instrument = await selectInstrument({ connect: true });
        // Without a choice the result is empty, and there is nothing to wrap.
        return instrument && accessInstrument(instrument);
    },

    async openDebugger(address, onText, onClose) {
        const stream = mainProcess.openStream();
        void (async () => {
            try {
                // One byte is one character, here and in send. Text to send must stay below code
                // 256, because a Uint8Array keeps the low eight bits: "€" (8364) would go out as
                // 172.
                for await (const chunk of stream) onText(String.fromCharCode(...chunk));
                onClose();
            } catch (error) {
                onClose((error as Error).message);
            }
        })();
        await service.open(address, stream.id);
        return {
            send: text => void stream.write(Uint8Array.from(text, character => character.charCodeAt(0))).catch(() => {}),
            close: () => stream.end()
        };
    }
};

function accessInstrument(instrument: InstrumentObject): TargetInstrument {
    const { connection } = instrument;
    return {
        // Getters, so that the caller reads the state of the moment and not that of the time of
        // the choice.
        get isConnected() {
            return connection.isConnected;
        },
        get debuggerAddress() {
            const { lastConnection } = instrument;
            // Other kinds of connection have no address to give.
            return lastConnection?.type === 'ethernet' ? lastConnection.ethernetParameters.address : undefined;
        },
        connect: () => void connection.connect().catch(() => {}),
        async talk(say) {
            // Stands before the try: if it fails, nothing is held and nothing may be released.
            // Afterwards the connection is released even when say() throws, so say() must not keep
            // these functions for later use.
            await connection.acquire(false);
            try {
                return await say({
                    query: line => connection.query(line),
                    command: line => connection.command(line),
                    upload: ({ name, folder, data }) =>
                        new Promise((resolve, reject) => {
                            const instructions = instrument.defaultFileUploadInstructions;
                            // Thrown inside the executor, this rejects the promise, just like a
                            // failed upload.
                            if (!instructions) throw new Error('This instrument takes no files');
                            const upload = { ...instructions, sourceData: data, destinationFileName: name, destinationFolderPath: folder };
                            connection.upload(upload, resolve, error => reject(new Error(error)));
                        })
                });
            } finally {
                connection.release();
            }
        }
    };
}

provideInstrumentAccess(access);
