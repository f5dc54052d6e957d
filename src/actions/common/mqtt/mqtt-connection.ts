/*
 * Holds a connection to an MQTT broker as an object for flows, and registers it as a variable type
 * that users can set up. Requests go out through mqttService, and what happens comes back as lines
 * of JSON on a stream. connect() opens that stream, receive() reads it, and hear() updates the
 * state and tells the listeners, one report after the other. Requests wait until the opening has
 * settled and are dropped if it failed. The current stream also tells connections apart: what
 * arrives late from an earlier one is checked against it before it may change anything.
 */
import { makeObservable, observable, runInAction } from 'mobx';
import { validators } from '../../../base/common/validators.ts';
import { type ObjectStatus, registerObjectVariableType } from '../../../flow/common/types/object-variable-types.ts';
import { registerSystemStructure } from '../../../flow/common/types/system-structures.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import { FlowStream } from '../../../pages/common/running/flow-stream.ts';
import { passwordsService } from '../../../platform/common/passwords/passwords-service.ts';
import type { ServiceClient } from '../../../platform/common/messages/contract.ts';
import type { ByteStream } from '../../../platform/common/messages/stream.ts';
import { askForConnection } from '../connections/ask-for-connection.ts';
import type { ConnectionEvent } from '../connections/connection-event-handler.ts';
import { mainProcess } from '../outside/main-process.ts';
import { readLines } from '../processes/read-lines.ts';
import { type Broker, type MqttReport, mqttService } from './mqtt-service.ts';

/**
 * The message event below names its value type after this structure, and its fields match the
 * object that a report of a message carries.
 */
const MQTT_MESSAGE_STRUCT_NAME = '$MQTTMessage';

registerSystemStructure({
    name: MQTT_MESSAGE_STRUCT_NAME,
    fields: [
        { name: 'topic', type: 'string' },
        { name: 'payload', type: 'string' }
    ]
});

/** Built projects know each event by its place here. */
export const MQTT_EVENTS: readonly ConnectionEvent[] = [
    { id: 'connect', label: 'Connect', valueType: 'null' },
    { id: 'reconnect', label: 'Reconnect', valueType: 'null' },
    { id: 'close', label: 'Close', valueType: 'null' },
    { id: 'disconnect', label: 'Disconnect', valueType: 'null' },
    { id: 'offline', label: 'Offline', valueType: 'null' },
    { id: 'end', label: 'End', valueType: 'null' },
    { id: 'error', label: 'Error', valueType: 'string' },
    { id: 'message', label: 'Message', valueType: `struct:${MQTT_MESSAGE_STRUCT_NAME}` }
];

/**
 * The next report is told only when the promises of all listeners have settled. A listener that
 * waits for a later report of the same connection would therefore never finish.
 */
export type MqttListener = (...report: MqttReport) => Promise<void>;

const PICTURE =
    '<svg viewBox="0 0 24 24" fill="none" stroke="#808080" stroke-width="2.5" stroke-linecap="round"><path d="M4 20h.01M4 13a7 7 0 0 1 7 7M4 5a15 15 0 0 1 15 15"/></svg>';

/**
 * Counts the connection objects, so the first gets id 1. A stream has an id of its own, and that
 * is the one the service is given.
 */
let lastId = 0;

/** Projects keep how to reach a broker, but not the password. */
export type BrokerAddress = Omit<Broker, 'password'>;

/**
 * Passwords are kept and found under this text. It includes the user name, so two users of one
 * broker have separate entries, and a change to its form would no longer match what was kept
 * before.
 */
const nameOf = ({ protocol, host, port, userName }: BrokerAddress) => `${protocol}://${userName}@${host}:${port}`;
const passwords = () => mainProcess().client(passwordsService);

/** A connection to a broker, as flows hold it. It can be connected again and again. */
export class MQTTConnection {
    readonly id = ++lastId;
    isConnected = false;
    /**
     * Stays after a close, so the reason can still be seen, until the next connect event clears
     * it.
     */
    error: string | undefined = undefined;
    /**
     * Set from connect() until disconnect(), an end report or the end of the stream itself. Its
     * presence decides whether connect() starts anything and whether requests are sent.
     */
    private stream: ByteStream | undefined;
    /** Answers whether there is anybody to ask. */
    private opened: Promise<boolean> = Promise.resolve(false);
    private readonly listeners = new Map<string, MqttListener>();
    /**
     * The tail of the queue of reports: each new one is chained behind it and then takes its
     * place.
     */
    private lastTold: Promise<unknown> = Promise.resolve();

