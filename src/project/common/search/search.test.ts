/*
 * Runs pattern search, reference search, renaming and the store's current search against real
 * projects. A small class with one property for each case that matters is registered as the page
 * class, and open() fills a fresh project with such pages and keeps store, project and things for
 * the test to read. Generator searches are drained at once and compared as labels, in the order of
 * the walk. The searches started through store.currentSearch report by callback and go on after
 * the call returns, so those tests collect events and wait for the last one before they compare.
 */
import { action, autorun, observable } from 'mobx';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { createObject } from '../file/create-object.ts';
import { provideExpressionServices, type ResolvedName } from '../expression-services.ts';
import type { Message } from '../model/message.ts';
import { type ClassInfo, makeClassInfo } from '../model/class-info.ts';
import { registerClass } from '../model/class-registry.ts';
import { objectToString } from '../model/labels.ts';
import { PropertyType } from '../model/property-type.ts';
import { QelObject } from '../model/qel-object.ts';
import { checkObjectReference } from '../project/asset-checks.ts';
import type { Project } from '../project/project.ts';
import { ProjectStore } from '../store/project-store.ts';
import type { SearchEvent } from './current-search.ts';
import { findAllOccurrences, type PatternParameters, replacePattern, searchForPattern } from './pattern-search.ts';
import { isAnyReferenced, isReferenced, searchForAllReferences, searchForReference } from './reference-search.ts';
import { renameObject } from './rename.ts';

/**
 * Stands in for a page. The fields are only declared, so the class emits no initialisers that
 * could overwrite what the class info sets up.
 */
class Thing extends QelObject {
    declare name: string;
    declare text?: string;
    declare size?: number;
    declare uses?: string;
    declare usedIn?: string[];
    declare formula?: string;
    declare locked?: string;
    declare hidden?: string;

    /**
     * The order here is the order of the hits that the tests expect. Of these properties, a
     * reference search looks at uses, usedIn and formula alone: their type, collection path or
     * flowProperty lets canRefer accept them. A name written in text is therefore no reference.
     */
    static override classInfo: ClassInfo<Thing> = makeClassInfo({
        properties: [
            { name: 'name', type: PropertyType.String },
            { name: 'text', type: PropertyType.String },
            { name: 'size', type: PropertyType.Number },
            { name: 'uses', type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'userPages' },
            { name: 'usedIn', type: PropertyType.ConfigurationReference },
            { name: 'formula', type: PropertyType.String, flowProperty: 'input', expressionType: 'any' },
            { name: 'locked', type: PropertyType.String, readOnlyInPropertyGrid: true },
            { name: 'hidden', type: PropertyType.String, skipSearch: true }
        ]
    });
}
// Lets the plain objects given as userPages become Things, which the casts below rely on.
registerClass('Page', Thing);

/**
 * Shared by the tests and replaced by each open(). Helpers must read them when called, not keep an
 * earlier value.
 */
let store: ProjectStore;
let project: Project;
let things: Thing[];

/**
 * Starts over with a new store, so nothing carries over from another test. The two configurations
 * are what usedIn can name. The list in things is the project's own: deleting or adding pages
 * shows in it, and its indexes shift.
 */
function open(userPages: object[]): void {
    store = ProjectStore.create({ type: 'project-editor' });
    store.newProject();
    project = store.project!;
    store.updateObject(project, { userPages } as Record<string, unknown>);
    store.updateObject(project.settings.build, { configurations: [{ name: 'Default' }, { name: 'Small' }] });
    things = (project as unknown as { userPages: Thing[] }).userPages;
}

/**
 * Drops the undefined entries, which only mark where a search can pause, and turns each hit into a
 * label such as "Size: 1234".
 */
const found = (hits: Iterable<QelObject | undefined>) => [...hits].filter(hit => hit !== undefined).map(objectToString);

