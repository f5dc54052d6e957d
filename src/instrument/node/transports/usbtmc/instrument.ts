import { delay } from '../../../../base/common/delay.ts';
import type { MessageLink, MessagePart } from '../message-transport.ts';
import type { UsbConnection, UsbDirection } from './usb-connection.ts';
import {
    CLASS_REQUEST_TO_ENDPOINT,
    CLASS_REQUEST_TO_INTERFACE,
    USBTMC_HEADER_SIZE,
    USBTMC_MSGID_DEV_DEP_MSG_IN,
    USBTMC_MSGID_DEV_DEP_MSG_OUT,
    USBTMC_REQUEST_CHECK_ABORT_BULK_IN_STATUS,
    USBTMC_REQUEST_CHECK_ABORT_BULK_OUT_STATUS,
    USBTMC_REQUEST_GET_CAPABILITIES,
    USBTMC_REQUEST_INITIATE_ABORT_BULK_IN,
    USBTMC_REQUEST_INITIATE_ABORT_BULK_OUT,
    USBTMC_STATUS_PENDING,
    USBTMC_STATUS_SUCCESS
} from './usbtmc-constants.ts';

/** The largest piece of a message, and of an answer. */
const MAX_TRANSFER_SIZE = 1 << 20;

const BUFFER_SIZE = 256 << 10;

/** In the header of the last piece of a message. */
const END_OF_MESSAGE = 1;

/** How often an instrument is asked whether it has given up a transfer, with so many milliseconds between. */
const ABORT_CHECKS = 20;
const ABORT_PAUSE = 100;

const ABORT_REQUESTS = {
    in: [USBTMC_REQUEST_INITIATE_ABORT_BULK_IN, USBTMC_REQUEST_CHECK_ABORT_BULK_IN_STATUS],
    out: [USBTMC_REQUEST_INITIATE_ABORT_BULK_OUT, USBTMC_REQUEST_CHECK_ABORT_BULK_OUT_STATUS]
} as const;

/** An instrument that speaks USBTMC: its messages come in pieces with a header, and each piece has to be asked for. */
export class Instrument implements MessageLink {
    readonly #usb: UsbConnection;
    readonly #destination: () => Uint8Array | undefined;
    readonly #maxTransferSize: number;
    readonly #buffer = Buffer.allocUnsafeSlow(BUFFER_SIZE);
    #lastTag = 0;
    /** Of the last request to speak. Commands may have been sent since. */
    #readingTag = 0;
    /** How much is still to come of the piece that has begun, and whether it is the last one of its message. */
    #left = 0;
    #isLastPiece = false;
    /** Before its first answer may come the rest of one that somebody else has asked for, such as a program that has crashed. */
    #hasSpoken = false;
    #reading: Promise<unknown> | undefined;
    #writing: Promise<unknown> | undefined;

    /** `destination` answers where the next bytes of a large answer belong, if there is such a place. */
    constructor(usb: UsbConnection, destination: () => Uint8Array | undefined, maxTransferSize = MAX_TRANSFER_SIZE) {
        this.#usb = usb;
        this.#destination = destination;
        this.#maxTransferSize = maxTransferSize;
    }

    /** Every device of this kind answers. */
    async getCapabilities(): Promise<void> {
        const { interfaceNumber: index } = this.#usb;
        const [status] = await this.#usb.control({ requestType: CLASS_REQUEST_TO_INTERFACE, request: USBTMC_REQUEST_GET_CAPABILITIES, index, data: 24 });
        if (status !== USBTMC_STATUS_SUCCESS) throw new Error('Get capabilities failed');
    }

    write(bytes: Uint8Array): Promise<void> {
        const writing = this.#write(bytes);
        this.#writing = writing;
        return writing;
    }

    read(): Promise<MessagePart | undefined> {
        const reading = this.#left > 0 ? this.#readOn() : this.#readPiece();
        this.#reading = reading;
        return reading;
    }

    cancelRead(): void {
        this.#usb.cancel('in');
    }

