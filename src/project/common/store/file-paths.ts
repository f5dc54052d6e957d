import { noteNamedPath } from './guard-shares.ts';

/** Paths of the system that the application runs on; both kinds of slash separate folders. */

export const SCRAPBOOK_ITEM_FILE_PREFIX = 'scrapbook://';

/** Whether a project is an item of a scrapbook. It has no folder: it names other files by their whole paths. */
export const isInScrapbook = (path: string): boolean => path.startsWith(SCRAPBOOK_ITEM_FILE_PREFIX);

/** Whether a project is named by an address instead of a file path. */
export function isValidUrl(text: string): boolean {
    return isInScrapbook(text) || /^https?:\/\/./s.test(text);
}

export function normalizeFilePath(path: string): string {
    return isValidUrl(path) ? path : path.replaceAll('\\', '/');
}

export const isAbsolutePath = (path: string) => /^([a-z]:)?[\\/]/i.test(path);

/** The path that `path` names when it is read in `folder`. */
export function resolvePath(folder: string, path: string): string {
    noteNamedPath(path, folder);
    const [root, rest] = splitRoot(normalizeFilePath(isAbsolutePath(path) ? path : `${folder.replace(/[\\/]$/, '')}/${path}`));
    const steps: string[] = [];
    for (const step of rest.split('/')) {
        if (step === '..' && steps.length && steps.at(-1) !== '..') steps.pop();
        else if (step === '..' ? !root : step && step !== '.') steps.push(step);
    }
    return root + steps.join('/');
}

/** How `path` is written in a file that lives in `folder`. */
export function relativePath(folder: string, path: string): string {
    const [fromRoot, from] = splitRoot(resolvePath(folder, '.'));
    const [toRoot, to] = splitRoot(resolvePath(folder, path));
    if (fromRoot.toLowerCase() !== toRoot.toLowerCase()) return toRoot + to;
    const fromSteps = from ? from.split('/') : [];
    const toSteps = to.split('/');
    let common = 0;
    while (common < fromSteps.length && common < toSteps.length && fromSteps[common] === toSteps[common]) common++;
    return [...fromSteps.slice(common).fill('..'), ...toSteps.slice(common)].join('/');
}

/** A root is "/", a drive, or a folder that another computer shares: "//server/folder/". */
function splitRoot(path: string): [root: string, rest: string] {
    const root = /^(\/\/[^/]+\/[^/]+\/|([a-z]:)?\/)/i.exec(path)?.[0] ?? '';
    return [root, path.slice(root.length)];
}
