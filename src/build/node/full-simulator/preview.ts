/*
 * Answers requests for the files of a built simulator page from its output folder. HTML pages are
 * read as text and get a script that passes console output and uncaught errors to the window
 * around them; other files go through fileAnswer unchanged but for a header. Both ways give
 * undefined if there is nothing to answer.
 */
import { readForeignFile } from '../../../base/node/files.ts';
import { realPathInside, fileAnswer } from '../../../platform/node/server/folder-files.ts';
import type { HttpAnswer } from '../../../platform/node/server/routes.ts';

/** Runs in the page before its own scripts, and tells the window around it what they write to the console. */
function forwardConsole(): void {
    // This function reaches the page as its source text, so it can use nothing from outside its
    // own body.
    const page = globalThis as unknown as {
        parent: { postMessage(message: unknown, origin: string): void };
        addEventListener(type: string, listener: (event: Record<string, unknown>) => void): void;
    };
    const toText = (value: unknown): string => {
        if (typeof value !== 'object' || value === null) return String(value);
        try {
            return JSON.stringify(value);
        } catch {
            // An object that contains itself cannot become JSON and turns into "[object Object]".
            return String(value);
        }
    };
    const tell = (level: string, message: string) => {
        try {
            page.parent.postMessage({ type: 'console', level, message }, '*');
        } catch {
            // Nobody listens.
        }
    };
    for (const level of ['log', 'info', 'warn', 'error', 'debug'] as const) {
        // Keeps the original, so the browser's own console still shows everything.
        const write = console[level];
        console[level] = (...values: unknown[]) => {
            tell(level, values.map(toText).join(' '));
            write.apply(console, values);
        };
    }
    page.addEventListener('error', ({ message, filename, lineno, colno }) => message && tell('error', `Uncaught Error: ${message} at ${filename}:${lineno}:${colno}`));
    page.addEventListener('unhandledrejection', ({ reason }) => tell('error', `Unhandled Promise Rejection: ${reason}`));
}

/** Answers a file of a simulator's page. To the browser, its sandboxed frame is a stranger to its own files. */
export async function answerPreview(folder: string, path: string): Promise<HttpAnswer | undefined> {
    const name = path || 'index.html';
    const headers = { 'access-control-allow-origin': '*' };
    if (!/\.html$/i.test(name)) {
        const answer = await fileAnswer(folder, name);
        return answer && { ...answer, headers: { ...answer.headers, ...headers } };
    }
    const file = await realPathInside(folder, name);
    const text = file && (await readForeignFile(file).catch(() => undefined))?.toString();
    if (text === undefined) return undefined;
    // A function as replacement keeps any "$" in the script from being read as a pattern. A page
    // without a plain head tag is sent unchanged.
    return { type: 'text/html; charset=utf-8', body: text.replace(/<head>/i, head => `${head}<script>(${forwardConsole})()</script>`), headers };
}