    /** What has not ended yet is given up first, so that the instrument is ready for whoever connects next. */
    async close(): Promise<void> {
        this.#usb.cancel('in');
        this.#usb.cancel('out');
        await Promise.allSettled([this.#reading, this.#writing]);
        // The rest of a large answer may have been on its way.
        if (this.#left > 0) await this.#abort('in', this.#readingTag).catch(() => {});
        await this.#usb.close();
    }

    async #write(bytes: Uint8Array): Promise<void> {
        for (let start = 0; start < bytes.length; start += this.#maxTransferSize) {
            const piece = bytes.subarray(start, start + this.#maxTransferSize);
            const isLast = start + piece.length === bytes.length;
            const transfer = Buffer.alloc((USBTMC_HEADER_SIZE + piece.length + 3) & ~3);
            this.#writeHeader(transfer, USBTMC_MSGID_DEV_DEP_MSG_OUT, piece.length, isLast ? END_OF_MESSAGE : 0);
            transfer.set(piece, USBTMC_HEADER_SIZE);
            if (!(await this.#usb.send(transfer))) return this.#abort('out', transfer[1]!);
        }
    }

    async #readPiece(): Promise<MessagePart | undefined> {
        const request = Buffer.alloc(USBTMC_HEADER_SIZE);
        this.#writeHeader(request, USBTMC_MSGID_DEV_DEP_MSG_IN, this.#maxTransferSize, 0);
        this.#readingTag = this.#lastTag;
        // One packet tells how many more will come. Devices that don't mark the end of a transfer need to be asked for just these.
        const packet = this.#buffer.subarray(0, this.#usb.packetSize);
        const asked = this.#usb.send(request);
        let [length] = await Promise.all([this.#usb.receive(packet), asked]);
        // It may be the mark after the transfer before this one.
        while (length === 0 || (length !== undefined && !this.#hasSpoken && !this.#isAnswer(packet))) length = await this.#usb.receive(packet);
        if (length === undefined) return void (await this.#abort('in', this.#readingTag));
        if (length < USBTMC_HEADER_SIZE) throw new Error('The instrument has sent something that is no message of USBTMC.');
        this.#hasSpoken = true;
        this.#left = packet.readUInt32LE(4);
        this.#isLastPiece = (packet[8]! & END_OF_MESSAGE) !== 0;
        return this.#take(packet.subarray(USBTMC_HEADER_SIZE, length));
    }

    #isAnswer(packet: Buffer): boolean {
        return packet[0] === USBTMC_MSGID_DEV_DEP_MSG_IN && packet[1] === this.#readingTag;
    }

    async #readOn(): Promise<MessagePart | undefined> {
        const { packetSize } = this.#usb;
        const destination = this.#destination();
        const place = destination && destination.length >= packetSize ? destination : this.#buffer;
        const packets = Math.min(Math.ceil(this.#left / packetSize), Math.floor(place.length / packetSize));
        const length = await this.#usb.receive(place.subarray(0, packets * packetSize));
        // The instrument has ended the piece before its time.
        if (!length) this.#left = 0;
        if (length === undefined) return void (await this.#abort('in', this.#readingTag));
        return this.#take(place.subarray(0, length));
    }

    /** After the last bytes there may be some that only fill the transfer. */
    #take(received: Uint8Array): MessagePart {
        const bytes = received.subarray(0, this.#left);
        this.#left -= bytes.length;
        return { bytes, isEnd: this.#left === 0 && this.#isLastPiece };
    }

    #writeHeader(transfer: Buffer, id: number, size: number, attributes: number): void {
        this.#lastTag = (this.#lastTag % 255) + 1;
        transfer[0] = id;
        transfer[1] = this.#lastTag;
        transfer[2] = ~this.#lastTag;
        transfer.writeUInt32LE(size, 4);
        transfer[8] = attributes;
    }

    /** The instrument, too, gives up what was cancelled here. One that has no such transfer says so, and all is well. */
    async #abort(direction: UsbDirection, tag: number): Promise<void> {
        const [initiate, check] = ABORT_REQUESTS[direction];
        const ask = (request: number, value: number, data: number) =>
            this.#usb.control({ requestType: CLASS_REQUEST_TO_ENDPOINT, request, value, index: this.#usb.address(direction), data });
        const [status] = await ask(initiate, tag, 2);
        if (status !== USBTMC_STATUS_SUCCESS) return;
        for (let attempt = 0; attempt < ABORT_CHECKS; attempt++) {
            // What it has in its hands comes out first.
            if (direction === 'in') await this.#usb.receive(this.#buffer, ABORT_PAUSE);
            const [state] = await ask(check, 0, 8);
            if (state !== USBTMC_STATUS_PENDING) break;
            await delay(ABORT_PAUSE);
        }
        if (direction === 'out') await this.#usb.clearHalt(direction);
    }
}
