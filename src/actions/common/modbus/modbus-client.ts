import { joinBytes } from '../../../base/common/bytes.ts';
import type { Intercept } from '../connections/intercept.ts';
import { type Framing } from './modbus-framing.ts';
import { readAnswer } from './modbus-messages.ts';

/** A connection on which one asks and another answers. */
export interface ModbusLine {
    write(bytes: Uint8Array): Promise<void>;
    intercept(take: Intercept): () => void;
}

interface ModbusRequest {
    unit: number;
    message: Uint8Array;
    /** In milliseconds. */
    timeout: number;
}

/** The last request of each line: the next one waits for its end. */
const lastRequests = new WeakMap<ModbusLine, Promise<unknown>>();
let lastNumber = 0;

/**
 * The last request of a line that was given up: without numbers, its answer would be taken for that to the next. It may still come
 * until `end`. A device from which nothing came then seems to be off, and isn't waited for again until it answers.
 */
const unanswered = new WeakMap<ModbusLine, { unit: number; code: number; end: number; isOff?: boolean }>();

/** Asks a device, one at a time on each line, and answers the values that it gives. */
export function askModbus(line: ModbusLine, framing: Framing, request: ModbusRequest): Promise<(number | boolean)[]> {
    const ask = () => exchange(line, framing, request);
    const answer = (lastRequests.get(line) ?? Promise.resolve()).then(ask, ask);
    lastRequests.set(line, answer);
    return answer;
}

async function exchange(line: ModbusLine, framing: Framing, { unit, message, timeout }: ModbusRequest): Promise<(number | boolean)[]> {
    const code = message[0]!;
    const last = framing.isNumbered ? undefined : unanswered.get(line);
    const late = last?.unit === unit && last.code === code ? last : undefined;
    const patience = late ? late.end - performance.now() : 0;
    // Whether it comes or not, the question follows.
    if (late && patience > 0) late.isOff = await hear(line, patience, received => framing.find(received, unit, code, 0)).then(() => false, () => true);
    lastNumber = (lastNumber + 1) & 0xffff;
    const number = lastNumber;
    const find = (received: Uint8Array) => framing.find(received, unit, code, number);
    const answer = await hear(line, timeout, find, () => line.write(framing.wrap(unit, message, number))).catch((failure: Failure) => {
        if (failure === 'silence' && !late?.isOff) unanswered.set(line, { unit, code, end: performance.now() + timeout });
        if (failure instanceof Error) throw failure;
        throw new Error(failure === 'silence' ? `The device ${unit} has not answered within ${timeout} ms` : `The connection has ended before the device ${unit} has answered`);
    });
    if (late) unanswered.delete(line);
    return readAnswer(message, answer);
}

type Failure = 'silence' | 'end' | Error;

/** Takes all that comes on a line until an answer is found in it. */
async function hear(line: ModbusLine, timeout: number, find: (received: Uint8Array) => Uint8Array | undefined, ask?: () => Promise<void>): Promise<Uint8Array> {
    let received = new Uint8Array();
    let release = () => {};
    let timer: ReturnType<typeof setTimeout> | undefined;
    try {
        const answered = new Promise<Uint8Array>((resolve, reject: (failure: Failure) => void) => {
            timer = setTimeout(() => reject('silence'), timeout);
            release = line.intercept(chunk => {
                if (!chunk) return reject('end');
                received = joinBytes([received, chunk]);
                const answer = find(received);
                if (answer) resolve(answer);
            });
        });
        const [answer] = await Promise.all([answered, ask?.()]);
        return answer;
    } finally {
        clearTimeout(timer);
        release();
    }
}
