/*
 * Runs two peers against each other in memory and checks what calls, events and streams promise to
 * those who use them. Each test connects a pair of its own; mostly the main side serves and the
 * page side asks. Frames go through the real encoding and decoding, and only the socket between
 * the two is replaced.
 */
import * as v from 'valibot';
import { expect, test, vi } from 'vitest';
import { defineEvent, defineService, method } from './contract.ts';
import { Endpoint } from './endpoint.ts';
import { type Frame, MESSAGE_LIMIT } from './frames.ts';
import { CodedError, Peer } from './peer.ts';

/**
 * A peer whose socket is the other side's take method. Frames are handed over in a later turn of
 * the event loop, in the order in which they were sent, so no answer can arrive while the call is
 * still being made.
 */
class Side extends Peer<Side> {
    other!: Side;
    readonly endpoint: Endpoint<Side>;
    constructor(endpoint = new Endpoint<Side>()) {
        super(endpoint, frame => setImmediate(() => this.other.take(frame)));
        this.endpoint = endpoint;
    }
    /**
     * Opens the protected method to the tests. It is looked up anew for each frame, so a test can
     * put its own in its place.
     */
    take(frame: Frame) {
        this.receive(frame);
    }
    hangUp() {
        this.closed();
    }
}

/**
 * Both sides need each other before the first frame is delivered, hence the two assignments after
 * construction.
 */
function connect(): [page: Side, main: Side] {
    const [page, main] = [new Side(), new Side()];
    page.other = main;
    main.other = page;
    return [page, main];
}

const sample = defineService('sample', {
    join: method<{ text: string; bytes: Uint8Array[] }>()(v.array(v.object({ bytes: v.instance(Uint8Array), name: v.string() }))),
    fail: method()(v.optional(v.string())),
    wait: method()(),
    copy: method<number>()(v.number())
});
const note = defineEvent<{ n: number }>('note');

function serve(main: Side) {
    main.endpoint.serve(sample, {
        join: (_, items) => ({ text: items.map(item => item.name).join('+'), bytes: items.map(item => item.bytes) }),
        fail: (_, code) => {
            throw code ? new CodedError('It failed', code) : new Error('It failed');
        },
        // Never settles, so that a call is still pending when the connection ends.
        wait: () => new Promise<void>(() => {}),
        copy: async (caller, id) => {
            const stream = caller.stream(id);
            let size = 0;
            for await (const chunk of stream) size += chunk.length;
            return size;
        }
    });
}

test('a call carries plain data and bytes both ways', async () => {
    const [page, main] = connect();
    serve(main);
    // The empty array must come back as an array, not as the null that holds its place in the
    // JSON. The "é" takes two bytes, so a JSON length counted in characters would cut the frame in
    // the wrong place.
    const [a, b] = [new Uint8Array([1, 2, 3]), new Uint8Array(0)];
    const answer = await page.client(sample).join([{ name: 'a', bytes: a }, { name: 'é', bytes: b }]);
    expect(answer).toEqual({ text: 'a+é', bytes: [a, b] });
});

test('errors arrive with their text and code; wrong arguments and unknown operations are refused', async () => {
    const [page, main] = connect();
    serve(main);
    const client = page.client(sample);
    await expect(client.fail('busy')).rejects.toMatchObject({ message: 'It failed', code: 'busy' });
    await expect(client.join('x' as never)).rejects.toThrow('"sample.join" was called wrongly');
    // The contract is the asking side's alone: it lets the client send the name of something that
    // every plain object inherits.
    await expect(page.client(defineService('sample', { constructor: method()() })).constructor()).rejects.toThrow('There is no operation');
});

test('a call that would cost the page its connection fails by itself', async () => {
    const [page, main] = connect();
    serve(main);
    const send = (name: string, size = 0) => page.client(sample).join([{ bytes: new Uint8Array(size), name }]);
    // 16,777,216 characters of two bytes each fill the limit of 33,554,432 bytes by themselves,
    // and the rest of the frame goes beyond it.
    await expect(send('é'.repeat(MESSAGE_LIMIT / 2))).rejects.toThrow('too much for one message ("sample.join")');
    // Here the bytes alone reach the limit, and the header and JSON exceed it.
    await expect(send('', MESSAGE_LIMIT)).rejects.toThrow('too much');
    // The same number of characters at one byte each fits. That it is answered shows that the
    // refused calls have left the connection as it was.
    expect((await send('e'.repeat(MESSAGE_LIMIT / 2))).text).toHaveLength(MESSAGE_LIMIT / 2);
});

