import { makeObservable, observable, runInAction } from 'mobx';
import { type ObjectStatus, registerObjectVariableType } from '../../../flow/common/types/object-variable-types.ts';
import type { ByteStream } from '../../../platform/common/messages/stream.ts';
import { connectorPicture } from '../connections/connector-picture.ts';
import type { ConnectionEvent } from '../connections/connection-event-handler.ts';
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

let lastId = 0;

/** A TCP connection of a flow. What comes is kept until somebody listens for it. */
export class TCPSocket {
    readonly id = lastId++;
    isConnected = false;
    private stream: ByteStream | undefined = mainProcess().openStream();
    private readonly listeners = new Set<SocketListener>();
    private interceptor: ((chunk: Uint8Array) => void) | undefined;
    private isEnding = false;
    private wake: () => void = () => {};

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
        await this.tell('ready', null);
        await this.receive();
    }

    /** Nobody hears what is said to a connection that is over. */
    async write(bytes: Uint8Array): Promise<void> {
        await this.stream?.write(bytes).catch(() => {});
    }

    /** What was written still goes out. */
    disconnect(): void {
        this.isEnding = true;
        void this.stream?.finish();
        this.wake();
    }

    listen(listener: SocketListener): () => void {
        this.listeners.add(listener);
        this.wake();
        return () => this.listeners.delete(listener);
    }

    /** Takes what comes away from everybody else until the answer is called. What nobody has heard yet is dropped. */
    intercept(take: (chunk: Uint8Array) => void): () => void {
        this.interceptor = take;
        this.wake();
        return () => (this.interceptor = undefined);
    }

    private async receive(): Promise<void> {
        const decoder = new TextDecoder();
        const tell = async (text: string) => void (text && (await this.tell('data', text)));
        try {
            for await (const chunk of this.stream ?? []) {
                if (this.interceptor) this.interceptor(chunk);
                else if (await this.waitForReader()) await tell(decoder.decode(chunk, { stream: true }));
            }
            await tell(decoder.decode());
            if (!this.isEnding) await this.tell('end', null);
            await this.release();
        } catch (error) {
            await this.release((error as Error).message);
        }
    }

    /** Answers false when something else has begun meanwhile. */
    private async waitForReader(): Promise<boolean> {
        const hasReader = () => [...this.listeners].some(({ events }) => events.has('data'));
        while (!hasReader()) {
            if (this.isEnding || this.interceptor) return false;
            await new Promise<void>(resolve => (this.wake = resolve));
        }
        return true;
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
