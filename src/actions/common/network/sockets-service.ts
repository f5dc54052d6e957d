import * as v from 'valibot';
import { defineService, method } from '../../../platform/common/messages/contract.ts';

/** TCP for flows. A connection or server lasts as long as the stream that the page has opened for it. */
export const socketsService = defineService('flow-sockets', {
    /** Completes when there is a connection to the host and port. What is sent and received goes through the stream. */
    connect: method()(v.string(), v.number(), v.number()),
    /** Completes when the server takes connections. */
    listen: method()(v.object({ port: v.number(), ipAddress: v.optional(v.string()), maxConnections: v.number() }), v.number()),
    /** Completes with the next connection to the server of the first stream, which goes on in the second; null when there will be none. */
    accept: method<{ ipAddress: string; port: number } | null>()(v.number(), v.number())
});
