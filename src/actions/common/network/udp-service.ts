import * as v from 'valibot';
import { defineService, method } from '../../../platform/common/messages/contract.ts';

const openOptions = v.object({
    isIPv6: v.boolean(),
    /** The port of this computer. Without one the system chooses, unless a socket listens at `sharedPort`: that one is used. */
    port: v.optional(v.number()),
    sharedPort: v.optional(v.number()),
    /** The multicast group to join, on a network interface that is given by its name or address. */
    group: v.optional(v.string()),
    iface: v.optional(v.string()),
    /** Messages may go to many. */
    isBroadcast: v.optional(v.boolean())
});
export type UdpOptions = v.InferOutput<typeof openOptions>;

/**
 * UDP for flows. Sockets at the same port are one and the same, which closes with the last stream that was opened for it. Each piece of the
 * stream is a received message as `encodeDatagram` makes it.
 */
export const udpService = defineService('flow-udp', {
    open: method()(openOptions, v.number()),
    /** Sends a message from the socket of the stream to a port and address. */
    send: method()(v.number(), v.instance(Uint8Array), v.number(), v.string())
});

export interface Datagram {
    payload: Uint8Array;
    address: string;
    port: number;
}

/** Two bytes with the port, one with the length of the address, the address, and the message. */
export function encodeDatagram({ payload, address, port }: Datagram): Uint8Array {
    const name = new TextEncoder().encode(address);
    const bytes = new Uint8Array(3 + name.length + payload.length);
    new DataView(bytes.buffer).setUint16(0, port);
    bytes[2] = name.length;
    bytes.set(name, 3);
    bytes.set(payload, 3 + name.length);
    return bytes;
}

export function decodeDatagram(bytes: Uint8Array): Datagram {
    const start = 3 + bytes[2]!;
    return { port: bytes[0]! * 256 + bytes[1]!, address: new TextDecoder().decode(bytes.subarray(3, start)), payload: bytes.slice(start) };
}
