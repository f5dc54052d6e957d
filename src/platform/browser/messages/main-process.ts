import { observable, runInAction } from 'mobx';
import type { MirrorContract } from '../../common/messages/contract.ts';
import { Endpoint } from '../../common/messages/endpoint.ts';
import type { Frame } from '../../common/messages/frames.ts';
import { Peer } from '../../common/messages/peer.ts';
import type { ByteStream } from '../../common/messages/stream.ts';
import { CALL_HEADER } from '../../common/start-record.ts';
import { readAtStart } from './start-record.ts';
import { windowId } from './window-address.ts';

const endpoint = new Endpoint<MainProcess>();
const mirrors = new Map<string, object>();

/** From here on only this module knows it. */
const callWord = globalThis.brivonStart?.callWord ?? '';
if (globalThis.brivonStart) globalThis.brivonStart.callWord = '';

/** What has more characters or bytes goes as the body of a request: messages are read as a whole, and have an end. */
export const LONGEST_IN_MESSAGE = 4 << 20;

/** The page's connection to the main process. Calls made before the socket is open wait for it. */
class MainProcess extends Peer<MainProcess> {
    #socket: WebSocket;
    #lastStream = 0;

    constructor(socket: WebSocket) {
        const early: Frame[] = [];
        super(endpoint, frame => {
            if (socket.readyState === WebSocket.CONNECTING) early.push(frame);
            else socket.send(frame as string);
        });
        this.#socket = socket;
        socket.binaryType = 'arraybuffer';
        socket.onopen = () => early.splice(0).forEach(frame => socket.send(frame as string));
        socket.onmessage = ({ data }) => this.receive(typeof data === 'string' ? data : new Uint8Array(data));
        socket.onclose = () => this.closed();
    }

    serve: typeof endpoint.serve = (contract, implementation) => endpoint.serve(contract, implementation);

    on<Data>(contract: { event: string; data?: Data }, listener: (data: Data) => void): () => void {
        return endpoint.on<Data>(contract, (_, data) => listener(data));
    }

    /** Gives or asks for what is too large for a message (`HttpRoutes`). */
    fetch(address: string, request: { method?: 'POST'; headers?: Record<string, string>; body?: Blob | string } = {}): Promise<Response> {
        return fetch(address, { ...request, headers: { ...request.headers, [CALL_HEADER]: callWord } });
    }

    /** A new stream; pass its `id` in a call, and the main process finds its end of it. */
    openStream(): ByteStream {
        return this.stream(++this.#lastStream);
    }

    disconnect(): void {
        this.#socket.close();
    }

    /** For good: the next connection is that of the next page. */
    get isLost(): boolean {
        return this.#socket.readyState >= WebSocket.CLOSING;
    }

    onDisconnect(listener: () => void): void {
        this.#socket.addEventListener('close', listener);
    }

    protected override changeMirror(name: string, patch: object): void {
        const state = mirrors.get(name);
        if (state) runInAction(() => Object.assign(state, patch));
        else if (globalThis.brivonStart) globalThis.brivonStart.mirrors[name] = { ...globalThis.brivonStart.mirrors[name], ...patch };
    }
}

function connect(): MainProcess {
    const address = new URL('/messages', location.origin.replace('http', 'ws'));
    address.searchParams.set('window', windowId);
    address.searchParams.set('revision', String(globalThis.brivonStart?.revision ?? 0));
    return new MainProcess(new WebSocket(address));
}

export const mainProcess = connect();

/** The page's copy of a mirror: current, readable at once, and each field observable by itself. */
export function mirror<State extends object>(contract: MirrorContract<State>): Readonly<State> {
    let state = mirrors.get(contract.mirror);
    if (!state) {
        state = observable.object(readAtStart(contract), {}, { deep: false });
        mirrors.set(contract.mirror, state);
    }
    return state as State;
}
