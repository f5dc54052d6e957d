import { makeObservable, observable, runInAction } from 'mobx';
import { makeTextReader } from '../../../base/common/text-of-bytes.ts';
import { type ObjectStatus, registerObjectVariableType } from '../../../flow/common/types/object-variable-types.ts';
import type { ByteStream } from '../../../platform/common/messages/stream.ts';
import { connectorPicture } from '../connections/connector-picture.ts';
import type { ConnectionEvent } from '../connections/connection-event-handler.ts';
import type { Intercept } from '../connections/intercept.ts';
import { mainProcess } from '../outside/main-process.ts';
import { socketsService } from './sockets-service.ts';

export const TCP_SOCKET_EVENTS: readonly ConnectionEvent[] = [
    { id: 'ready', label: 'Ready', valueType: 'null' },
    { id: 'data', label: 'Data', valueType: 'string' },
    { id: 'close', label: 'Close', valueType: 'null' },
    { id: 'end', label: 'End', valueType: 'null' },
    { id: 'error', label: 'Error', valueType: 'string' },
    { id: 'timeout', label: 'Timeout', valueType: 'null' }
];

export interface SocketAddress {
    ipAddress: string;
    port: number;
}

/** Hears what happens to a socket; the next event waits until it is done with this one. */
export interface SocketListener {
    readonly events: ReadonlySet<string>;
    hear(event: string, value: string | null): Promise<void>;
    /** Called once, after the last event. */
    onReleased(): void;
}

/** So many bytes are kept that nobody has heard yet. */
const MAX_UNHEARD = 1 << 20;

let lastId = 0;

/** A TCP connection of a flow. What comes is kept until somebody listens for it; who listens for other events only doesn't wait for that. */
export class TCPSocket {
    readonly id = lastId++;
    isConnected = false;
    private stream: ByteStream | undefined = mainProcess().openStream();
    private readonly listeners = new Set<SocketListener>();
    private interceptor: Intercept | undefined;
    private isEnding = false;
    private hasEnded = false;
    /** Nobody has heard yet that there is a connection. */
    private isNews = true;
    private readonly unheard: Uint8Array[] = [];
    private unheardLength = 0;
    private waiting: (() => void)[] = [];

    constructor(readonly constructorParams: SocketAddress) {
        makeObservable(this, { isConnected: observable });
    }

    get status(): ObjectStatus {
        const { ipAddress, port } = this.constructorParams;
        return { label: `IP address: ${ipAddress}, Port: ${port}`, image: connectorPicture, color: this.isConnected ? 'green' : 'gray' };
    }

    /** Whether anything can still be heard or said. */
    get isHeld(): boolean {
        return this.stream !== undefined;
    }

    get streamId(): number {
        return this.stream!.id;
    }

    /** How it goes is told by events. */
    async connect(): Promise<void> {
        const { ipAddress, port } = this.constructorParams;
        try {
            await mainProcess().client(socketsService).connect(ipAddress, port, this.streamId);
        } catch (error) {
            return this.release((error as Error).message);
        }
        await this.open();
    }

    /** There is a connection: events come from now on. */
    async open(): Promise<void> {
        runInAction(() => (this.isConnected = this.isHeld));
        await this.receive();
    }

    /** Nobody hears what is said to a connection that is over, or that the flow has ended. */
    async write(bytes: Uint8Array): Promise<void> {
        if (!this.isEnding) await this.stream?.write(bytes).catch(() => {});
    }

    /** What was written still goes out, however much it is; at the end of a run only what is on its way. */
    disconnect(isRunOver = false): void {
        this.isEnding = true;
        if (isRunOver) this.stream?.end();
        else void this.stream?.finish();
        this.tellChange();
    }

    listen(listener: SocketListener): () => void {
        this.listeners.add(listener);
        this.tellChange();
        return () => this.listeners.delete(listener);
    }

    intercept(take: Intercept): () => void {
        this.interceptor = take;
        this.takeUnheard(Infinity);
        this.tellChange();
        return () => (this.interceptor = undefined);
    }

    private async receive(): Promise<void> {
        const heard = this.passOn();
        let error: string | undefined;
        try {
            for await (const chunk of this.stream ?? []) {
                if (this.interceptor) this.interceptor(chunk);
                else await this.keep(chunk);
            }
        } catch (failure) {
            error = (failure as Error).message;
        }
        this.hasEnded = true;
        this.interceptor?.(undefined);
        runInAction(() => (this.isConnected = false));
        this.tellChange();
        await heard;
        if (error === undefined && !this.isEnding) await this.tell('end', null);
        await this.release(error);
    }

    /** Completes when there is room for more. */
    private async keep(chunk: Uint8Array): Promise<void> {
        this.unheard.push(chunk);
        this.unheardLength += chunk.length;
        this.tellChange();
        while (this.unheardLength > MAX_UNHEARD && !this.isEnding) {
            // Those who are there want to know of the end.
            if (this.hasListeners && !this.isAwaited('data')) this.takeUnheard(1);
            else await this.change();
        }
    }

    private takeUnheard(count: number): Uint8Array[] {
        const taken = this.unheard.splice(0, count);
        for (const { length } of taken) this.unheardLength -= length;
        this.tellChange();
        return taken;
    }

    /** Gives what has come to those who want it, until there will be no more. "ready" comes even when the flow has ended the connection already. */
    private async passOn(): Promise<void> {
        const reader = makeTextReader();
        const tell = async (text: string) => void (text && (await this.tell('data', text)));
        while (true) {
            if (this.isNews && this.isAwaited('ready')) {
                this.isNews = false;
                await this.tell('ready', null);
            } else if (this.isEnding) break;
            else if (this.isAwaited('data') && this.unheard.length > 0) await tell(reader.read(this.takeUnheard(1)[0]!));
            else if (this.hasEnded && (this.hasListeners || this.unheard.length === 0)) break;
            else await this.change();
        }
        await tell(reader.end());
    }

    private get hasListeners(): boolean {
        return [...this.listeners].some(({ events }) => events.size > 0);
    }

    private isAwaited(event: string): boolean {
        return [...this.listeners].some(({ events }) => events.has(event));
    }

    private change(): Promise<void> {
        return new Promise(resolve => this.waiting.push(resolve));
    }

    private tellChange(): void {
        for (const wake of this.waiting.splice(0)) wake();
    }

    private async tell(event: string, value: string | null): Promise<void> {
        await Promise.all([...this.listeners].map(listener => listener.events.has(event) && listener.hear(event, value)));
    }

    /** "close" is the last event, whatever has led to it. */
    private async release(error?: string): Promise<void> {
        this.stream?.end();
        this.stream = undefined;
        runInAction(() => (this.isConnected = false));
        if (error !== undefined) await this.tell('error', error);
        await this.tell('close', null);
        for (const listener of this.listeners) listener.onReleased();
        this.listeners.clear();
    }
}

registerObjectVariableType('TCPSocket', {
    editConstructorParams: async () => undefined,
    createValue: constructorParams => ({ constructorParams, status: {} }),
    destroyValue: value => value instanceof TCPSocket && value.disconnect(),
    valueFieldDescriptions: [
        { name: 'ipAddress', valueType: 'string', getFieldValue: ({ constructorParams }) => constructorParams?.ipAddress },
        { name: 'port', valueType: 'integer', getFieldValue: ({ constructorParams }) => constructorParams?.port },
        { name: 'isConnected', valueType: 'boolean', getFieldValue: ({ isConnected }) => isConnected ?? false },
        { name: 'id', valueType: 'integer', getFieldValue: ({ id }) => id }
    ]
});
