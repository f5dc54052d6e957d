import { messageOf } from '../../../base/common/error-message.ts';
import { mainProcess } from '../messages/main-process.ts';
import { SCRIPTS } from '../../common/scripts.ts';

type ScriptFunction = (...values: unknown[]) => unknown;

/** Why a user's script failed, and where in its text; both numbers count from 1, and are 0 when the place isn't known. */
export class ScriptError extends Error {
    override readonly name = 'ScriptError';

    constructor(
        message: string,
        readonly lineNumber: number,
        readonly columnNumber: number,
        options?: ErrorOptions
    ) {
        super(message, options);
    }
}

/**
 * Runs a text as the body of an asynchronous function that has the given values in scope, under their names and in
 * their order. Completes with what it returns; a script that fails gives a `ScriptError`.
 */
export async function runScript(text: string, values: Record<string, unknown>): Promise<unknown> {
    const { run, address } = await loadText('async function', text, Object.keys(values));
    try {
        return await run(...Object.values(values));
    } catch (error) {
        const place = error instanceof Error ? error.stack?.split(`${address}:`)[1] : undefined;
        const [, line = 1, column = 0] = place?.match(/^(\d+):(\d+)/) ?? [];
        throw new ScriptError(messageOf(error), Number(line) - 1, Number(column), { cause: error });
    }
}

/** Makes a function of its text and the names of its parameters. It runs at once when it is called. */
export async function loadFunction(text: string, parameters: readonly string[]): Promise<(...values: unknown[]) => unknown> {
    return (await loadText('function', text, parameters)).run;
}

async function loadText(kind: string, text: string, parameters: readonly string[]): Promise<{ run: ScriptFunction; address: string }> {
    // The user's text begins on the second line. Nothing makes it strict: scripts from everywhere must go on working.
    const source = `document.currentScript.run = ${kind} (${parameters.join()}) {\n${text}\n};`;
    const response = await mainProcess.fetch(SCRIPTS, { method: 'POST', headers: { 'content-type': 'application/octet-stream' }, body: source });
    if (!response.ok) throw new ScriptError(await response.text(), 0, 0);
    const address = new URL(await response.text(), location.origin).href;
    return { run: await load(address, text.split('\n').length), address };
}

/** Only a classic script can be loose about undeclared names, as those texts may be. */
async function load(address: string, lineCount: number): Promise<ScriptFunction> {
    const element: HTMLScriptElement & { run?: ScriptFunction } = document.createElement('script');
    let failure = new ScriptError('The script could not be loaded', 0, 0);
    const onError = (event: ErrorEvent) => {
        if (event.filename !== address) return;
        event.preventDefault();
        const { error, message, lineno, colno } = event;
        const isAfterText = lineno - 1 > lineCount;
        failure = new ScriptError(error?.message ?? message, isAfterText ? lineCount : lineno - 1, isAfterText ? 1 : colno, { cause: error });
    };
    addEventListener('error', onError);
    await new Promise<unknown>(resolve => {
        element.onload = element.onerror = resolve;
        element.src = address;
        document.head.append(element);
    });
    removeEventListener('error', onError);
    element.remove();
    if (!element.run) throw failure;
    return element.run;
}
