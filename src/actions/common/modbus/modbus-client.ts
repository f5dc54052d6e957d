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

/** Asks a device, one at a time on each line, and answers the values that it gives. */
export function askModbus(line: ModbusLine, framing: Framing, request: ModbusRequest): Promise<(number | boolean)[]> {
    const ask = () => exchange(line, framing, request);
    const answer = (lastRequests.get(line) ?? Promise.resolve()).then(ask, ask);
    lastRequests.set(line, answer);
    return answer;
}

async function exchange(line: ModbusLine, framing: Framing, { unit, message, timeout }: ModbusRequest): Promise<(number | boolean)[]> {
    lastNumber = (lastNumber + 1) & 0xffff;
    const number = lastNumber;
    let received = new Uint8Array();
    let release = () => {};
    let timer: ReturnType<typeof setTimeout> | undefined;
    try {
        const answered = new Promise<Uint8Array>((resolve, reject) => {
            timer = setTimeout(() => reject(new Error(`The device ${unit} has not answered within ${timeout} ms`)), timeout);
            release = line.intercept(chunk => {
                if (!chunk) return reject(new Error(`The connection has ended before the device ${unit} has answered`));
                received = Uint8Array.of(...received, ...chunk);
                const answer = framing.find(received, unit, message[0]!, number);
                if (answer) resolve(answer);
            });
        });
        const [answer] = await Promise.all([answered, line.write(framing.wrap(unit, message, number))]);
        return readAnswer(message, answer);
    } finally {
        clearTimeout(timer);
        release();
    }
}