describe('a pattern', () => {
    // Leaves replace absent unless a test gives it, because even an empty replacement makes the
    // search apply the stricter rules for replacing.
    const search = (parameters: Partial<PatternParameters>) =>
        found(searchForPattern(project, { pattern: '', matchCase: false, matchWholeWord: false, ...parameters }));

    // The second page holds near misses: "axb" would match a.b if the dot were a wildcard, and
    // hidden contains "ab" but is skipped by searches.
    beforeEach(() =>
        open([
            { name: 'one', text: 'xaBy (a.b) 12', size: 1234, locked: 'ab' },
            { name: 'two', text: 'axb', hidden: 'ab' }
        ])
    );

    test('is found in values of all kinds, by case and by whole words', () => {
        expect(search({ pattern: 'Ab' })).toEqual(['Text: xaBy (a.b) 12', 'Locked: ab']);
        expect(search({ pattern: 'Ab', matchCase: true })).toEqual([]);
        // The brackets around a.b count as word boundaries. An unescaped dot would also report
        // "axb" here, and an unescaped "(" in the next search would make the RegExp constructor
        // throw.
        expect(search({ pattern: 'a.b', matchWholeWord: true })).toEqual(['Text: xaBy (a.b) 12']);
        expect(search({ pattern: '(a' })).toEqual(['Text: xaBy (a.b) 12']);
        // Numbers are searched as text. The first page's text contains 12 as well, so this asks
        // only that the number is among the hits.
        expect(search({ pattern: '12' })).toContain('Size: 1234');
    });

    test('is replaced only where the user may change the value and a number stays one', () => {
        // The locked value drops out as soon as a replacement is given, since the user can't
        // change it.
        expect(search({ pattern: 'ab', replace: 'x' })).toEqual(['Text: xaBy (a.b) 12']);
        // For a number, the replacement itself must begin like one: parseFloat reads "12x" as 12,
        // but "x12" as NaN.
        expect(search({ pattern: '23', replace: '12x' })).toEqual(['Size: 1234']);
        expect(search({ pattern: '23', replace: 'x12' })).toEqual([]);
        const parameters = { pattern: '23', matchCase: true, matchWholeWord: false };
        // "1234" becomes "194" and is parsed back, so a number stays a number.
        expect(replacePattern(1234, { ...parameters, replace: '9' })).toBe(194);
        // In a replacement string, $& would insert the match, giving "$ 23 23" again. The
        // replacement is passed as a function, so it is inserted literally.
        expect(replacePattern('$ 23 23', { ...parameters, replace: '$&' })).toBe('$ $& $&');
        // Nothing is left to parse, so the answer is undefined rather than NaN or an empty text.
        expect(replacePattern(23, { ...parameters, replace: '' })).toBe(undefined);
    });

    // The first hit changes the list from a, b, c, d to b, d, e while the walk is paused at a.
    // Index 0 then holds another object, so visitList starts again and skips what it has visited:
    // b, d and e follow, and c is never reached.
    test('is looked for in the project as it is when the search goes on', () => {
        open(['a', 'b', 'c', 'd'].map(name => ({ name, text: 'find' })));
        const parameters = { pattern: 'find', matchCase: false, matchWholeWord: false };
        const owners: string[] = [];
        for (const hit of searchForPattern(project, parameters)) {
            if (!hit) continue;
            owners.push((hit._qel_parent as Thing).name);
            // Restricts the change to the first hit; otherwise later hits would delete and add
            // pages too.
            if (owners.length > 1) continue;
            // Both elements are read before anything is deleted, so these are a and c.
            store.deleteObjects([things[0], things[2]]);
            store.addObject(things, createObject(store, { name: 'e', text: 'find' }, Thing));
        }
        expect(owners).toEqual(['a', 'b', 'd', 'e']);
    });

    test('has at most 1000 places in a text', () => {
        expect(findAllOccurrences('aA a_', 'a', false, false)).toHaveLength(3);
        // The first a is followed by a word character and so is no whole word; the one at 3 ends
        // the text.
        expect(findAllOccurrences('aA a', 'a', true, true)).toEqual([{ start: 3, end: 4 }]);
        expect(findAllOccurrences('ab'.repeat(1500), 'ab', true, false)).toHaveLength(1000);
    });
});

