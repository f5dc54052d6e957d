/*
 * Runs Python scripts beside a flow, sends them lines and ends them. Running a script enters it in
 * a shared map under a new handle; sending and ending find it there by that handle, and the entry
 * goes when the script has ended. Lines of the standard output become messages, while the last
 * lines of the error output are kept to explain a failure. Whether the flow asked for the end
 * decides if an unusual exit counts as an error.
 */
import { delay } from '../../../base/common/delay.ts';
import type { ActionComponentDefinition, PropertyDefinition } from '../../../pages/common/actions/action-definition.ts';
import { registerActionComponents } from '../../../pages/common/actions/define-actions.ts';
import { optionalOutput } from '../../../pages/common/components/connectors.ts';
import type { ComponentExecution } from '../../../pages/common/running/component-execution.ts';
import { FlowStream } from '../../../pages/common/running/flow-stream.ts';
import type { ByteStream } from '../../../platform/common/messages/stream.ts';
import { mainProcess } from '../outside/main-process.ts';
import { pageAccess } from '../outside/page-access.ts';
import { runLater } from '../outside/run-later.ts';
import { programsService } from './programs-service.ts';
import { readLines } from './read-lines.ts';

interface RunningScript {
    input: ByteStream;
    /**
     * Never rejects: a failed run is the error of the component that started the script, not of
     * the one that ends it.
     */
    ended: Promise<unknown>;
    /** The flow has asked it to end. */
    isEnding: boolean;
}

/** How long the last message may wait for a script that is to end, in milliseconds. */
const PATIENCE = 1000;

/** By their handles, which are never used again. */
const scripts = new Map<number, RunningScript>();
/**
 * The first handle is 1, so findScript can take 0 for a missing one.
 */
let lastHandle = 0;

const OPTIONS = [
    { id: 'inline-script', label: 'Inline script' },
    { id: 'inline-script-as-expression', label: 'Inline script as expression' },
    { id: 'script-file', label: 'Script file' }
];
/**
 * The first value is the chosen option. isOther('script-file') is true for 'inline-script' and
 * false for 'script-file'; with no values at all it is false, so nothing is disabled.
 */
const isOther = (option: string) => (values: readonly unknown[]) => values.length > 0 && values[0] !== option;

function readScript(context: ComponentExecution, handle: number): { text?: string; path?: string; name: string } {
    const option = context.getStringParam(0);
    const name = `qel-runtime-python-script-${handle}.py`;
    // Only the inline script is a plain parameter; the two others are expressions. An option that
    // is neither 'inline-script' nor 'script-file' is treated as the inline expression.
    const source: unknown =
        option === 'inline-script'
            ? context.getStringParam(4)
            : context.evalProperty(option === 'script-file' ? 'scriptSourceFile' : 'scriptSourceInlineFromExpression');
    // An empty text or path is refused like a value of another type.
    if (typeof source !== 'string' || !source) throw new Error('Invalid script source');
    return option === 'script-file' ? { path: source, name } : { text: source, name };
}

function runScript(context: ComponentExecution): void {
    // lastHandle moves on only after the script and the interpreter have been read, so an error
    // there uses up no handle.
    const handle = lastHandle + 1;
    const script = readScript(context, handle);
    const interpreter: unknown = context.evalProperty('pythonPath');
    lastHandle = handle;
    const [input, output, errors] = [mainProcess().openStream(), mainProcess().openStream(), mainProcess().openStream()];
    runLater(context, async later => {
        // The property comes first, then the path that the page knows. If both are empty, the
        // empty path stands for the interpreter of the system.
        const path = typeof interpreter === 'string' && interpreter ? interpreter : (pageAccess().pythonPath() ?? '');
        // Reading starts before the script does. readLines waits for each passOn before it takes
        // the next line, so messages keep their order.
        const messages = readLines(new FlowStream(output), line => later.passOn('message', line));
        const complaints: string[] = [];
        // push gives the new length, so the 101st line drives out the first and at most 100 are
        // kept. The end is what matters, because the error is looked for from there.
        const complained = readLines(new FlowStream(errors), line => void (complaints.push(line) > 100 && complaints.shift()));
        const ended = mainProcess().client(programsService).runPython(script, path, { input: input.id, output: output.id, errors: errors.id });
        const running: RunningScript = { input, ended: ended.catch(() => {}), isEnding: false };
        scripts.set(handle, running);
        const release = later.own(() => input.end());
        try {
            const code = await ended;
            // The exit code can be there before the last lines have been read. Waiting for both
            // readers puts all messages before the sequence output and completes the complaints
            // that are judged next.
            await Promise.all([messages, complained]);
            // Exit code 0 is fine. Another one is forgiven only if the flow asked for the end and
            // the exit looks like its result: an EOFError with code 1 passes after PythonEnd, but
            // is an error without it.
            if (code !== 0 && !(running.isEnding && isRequestedEnd(code, complaints))) throw new Error(describeError(code, complaints));
            later.propagateValueThroughSeqout();
        } finally {
            // From here on the handle is invalid for the other actions, after a failure as well.
            scripts.delete(handle);
            release();
        }
    });
    // runLater has run the work up to its first await by now, so the script is already in the map
    // when the flow gets the handle.
    context.propagateValue('handle', handle);
}

