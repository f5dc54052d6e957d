import type { ByteStream } from '../../../../platform/common/messages/stream.ts';
import type { PageConnection, Pages } from '../../../../platform/node/messages/pages.ts';
import { webSimulatorDebuggerEvent, webSimulatorsMirror, webSimulatorsService } from '../../../common/web-simulators-service.ts';

/** Who wants to speak with a simulator. */
interface Listener {
    /** It has started, and speaks through this stream. */
    attached(stream: ByteStream): void;
    /** It will not start any more: another one has its id now. */
    replaced(): void;
}

interface Simulator extends Listener {
    page?: PageConnection | undefined;
    /** The page is not asked any more when it goes. */
    forgetPage?: () => void;
    /** Whoever waits for the way to its debugger; nothing comes when there will be none. */
    onDebugger?: ((stream: ByteStream | undefined) => void) | undefined;
}

/** The pages that behave like instruments. Each is shown by one window, which passes on what is said. */
export class WebSimulators {
    readonly #simulators = new Map<string, Simulator>();
    readonly #publish: () => void;

    constructor(pages: Pages) {
        const mirror = pages.mirror(webSimulatorsMirror);
        this.#publish = () => mirror.change({ simulators: [...this.#simulators].map(([id, { page }]) => ({ id, isShown: page !== undefined })) });
        pages.serve(webSimulatorsService, {
            show: (page, id) => this.#show(page, id),
            attach: (page, id, streamId) => this.#find(page, id).attached(page.stream(streamId)),
            attachDebugger: (page, id, streamId) => {
                const simulator = this.#find(page, id);
                const stream = page.stream(streamId);
                if (simulator.onDebugger) simulator.onDebugger(stream);
                else stream.end();
                simulator.onDebugger = undefined;
            }
        });
    }

    /** Lets a window show the simulator, until the answer is called. */
    open(id: string, listener: Listener): () => void {
        this.#simulators.get(id)?.replaced();
        const simulator: Simulator = { ...listener };
        this.#simulators.set(id, simulator);
        this.#publish();
        return () => {
            if (this.#simulators.get(id) !== simulator) return;
            this.#simulators.delete(id);
            simulator.forgetPage?.();
            simulator.onDebugger?.(undefined);
            this.#publish();
        };
    }

    /** A simulator has one debugger: the one before is cut off. */
    openDebugger(id: string): Promise<ByteStream> {
        return new Promise((resolve, reject) => {
            const answer = (stream: ByteStream | undefined) => (stream ? resolve(stream) : reject(new Error('The simulator of this instrument is not open')));
            const simulator = this.#simulators.get(id);
            const { page } = simulator ?? {};
            if (!simulator || !page) return answer(undefined);
            simulator.onDebugger = answer;
            page.emit(webSimulatorDebuggerEvent, id);
        });
    }

    #show(page: PageConnection, id: string): boolean {
        const simulator = this.#simulators.get(id);
        if (!simulator || simulator.page) return false;
        simulator.page = page;
        simulator.forgetPage = page.own(() => {
            simulator.page = undefined;
            simulator.onDebugger?.(undefined);
            this.#publish();
        });
        this.#publish();
        return true;
    }

    #find(page: PageConnection, id: string): Simulator {
        const simulator = this.#simulators.get(id);
        if (simulator?.page !== page) throw new Error('This simulator is not shown here');
        return simulator;
    }
}