    /** Without a password the one is used that the user has entered for this broker. */
    constructor(
        readonly constructorParams: BrokerAddress,
        readonly password?: string
    ) {
        makeObservable(this, { isConnected: observable, error: observable });
    }

    get status(): ObjectStatus {
        const { protocol, host, port } = this.constructorParams;
        // An error outweighs being connected: if one is reported while the connection stands, the
        // color is red until the next connect event.
        const color = this.error ? 'red' : this.isConnected ? 'green' : 'gray';
        return { label: `${protocol}://${host}:${port}`, image: PICTURE, color, error: this.error };
    }

    /** Starts to connect; events tell how it goes. */
    connect(): void {
        // While there is a stream, open or still opening, another call does nothing.
        if (this.stream) return;
        const stream = (this.stream = mainProcess().openStream());
        // Both fields are set before connect() returns, so a subscribe or publish right after it
        // finds the stream and waits for this promise.
        this.opened = this.open(stream);
        void this.receive(stream);
    }

    private async open(stream: ByteStream): Promise<boolean> {
        try {
            // Only null or undefined moves on to the next source: first the password given to the
            // constructor, then the one kept for this broker, then an empty one.
            const password = this.password ?? (await passwords().find(nameOf(this.constructorParams))) ?? '';
            await mainProcess().client(mqttService).connect({ ...this.constructorParams, password }, stream.id);
            return true;
        } catch (error) {
            // The failure becomes an error event, and false makes the waiting requests drop out
            // without an error of their own.
            await this.hear(['error', (error as Error).message], stream);
            stream.end();
            return false;
        }
    }

    /** Completes when the broker has accepted the connection. */
    tryOut(): Promise<void> {
        return new Promise((resolve, reject) => {
            // The listener is in place before connect() is called. The first of these events
            // settles the promise and later ones have no effect, so a close after a successful try
            // does no harm. The connection stays open; ending it is up to the caller.
            this.listen('', async (event, data) => {
                if (event === 'connect') resolve();
                else if (event === 'error') reject(new Error(data as string));
                else if (event === 'close') reject(new Error('The broker has closed the connection'));
            });
            this.connect();
        });
    }

    /** What was asked for before still goes out, and events tell of the end. */
    disconnect(): void {
        // This has to come before the stream is cleared, since ask() takes the current one.
        // Clearing it at once, without waiting for the broker, lets connect() start afresh right
        // away.
        this.ask((service, id) => service.disconnect(id));
        this.stream = undefined;
        runInAction(() => (this.isConnected = false));
    }

    subscribe(topic: string): void {
        this.ask((service, id) => service.subscribe(id, topic));
    }

    unsubscribe(topic: string): void {
        this.ask((service, id) => service.unsubscribe(id, topic));
    }

    publish(topic: string, payload: string): void {
        this.ask((service, id) => service.publish(id, topic, payload));
    }

    /** Nothing happens without a connection. One that is only beginning is waited for. */
    private ask(request: (service: ServiceClient<typeof mqttService>, streamId: number) => Promise<void>): void {
        // Both are captured now, so the request stays with this connection even if another is
        // started before the opening settles. After connect, publish and disconnect in a row, the
        // last two wait on the same promise and are sent in that order.
        const { stream, opened } = this;
        if (!stream) return;
        const asked = opened.then(isOpen => (isOpen ? request(mainProcess().client(mqttService), stream.id) : undefined));
        asked.catch((error: Error) => this.hear(['error', error.message], stream));
    }

    /** Each listener has a key, under which a new one takes its place. */
    listen(key: string, listener: MqttListener): () => void {
        this.listeners.set(key, listener);
        return () => {
            // If the key has been given to a newer listener meanwhile, the old one's stop function
            // must not remove it.
            if (this.listeners.get(key) === listener) this.listeners.delete(key);
        };
    }

