/*
 * Runs flows in the real application window and reads their results from the page, the clipboard
 * and the program's output. Both tests share one application and depend on their order: the first
 * starts it, and the second takes the window that is already open. Projects are files in the
 * application's user data folder, either copied from the examples or written from a flow described
 * in the test, and each is opened before its Run button is pressed.
 */
import { cpSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { describeFlow } from '../../src/actions/common/testing/describe-flow.ts';
import { Application } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

const example = (name: string) => {
    // The test edits what it opens, so it works on a copy and leaves the example in the repository
    // as it was.
    const file = join(application.userData, `${name}.qel-project`);
    cpSync(join(import.meta.dirname, `../data/projects/${name}-dashboard.qel-project`), file);
    return file;
};

test('flows run programs and scripts, with comments beside them', async () => {
    const page = await application.start(example('programs'));
    await page.locator('.run-modes button', { hasText: 'Edit' }).waitFor();
    // An earlier project can still have its own buttons in the page after another one is opened,
    // so the click is limited to a visible one.
    const run = () => page.locator('.run-modes button:visible', { hasText: 'Run' }).click();
    await run();
    await page.getByText('From a program').waitFor();
    await page.getByText('Python: 42').waitFor();
    await application.startAgain(example('data'));
    await page.getByText('CSVParse').first().waitFor();
    // A comment is written where it stands, and folds to its title.
    await page.getByText('The columns go').click();
    await page.locator('.ql-editor').press('Control+End');
    await page.keyboard.type(' Numbers too.');
    // The double click goes to another node and leaves the comment, which folds, so its text is
    // gone from the page. One undo has to bring back the folded text with the typed words still in
    // it: folding and typing are separate steps.
    await page.locator('.action-node', { hasText: 'From a table to values' }).getByText('From').dblclick();
    await page.getByText('in their order').waitFor({ state: 'detached' });
    await page.keyboard.press('Control+z');
    await page.getByText('in their order. Numbers too.').waitFor();
    await run();
    await page.getByText('Sum: 4.5').waitFor();
    // The output belongs to the application as a whole, so this covers the runs of both projects.
    expect(application.output).not.toContain('Error');
});

/** A tenth of a second of silence. */
function makeSound(): Uint8Array {
    const samples = 800;
    // In 8-bit WAV samples 128 is the middle of the range, hence silence. The first 44 bytes are
    // the header, and the writes below replace all of them.
    const sound = Buffer.alloc(44 + samples, 128);
    sound.write('RIFF\0\0\0\0WAVEfmt ', 'latin1');
    // The size counts what follows the first 8 bytes: 844 - 8 = 836.
    sound.writeUInt32LE(36 + samples, 4);
    // A byte for a sample, 8000 a second, one channel.
    [16, 1 | (1 << 16), 8000, 8000, 1 | (8 << 16)].forEach((word, index) => sound.writeUInt32LE(word, 16 + 4 * index));
    sound.write('data', 36, 'latin1');
    sound.writeUInt32LE(samples, 40);
    return sound;
}

test('flows fill the clipboard, play sounds and ask questions', async () => {
    // No start here: this is the window that the test before has left open.
    const page = await application.window(0);
    const sound = join(application.userData, 'a sound.wav');
    writeFileSync(sound, makeSound());
    await page.evaluate(() => {
        // The flow's sound can't be heard by a test, so the length of the decoded sound is noted
        // in the page before it plays. This must be in place before the flow runs, and it lasts as
        // long as the page is not reloaded.
        const { start } = AudioBufferSourceNode.prototype;
        AudioBufferSourceNode.prototype.start = function (...when) {
            document.body.dataset.playedSeconds = String(this.buffer!.duration);
            start.apply(this, when);
        };
    });
    const flow = describeFlow(
        {
            start: 'Start',
            copy: { type: 'ClipboardWrite', data: '"From a flow ☺"' },
            play: { type: 'PlayAudio', audioFile: JSON.stringify(sound) },
            ask: { type: 'ShowMessageBox', messageType: 3, message: '"Go on?"', buttons: '["Now", "Later"]' }
        },
        ['start -> copy', 'copy -> play', 'play -> ask']
    );
    const file = join(application.userData, 'signals.qel-project');
    const project = {
        settings: { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} },
        userPages: [{ name: 'Main', left: 0, top: 0, width: 300, height: 200, ...flow }]
    };
    writeFileSync(file, JSON.stringify(project));
    await application.startAgain(file);
    await page.locator('.action-node', { hasText: 'PlayAudio' }).waitFor();
    await page.locator('.run-modes button:visible', { hasText: 'Run' }).click();
    const box = page.getByRole('alertdialog').filter({ hasText: 'Go on?' });
    await box.getByRole('button', { name: 'Now' }).waitFor();
    await box.getByRole('button', { name: 'Later' }).click();
    // The question comes last in the chain, so the clipboard has been written by now and one read
    // is enough. 800 samples at 8000 a second give the 0.1 seconds expected below.
    expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('From a flow ☺');
    await expect.poll(() => page.evaluate(() => document.body.dataset.playedSeconds)).toBe('0.1');
});
