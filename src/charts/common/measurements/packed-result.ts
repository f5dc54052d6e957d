/*
 * Carries a measurement result between processes as one block of bytes. Both functions must agree
 * on the layout, which is read from its end: the length of the text leads to the text, and what
 * lies before that is numbers.
 */
import type { ChartResult, MeasurementResult, MeasurementTask } from './measurement-task.ts';

export interface MeasuredResult {
    result: MeasurementResult;
    resultUnit?: string | undefined;
}

const NUMBER_SIZE = Float64Array.BYTES_PER_ELEMENT;

/** A result as bytes: the numbers of a chart, then all else as JSON, and its length. So millions of numbers travel as they are. */
export function packResult({ result = null, resultUnit }: Pick<MeasurementTask, 'result' | 'resultUnit'>): Uint8Array {
    const isChart = typeof result === 'object' && result !== null;
    const numbers = isChart ? Float64Array.from(result.data) : new Float64Array();
    const rest = isChart ? { ...result, data: null } : result;
    const text = new TextEncoder().encode(JSON.stringify({ result: rest, resultUnit }));
    const bytes = new Uint8Array(numbers.byteLength + text.length + 4);
    // The numbers come first because a `Float64Array` can only begin at a multiple of 8 bytes.
    bytes.set(new Uint8Array(numbers.buffer));
    bytes.set(text, numbers.byteLength);
    new DataView(bytes.buffer).setUint32(numbers.byteLength + text.length, text.length, true);
    return bytes;
}

export function unpackResult(bytes: ArrayBuffer): MeasuredResult {
    const end = bytes.byteLength - 4;
    // With 3 numbers and 70 bytes of text, 98 in all, the text runs from 24 to 94.
    const start = end - new DataView(bytes).getUint32(end, true);
    const { result, resultUnit } = JSON.parse(new TextDecoder().decode(new Uint8Array(bytes, start, end - start)));
    if (typeof result !== 'object' || result === null) return { result, resultUnit };
    // A view of the received bytes, not a copy.
    return { result: { ...(result as ChartResult), data: new Float64Array(bytes, 0, start / NUMBER_SIZE) }, resultUnit };
}
