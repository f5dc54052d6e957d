import { messageOf } from '../../../../base/common/error-message.ts';
import type { ByteStream } from '../../../../platform/common/messages/stream.ts';
import { ConnectionErrorCode } from '../../../common/connection-state.ts';
import type { Transport, TransportHost } from '../../connection/transport.ts';
import { Pausable } from '../pausable.ts';
import type { WebSimulators } from './web-simulators.ts';

/** A page that has not started after so many milliseconds never will. */
const START_TIME = 30_000;

/** A page that behaves like an instrument, in a window of the application. */
export class WebSimulatorInterface extends Pausable implements Transport {
    #host: TransportHost;
    #simulators: WebSimulators;
    #close: (() => void) | undefined;
    #timer: NodeJS.Timeout | undefined;
    #stream: ByteStream | undefined;

    constructor(host: TransportHost, simulators: WebSimulators) {
        super();
        this.#host = host;
        this.#simulators = simulators;
    }

    connect(): void {
        const { id } = this.#host.connectionParameters.webSimulatorParameters;
        this.#timer = setTimeout(() => this.#fail('The simulator does not start.'), START_TIME);
        this.#close = this.#simulators.open(id, {
            attached: stream => void this.#listen(stream),
            replaced: () => this.#fail('Another instrument is connected to this simulator.')
        });
    }

    write(bytes: Uint8Array): void {
        // Whoever has closed it has told so.
        this.#stream?.write(bytes).catch(() => {});
    }

    disconnect(): void {
        const close = this.#close;
        if (!close) return;
        this.#close = undefined;
        clearTimeout(this.#timer);
        this.resume();
        this.#stream?.end();
        close();
        this.#host.disconnected();
    }

    async #listen(stream: ByteStream): Promise<void> {
        // A page that starts once more has forgotten all that was said.
        if (this.#stream) return this.#fail('The simulator has started anew.');
        this.#stream = stream;
        clearTimeout(this.#timer);
        this.#host.connected();
        try {
            for await (const bytes of stream) {
                this.#host.onData(bytes);
                await this.paused;
            }
            this.#fail('The simulator was closed.');
        } catch (error) {
            // The page was stopped, or the window has gone and the simulator with it.
            this.#fail(messageOf(error));
        }
    }

    #fail(error: string): void {
        if (!this.#close) return;
        this.#host.setError(ConnectionErrorCode.NONE, error);
        this.disconnect();
    }
}
