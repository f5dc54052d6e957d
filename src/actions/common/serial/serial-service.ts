import * as v from 'valibot';
import { defineService, method } from '../../../platform/common/messages/contract.ts';

export const PARITIES = ['none', 'even', 'mark', 'odd', 'space'] as const;

const parameters = v.object({ port: v.string(), baudRate: v.number(), dataBits: v.number(), stopBits: v.number(), parity: v.string() });
export type SerialParameters = v.InferOutput<typeof parameters>;

export interface ListedPort {
    path: string;
    manufacturer?: string;
    serialNumber?: string;
    productId?: string;
}

/** Serial ports for flows. A port is open for as long as its stream. */
export const serialService = defineService('flow-serial-ports', {
    list: method<ListedPort[]>()(),
    /** Completes when the port is open. What is sent and received goes through the stream. */
    open: method()(parameters, v.number())
});
