import type { MqttClient } from 'mqtt';
import type { ByteStream } from '../../platform/common/messages/stream.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { type Broker, type MqttReport, mqttService } from '../common/mqtt/mqtt-service.ts';
import { describeNetworkError } from './describe-network-error.ts';
import { whenEnded } from './when-ended.ts';

/** How long the last messages may take to reach the broker, in milliseconds. */
const FLUSH_TIME = 2000;
const EVENTS = ['connect', 'reconnect', 'close', 'disconnect', 'offline'] as const;

export function serveMqtt(pages: Pages): void {
    const clients = new WeakMap<ByteStream, Promise<MqttClient>>();
    pages.serve(mqttService, {
        connect: async (page, broker, streamId) => {
            const stream = page.stream(streamId);
            const client = connect(broker, stream);
            clients.set(stream, client);
            await client;
        },
        // The client keeps what comes before it is connected.
        subscribe: async (page, id, topic) => void (await clients.get(page.stream(id)))?.subscribe(topic, { qos: 0, rap: true, rh: 1 }),
        unsubscribe: async (page, id, topic) => void (await clients.get(page.stream(id)))?.unsubscribe(topic),
        publish: async (page, id, topic, payload) => void (await clients.get(page.stream(id)))?.publish(topic, payload, { qos: 0, retain: true, dup: false })
    });
}

async function connect({ protocol, host, port, userName, password }: Broker, stream: ByteStream): Promise<MqttClient> {
    const report = (...report: MqttReport) => void stream.write(Buffer.from(JSON.stringify(report))).catch(() => {});
    // The library is loaded with the first connection.
    const { connect } = (await import('mqtt')).default;
    const client = connect({
        protocol: protocol as 'mqtt',
        host,
        port,
        ...(userName && { username: userName }),
        ...(password && { password })
    });
    for (const event of EVENTS) client.on(event, () => report(event));
    client.on('error', error => report('error', describeNetworkError(error)));
    client.on('message', (topic, payload) => report('message', { topic, payload: payload.toString() }));
    client.on('end', () => {
        report('end');
        stream.end();
    });
    void whenEnded(stream).then(() => {
        // Gives the last messages their time, but not for ever.
        const timer = setTimeout(() => client.end(true), FLUSH_TIME);
        client.end(false, () => clearTimeout(timer));
    });
    return client;
}
