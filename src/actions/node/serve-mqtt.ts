import type { IPublishPacket, MqttClient } from 'mqtt';
import { delay } from '../../base/common/delay.ts';
import { formatBytes } from '../../base/common/sizes.ts';
import type { ByteStream } from '../../platform/common/messages/stream.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { type Broker, type MqttReport, mqttService } from '../common/mqtt/mqtt-service.ts';
import { describeNetworkError } from './describe-network-error.ts';
import { GatheredWrites } from './gathered-writes.ts';

/** How long the last messages may take to reach the broker, in milliseconds. */
const FLUSH_TIME = 2000;
const LONGEST_MESSAGE = 64 << 20;
const EVENTS = ['connect', 'reconnect', 'close', 'disconnect', 'offline'] as const;
/** What each name stands for. */
const PROTOCOLS = new Map(
    Object.entries({ mqtt: 'mqtt', tcp: 'mqtt', mqtts: 'mqtts', ssl: 'mqtts', tls: 'mqtts', ws: 'ws', wx: 'ws', wss: 'wss', wxs: 'wss' } as const)
);
const TOPIC_NAME = /^[^+#]+$/;
/** "+" stands for one level, and "#" at the end for all that follow. */
const TOPIC_FILTER = /^(?!$)(?:(?:\+|[^+#/]*)\/)*(?:\+|#|[^+#/]*)$/;

/** Brokers answer a wrong topic by closing the connection, again and again when it's subscribed to. */
function checkTopic(topic: string, pattern: RegExp): void {
    if (!pattern.test(topic)) throw new Error(`Invalid topic "${topic}"`);
}

export function serveMqtt(pages: Pages): void {
    const links = new WeakMap<ByteStream, Promise<BrokerLink>>();
    pages.serve(mqttService, {
        connect: async (page, broker, streamId) => {
            const stream = page.stream(streamId);
            const link = openLink(broker, stream);
            links.set(stream, link);
            await link;
        },
        // The client keeps what comes before it is connected.
        subscribe: async (page, id, topic) => {
            checkTopic(topic, TOPIC_FILTER);
            (await links.get(page.stream(id)))?.ask(client => client.subscribeAsync(topic, { qos: 0, rap: true, rh: 1 }));
        },
        unsubscribe: async (page, id, topic) => {
            checkTopic(topic, TOPIC_FILTER);
            (await links.get(page.stream(id)))?.ask(client => client.unsubscribeAsync(topic));
        },
        publish: async (page, id, topic, payload) => {
            checkTopic(topic, TOPIC_NAME);
            (await links.get(page.stream(id)))?.ask(client => client.publishAsync(topic, payload, { qos: 0, retain: true, dup: false }));
        },
        disconnect: async (page, id) => void (await links.get(page.stream(id)))?.end()
    });
}

async function openLink({ protocol, host, port, userName, password }: Broker, stream: ByteStream): Promise<BrokerLink> {
    const knownProtocol = PROTOCOLS.get(protocol.toLowerCase().replace(/:$/, ''));
    if (!knownProtocol) throw new Error(`Unknown protocol "${protocol}"`);
    // The library is loaded with the first connection.
    const { connect } = (await import('mqtt')).default;
    const client = connect({
        protocol: knownProtocol,
        host,
        port,
        ...(userName && { username: userName }),
        ...(password && { password })
    });
    return new BrokerLink(client, stream);
}

/** Tells a page what happens to a client, and ends it when the page has ended the stream. */
class BrokerLink {
    private readonly requests = new Set<Promise<unknown>>();
    private isEnding = false;
    private readonly reports: GatheredWrites;

    constructor(
        private readonly client: MqttClient,
        stream: ByteStream
    ) {
        this.reports = new GatheredWrites(stream);
        let lastError: Error | undefined;
        for (const event of EVENTS) client.on(event, () => void this.report(event));
        client.on('error', error => {
            // Some come twice.
            if (error !== lastError) void this.report('error', describeNetworkError(error));
            lastError = error;
        });
        // The library takes the next message after this one, and the broker waits meanwhile.
        client.handleMessage = (packet, done) => void this.pass(packet as IPublishPacket).then(() => done());
        // Whoever was refused isn't let in by trying again, so the library waits for ever.
        client.on('close', () => void (client.reconnecting || this.end()));
        client.on('end', () => {
            void this.report('end');
            void this.reports.finish();
        });
        void stream.closed.then(() => this.end());
    }

    ask(request: (client: MqttClient) => Promise<unknown>): void {
        // What is lost with a connection is told by the events of the connection.
        const answered = request(this.client)
            .catch((error: Error) => (this.client.connected ? this.report('error', error.message) : undefined))
            .finally(() => this.requests.delete(answered));
        this.requests.add(answered);
    }

    /** Gives what was asked for before its time, but not for ever. */
    async end(): Promise<void> {
        if (this.isEnding) return;
        this.isEnding = true;
        await Promise.race([Promise.all(this.requests), delay(FLUSH_TIME)]);
        // The broker may not answer any more.
        const timer = setTimeout(() => this.client.stream.destroy(), FLUSH_TIME);
        this.client.end(false, () => clearTimeout(timer));
    }

    private pass({ topic, payload }: IPublishPacket): Promise<void> {
        if (payload.length > LONGEST_MESSAGE) return this.report('error', `A message to "${topic}" is longer than ${formatBytes(LONGEST_MESSAGE)}`);
        return this.report('message', { topic, payload: payload.toString() }, Date.now());
    }

    /** Completes when there is room for more: the page reads no faster than the flow takes what comes. */
    private report(...report: MqttReport): Promise<void> {
        return this.reports.write(Buffer.from(`${JSON.stringify(report)}\n`));
    }
}