describe('references', () => {
    /** A language of names only; "lib." stands before names of another project. */
    const resolveNames = (_owner: QelObject, _info: unknown, text: string): ResolvedName[] =>
        [...text.matchAll(/[\w.]+/g)].map(({ 0: name, index }) => ({
            start: index,
            end: index + name.length,
            object: things.find(thing => thing.name === name)
        }));

    beforeEach(() => {
        // "lib.speed" is read as one name, and no thing is called that, so it resolves to no
        // object although it contains "speed".
        provideExpressionServices({ resolveNames });
        open([{ name: 'speed' }, { uses: 'speed', formula: 'speed + lib.speed / speed', text: 'speed' }, { usedIn: ['Small', 'Default'] }]);
    });

    test('are what names mean, not how they are written', () => {
        // A value that is the name as a whole has no positions. In the formula, 0 to 5 and 20 to
        // 25 are the two plain names; the stretch from 8 to 17 is lib.speed and isn't reported.
        const hits = [...searchForReference(project, things[0])].filter(hit => hit !== undefined);
        expect(hits.map(({ _qel_key, foundPositions }) => [_qel_key, foundPositions])).toEqual([
            ['uses', undefined],
            [
                'formula',
                [
                    { start: 0, end: 5 },
                    { start: 20, end: 25 }
                ]
            ]
        ]);
        // The last two pages were given no name, and without one nothing can refer to them. Ten
        // entries are just enough for isAnyReferenced to take its single walk instead of asking
        // for each object.
        expect(things.map(isReferenced)).toEqual([true, false, false]);
        // Many are looked for in one go.
        expect(things.map(thing => isAnyReferenced(Array(10).fill(thing)))).toEqual([true, false, false]);
        // The list in usedIn is one value and so one hit, though it names two configurations.
        expect(found(searchForAllReferences(project))).toEqual(['Uses: speed', 'Formula: speed + lib.speed / speed', 'Used in: Small,Default']);
    });

    test('follow a new name in one undo step', () => {
        // Forgets the steps that open() made, so that canUndo can show below that two undos take
        // back both renames completely.
        store.undoManager.clear();
        renameObject(things[0], 'velocity');
        renameObject(project.settings.build.configurations[1], 'Tiny');
        // The new name is three characters longer, so replacing from left to right would shift the
        // second place. The places are replaced from the last to the first.
        expect([things[0].name, things[1].uses, things[1].formula, things[1].text]).toEqual([
            'velocity',
            'velocity',
            'velocity + lib.speed / velocity',
            'speed'
        ]);
        // In a list, just the entries equal to the old name change.
        expect(things[2].usedIn).toEqual(['Tiny', 'Default']);
        store.undoManager.undo();
        store.undoManager.undo();
        expect([things[0].name, things[1].formula, store.undoManager.canUndo]).toEqual(['speed', 'speed + lib.speed / speed', false]);
    });

    test('follow the new name of an import', () => {
        store.updateObject(project.settings.general, { imports: [{ projectFilePath: 'a', importAs: 'lib' }] });
        store.updateObject(things[1], { uses: 'lib.speed' });
        // The third argument says which property receives the new name. In "lib.speed" the import
        // is only the part before the dot, and the rest must survive.
        renameObject(project.settings.general.imports[0], 'base', 'importAs');
        expect([things[1].uses, project.settings.general.imports[0].importAs]).toEqual(['base.speed', 'base']);
    });

    test('to nothing and to several things are reported', () => {
        // Sets the reference and returns the texts of the messages that the check adds to the
        // array.
        const check = (uses: string | undefined, isMandatory?: boolean) => {
            const messages: Message[] = [];
            store.updateObject(things[1], { uses });
            checkObjectReference(things[1], 'uses', messages, isMandatory);
            return messages.map(({ text }) => text);
        };
        expect(check('speed')).toEqual([]);
        expect(check(undefined)).toEqual([]);
        expect(check(undefined, true)).toEqual(['"Uses": not set.']);
        expect(check('none')).toEqual(['"Uses": "none" not found.']);
        // Now two pages share the name, so the same reference that passed above is ambiguous.
        store.updateObject(things[2], { name: 'speed' });
        expect(check('speed')).toEqual(['Ambiguous, 2 have the name "speed"']);
    });
});

