/*
 * Checks the actions that write, extend, read and choose files, against real files in a temporary
 * folder. The tests share that folder and one path in it, so each writes what it needs before it
 * looks. Most steps go through one helper that runs a single action and answers its content,
 * "done" or its error. Named pipes and the file dialog need flows of their own, because there
 * several runs overlap or several outputs count.
 */
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { openOutsidePage, runOutside, show } from '../testing/run-outside.ts';

const folder = mkdtempSync(join(tmpdir(), 'flow-files-'));
afterAll(() => rmSync(folder, { recursive: true }));
const path = join(folder, 'notes.txt');
/**
 * As a JSON text the path is a valid expression for a property, with its special characters
 * escaped.
 */
const filePath = JSON.stringify(path);

beforeEach(() => void openOutsidePage());

const failed = { type: 'Log', value: 'text', customInputs: [{ name: 'text', type: 'string' }] };

/** Runs one action on the file, and answers what it says in the end. */
async function run(type: string, properties: Record<string, string>): Promise<string> {
    // Reading is finished when its content comes out; the writing actions have no content and go
    // on through their plain output. Either way exactly one line is logged.
    const lines = ['start -> step', 'step.@error -> failed.text', ...(type === 'FileRead' ? ['step.content -> done.value'] : ['step -> done'])];
    const done = type === 'FileRead' ? show : { type: 'Log', value: '"done"' };
    // The given properties come after the path and can replace it, as the case of the missing file
    // does.
    const { logs } = runOutside({ start: 'Start', step: { type, filePath, catchError: true, ...properties }, done, failed }, lines);
    await vi.waitFor(() => expect(logs).toHaveLength(1));
    return logs[0]!;
}

test('flows write, extend and read files in the encoding that they name', async () => {
    expect(await run('FileWrite', { content: '"abc"', encoding: '"utf8-bom"' })).toBe('done');
    // The mark efbbbf stands before the three bytes of "abc".
    expect(readFileSync(path).toString('hex')).toBe('efbbbf616263');
    // For hex and base64 the content is a notation for bytes: "00ff" and "AP8=" both put the two
    // bytes 00 and ff into the file.
    const rows: [encoding: string, content: string, bytes: string][] = [
        ['utf8', 'é😀', 'c3a9f09f9880'],
        ['utf16le', 'é', 'e900'],
        ['latin1', 'é', 'e9'],
        ['binary', 'é', 'e9'],
        ['hex', '00ff', '00ff'],
        ['base64', 'AP8=', '00ff']
    ];
    for (const [encoding, content, bytes] of rows) {
        expect(await run('FileWrite', { content: JSON.stringify(content), encoding: `"${encoding}"` })).toBe('done');
        expect(await run('FileAppend', { content: JSON.stringify(content), encoding: `"${encoding}"` })).toBe('done');
        // Writing replaces what the row before left, and appending adds the same bytes again, so
        // the file holds them exactly twice.
        expect(readFileSync(path).toString('hex')).toBe(bytes + bytes);
        // Two base64 texts in a row are not the base64 of the joined bytes: 00ff00ff reads back as
        // "AP8A/w==", not as "AP8=AP8=". Binary content is not compared as text either.
        if (encoding === 'binary' || encoding === 'base64') continue;
        expect(await run('FileRead', { encoding: `"${encoding}"` })).toBe(content + content);
    }
});

test('what can not be read or written is told, and leaves the file as it was', async () => {
    writeFileSync(path, 'kept');
    // "utf8-bom" is not in this list: it is accepted for writing a whole file, as above, but
    // refused for appending, where the mark would land in the middle.
    const names = 'ascii, base64, hex, ucs2, ucs-2, utf16le, utf-16le, utf8, utf-8, binary, latin1';
    const rows: [type: string, properties: Record<string, string>, error: string][] = [
        ['FileWrite', { content: 'null', encoding: '"utf8"' }, 'content is not a string'],
        ['FileAppend', { content: '"x"', encoding: '"utf8-bom"' }, `Unsupported encoding value utf8-bom, supported: ${names}`],
        ['FileRead', { encoding: '5' }, 'encoding is not a string'],
        ['FileRead', { filePath: '"/no/such/file"', encoding: '"utf8"' }, "ENOENT: no such file or directory, open '/no/such/file'"]
    ];
    for (const [type, properties, error] of rows) expect(await run(type, properties)).toBe(error);
    expect(readFileSync(path, 'utf8')).toBe('kept');
});

test('silent pipes wait for the other side without holding up anything, until the run ends', async () => {
    const pipe = join(folder, 'pipe');
    // Opening a named pipe for reading blocks until someone opens it for writing, so a read from
    // it can wait forever.
    execFileSync('mkfifo', [pipe]);
    const use = (type: string, properties: object, result: string) =>
        runOutside({ start: 'Start', step: { type, filePath: JSON.stringify(pipe), encoding: '"utf8"', ...properties }, done: show }, ['start -> step', `step${result} -> done.value`]);
    // One more than there are threads for files.
    const silent = Array.from({ length: 5 }, () => use('FileRead', {}, '.content'));
    writeFileSync(path, 'still there');
    // An ordinary file must be readable while all the pipes are still waiting. If they held the
    // threads for files, this read would never get its turn.
    expect(await run('FileRead', { encoding: '"utf8"' })).toBe('still there');
    for (const { engine } of silent) engine.stop();
    // Each waiting read has a "cat" process of its own. Stopping the run has to end these, or they
    // would outlive the test.
    await vi.waitFor(() => expect(execFileSync('ps', ['-eo', 'args'], { encoding: 'utf8' })).not.toContain(`cat -- ${pipe}`));
    const reading = use('FileRead', {}, '.content');
    use('FileWrite', { content: '"over the pipe"' }, '');
    // Reader and writer wait for each other at the pipe, and the content is complete when the
    // writer closes its side.
    await vi.waitFor(() => expect(reading.logs).toEqual(['over the pipe']));
});

test('the user chooses files by filters, and may choose none', async () => {
    const showOpenDialog = vi.fn(async () => ({ canceled: false, filePaths: ['C:\\data\\a.csv'] }));
    openOutsidePage({ showOpenDialog });
    const choose = (filters: string) => {
        const step = { type: 'FileOpenDialog', filters, catchError: true };
        return runOutside({ start: 'Start', step, path: show, failed, done: { type: 'Log', value: '"done"' } }, [
            'start -> step',
            'step.file_path -> path.value',
            'step.@error -> failed.text',
            'step -> done'
        ]);
    };
    const chosen = choose('["Tables|csv|txt"]');
    await vi.waitFor(() => expect(chosen.logs).toEqual(['C:/data/a.csv', 'done']));
    // A filter is a name followed by its extensions, all separated by bars: "Tables|csv|txt"
    // becomes one group with two extensions.
    expect(showOpenDialog).toHaveBeenCalledWith({ properties: ['openFile'], filters: [{ name: 'Tables', extensions: ['csv', 'txt'] }] });
    const wrong = choose('["Tables|csv", "csv"]');
    // "csv" has a name but no extension. Positions in the message count from 1, and no path is
    // logged, since the error is the only output used.
    await vi.waitFor(() => expect(wrong.logs).toEqual(['invalid filter at position 2']));
    openOutsidePage();
    const cancelled = choose('["Tables|csv"]');
    // Choosing nothing is no error: the flow goes on, but without a path.
    await vi.waitFor(() => expect(cancelled.logs).toEqual(['done']));
});
