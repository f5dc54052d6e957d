import { startProgram } from '../../../base/node/programs/start-program.ts';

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

/** On Windows the rest of the line is the target as it stands, blanks included. */
const OPENERS: Partial<Record<NodeJS.Platform, [string, ...string[]]>> = { darwin: ['open'], win32: ['rundll32', 'url.dll,FileProtocolHandler'] };

async function open(target: string): Promise<void> {
    const [program, ...args] = OPENERS[process.platform] ?? ['xdg-open'];
    await new Promise<void>((resolve, reject) => {
        const child = startProgram(program, [...args, target], { ends: 'any-time', windowsVerbatimArguments: true });
        child.unref();
        child.once('error', reject);
        child.once('exit', status => (status ? reject() : resolve()));
        setTimeout(resolve, PATIENCE).unref();
    }).catch(() => {
        throw new Error(`This computer has no program that opens "${target}".`);
    });
}