test('a new search ends the one that runs; each hears of it', async () => {
    open(Array.from({ length: 9 }, () => ({ text: 'find me' })));
    const events: string[] = [];
    // The count covers both listeners. The eighth event, the third value of b, gets false as its
    // answer, which ends the search although nine pages match.
    const listen = (name: string) => (event: SearchEvent) => {
        events.push(`${name} ${event.type}`);
        return events.length < 8;
    };
    const parameters = { type: 'pattern', pattern: 'find', matchCase: false, matchWholeWord: false } as const;
    store.currentSearch.startNewSearch({ ...parameters, searchCallback: listen('a') });
    store.currentSearch.startNewSearch({ ...parameters, searchCallback: listen('b') });
    await vi.waitFor(() => expect(events.at(-1)).toBe('b finish'));
    // The callback has had enough after the second value.
    expect(events).toEqual(['a clear', 'a start', 'b clear', 'a finish', 'b start', 'b value', 'b value', 'b value', 'b finish']);
});

// The outer callback starts the inner search at its first value and then asks its own to stop.
// That must not stop the inner one. Only the inner events are recorded.
test('a search that begins in the middle of another one goes to its end', async () => {
    open([{ text: 'find me' }]);
    const parameters = { type: 'pattern', pattern: 'find', matchCase: false, matchWholeWord: false } as const;
    const events: string[] = [];
    const searchCallback = ({ type }: SearchEvent) => {
        if (type !== 'value') return true;
        store.currentSearch.startNewSearch({ ...parameters, searchCallback: event => void events.push(event.type) });
        return false;
    };
    store.currentSearch.startNewSearch({ ...parameters, searchCallback });
    await vi.waitFor(() => expect(events).toEqual(['clear', 'start', 'value', 'finish']));
});

test('a search finishes although what it finds could not be shown', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    open([{ text: 'find me' }]);
    // Throws for a value but not for the other events, so finish can still arrive as the last
    // call.
    const searchCallback = vi.fn(({ type }: SearchEvent) => {
        if (type === 'value') throw new Error('No label');
    });
    store.currentSearch.startNewSearch({ type: 'pattern', pattern: 'find', matchCase: false, matchWholeWord: false, searchCallback });
    await vi.waitFor(() => expect(searchCallback).toHaveBeenLastCalledWith({ type: 'finish' }));
});

test('views follow a search by slices, not by hits', async () => {
    open(Array.from({ length: 1000 }, () => ({ text: 'find me' })));
    // Shallow, so the hits are stored as they are and only the array is observed.
    const hits = observable.array<unknown>([], { deep: false });
    const follow = vi.fn(() => void hits.length);
    const stop = autorun(follow);
    const add = action((hit: unknown) => void hits.push(hit));
    // Returns undefined, which doesn't end the search: only then can all 1000 hits arrive.
    const searchCallback = (event: SearchEvent) => void (event.type === 'value' && add(event.valueObject));
    store.currentSearch.startNewSearch({ type: 'pattern', pattern: 'find', matchCase: false, matchWholeWord: false, searchCallback });
    await vi.waitFor(() => expect(hits).toHaveLength(1000));
    stop();
    // Outside a batch, each push would run the autorun again, about 1000 times. Staying below 500
    // needs several hits to share one batch.
    expect(follow.mock.calls.length).toBeLessThan(500);
});
