import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { randomText } from '../../base/node/random-text.ts';
import { writeFileSafely } from '../../base/node/safe-write.ts';
import { openUserDataFolder } from './user-data.ts';

let secret: Promise<string> | undefined;

/**
 * Marks what this user's applications have written where others can write too. It is the same at every start, and in no other user's folder.
 * Where none can be kept, it is that of this start alone.
 */
export const getSecret = (): Promise<string> => (secret ??= readOrMakeSecret());

async function readOrMakeSecret(): Promise<string> {
    const path = join(openUserDataFolder(), 'secret');
    const kept = await readFile(path, 'utf8').catch(() => '');
    if (/^[0-9a-f]{64}$/.test(kept)) return kept;
    const made = randomText(32, 'hex');
    await writeFileSafely(path, made, { mode: 0o600 }).catch(error => console.error(`"${path}" can't be written:`, error));
    return made;
}
