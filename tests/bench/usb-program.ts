/*
 * Compares the application's own USB connection with a bare use of the usb library, and sends the
 * times to the process that forked it. It connects the application to one of two equal devices,
 * opens the other directly, and then lets both ask the same questions by turns. The message holds
 * pairs, the application first and the bare library second: milliseconds for one query, and for
 * one block. It ends by process.exit, with both devices still open.
 */
import { createRequire } from 'node:module';
import type { Device, InEndpoint, OutEndpoint, usb } from 'usb';
import type { BlockAnswer } from '../../src/instrument/common/connection-service.ts';
import { ConnectionState } from '../../src/instrument/common/connection-state.ts';
import { Connection } from '../../src/instrument/node/connection/connection.ts';
import { parametersOf } from '../../src/instrument/node/testing/connection-parameters.ts';
import { MemoryActivityLog } from '../../src/instrument/node/testing/memory-activity-log.ts';
import { TRANSPORTS } from '../../src/instrument/node/transports/transports.ts';
import { measureByTurns, timeOf } from './times.ts';

const QUERIES = 200;
const BLOCK_LENGTH = 10_000_000;
const PIECE = 1 << 20;

/**
 * The package is looked up from where this module lies when it runs, so a bundle of it must lie
 * where Node finds usb from there.
 */
const library = createRequire(import.meta.url)('usb').usb as typeof usb;

/** The shortest program that does the same with the library alone. */
function openBare(device: Device) {
    device.open();
    const [claimed] = device.interfaces!;
    claimed!.claim();
    const input = claimed!.endpoints.find(({ direction }) => direction === 'in') as InEndpoint;
    const output = claimed!.endpoints.find(({ direction }) => direction === 'out') as OutEndpoint;
    let tag = 0;
    const send = (id: number, size: number, text = '') => {
        // Tags run from 1 to 255 and skip 0: after 255 the remainder is 0, and the next tag is 1.
        tag = (tag % 255) + 1;
        // The length is rounded up to a multiple of four: "BLOCK?\n" has 7 bytes, which makes 19
        // with the header of 12, and 20 are sent. The padding stays zero.
        const transfer = Buffer.alloc((12 + text.length + 3) & ~3);
        // The buffer keeps the low eight bits, so for tag 1 the complement is stored as 254.
        transfer.set([id, tag, ~tag]);
        // With id 1 this is the length of the text that follows. With id 2 no text follows, and
        // it's how much the device may answer.
        transfer.writeUInt32LE(size, 4);
        transfer[8] = id === 1 ? 1 : 0;
        transfer.write(text, 12);
        return output.transferAsync(transfer);
    };
    /** The library clears the memory for every answer first, so it's told how much may come. */
    return async (question: string, most: number): Promise<Buffer[]> => {
        await send(1, question.length, question);
        const pieces: Buffer[] = [];
        // An answer may come in several pieces, and each has to be requested. The lowest bit of
        // byte 8 marks the last one.
        for (let isLast = false; !isLast; ) {
            await send(2, PIECE);
            const piece = (await input.transferAsync(most))!;
            const size = piece.readUInt32LE(4);
            isLast = (piece[8]! & 1) !== 0;
            pieces.push(piece.subarray(12, 12 + size));
            // A piece can be longer than one transfer: 1,048,576 bytes with their header make
            // 1,048,588, so a first transfer of 1,048,576 leaves 12. These are read with room for
            // 512, and whatever comes beyond them is cut off.
            for (let left = size + 12 - piece.length; left > 0; ) {
                const rest = (await input.transferAsync(Math.ceil(left / 512) * 512))!;
                pieces.push(rest.subarray(0, left));
                left -= rest.length;
            }
        }
        return pieces;
    };
}

async function connect(): Promise<Connection> {
    // Both devices are alike, so the first one in the list gives the ids for either.
    const { idVendor, idProduct } = library.getDeviceList()[0]!.deviceDescriptor;
    const lastConnection = parametersOf({ type: 'usbtmc', usbtmcParameters: { idVendor, idProduct } });
    const connection = new Connection({
        instrument: () => ({ id: '1', commandsProtocol: 'SCPI', commandLineEnding: 'newline', lastConnection }),
        activityLog: new MemoryActivityLog(),
        transports: TRANSPORTS,
        onStatus: () => {},
        onIdentified: () => {}
    });
    connection.connect();
    // The state is polled, with a turn of the event loop between two looks, so that the connection
    // can go on. An error in the status ends the wait.
    while (connection.status.state !== ConnectionState.CONNECTED) {
        if (connection.status.error) throw new Error(connection.status.error);
        await new Promise(setImmediate);
    }
    return connection;
}

const connection = await connect();
// Two devices are alike, and one of them is free.
const askBare = openBare(library.getDeviceList().find(({ interfaces }) => !interfaces)!);
const ask = (question: string) => connection.send(question, { isQuery: true });
const many = async (query: (question: string) => Promise<unknown>) => {
    for (let count = 0; count < QUERIES; count++) await query('MEAS?');
};
/**
 * The application's connection is told its line ending in connect, while the bare one gets the
 * newline written here. 512 bytes are enough for the short answer.
 */
const queries = await measureByTurns([() => timeOf(() => many(ask)), () => timeOf(() => many(question => askBare(`${question}\n`, 512)))], { warmUp: 2, rounds: 15 });
const receive = async () => {
    if (((await ask('BLOCK?')) as BlockAnswer).data.length !== BLOCK_LENGTH) throw new Error('The block is not whole');
};
/**
 * The bare side also joins its pieces, so both are timed until the block is there as a whole. At 1
 * MiB a piece, 10,000,000 bytes take ten requests or more.
 */
const blocks = await measureByTurns([() => timeOf(receive), () => timeOf(async () => Buffer.concat(await askBare('BLOCK?\n', PIECE)))], { warmUp: 2, rounds: 31 });
// There is a channel to send on just when this runs as a forked child.
process.send!({ queries: queries.map(time => time / QUERIES), blocks });
process.exit();
