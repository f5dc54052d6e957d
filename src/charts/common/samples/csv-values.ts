const latin1 = new TextDecoder('latin1');

/** The numbers of a single line, or the first number of each line. What is no number gives NaN. */
export function getCsvValues(bytes: Uint8Array): Float64Array {
    const text = latin1.decode(bytes.buffer instanceof ArrayBuffer ? bytes : bytes.slice());
    // A line end closes the last line; it doesn't begin another one.
    const lines = text.replace(/\r?\n$/, '').split('\n');
    if (lines.length === 1 && lines[0] === '') return new Float64Array();
    return Float64Array.from(lines.length === 1 ? lines[0]!.split(',') : lines, field => parseFloat(field));
}
