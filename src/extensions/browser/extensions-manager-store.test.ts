/*
 * Checks the store behind the extensions list against a hand-made set of installed extensions and
 * a hand-made catalog, which take the place of the real modules. The setup refills both before it
 * creates a new store, so filter, search text and selection do not leak from one test into the
 * next. The tests drive the store through its public members and compare ids, filters and
 * versions. The last group checks how the two description texts become one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { ExtensionDescriptor } from '../../platform/common/extensions/extension-descriptor.ts';
import type { CatalogEntry } from '../common/catalog.ts';
import { getFullDescription, ViewFilter } from '../common/extensions-versions.ts';
import { ExtensionsManagerStore } from './extensions-manager-store.ts';

/**
 * Vitest moves the vi.mock calls above the imports, so the objects their factories hand out must
 * exist by then, which vi.hoisted ensures.
 */
const { extensions, extensionsCatalog } = vi.hoisted(() => ({
    extensions: new Map<string, ExtensionDescriptor>(),
    extensionsCatalog: { catalog: [] as CatalogEntry[] }
}));
vi.mock('../../platform/browser/extensions/extensions.ts', () => ({ extensions }));
vi.mock('./extensions-catalog.ts', () => ({ extensionsCatalog }));

let store: ExtensionsManagerStore;

const entry = (id: string, version: string, more: Partial<CatalogEntry> = {}): CatalogEntry => ({
    id, version, name: id, extensionType: 'zidi', brivon: {}, ...more
});
const install = (id: string, version: string, more: Partial<ExtensionDescriptor> = {}) =>
    extensions.set(id, { id, version, name: id, extensionType: 'zidi', installationFolderPath: `/${id}`, ...more });
const ids = (versions: { latestVersion: ExtensionDescriptor }[]) => versions.map(({ latestVersion }) => latestVersion.id);

beforeEach(() => {
    extensions.clear();
    install('supply', '1.2', { displayName: 'Power supply', author: 'Acme' });
    install('ours', '1', { preInstalled: true });
    // Version 1.2 of supply is both installed and offered, and 1.3 is newer. The entry future
    // demands a minVersion of 999, and flow belongs to the project section.
    extensionsCatalog.catalog = [
        entry('meter', '1.9'),
        entry('meter', '1.10', { displayName: 'a meter', description: 'Six digits', author: 'Acme' }),
        entry('supply', '1.3'),
        entry('supply', '1.2'),
        entry('supply', '1.0'),
        entry('future', '1', { brivon: { minVersion: '999' } }),
        entry('flow', '1', { extensionType: 'pext' })
    ];
    store = new ExtensionsManagerStore();
});

test('merges installed and offered versions, the installed copy for its own', () => {
    const supply = store.getExtensionVersionsById('supply')!;
    expect(supply.allVersions.map(({ version, installationFolderPath }) => [version, installationFolderPath])).toEqual([
        ['1.3', undefined], ['1.2', '/supply'], ['1.0', undefined]
    ]);
    expect(supply.versionInFocus).toBe(extensions.get('supply'));
    // As plain text 1.9 would sort after 1.10, so this holds only when the parts are compared as
    // numbers.
    expect(store.getExtensionVersionsById('meter')?.versionInFocus.version).toBe('1.10');
    // Left out are ours as preinstalled, future for its minVersion and flow for its section.
    expect(ids(store.all)).toEqual(['supply', 'meter']);
});

test('opens on the new versions until the user picks a filter', () => {
    expect(store.viewFilter).toBe(ViewFilter.NEW_VERSIONS);
    expect(store.extensionNodes.map(({ id }) => id)).toEqual(['supply']);
    store.viewFilter = ViewFilter.ALL;
    // Nodes are sorted by title, so "a meter" precedes "Power supply", although store.all lists
    // supply first.
    expect(store.extensionNodes.map(({ id }) => id)).toEqual(['meter', 'supply']);
    expect(ids(store.newVersionsInAllSections)).toEqual(['supply']);
});

test.each([
    ['acme', ['supply', 'meter']],
    ['ACME+digits', ['meter']],
    ['acme+', ['supply', 'meter']],
    [' six ', ['meter']],
    ['acme + digits', []]
])('searches for "%s"', (text, found) => {
    store.onSearchChange({ target: { value: text } });
    expect(ids(store.all)).toEqual(found);
    expect(store.viewFilter).toBe(ViewFilter.ALL);
});

test('another section keeps a filter that shows something there, and selects something', () => {
    store.viewFilter = ViewFilter.INSTALLED;
    store.switchToProjectExtensions();
    // Nothing is installed in the project section, so INSTALLED gives way to ALL. On the way back
    // NOT_INSTALLED still finds meter and therefore stays.
    expect([store.viewFilter, store.selectedExtension?.id]).toEqual([ViewFilter.ALL, 'flow']);
    store.viewFilter = ViewFilter.NOT_INSTALLED;
    store.switchToInstrumentExtensions();
    expect([store.viewFilter, store.selectedExtension?.id]).toEqual([ViewFilter.NOT_INSTALLED, 'meter']);
    // An id that is not listed falls back to the first listed node.
    store.selectExtensionById('gone');
    expect(store.selectedExtension?.id).toBe('meter');
});

test.each([
    [{ description: 'One', moreDescription: ' Two' }, 'One.\nTwo.'],
    [{ description: 'One. ', moreDescription: 'Two.' }, 'One.\nTwo.'],
    [{ moreDescription: 'Two' }, 'Two.'],
    [{ description: 'One' }, 'One']
])('describes %o', (texts, description) => {
    expect(getFullDescription(entry('x', '1', texts))).toBe(description);
});
