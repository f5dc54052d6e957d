/*
 * Checks which differences diffProjects finds between two small projects, and that their records
 * can be taken back. The projects are made from JSON, with boxes as pages. compare opens both
 * states, leaves the later one in the shared store, and lets list flatten the tree of records into
 * pairs of a text and its record. The table of cases drives both the search and the reverts; the
 * tests after it cover a missing state before and a project that was edited after the comparison.
 */
import { describe, expect, test } from 'vitest';
import { type ClassInfo, makeClassInfo } from '../../project/common/model/class-info.ts';
import { registerClass } from '../../project/common/model/class-registry.ts';
import { PropertyType } from '../../project/common/model/property-type.ts';
import { QelObject } from '../../project/common/model/qel-object.ts';
import { getJSON, loadProject } from '../../project/common/store/project-text.ts';
import { ProjectStore } from '../../project/common/store/project-store.ts';
import { atOnce } from '../../project/common/work-in-slices.ts';
import {
    type ArrayChanges,
    ArrayElementUpdated,
    ArrayPropertyChange,
    ArrayPropertyValueUpdated,
    type ObjectChanges,
    ObjectPropertyValueUpdated,
    type ProjectChange
} from './change-records.ts';
import './changes.ts';
import { diffProjects } from './diff.ts';

class Box extends QelObject {
    /**
     * These are declared only, as real fields could be set to undefined after the constructor of
     * QelObject has run.
     */
    declare name: string;
    declare left?: number | string | null;
    declare tags?: unknown;
    declare lid?: Box;
    declare boxes: Box[];

    /**
     * The order here is the order in which the differences of a box are expected.
     */
    static override classInfo: ClassInfo<Box> = makeClassInfo({
        properties: [
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'left', type: PropertyType.Any },
            { name: 'tags', type: PropertyType.JSON },
            { name: 'lid', type: PropertyType.Object, typeClass: Box, isOptional: true },
            { name: 'boxes', type: PropertyType.Array, typeClass: Box }
        ]
    });
}
// Registered under this name, the class serves for the elements of userPages.
registerClass('Page', Box);

type BoxJson = Record<string, unknown>;

/** Named as its id. */
const box = (objID: string, values: BoxJson = {}): BoxJson => ({ objID, name: objID, ...values });

function open(type: 'project-editor' | 'read-only', userPages: BoxJson[]): ProjectStore {
    const store = ProjectStore.create({ type });
    // The id of changes differs between the two stores on purpose: the case of equal projects
    // passes only if the comparison leaves that part out.
    const json = { objID: 'project', settings: { objID: 'settings', general: { objID: 'general' }, build: { objID: 'build' } }, userPages, changes: { objID: type } };
    store.setProject(loadProject(store, JSON.stringify(json)), undefined);
    return store;
}

/** Each record with its place, as in "a.left: updated". */
function* list(found: ObjectChanges | ArrayChanges, place = ''): Generator<[string, ProjectChange]> {
    for (const change of found.changes) {
        // Takes the kind from the end of the class name: ArrayElementRemoved gives "removed", and
        // ArrayPropertyValueUpdated gives "updated".
        const kind = change.constructor.name.replace(/^.*(Added|Removed|Updated)$/, '$1').toLowerCase();
        const { name } = change.propertyInfo;
        // A removed element has no state after, so its id comes from the state before.
        const element = change instanceof ArrayPropertyChange ? (change.elementAfter ?? change.elementBefore)!.objID : undefined;
        // For an element the place already ends with the name of its list: "userPages" and the id
        // "a" give "userPages[a]", and the property left in it then gives "userPages[a].left".
        const path = element ? `${place}[${element}]` : place ? `${place}.${name}` : name;
        // The new order has no record among the changes of the list, so it's told in the text of
        // the list itself.
        const isShuffled = change instanceof ArrayPropertyValueUpdated && change.arrayChanges.shuffled;
        // A record comes before those inside it, which makes the first one the widest.
        yield [`${path} ${isShuffled ? 'shuffled' : kind}`, change];
        if (change instanceof ArrayPropertyValueUpdated) yield* list(change.arrayChanges, path);
        if (change instanceof ObjectPropertyValueUpdated || change instanceof ArrayElementUpdated) yield* list(change.objectChanges, path);
    }
}

/**
 * Set by each comparison; the reverts and the checks after it work on this project.
 */
let store: ProjectStore;

function compare(before: BoxJson[], after: BoxJson[]): [string, ProjectChange][] {
    // The state after must be the open project, since reverts look there for the objects by id.
    store = open('project-editor', after);
    return [...list(atOnce(diffProjects(open('read-only', before).project!, store.project!)))];
}

const PAGES = 'userPages updated';

/**
 * Each case has a title, the pages before, the pages after and the expected texts. A null counts
 * as a value, so its loss is a removal, and the order of keys in a record counts as well.
 */
