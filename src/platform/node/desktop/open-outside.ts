import { spawn } from 'node:child_process';

export const isLink = (url: string): boolean => /^(https?|mailto):/i.test(url);

/** Opens an address in the user's own browser or mail program. Others than http, https and mailto are refused. */
export function openLink(url: string): void {
    if (!isLink(url)) throw new Error(`"${url}" is no address of a web page or a mail`);
    open(new URL(url).href);
}

/** Opens a file or folder with the program that the system has for it. */
export function openPath(path: string): void {
    open(path);
}

function open(target: string) {
    const [program, ...args] = { darwin: ['open'], win32: ['rundll32', 'url.dll,FileProtocolHandler'] }[process.platform as string] ?? ['xdg-open'];
    const child = spawn(program!, [...args, target], { stdio: 'ignore', detached: true });
    child.once('error', error => console.error(`"${target}" can't be opened:`, error.message));
    child.unref();
}
