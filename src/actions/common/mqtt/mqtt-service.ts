import * as v from 'valibot';
import { defineService, method } from '../../../platform/common/messages/contract.ts';

const broker = v.object({ protocol: v.string(), host: v.string(), port: v.number(), userName: v.string(), password: v.string() });
export type Broker = v.InferOutput<typeof broker>;

/** What happens to a connection: the JSON of such a list is a line of its stream. Messages say when they came, in milliseconds since 1970. */
export type MqttReport = [event: string, data?: string | { topic: string; payload: string }, time?: number];

/** Connections to MQTT brokers for flows. Each lasts as long as its stream. */
export const mqttService = defineService('flow-mqtt', {
    /** How it goes is told by reports. */
    connect: method()(broker, v.number()),
    subscribe: method()(v.number(), v.string()),
    unsubscribe: method()(v.number(), v.string()),
    publish: method()(v.number(), v.string(), v.string()),
    /** What was asked for before still goes out. The stream ends with the connection. */
    disconnect: method()(v.number())
});
