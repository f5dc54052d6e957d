import { getDigest } from '../../../base/common/digest.ts';
import { isRecord } from '../../../base/common/is-record.ts';
import { providedFunction } from '../../../base/common/provided.ts';
import { makeTurns } from '../../../base/common/turns.ts';
import { getSecret } from '../../../project/common/store/agreements.ts';
import { readSideFile, writeSideFile } from '../../../project/common/store/side-file.ts';

export type Table = Record<string, unknown>;

/** One entry: the names that lead to it, and its new value. Without one it goes. */
export type Change = readonly [place: readonly string[], value?: unknown];

/** What a file of settings holds, and whether an application of this user has written it. */
export interface StoredSettings {
    settings: Table;
    isOwn: boolean;
}

/** Who can't write it has written none of the rest. */
export const MARK = '__mark';

async function makeMark(settings: Table): Promise<string | undefined> {
    const secret = await getSecret();
    return secret && getDigest(secret + JSON.stringify(settings) + secret);
}

export async function readSettingsFile(path: string): Promise<StoredSettings | undefined> {
    const stored = await readSideFile<Table>(path);
    if (!stored || Array.isArray(stored)) return undefined;
    const { [MARK]: mark, ...settings } = stored;
    return { settings, isOwn: mark === (await makeMark(settings)) };
}

const inTurn = makeTurns<string>();

/** Changes these entries and leaves what others have written meanwhile, or replaces all. */
export function changeSettingsFile(path: string, changes: readonly Change[] | StoredSettings): Promise<void> {
    const write = async () => {
        const { settings, isOwn } = 'settings' in changes ? changes : ((await readSettingsFile(path)) ?? { settings: {}, isOwn: true });
        if (!('settings' in changes)) for (const change of changes) changeEntry(settings, change);
        await writeSideFile(path, JSON.stringify({ ...settings, ...(isOwn && { [MARK]: await makeMark(settings) }) }, undefined, 2));
    };
    return inTurn(write, path);
}

/** Pages leave that to the main process: it goes on when they have gone, and has one turn for all of them. What is written is as it was when this was called. */
export const [writeSettings, provideWriteSettings] = providedFunction((path: string, changes: Parameters<typeof changeSettingsFile>[1]) => changeSettingsFile(path, structuredClone(changes)));

/** The names come from files: none leads out of the settings. */
export function findEntry(settings: Table, place: readonly string[]): unknown {
    let entry: unknown = settings;
    for (const name of place) entry = isRecord(entry) && Object.hasOwn(entry, name) ? entry[name] : undefined;
    return entry;
}

export function changeEntry(settings: Table, [place, value]: Change): void {
    let table = settings;
    for (const [index, name] of place.slice(0, -1).entries()) {
        const inner = findEntry(settings, place.slice(0, index + 1));
        if (!isRecord(inner) && (value === undefined || value === null)) return;
        table = isRecord(inner) ? inner : ((table[name] = {}) as Table);
    }
    const name = place.at(-1)!;
    if (value === undefined || value === null) delete table[name];
    else table[name] = value;
}
