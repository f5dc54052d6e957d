import { spawn } from 'node:child_process';

export const isLink = (url: string): boolean => /^(https?|mailto):/i.test(url);

/** Opens an address in the user's own browser or mail program. Others than http, https and mailto are refused. */
export function openLink(url: string): void {
    if (!isLink(url)) throw new Error(`"${url}" is no address of a web page or a mail`);
    const { protocol, href, searchParams } = new URL(url);
    // Some mail programs would take the named file along.
    if (protocol === 'mailto:' && [...searchParams.keys()].some(name => /^attach/i.test(name))) throw new Error('A link can\'t attach a file to a mail');
    open(href).catch(error => console.error(error.message));
}

/** Opens a file or folder with the program that the system has for it. Fails when there is none. */
export const openPath = (path: string): Promise<void> => open(path);

/** The system knows by then whether it has a program; some end only together with that one. */
const PATIENCE = 3000;

function open(target: string): Promise<void> {
    const [program, ...args] = { darwin: ['open'], win32: ['rundll32', 'url.dll,FileProtocolHandler'] }[process.platform as string] ?? ['xdg-open'];
    const child = spawn(program!, [...args, target], { stdio: 'ignore', detached: true });
    child.unref();
    return new Promise((resolve, reject) => {
        const refuse = () => reject(new Error(`This computer has no program that opens "${target}".`));
        child.once('error', refuse);
        child.once('exit', status => (status ? refuse() : resolve()));
        setTimeout(resolve, PATIENCE).unref();
    });
}
