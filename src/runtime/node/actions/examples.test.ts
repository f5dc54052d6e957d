/*
 * Runs the example projects for files, network, programs and data, and compares the texts that
 * they show. Where an example needs something outside, the test provides it first and hands over
 * its path or port: a temporary folder, or a small server on this machine.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { type AddressInfo, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { openOutsidePage } from '../testing/run-outside.ts';
import { runExample } from '../testing/run-example.ts';

/* The example projects of the actions that reach out of a flow. That of the instruments runs with their tests. */

beforeEach(() => void openOutsidePage());

test('files', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'example-'));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    const { texts } = await runExample('files', { file: join(folder, 'notes.txt') });
    await vi.waitFor(() => expect(texts).toEqual(['First line\nSecond line']));
});

test('network', async () => {
    // The answer differs from the question, so "HELLO" can only have come back through the server
    // and not from the flow itself.
    const server = createServer(socket => socket.on('data', data => socket.write(String(data).toUpperCase())));
    // Port 0 lets the system pick a free one, which can be read only once the server listens.
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    onTestFinished(() => void server.close());
    const { port } = server.address() as AddressInfo;
    const { texts } = await runExample('network', { port });
    await vi.waitFor(() => expect(texts).toEqual(['Answer: HELLO\n', `IP address: 127.0.0.1, Port: ${port}`]));
});

test('programs', async () => {
    const { texts } = await runExample('programs');
    await vi.waitFor(() => expect(texts).toEqual(['From a program\n', 'Python: 42']));
});

test('data', async () => {
    const { texts } = await runExample('data');
    const rows = [
        { channel: 'CH1', voltage: 1.5 },
        { channel: 'CH2', voltage: 3 }
    ];
    // The second text is parsed before comparing, so its spacing does not matter. While it is
    // still missing, parsing throws and the wait tries again.
    await vi.waitFor(() => expect([texts[0], JSON.parse(texts[1]!)]).toEqual(['Sum: 4.5', rows]));
});
