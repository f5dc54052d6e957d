import { appendFile, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { findUserDataFolder, openUserDataFolder } from './user-data.ts';

/*
 * What the user has agreed to, so that it is asked once. Each agreement is a line of a file: builds without a window know them too, and
 * may add theirs at the same time.
 */

const toLine = (agreement: readonly string[]): string => JSON.stringify(agreement);

const findFile = (folder: string): string => join(folder, 'agreements.txt');

export async function isAgreed(...agreement: readonly string[]): Promise<boolean> {
    const text = await readFile(findFile(findUserDataFolder()), 'utf8').catch(() => '');
    return text.split('\n').includes(toLine(agreement));
}

export async function rememberAgreement(...agreement: readonly string[]): Promise<void> {
    if (await isAgreed(...agreement)) return;
    // What was cut off by a power cut must not take this one along.
    await appendFile(findFile(openUserDataFolder()), `\n${toLine(agreement)}\n`, { mode: 0o600 });
}