test('the answer of a method goes before the events that it leaves for later', async () => {
    const [page, main] = connect();
    const order: string[] = [];
    const service = defineService('write', { write: method()() });
    // The method returns before the microtask runs. An answer that first waited for a promise
    // could be overtaken by the event.
    main.endpoint.serve(service, { write: caller => queueMicrotask(() => caller.emit(note, { n: 1 })) });
    page.endpoint.on(note, () => order.push('notice'));
    await page.client(service).write().then(() => order.push('answer'));
    // Gives the event's frame a turn to arrive, as the answer comes before it.
    await new Promise(resolve => setTimeout(resolve));
    expect(order).toEqual(['answer', 'notice']);
});

test('whoever waits when the connection ends is told', async () => {
    const [page, main] = connect();
    serve(main);
    const waiting = page.client(sample).wait();
    page.hangUp();
    await expect(waiting).rejects.toMatchObject({ code: 'closed' });
    // This call starts after the end and is rejected without being sent; the one above was already
    // pending.
    await expect(page.client(sample).wait()).rejects.toMatchObject({ code: 'closed' });
});

test('a stream keeps its order and makes a fast writer wait for a slow reader', async () => {
    const [page, main] = connect();
    const taken: number[] = [];
    let written = 0;
    const service = defineService('read', { read: method()(v.number()) });
    main.endpoint.serve(service, {
        read: async (caller, id) => {
            for await (const chunk of caller.stream(id)) {
                taken.push(chunk[0]!);
                await new Promise(resolve => setTimeout(resolve, 1));
                // At most six writes can be ahead: five make 1,000,000 bytes, still below the
                // window of 1,048,576, so a sixth goes out and the seventh waits until the reader
                // has taken one.
                expect(written - taken.length).toBeLessThan(12);
            }
        }
    });
    const stream = page.stream(1);
    // Called before the first write, since chunks of a stream that nobody has taken are dropped.
    // Awaiting it here would never finish: the method returns when the stream ends.
    const read = page.client(service).read(1);
    for (; written < 40; written++) await stream.write(new Uint8Array(200_000).fill(written));
    stream.end();
    await read;
    expect(taken).toEqual(Array.from({ length: 40 }, (_, i) => i));
});

test('what is larger than a message is written at once, in its order', async () => {
    const [page, main] = connect();
    // Bound, because the replacement below calls it as a plain function.
    const take = main.take.bind(main);
    main.take = frame => {
        expect(frame.length).toBeLessThan(MESSAGE_LIMIT);
        take(frame);
    };
    const service = defineService('read', { read: method<number[]>()(v.number()) });
    main.endpoint.serve(service, {
        read: async (caller, id) => {
            const lengths = [0, 0, 0];
            let last = 0;
            for await (const chunk of caller.stream(id)) {
                // Each write is filled with its index, so a first byte that went down would mean
                // that parts of two writes had changed places.
                expect(chunk[0]).toBeGreaterThanOrEqual(last);
                last = chunk[0]!;
                lengths[last]! += chunk.length;
            }
            return lengths;
        }
    });
    const stream = page.stream(1);
    const read = page.client(service).read(1);
    // The first is cut into 32 parts of 1,048,576 bytes and one of a single byte. The lengths are
    // therefore added up for each write, not counted by chunk.
    const lengths = [MESSAGE_LIMIT + 1, 5, 3_000_000];
    // All three are queued before any is awaited. The stream may only end after that, because
    // ending rejects the writes that still wait for room.
    await Promise.all(lengths.map((length, index) => stream.write(new Uint8Array(length).fill(index))));
    stream.end();
    expect(await read).toEqual(lengths);
});

test('a listener that fails keeps no event from the others', async () => {
    const [page, main] = connect();
    const failure = vi.spyOn(console, 'error').mockReturnValue();
    // Added first, and so heard first: the listener below is reached only if this failure is
    // caught.
    main.endpoint.on(note, () => {
        throw new Error('It failed');
    });
    const heard = new Promise(resolve => main.endpoint.on(note, (_, data) => resolve(data)));
    page.emit(note, { n: 1 });
    expect(await heard).toEqual({ n: 1 });
    expect(failure).toHaveBeenCalledOnce();
    failure.mockRestore();
});