const cases: [string, BoxJson[], BoxJson[], string[]][] = [
    ['the same', [box('a', { boxes: [box('b')] })], [box('a', { boxes: [box('b')] })], []],
    ['another order', [box('a'), box('b'), box('c')], [box('c'), box('a'), box('b')], ['userPages shuffled']],
    ['a new one in front', [box('a'), box('b')], [box('c'), box('a'), box('b')], [PAGES, 'userPages[c] added']],
    ['one has gone', [box('a'), box('b')], [box('b')], [PAGES, 'userPages[a] removed']],
    ['moved and changed', [box('a'), box('b')], [box('b', { left: 1 }), box('a')], ['userPages shuffled', 'userPages[b] updated', 'userPages[b].left added']],
    ['a null has gone', [box('a', { left: null })], [box('a')], [PAGES, 'userPages[a] updated', 'userPages[a].left removed']],
    ['a number has become a text', [box('a', { left: 1 })], [box('a', { left: '1' })], [PAGES, 'userPages[a] updated', 'userPages[a].left updated']],
    ['the order of keys', [box('a', { tags: { a: 1, b: 2 } })], [box('a', { tags: { b: 2, a: 1 } })], [PAGES, 'userPages[a] updated', 'userPages[a].tags updated']],
    ['equal records', [box('a', { tags: { a: [] } })], [box('a', { tags: { a: [] } })], []],
    ['an object has come', [box('a')], [box('a', { lid: box('b') })], [PAGES, 'userPages[a] updated', 'userPages[a].lid added']],
    ['an object has gone', [box('a', { lid: box('b', { boxes: [box('c')] }) })], [box('a')], [PAGES, 'userPages[a] updated', 'userPages[a].lid removed']],
    [
        'deep inside',
        [box('a', { lid: box('b', { boxes: [box('c'), box('d')] }) })],
        [box('a', { lid: box('b', { boxes: [box('d', { name: 'e' })] }) })],
        [
            ...[PAGES, 'userPages[a] updated', 'userPages[a].lid updated', 'userPages[a].lid.boxes updated', 'userPages[a].lid.boxes[d] updated'],
            ...['userPages[a].lid.boxes[d].name updated', 'userPages[a].lid.boxes[c] removed']
        ]
    ]
];

describe.each(cases)('%s', (_title, before, after, expected) => {
    test('is found', () => {
        expect(compare(before, after).map(([text]) => text)).toEqual(expected);
    });

    test('each difference can be taken back in one step, and all together give the state before', () => {
        // Compared anew, so that this test starts with a fresh store and an empty undo history.
        const changes = compare(before, after);
        const textAfter = getJSON(store);
        for (const [text, change] of changes) {
            change.revert(store.project!);
            // Without this a revert that does nothing would pass, since the undo after it would
            // also leave the text as it was.
            expect(getJSON(store), text).not.toBe(textAfter);
            store.undoManager.undo();
            expect(getJSON(store), text).toBe(textAfter);
            // Nothing is left to undo, so the revert was a single step. The next record also
            // starts from the state that was compared.
            expect(store.undoManager.canUndo, text).toBe(false);
        }
        // The first one is the list of pages as a whole.
        changes[0]?.[1].revert(store.project!);
        // Only the pages are compared, because the ids of changes differ between the stores. Where
        // nothing differs there is no first record, and the pages must be equal already.
        expect(JSON.parse(getJSON(store)).userPages).toEqual(JSON.parse(getJSON(open('read-only', before))).userPages);
    });
});

test('without a state before, all that there is was added, and stays', () => {
    store = open('project-editor', [box('a')]);
    const { changes } = atOnce(diffProjects(undefined, store.project!));
    const found = changes.map(({ propertyInfo, revertable }) => [propertyInfo.name, revertable]);
    // userWidgets isn't in the JSON, but the loaded project holds a value for it, and against
    // nothing that counts as added. None can be taken back, as these are properties of the project
    // itself.
    expect(found).toEqual([
        ['settings', false],
        ['userPages', false],
        ['userWidgets', false]
    ]);
});

describe('when the open project has changed since the comparison', () => {
    // Gives back a function, so that toThrow can make the call itself; where the revert should
    // succeed, it's called right away.
    const revert = (changes: [string, ProjectChange][], wanted: string) => () => changes.find(([text]) => text === wanted)![1].revert(store.project!);
    const find = (id: string) => store.project!._objectsMap.get(id) as Box;

    test('an object that has gone is not looked for at its place', () => {
        const changes = compare([box('a'), box('b')], [box('a', { left: 1 }), box('b')]);
        // The records still hold the deleted box, but a revert looks for its id in the open
        // project and finds none.
        store.deleteObject(find('a'));
        expect(revert(changes, 'userPages[a].left added')).toThrow('"a" is no longer in the project.');
        expect(revert(changes, 'userPages[a] updated')).toThrow('"a" is no longer in the project.');
    });

    test('no id comes into the project twice', () => {
        const changes = compare([box('a', { boxes: [box('c')] }), box('b')], [box('a'), box('b', { boxes: [box('c')] })]);
        expect(revert(changes, 'userPages[a].boxes[c] removed')).toThrow('"c" has moved to another place: take that back first.');
        // The order matters: c must leave b before its id is free to come back in a.
        revert(changes, 'userPages[b].boxes[c] added')();
        revert(changes, 'userPages[a].boxes[c] removed')();
        expect(find('a').boxes).toEqual([find('c')]);
    });

    test('a name that was taken meanwhile is not taken again', () => {
        const changes = compare([box('a'), box('b')], [box('b')]);
        // The name is unique, so the returning page gets "a_1". Its id is still "a", and find
        // looks for that.
        store.updateObject(find('b'), { name: 'a' });
        revert(changes, 'userPages[a] removed')();
        expect(find('a').name).toBe('a_1');
    });
});
