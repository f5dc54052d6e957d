import * as v from 'valibot';
import { defineEvent, defineMirror, defineService, method } from '../../platform/common/messages/contract.ts';
import { connectionParametersSchema } from './connection-parameters.ts';
import type { ConnectionStatus } from './connection-state.ts';
import { listTransferSchema, type TransferredList } from './list-transfer.ts';
import type { ScpiValue } from './scpi/scpi-value.ts';
import { sendOptionsSchema } from './send-options.ts';
import { uploadInstructionsSchema } from './upload-instructions.ts';

/** The row of the history that holds a block of bytes, and the bytes themselves. */
export interface BlockAnswer {
    logEntry: { id: string; oid: string; type: string; message: string };
    data: Uint8Array;
}

/** What an instrument answers to a query. */
export type Answer = ScpiValue | BlockAnswer;

export function isBlockAnswer(answer: Answer): answer is BlockAnswer {
    return typeof answer === 'object' && 'logEntry' in answer;
}

/** The state of every instrument's connection, by the instrument's id. One that isn't there is idle. */
export const connectionsMirror = defineMirror<Record<string, ConnectionStatus>>('instrument-connections', {});

/** A USB device was plugged in or out. It's told once somebody has asked for the devices. */
export const usbDevicesChanged = defineEvent('instruments/usb-devices-changed');

export interface SerialPortInfo {
    path: string;
    manufacturer?: string;
    productId?: string;
    pnpId?: string;
}

export interface UsbDeviceInfo {
    idVendor: number;
    idProduct: number;
    name?: string;
    serialNumber?: string;
    /** Whether it says of itself that it is an instrument. */
    isInstrument: boolean;
}

const instrumentId = v.string();
/** What `acquire` has given; null takes the lock for this one request. */
const lock = v.nullable(v.number());

/**
 * The connections of the instruments. Each has a lock that one page holds at a time; it falls when it's released, when
 * the page goes, and when the connection ends. Every request is answered, at the latest with an error.
 */
export const connectionService = defineService('instrument-connections', {
    /**
     * Connects as the user has chosen, which is stored with the instrument, or as it was connected last. Then another instrument that answers
     * there is left alone.
     */
    connect: method()(instrumentId, v.nullable(connectionParametersSchema)),
    disconnect: method()(instrumentId),
    /** The same for an instrument that is to stay off until the user wants it again. */
    switchOff: method()(instrumentId),
    dismissError: method()(instrumentId),
    /** Waits for the lock, 3 seconds at most; fails with "not connected" or "timeout". The flag: record what is said. The text: who says it. */
    acquire: method<number>()(instrumentId, v.boolean(), v.nullable(v.string())),
    /** For the user, after a "timeout": why the instrument is busy. */
    describeBusy: method<string>()(instrumentId),
    release: method()(v.number()),
    /** Sends a command line. A query completes with its answer. */
    send: method<Answer | undefined>()(instrumentId, lock, v.string(), sendOptionsSchema),
    /**
     * Sends what the user gives himself, typed or by a shortcut, in the order in which he gives it. Commands pass what is held up,
     * and a line that they have passed fails if it also sets something. The history tells the answers.
     */
    give: method()(instrumentId, v.string(), sendOptionsSchema),
    /** Whether a question given with this number has reached the instrument, once that is known. */
    whenWritten: method<boolean>()(instrumentId, v.number()),
    /** Ends what waits for its answer or to be sent under this lock, or of this page's requests without one. */
    giveUp: method()(instrumentId, lock),
    /** Ends the request that this page has sent with this number. */
    giveUpRequest: method()(instrumentId, v.number()),
    /** Completes when the instrument has the file. */
    upload: method()(instrumentId, lock, uploadInstructionsSchema),
    /** Reads or sends the list of a channel. Nobody else talks to the instrument meanwhile. */
    transferList: method<TransferredList>()(instrumentId, listTransferSchema),
    /** From now on, the numbers that the instrument sends become a chart, until the operation is aborted. */
    enablePlotter: method()(instrumentId),
    abortLongOperation: method()(instrumentId),
    /** From now on this page alone gets all that the instrument sends, in a stream that it has opened. */
    startReading: method()(instrumentId, v.number()),
    stopReading: method()(instrumentId),
    serialPorts: method<SerialPortInfo[]>()(),
    usbDevices: method<UsbDeviceInfo[]>()(),
    /** What can be reached by VISA, on the network too if that is asked for; null where no VISA library is installed. */
    visaResources: method<string[] | null>()(v.boolean())
});
