/*
 * Drives loading, copying and saving from end to end with a few small classes that are registered
 * here. Tests hand JSON to `open`, which loads it as a project, puts that into the store and gives
 * back the live pages together with the saved JSON, so that what was read can be compared with
 * what would be written. The tests of copies then call `createObject` on the same store. That
 * store is shared through a variable and made anew before each test.
 */
import { createHash } from 'node:crypto';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { type ClassInfo, type JsonObject, makeClassInfo } from '../model/class-info.ts';
import { registerClass } from '../model/class-registry.ts';
import { getClassInfo } from '../model/object-tree.ts';
import { PropertyType } from '../model/property-type.ts';
import { QelObject } from '../model/qel-object.ts';
import { getProject } from '../project/project-helpers.ts';
import { getJSON, loadProject } from '../store/project-text.ts';
import { ProjectStore } from '../store/project-store.ts';
import { createObject, rewireBegin, rewireEnd, wireSourceChanged } from './create-object.ts';
import type { Message } from '../model/message.ts';
import { objectToJS } from './object-writer.ts';
import { takeKey } from './take-key.ts';
import { getProjectStore } from '../store/get-project-store.ts';

/* A small flow language: pages of parts that lines connect. */

class Part extends QelObject {
    /**
     * `declare` makes these types only: the class creates no fields of its own for them.
     */
    declare name: string;
    declare parts: Part[];
    declare rate?: number;

    static override classInfo: ClassInfo<Part> = makeClassInfo({
        properties: [
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'parts', type: PropertyType.Array, typeClass: Part, isOptional: true },
            { name: 'rate', type: PropertyType.Number }
        ],
        // Two ways to end as an unknown object: 'Future' has no class, and the constructor for
        // 'Broken' throws. BrokenPart may be declared further down because this function runs only
        // when a part is made.
        getClass: (_store, { type }) => (type === 'Future' ? undefined : type === 'Broken' ? BrokenPart : Part),
        // Stands for the upgrade of an old file form: it renames an output and moves a value to
        // another key.
        beforeLoadHook: (part, json) => {
            const output = takeKey(json, 'oldOutput');
            if (output) wireSourceChanged(part, output, 'CLICKED');
            const options = takeKey(json, 'options');
            // Throws for `{}`, where `first` is undefined, and for `{ first: 5 }`, as a number has
            // no `trim`. The test of failing hooks relies on both.
            if (options) json.name = options.first.trim();
        }
    });
}
class BrokenPart extends Part {
    constructor() {
        super();
        throw new Error('This part is broken.');
    }
}
class Line extends QelObject {
    declare source: string;
    declare output: string;
    declare target: string;

    static override classInfo: ClassInfo<Line> = makeClassInfo({
        properties: (['source', 'output', 'target'] as const).map(name => ({ name, type: PropertyType.String })),
        rewire: (line, ids) => {
            // The source comes first, because the new name of the output is looked up under the
            // new id of its part.
            line.source = ids.component(line.source);
            // An output may itself be the wire id of a part, so it is translated before a new name
            // is looked up.
            line.output = ids.renamedOutput(line.source, ids.connector(line.output));
            line.target = ids.component(line.target);
        }
    });
}
class TestPage extends QelObject {
    declare parts: Part[];
    declare lines: Line[];
    declare name: string;

    /**
     * `name` has to stay behind `parts` and `lines`: the test of derived ids expects the parts of
     * a page to be placed by its index, not by its name.
     */
    static override classInfo: ClassInfo<TestPage> = makeClassInfo({
        isFlow: true,
        properties: [
            { name: 'parts', type: PropertyType.Array, typeClass: Part },
            { name: 'lines', type: PropertyType.Array, typeClass: Line },
            { name: 'name', type: PropertyType.String, unique: true }
        ]
    });
}
registerClass('Part', Part);
registerClass('Line', Line);
registerClass('Page', TestPage);

const SETTINGS = { general: { projectType: 'dashboard' }, build: {} };
let store: ProjectStore;
// `void` keeps the store from being returned: Vitest takes a function returned here for a
// clean-up.
beforeEach(() => void (store = ProjectStore.create({ type: 'project-editor' })));

