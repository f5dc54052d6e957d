/**
 * A message is a list of plain data. It crosses as JSON text; where byte arrays stand in it, as one binary frame:
 * the length of the JSON part, the JSON with the place and length of each array added, then the arrays themselves.
 */
export type Message = unknown[];
export type Frame = string | Uint8Array;

/** Binary frames begin with what they are. */
export const MESSAGE_FRAME = 0;
export const STREAM_FRAME = 1;

/** In bytes. The main process closes the socket from which a larger one comes; what is larger goes over HTTP. */
export const MESSAGE_LIMIT = 32 << 20;

/** Texts are only measured when they may be too long: no character takes more than three bytes for each of its units. */
export const isTooLarge = (frame: Frame): boolean =>
    typeof frame === 'string'
        ? frame.length > MESSAGE_LIMIT / 3 && new TextEncoder().encode(frame).length > MESSAGE_LIMIT
        : frame.length > MESSAGE_LIMIT;

type Place = [path: (string | number)[], length: number];

const HEADER = 5;

export function encodeMessage(message: Message): Frame {
    const found: { path: (string | number)[]; bytes: Uint8Array }[] = [];
    collectBytes(message, [], found);
    if (found.length === 0) return JSON.stringify(message);

    const places: Place[] = found.map(({ path, bytes }) => [path, bytes.length]);
    const json = new TextEncoder().encode(JSON.stringify([withoutBytes(message), places]));
    const frame = new Uint8Array(HEADER + json.length + found.reduce((sum, { bytes }) => sum + bytes.length, 0));
    frame[0] = MESSAGE_FRAME;
    new DataView(frame.buffer).setUint32(1, json.length, true);
    frame.set(json, HEADER);
    let offset = HEADER + json.length;
    for (const { bytes } of found) {
        frame.set(bytes, offset);
        offset += bytes.length;
    }
    return frame;
}

/** Throws when the frame is none of ours. */
export function decodeMessage(frame: Frame): Message {
    if (typeof frame === 'string') return JSON.parse(frame);

    const start = HEADER + new DataView(frame.buffer, frame.byteOffset).getUint32(1, true);
    const [message, places]: [Message, Place[]] = JSON.parse(new TextDecoder().decode(frame.subarray(HEADER, start)));
    let offset = start;
    for (const [path, length] of places) {
        put(message, path, frame.slice(offset, offset + length));
        offset += length;
    }
    return message;
}

function put(message: any, path: (string | number)[], bytes: Uint8Array) {
    let holder = message;
    for (const key of path.slice(0, -1)) holder = Object.hasOwn(holder, key) ? holder[key] : undefined;
    const last = path.at(-1)!;
    // The place was left as null; anything else isn't a place that the sender left.
    if (!Object.hasOwn(holder, last) || holder[last] !== null) throw new Error('Malformed message');
    holder[last] = bytes;
}

function collectBytes(value: unknown, path: (string | number)[], found: { path: (string | number)[]; bytes: Uint8Array }[]) {
    if (typeof value !== 'object' || value === null) return;
    if (value instanceof Uint8Array) {
        found.push({ path: path.slice(), bytes: value });
        return;
    }
    // Going through the keys of a long list takes many times longer.
    const isList = Array.isArray(value);
    const keys = isList ? value : Object.keys(value);
    for (let i = 0; i < keys.length; i++) {
        const key = isList ? i : (keys[i] as string);
        const item = (value as Record<string | number, unknown>)[key];
        if (typeof item !== 'object' || item === null) continue;
        path.push(key);
        collectBytes(item, path, found);
        path.pop();
    }
}

function withoutBytes(value: unknown): unknown {
    if (typeof value !== 'object' || value === null) return value;
    if (value instanceof Uint8Array) return null;
    if (Array.isArray(value)) return value.map(withoutBytes);
    return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, withoutBytes(item)]));
}