    private async receive(stream: ByteStream): Promise<void> {
        await readLines(new FlowStream(stream), line => this.hear(JSON.parse(line), stream));
        // A new connection may have been started before this stream ended; its stream and state
        // must stay as they are.
        if (this.stream !== stream) return;
        this.stream = undefined;
        runInAction(() => (this.isConnected = false));
    }

    /** What is told of a connection that is over doesn't change the state of the next. */
    private async hear(report: MqttReport, stream: ByteStream): Promise<void> {
        const [event, data] = report;
        // Without a current stream the report still counts: after disconnect() the field is
        // already empty when the close arrives.
        if (!this.stream || this.stream === stream) this.note(event, data);
        // A listener may connect again at once.
        if (event === 'end' && this.stream === stream) this.stream = undefined;
        // The flow takes one after the other: what follows at once would take the place of what it hasn't looked at yet.
        const told = this.lastTold.then(() => Promise.all([...this.listeners.values()].map(listener => listener(...report))));
        // A failing listener must not block the reports after it, so the queue goes on from a
        // promise that can't reject. The caller still sees the failure through told.
        this.lastTold = told.catch(() => undefined);
        await told;
    }

    private note(event: string, data: MqttReport[1]): void {
        runInAction(() => {
            if (event === 'connect') [this.isConnected, this.error] = [true, undefined];
            else if (event === 'close' || event === 'end') this.isConnected = false;
            else if (event === 'error') this.error = data as string;
        });
    }
}

const DEFAULTS: Broker = { protocol: 'mqtt', host: '', port: 1883, userName: '', password: '' };
const PROTOCOLS = ['mqtt', 'mqtts', 'ws', 'wss', 'tcp', 'ssl', 'wx', 'wxs'];

registerObjectVariableType('MQTTConnection', {
    editConstructorParams: async (variable, params) => {
        const broker = await askForConnection(variable as Variable, {
            fields: [
                { name: 'protocol', type: 'enum', enumItems: PROTOCOLS.map(id => ({ id, label: id })), validators: [validators.required] },
                { name: 'host', type: 'string', validators: [validators.required] },
                { name: 'port', type: 'number', validators: [validators.required] },
                { name: 'userName', type: 'string' },
                { name: 'password', type: 'password' }
            ],
            values: { ...DEFAULTS, ...(params as Partial<Broker> | undefined) },
            // The form may give the port as text, and the optional fields may be missing; the
            // result has all five in the types of Broker.
            read: ({ protocol, host, port, userName, password }): Broker => ({ protocol, host, port: Number(port), userName: userName ?? '', password: password ?? '' }),
            tryOut: async ({ password, ...address }) => {
                const connection = new MQTTConnection(address, password);
                try {
                    await connection.tryOut();
                } finally {
                    // Runs after a failed try too, so that no test connection is left behind.
                    connection.disconnect();
                }
            }
        });
        if (!broker) return undefined;
        // What is returned becomes the variable's parameters, so the password is split off here
        // and goes to the password service. That is awaited, so a connection made from the new
        // parameters can find it.
        const { password, ...address } = broker;
        await passwords().keep(nameOf(address), password);
        return address;
    },
    createValue: ({ protocol, host, port, userName, password }, isRuntime) => {
        if (!host) return undefined;
        // The user name gets the same fallback as in the dialog. Otherwise nameOf would build a
        // different name and the kept password wouldn't be found.
        const address = { protocol, host, port, userName: userName ?? '' };
        const connection = new MQTTConnection(address, password);
        // Older files have it among the parameters.
        if (password) passwords().keep(nameOf(address), password).catch(() => {});
        // Outside a run the object is made but not connected.
        if (isRuntime) connection.connect();
        return connection;
    },
    destroyValue: value => value instanceof MQTTConnection && value.disconnect(),
    getValue: value => value ?? null,
    valueFieldDescriptions: [
        ...(['protocol', 'host', 'port', 'userName'] as const).map(name => ({
            name,
            valueType: name === 'port' ? 'integer' : 'string',
            getFieldValue: ({ constructorParams }: MQTTConnection) => constructorParams[name]
        })),
        { name: 'password', valueType: 'string', getFieldValue: ({ password }) => password ?? '' },
        { name: 'isConnected', valueType: 'boolean', getFieldValue: ({ isConnected }) => isConnected },
        { name: 'id', valueType: 'integer', getFieldValue: ({ id }) => id }
    ]
});
