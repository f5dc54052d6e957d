import { dumpLines } from './code-text.ts';

const BYTES_IN_STEP = 1 << 18;

/** Defines an array of bytes. It can be large, so its text is made in steps. */
export function* defineBytes(name: string, bytes: Uint8Array, attributes = ''): Generator<void, string> {
    let text = `${attributes}const uint8_t ${name}[${bytes.length}] = {`;
    for (let start = 0; start < bytes.length; start += BYTES_IN_STEP) {
        text += dumpLines(bytes, start, Math.min(start + BYTES_IN_STEP, bytes.length));
        yield;
    }
    return `${text}\n};`;
}
