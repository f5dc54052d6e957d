import { beforeEach, expect, test, vi } from 'vitest';
import { isAlive } from '../../../base/node/testing/is-alive.ts';
import { openOutsidePage, runOutside, show } from '../testing/run-outside.ts';

/** A program that is to end has seconds for it, of which a busy computer may give it none. */
vi.mock('../../../base/common/delay.ts', async load => {
    const original = await load<typeof import('../../../base/common/delay.ts')>();
    return { ...original, delay: (time: number) => original.delay(time < 1000 ? time : time * 20) };
});

beforeEach(() => void openOutsidePage());

const failed = { type: 'Log', value: 'text', customInputs: [{ name: 'text', type: 'string' }] };
const collect = { type: 'CollectStream', stream: 'stream', customInputs: [{ name: 'stream', type: 'stream' }] };
const command = (name: string, ...args: string[]) => ({ type: 'ExecuteCommand', command: JSON.stringify(name), arguments: JSON.stringify(args), catchError: true });

test('a program gives its output while it runs, and then its exit code', async () => {
    // The two bytes of a character come apart.
    const script = "printf 'one \\303'; sleep 0.2; printf '\\251'; printf bad >&2; exit 3";
    const { logs } = runOutside({ start: 'Start', run: command('sh', '-c', script), out: collect, text: show, code: show, failed }, [
        'start -> run',
        'run.stdout -> out.stream',
        'out.data -> text.value',
        'run.finished -> code.value',
        'run.@error -> failed.text'
    ]);
    await vi.waitFor(() => expect(logs.at(-1)).toBe('3'));
    expect(logs.slice(0, -1).join('')).toBe('one é');
});

test('a program that is not there, and arguments that are no texts, are errors', async () => {
    const missing = runOutside({ start: 'Start', run: command('no-such-program'), failed }, ['start -> run', 'run.@error -> failed.text']);
    await vi.waitFor(() => expect(missing.logs).toEqual(['spawn no-such-program ENOENT']));
    const run = { ...command('sh'), arguments: '["-c", 5]' };
    const wrong = runOutside({ start: 'Start', run, failed }, ['start -> run', 'run.@error -> failed.text']);
    await vi.waitFor(() => expect(wrong.logs).toEqual(['argument at position 2 is not a string']));
});

test.each(['the run', 'the page'])('programs end with %s', async what => {
    const page = openOutsidePage();
    // One that another has started, and that takes no notice.
    const script = `sh -c 'trap "" TERM; echo $$; while :; do sleep 0.1; done'; echo`;
    const { logs, engine } = runOutside({ start: 'Start', run: command('sh', '-c', script), out: collect, pid: show }, [
        'start -> run',
        'run.stdout -> out.stream',
        'out.data -> pid.value'
    ]);
    await vi.waitFor(() => expect(logs).toHaveLength(1));
    const pid = Number(logs[0]);
    expect(isAlive(pid)).toBe(true);
    if (what === 'the run') engine.stop();
    else page.close();
    await vi.waitFor(() => expect(isAlive(pid)).toBe(false));
});

test('a script in Python answers messages and ends when it is asked to', async () => {
    const scriptSourceInline = 'import sys\nprint("ready")\nfor line in sys.stdin:\n    print("got " + line.strip())\nprint("bye")';
    const isReady = { type: 'Compare', A: 'message', B: '"ready"', operator: '=', customInputs: [{ name: 'message', type: 'string' }] };
    const setHandle = { type: 'SetVariable', entries: [{ variable: 'handle', value: 'handleIn' }], customInputs: [{ name: 'handleIn', type: 'integer' }] };
    const { logs } = runOutside(
        {
            start: 'Start',
            run: { type: 'PythonRun', scriptSourceOption: 'inline-script', scriptSourceInline },
            setHandle,
            message: show,
            isReady,
            send: { type: 'PythonSendMessage', handle: 'handle', message: '"ä"' },
            end: { type: 'PythonEnd', handle: 'handle' },
            done: { type: 'Log', value: '"done"' }
        },
        [
            'start -> run',
            'run.handle -> setHandle.handleIn',
            'run.message -> message.value',
            'run.message -> isReady.message',
            'isReady.True -> send',
            'send -> end',
            'run -> done'
        ],
        { globalVariables: [{ name: 'handle', type: 'integer', defaultValue: '0' }] }
    );
    await vi.waitFor(() => expect(logs).toEqual(['ready', 'got ä', 'bye', 'done']));
});

test.each([
    ['x = 1\nprint(y)', "NameError: name 'y' is not defined (line 2)"],
    ['import os, signal\nos.kill(os.getpid(), signal.SIGKILL)', 'The script has crashed, or something else has ended it']
])('a script that fails tells why: %s', async (scriptSourceInline, error) => {
    const run = { type: 'PythonRun', scriptSourceOption: 'inline-script', scriptSourceInline, catchError: true };
    const { logs } = runOutside({ start: 'Start', run, failed, done: { type: 'Log', value: '"done"' } }, ['start -> run', 'run.@error -> failed.text', 'run -> done']);
    await vi.waitFor(() => expect(logs).toEqual([error]));
});

test('a script that waits for a line can be asked to end', async () => {
    const run = { type: 'PythonRun', scriptSourceOption: 'inline-script', scriptSourceInline: 'print("ready")\nwhile True:\n    input()' };
    const end = { type: 'PythonEnd', handle: 'handle', customInputs: ['handle', 'message'].map(name => ({ name, type: 'any' })) };
    const { logs, ...rest } = runOutside({ start: 'Start', run, end, done: { type: 'Log', value: '"done"' } }, [
        ...['start -> run', 'run.handle -> end.handle', 'run.message -> end.message', 'run -> done']
    ]);
    await vi.waitFor(() => expect(rest.error ?? logs).toEqual(['done']));
});
