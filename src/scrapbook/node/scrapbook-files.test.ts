/*
 * Checks the scrapbook services against real SQLite files in a temporary folder. Requests go
 * through run straight to the matching entry of scrapbookWorkerServices, and read and change wrap
 * it for the file at path. A read has to come before the first change, since it is what makes the
 * file. The first tests follow one item through its life and then the refusal of outdated changes;
 * the last ones hand in files that were written without these services.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { changeItem, type ItemValues, type KnownItem, OUTDATED, readItemProject, readScrapbook, type StoredItem } from '../common/scrapbook-services.ts';
import { scrapbookWorkerServices } from './scrapbook-worker-services.ts';

let folder: string;
let path: string;
beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'brivon-scrapbook-'));
    // The folder "new" does not exist yet, so the first read has to make it along with the file.
    path = join(folder, 'new', 'Mine.qel-scrapbook');
});
afterEach(() => rmSync(folder, { recursive: true }));

/**
 * Finds the entry by the identity of its service object. The context is an empty object, which
 * suits only work that takes nothing from it. Results and errors come at once, without a promise.
 */
const run = <Input, Result>(service: { serviceName: string; types?: [Input, Result] }, input: unknown) =>
    scrapbookWorkerServices.find(entry => entry.service === (service as unknown))!.run(input, {} as never) as any;

const read = (file = path): StoredItem[] => run(readScrapbook, { path: file, mayCreate: true });
const change = (id: string, from: KnownItem | null, to: ItemValues | null) => run(changeItem, { path, id, from, to });
const textOf = (bytes: Uint8Array) => new TextDecoder().decode(bytes);
const project = (content: object) => new TextEncoder().encode(JSON.stringify(content));

/**
 * Covers the special cases of getAllObjects: "warn" is listed right after "base", which contains
 * it, the fragment counts because it has a component, "Main" counts without any, and the empty
 * list of fonts yields no group.
 */
const styled = project({ styles: [{ name: 'base', childStyles: [{ name: 'warn' }] }], userPages: [{ name: '$FlowFragment', components: [{}] }, { name: 'Main' }], fonts: [] });

test('an item is made, changed and deleted; each answer has what undoing it takes', () => {
    expect(read()).toEqual([]);
    const { digest, contents } = change('1', null, { name: 'Card', description: '', project: styled });
    expect(contents.map(({ groupName, objects }: { groupName: string; objects: string[] }) => `${groupName}: ${objects}`)).toEqual([
        'Flow Fragment: $FlowFragment',
        'Pages: Main',
        'Styles: base,warn'
    ]);
    // A new name replaces no project, so there is no former text, digest or contents to answer.
    expect(change('1', { name: 'Card' }, { name: 'Reading' })).toEqual({});
    const changed = change('1', { digest }, { project: project({}) });
    expect(textOf(changed.formerProject)).toBe(textOf(styled));
    expect(textOf(run(readItemProject, { path, id: '1' }).project)).toBe('{}');
    expect(read()).toEqual([{ id: '1', name: 'Reading', description: '', digest: changed.digest, contents: [] }]);
    // A deletion names all that is known of the item, so a change to any of these values elsewhere
    // would stop it.
    expect(textOf(change('1', { name: 'Reading', description: '', digest: changed.digest }, null).formerProject)).toBe('{}');
    expect(read()).toEqual([]);
});

// Each row gives the id, what the caller takes for granted and what it wants. Item "1" exists with
// the name "Card", so the first four fail on a difference, and the last one because "2" was never
// made.
test.each<[string, string, KnownItem | null, ItemValues | null]>([
    ['another name than the one that was changed', '1', { name: 'Old' }, { name: 'Mine' }],
    ['a newer project', '1', { digest: 'old' }, { project: project({}) }],
    ['a newer project in an item that is to be deleted', '1', { name: 'Card', description: '', digest: 'old' }, null],
    ['an item of this id already', '1', null, { name: 'Card', description: '', project: project({}) }],
    ['no such item any more', '2', { name: 'Card' }, { name: 'Mine' }]
])('nothing is written where the file has %s', (_, id, from, to) => {
    read();
    change('1', null, { name: 'Card', description: '', project: styled });
    const before = read();
    expect(() => change(id, from, to)).toThrow(expect.objectContaining({ code: OUTDATED }));
    expect(read()).toEqual(before);
});

describe('files from elsewhere', () => {
    // Writes the file with plain SQL, past the checks and the table definition of the services.
    const make = (sql: string): string => {
        const file = join(folder, 'foreign.qel-scrapbook');
        new Database(file).exec(sql).close();
        return file;
    };

    test('rows of any type are shown, also with a project that is none', () => {
        // The columns have no types or constraints here, so a number, NULL and a blob can stand in
        // them. The row without an id is left out. "{" can't be parsed and gives no contents,
        // while "[]" can and gives an empty list.
        const file = make(`CREATE TABLE items1(id, name, description, qel_project); INSERT INTO items1 VALUES (7, NULL, x'41', '{'), (NULL, 'lost', '', '{}'), ('b', 'list', NULL, '[]')`);
        expect(read(file).map(({ id, name, description, contents }) => [id, name, description, contents])).toEqual([
            ['7', '', 'A', undefined],
            ['b', 'list', '', []]
        ]);
    });

    test.each([
        ['a table of other columns', 'CREATE TABLE items1(id)'],
        ['a view that never ends', "CREATE VIEW items1 AS WITH RECURSIVE n(id) AS (SELECT 1 UNION ALL SELECT id FROM n) SELECT id, '' name, '' description, '' qel_project FROM n"]
    ])('%s is refused', (_, sql) => {
        // The view has all four columns, so only the check for views can refuse it, and that has
        // to happen before anything reads from it.
        expect(() => read(make(sql))).toThrow('"foreign.qel-scrapbook" is no scrapbook.');
    });

    test('what is no database stays as it is', () => {
        const file = join(folder, 'text');
        writeFileSync(file, 'A text of some length, which is no database.'.repeat(30));
        expect(() => read(file)).toThrow('the file is not a database');
    });
});