/**
 * The JSON goes through text, so the loader, which changes the records it is given, can't touch
 * the objects of a test. They can be opened twice or compared afterwards. Keys of `json` win over
 * the default settings.
 */
function open(json: JsonObject): { pages: TestPage[]; saved: JsonObject } {
    const project = loadProject(store, JSON.stringify({ settings: SETTINGS, ...json }));
    // `getJSON` gets nothing but the store, so the project has to be in it before anything is
    // saved.
    store.setProject(project, undefined);
    return { pages: (project as unknown as { userPages: TestPage[] }).userPages, saved: JSON.parse(getJSON(store)) };
}

describe('what a file holds comes back', () => {
    test('parts whose classes are not known, unchanged and in their place', () => {
        const texts = { resources: [{ z: 1, a: null, _x: 1, nested: [[], {}, 'ä'] }], languages: [] };
        const { saved } = open({ texts, somethingNew: { b: 1 }, userPages: [], actions: [{ name: 'Reset', id: 3 }] });
        // Compared as text, since `toEqual` would overlook a changed order of keys. Even `_x` has
        // to stay here, where no class is known.
        expect(JSON.stringify(saved.texts)).toBe(JSON.stringify(texts));
        expect(saved.actions).toEqual([{ name: 'Reset', id: 3 }]);
        // The keys of the class come first, in its order; the unknown one moves from second place
        // to the end.
        expect(Object.keys(saved)).toEqual(['objID', 'settings', 'actions', 'userPages', 'userWidgets', 'texts', 'somethingNew']);
    });

    test('objects of unknown and of broken classes, and keys that a class does not know', () => {
        vi.spyOn(console, 'error').mockImplementation(() => {});
        const parts = [
            { type: 'Future', z: 1, a: [{}] },
            { type: 'Broken', name: 'b' },
            { objID: 'p', name: 'known', zoom: 2, rate: null }
        ];
        const { pages, saved } = open({ userPages: [{ name: 'Main', parts }] });
        expect(pages[0].parts).toHaveLength(3);
        // The first two come back to the letter, without an added id. The known part is written in
        // the order of its class, with the unknown `zoom` last.
        expect(JSON.stringify(saved.userPages[0].parts)).toBe(
            JSON.stringify([parts[0], parts[1], { objID: 'p', name: 'known', rate: null, zoom: 2 }])
        );
    });

    test('an object whose load hook fails, with a message; the rest opens', () => {
        vi.spyOn(console, 'error').mockImplementation(() => {});
        const broken = { objID: 'p2', options: {}, rate: 5, parts: [{ x: 1 }] };
        // Lies inside p3, so the element to be kept as it is should be this one and not the part
        // around it.
        const alsoBroken = { objID: 'p4', parts: [], options: { first: 5 } };
        const parts = [{ objID: 'p1', options: { first: ' a ' } }, broken, { objID: 'p3', parts: [{ name: 'in' }, alsoBroken] }];
        const { pages, saved } = open({ userPages: [{ name: 'Main', parts }] });
        expect(pages[0].parts[0].name).toBe('a');
        // `options` is there again although the hook had already run on it: the raw element is
        // kept, not what the hook left.
        expect(saved.userPages[0].parts[1]).toEqual(broken);
        expect(saved.userPages[0].parts[2].parts[1]).toEqual(alsoBroken);
        const messages: Message[] = [];
        getClassInfo(pages[0].parts[1]).check!(pages[0].parts[1], messages);
        expect(messages.map(({ text }) => text)).toEqual([expect.stringMatching(/^Can't be read, and is kept as it is: .*trim/)]);
        // A part that holds no lists can't be left out.
        expect(() => open({ settings: { general: { projectType: 'dashboard', imports: 5 }, build: {} } })).toThrow('settings/general/imports');
    });

    test('parts that lie deep in each other, whatever the order of their keys: each is copied once', () => {
        let part: JsonObject = { name: 'innermost', parts: [] };
        // Were each level copied twice, sixty levels would ask for 2 ** 60 copies and the test
        // would never end.
        for (let depth = 0; depth < 60; depth++) part = { parts: [part], name: `around ${depth}` };
        const { pages } = open({ pages: [{ parts: [part] }] });
        expect(JSON.stringify(objectToJS(pages[0]!))).toContain('innermost');
    });

    test('but nothing transient, and null where a number is none', () => {
        // `_selected` lies on the part itself and `_kept` inside a value that its class doesn't
        // know; both have to go.
        const { pages } = open({ userPages: [{ name: 'Main', parts: [{ name: 'a', _selected: true, data: { _kept: 1, x: 2 } }] }] });
        const [part] = pages[0].parts;
        // JSON has no Infinity, so the saved file holds null.
        store.updateObject(part, { rate: Infinity });
        expect(JSON.parse(getJSON(store)).userPages[0].parts).toEqual([{ objID: part.objID, name: 'a', rate: null, data: { x: 2 } }]);
    });
});

test('a damaged file names the place of the damage', () => {
    // The index in the message is the number of elements read before: `{}` is already in the list
    // when 7 is met.
    expect(() => open({ userPages: [{ name: 'Main' }, { parts: [{}, 7] }] })).toThrow(
        'userPages/1/parts/1: an object is expected, not a number.'
    );
    expect(() => open({ userPages: [{ parts: {} }] })).toThrow('userPages/0/parts: a list is expected, not an object.');
    // An old form of another shape is no reason to fail without a place.
    expect(() => open({ pages: [{ name: 'Main' }, 5] })).toThrow('userPages/1: an object is expected, not a number.');
    // A null in a list is dropped and not reported as damage, so the real line moves to the first
    // place.
    const lines = [null, { source: 'a', output: 'o', target: 'b' }];
    expect(open({ pages: [null, { name: 'Main', parts: [null, { name: 'a' }], lines }] }).saved.userPages).toMatchObject([{ parts: [{ name: 'a' }], lines: [lines[1]] }]);
    for (const text of ['[]', '{"name": "a-package"}']) expect(() => loadProject(store, text)).toThrow('The file holds no project.');
});

describe('ids', () => {
    test('a file without ids gets the same ones at each load, made of the places', () => {
        const json = { userPages: [{ name: 'Main', parts: [{ name: 'a' }, { parts: [{}, {}] }] }] };
        const { pages, saved } = open(json);
        // The project has no parent, so its path has no steps and its id is made of '/' alone. The
        // fixed value shows when the way of deriving ids changes, which would give files without
        // ids other ones.
        expect(saved.objID).toBe('6666cd76-f969-5646-9e7b-e39d750cc7d9');
        expect(open(json).saved).toEqual(saved);
        // A page has no name while its parts are read: its class lists the name behind them.
        const ids = [pages[0], ...pages[0].parts, ...pages[0].parts[1].parts].map(({ objID }) => objID);
        // The page uses its own name for its own id, but while its parts are read it counts as
        // '0'. The second part has no name and goes by its index, as do the two parts inside it.
        expect(ids).toEqual(
            ['/userPages/Main', '/userPages/0/parts/a', '/userPages/0/parts/1', '/userPages/0/parts/1/parts/0', '/userPages/0/parts/1/parts/1'].map(
                idOfPath
            )
        );
    });

    test('lines follow the wire ids of old files, flow by flow, and renamed outputs', () => {
        // Both pages use the wire ids 1 and 2, so an id must be looked up within its own page.
        const page = (output: string) => ({
            parts: [{ wireID: '1', oldOutput: 'action' }, { wireID: '2' }],
            lines: [{ source: '1', output, target: '2' }, { source: '1', output: '2' }]
        });
        const { pages, saved } = open({ userPages: [page('action'), page('other')] });
        for (const { parts, lines } of pages) {
            expect(lines[0].source).toBe(parts[0].objID);
            expect(lines[0].target).toBe(parts[1].objID);
            expect(lines[1].output).toBe(parts[1].objID);
        }
        // Only the first page draws its line from the output that the hook has renamed.
        expect(pages.map(({ lines }) => lines[0].output)).toEqual(['CLICKED', 'other']);
        expect(JSON.stringify(saved)).not.toContain('wireID');
    });

    test('a page that was copied in a text editor gets ids of its own, the same at each load, and its lines follow', () => {
        const page = { objID: 'page', parts: [{ objID: 'a' }, { objID: 'b' }], lines: [{ source: 'a', target: 'b' }] };
        // The twin pages clash by their written ids, the two named 'Main' by the ids derived from
        // the same path.
        const { pages, saved } = open({ userPages: [page, page, { name: 'Main' }, { name: 'Main' }] });
        const ids = pages.flatMap(({ objID, parts }) => [objID, ...parts.map(({ objID }) => objID)]);
        expect(new Set(ids).size).toBe(ids.length);
        for (const { parts, lines } of pages.slice(0, 2))
            expect([lines[0].source, lines[0].target]).toEqual(parts.map(({ objID }) => objID));
        // The first object to claim an id keeps it; the later one has to give way.
        expect(pages[0].parts[0].objID).toBe('a');
        // Replacement ids must not be random either, or a file would differ after each load.
        expect(open({ userPages: [page, page, { name: 'Main' }, { name: 'Main' }] }).saved).toEqual(saved);
    });

    test('copies of unknown objects get new ids inside too', () => {
        open({});
        // The parts in here never become objects of their own, so the ids must be changed in the
        // raw JSON.
        const [copy] = createObject(store, [{ objID: 'u', type: 'Future', parts: [{ objID: 'v' }], lines: [{ source: 'v' }] }], Part);
        const { objID, parts, lines } = objectToJS(copy);
        // The object and its inner part have new ids, and the line names the new id of that part.
        expect([objID === 'u', parts[0].objID === 'v', lines[0].source === parts[0].objID]).toEqual([false, false, true]);
    });

    test('objects that stand nowhere yet know their project', () => {
        open({});
        const [part] = createObject(store, [{ parts: [{}] }], Part);
        // The part is in no project, so its store can only be found through the list it was made
        // in.
        expect(getProjectStore(part.parts[0])).toBe(store);
        expect(getProject(part.parts[0])).toBe(store.project);
    });

    test('copies get new ids, and their lines join the copies', () => {
        const [page] = open({ userPages: [{ name: 'Main', parts: [{ objID: 'a' }, { objID: 'b' }], lines: [{ source: 'a', target: 'b' }] }] }).pages;
        // The same page with wire ids: these must become ids first and then the new ids of the
        // copy.
        const oldForm = { parts: [{ wireID: '1' }, { wireID: '2' }], lines: [{ source: '1', target: '2' }] };
        for (const json of [objectToJS(page), oldForm]) {
            const copy = createObject(store, json, TestPage);
            expect(copy.parts[0].objID).not.toBe('a');
            expect([copy.lines[0].source, copy.lines[0].target]).toEqual(copy.parts.map(({ objID }) => objID));
        }
        // From here to `rewireEnd` the calls share what they know of changed ids, so a line can
        // find a part that another call has made.
        rewireBegin();
        const [part] = createObject(store, [{ objID: 'a' }], Part);
        const lines = createObject(store, [{ source: 'a', target: 'elsewhere' }], Line);
        rewireEnd(lines);
        // 'elsewhere' was not copied, so the line keeps pointing to it.
        expect([lines[0].source, lines[0].target]).toEqual([part.objID, 'elsewhere']);
        // Making a copy must leave the lines of the original alone.
        expect(page.lines[0].source).toBe('a');
    });

    test('a copy that failed half-way leaves the next one whole', async () => {
        const [page] = open({ userPages: [{ parts: [{ objID: 'a' }], lines: [{ source: 'a' }] }] }).pages;
        // Being async, it turns the error into a rejection. `rewireEnd` is never reached, as in a
        // paste that breaks off.
        const paste = async () => {
            rewireBegin();
            createObject(store, { parts: 'damaged' }, TestPage);
        };
        await expect(paste()).rejects.toThrow('a list is expected');
        const copy = createObject(store, objectToJS(page), TestPage);
        expect(copy.lines[0].source).toBe(copy.parts[0].objID);
    });
});

/**
 * Uses Node's own MD5, so the expected ids don't depend on the code under test.
 */
function idOfPath(path: string): string {
    const digest = createHash('md5').update(path).digest('hex');
    return digest.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}