/** A script that was made to end has no exit code; one that waits for a line with `input()` fails because none will come. */
const isRequestedEnd = (code: number | null, complaints: readonly string[]) => code === null || (lastLine(complaints) ?? '').startsWith('EOFError');

/**
 * Skips blank lines at the end; undefined if there is nothing else.
 */
const lastLine = (lines: readonly string[]) => lines.findLast(line => line.trim() !== '');

/** The last line says what is wrong, and the last place before it where. */
function describeError(code: number | null, lines: readonly string[]): string {
    if (code === null) return 'The script has crashed, or something else has ended it';
    const error = lastLine(lines);
    if (!error) return `The script has ended with the exit code ${code}`;
    const line = lines.findLast(line => /^\s+File /.test(line))?.match(/line (\d+)/)?.[1];
    return line ? `${error} (line ${line})` : error;
}

function findScript(context: ComponentExecution): RunningScript {
    const handle: unknown = context.evalProperty('handle');
    if (!handle) throw new Error('Handle not defined');
    const script = scripts.get(handle as number);
    if (!script) throw new Error(`Invalid handle ${handle as number}`);
    return script;
}

const look = { icon: 'material:code', componentHeaderColor: '#BBE4E0' };
const text = (name: string, more: Partial<PropertyDefinition> = {}): PropertyDefinition => ({ name, type: 'expression', valueType: 'string', ...more });
const handleProperty: PropertyDefinition = { name: 'handle', type: 'expression', valueType: 'integer' };
/**
 * The handle property starts as an expression that reads an input of the same name, which the
 * component gets along with it.
 */
const handleDefaults = { handle: 'handle', customInputs: [{ name: 'handle', type: 'integer' }] };

const pythonActions: ActionComponentDefinition[] = [
    {
        ...look,
        name: 'PythonRun',
        properties: [
            { name: 'scriptSourceOption', type: 'enum', enumItems: OPTIONS },
            { name: 'scriptSourceInline', displayName: 'Inline script', type: 'inline-code', language: 'Python', disabled: isOther('inline-script') },
            text('scriptSourceInlineFromExpression', { displayName: 'Inline script as expression', disabled: isOther('inline-script-as-expression') }),
            text('scriptSourceFile', { displayName: 'Script file', disabled: isOther('script-file') }),
            text('pythonPath')
        ],
        defaults: { scriptSourceOption: 'inline-script', pythonPath: '""' },
        outputs: [optionalOutput('handle', 'integer'), optionalOutput('message', 'string')],
        // The values come in the order of the properties, so moving a property above means
        // changing this too.
        bodyPropertyCallback: ([option, inline, expression, file]) =>
            (option === 'inline-script' ? inline : option === 'script-file' ? file : expression) as string | undefined,
        execute: runScript
    },
    {
        ...look,
        name: 'PythonSendMessage',
        icon: 'material:send',
        properties: [handleProperty, text('message')],
        defaults: handleDefaults,
        bodyPropertyCallback: ([handle, message]) => `${message ?? ''} → ${handle ?? ''}`,
        // The sequence goes on without waiting for the write, and a write that fails is still this
        // component's error. The line feed completes the line that input() in the script waits
        // for. Empty messages are refused, and so are 0 and false.
        execute: context => {
            const { input } = findScript(context);
            const message: unknown = context.evalProperty('message');
            if (!message) throw new Error('Message not defined');
            runLater(context, () => input.write(new TextEncoder().encode(`${String(message)}\n`)));
            context.propagateValueThroughSeqout();
        }
    },
    {
        ...look,
        name: 'PythonEnd',
        icon: 'material:stop',
        properties: [handleProperty],
        defaults: handleDefaults,
        bodyPropertyName: 'handle',
        execute: context => {
            const script = findScript(context);
            const { input, ended } = script;
            // Must be set before the input ends: runScript looks at it once the script has exited,
            // and would otherwise report the requested end as an error.
            script.isEnding = true;
            runLater(context, async later => {
                // A script that reads nothing is asked all the same.
                await Promise.race([input.finish(), delay(PATIENCE)]);
                input.end();
                // The sequence goes on only when the script is gone, however it ended.
                await ended;
                later.propagateValueThroughSeqout();
            });
        }
    }
];
registerActionComponents('Python', pythonActions);
