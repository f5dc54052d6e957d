/*
 * Checks how remembered view state moves from an instrument's number to its uuid, with an
 * in-memory database that holds one instrument, "meter". The same texts are carried over twice,
 * once with that database as the usual one and once with another path as the usual one.
 */
import { expect, test } from 'vitest';
import { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { instrumentStore } from '../common/instrument-store.ts';
import { carryOverViewState } from './carry-over-view-state.ts';

const TEXTS = {
    'instrument/1/scripts-storage/gain': '42',
    'instrument/1/window/help-visible': '1',
    'instrument/meter/window/help-visible': '0',
    'instrument/2/scripts-storage/gain': 'of one that is gone',
    'instrument/1/scripts-storage/gain@/other.db': '7',
    'floating-panel/web-simulator-1': '[]',
    'instrument/scrapbook/show-all': 'true'
};

// In the usual database, "meter" keeps its own help-visible of 0 over the old 1, and the text of
// instrument 2 is dropped. Otherwise only keys that end in "@:memory:" move; toEqual treats the
// undefined entry as absent.
test.each([
    [
        'the usual database',
        ':memory:',
        {
            'instrument/meter/scripts-storage/gain': '42',
            'instrument/meter/window/help-visible': '0',
            'instrument/1/scripts-storage/gain@/other.db': '7',
            'floating-panel/web-simulator-meter': '[]',
            'instrument/scrapbook/show-all': 'true'
        }
    ],
    ['another one', '/usual.db', { ...TEXTS, 'instrument/1/scripts-storage/gain@:memory:': undefined, 'instrument/meter/scripts-storage/gain': '9' }]
])('what was remembered of the instruments of %s is theirs under their new names, and nobody gets the rest', (_, usualPath, expected) => {
    const database = new ApplicationDatabase(':memory:', { stores: [instrumentStore] });
    database.table(instrumentStore).create({ uuid: 'meter' });
    const texts: Record<string, string> = usualPath === ':memory:' ? { ...TEXTS } : { ...TEXTS, 'instrument/1/scripts-storage/gain@:memory:': '9' };
    // A null text removes its key; the spread above keeps such changes out of TEXTS.
    const keep = (key: string, text: string | null) => (text === null ? delete texts[key] : (texts[key] = text));
    carryOverViewState({ texts, keep }, database, usualPath);
    expect(texts).toEqual(expected);
    database.close();
});
