import { createReadStream } from 'node:fs';
import { appendFile, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { whenFree } from '../../base/node/held-files.ts';
import { findUserDataFolder, openUserDataFolder } from './user-data.ts';

/*
 * What the user has agreed to, so that it is asked once. Each agreement is a line of a file: builds without a window know them too, and
 * may add theirs at the same time. It names the kind of thing, then who asked, then for what.
 */

type Agreement = readonly string[];

const toLine = (agreement: Agreement): string => JSON.stringify(agreement);

const findFile = (folder: string): string => join(folder, 'agreements.txt');

/** What was read of a file. That only grows, with each project that is saved: the rest is read the next time. */
let known = { path: '', ino: 0, size: 0, lines: new Set<string>() };

async function readLines(): Promise<ReadonlySet<string>> {
    const path = findFile(findUserDataFolder());
    const { ino, size } = await stat(path).catch(() => ({ ino: 0, size: 0 }));
    if (known.path !== path || known.ino !== ino || known.size > size) known = { path, ino, size: 0, lines: new Set() };
    const file = known;
    if (file.size === size) return file.lines;
    const added = Buffer.concat(await createReadStream(path, { start: file.size, end: size - 1 }).toArray().catch(() => []));
    // Somebody may be writing the last line.
    const end = added.lastIndexOf('\n') + 1;
    for (const line of added.toString('utf8', 0, end).split('\n')) file.lines.add(line);
    file.size = Math.max(file.size, size - added.length + end);
    return file.lines;
}

export async function isAgreed(...agreement: Agreement): Promise<boolean> {
    return (await readLines()).has(toLine(agreement));
}

/** All that the user has agreed to for one who asked. */
export async function findAgreements(asker: string): Promise<Agreement[]> {
    const text = JSON.stringify(asker);
    return [...(await readLines())].filter(line => line.includes(text)).map(fromLine).filter(([, second]) => second === asker);
}

/** Nothing for what a power cut has left of a line. */
function fromLine(line: string): Agreement {
    try {
        return JSON.parse(line) as Agreement;
    } catch {
        return [];
    }
}

export async function rememberAgreement(...agreement: Agreement): Promise<void> {
    if (await isAgreed(...agreement)) return;
    // What was cut off by a power cut must not take this one along.
    const file = findFile(openUserDataFolder());
    await whenFree(() => appendFile(file, `\n${toLine(agreement)}\n`, { mode: 0o600 }));
}

/** Whoever was known by one digest is known by another one from now on too. */
export async function followAgreements(before: string, after: string): Promise<void> {
    for (const [kind, , ...rest] of await findAgreements(before)) await rememberAgreement(kind!, after, ...rest);
}
