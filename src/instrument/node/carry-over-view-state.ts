import { keyInDatabase } from '../../platform/common/database/databases.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import type { KeptViewState } from '../../platform/node/settings/keep-view-state.ts';
import { keyOfInstrument, simulatorPanelId } from '../common/instrument-keys.ts';

/** Keys that name an instrument by its id, and what takes their place. */
const FORMER_KEYS: [RegExp, (uuid: string, name: string) => string][] = [
    [/^instrument\/(\d+)\/(.*)$/s, keyOfInstrument],
    [/^floating-panel\/web-simulator-(\d+)$/, uuid => `floating-panel/${simulatorPanelId(uuid)}`]
];

/** Keys of other databases ended with their path. */
const OF_ANOTHER = /@(?:\/|\\\\|[a-z]:[\\/])/i;

/**
 * What views remember of instruments was once kept by their ids. It gets the names of those that are there. What is left of others goes: a
 * new instrument must not find it.
 */
export function carryOverViewState({ texts, keep }: Pick<KeptViewState, 'texts' | 'keep'>, { connection, path }: ApplicationDatabase, usualPath: string): void {
    const end = keyInDatabase('', path, usualPath);
    const find = connection.prepare<[string], string>('SELECT uuid FROM instrument WHERE id = ?').pluck();
    for (const [key, text] of Object.entries(texts)) {
        if (end ? !key.endsWith(end) : OF_ANOTHER.test(key)) continue;
        for (const [former, toKey] of FORMER_KEYS) {
            const [, id, name = ''] = former.exec(key.slice(0, key.length - end.length)) ?? [];
            if (id === undefined) continue;
            const uuid = find.get(id);
            if (uuid && texts[toKey(uuid, name)] === undefined) keep(toKey(uuid, name), text);
            keep(key, null);
        }
    }
}
