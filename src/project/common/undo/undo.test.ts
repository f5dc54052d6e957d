/*
 * Checks undo and redo by changing a small tree of `Box` objects in a real `ProjectStore` and
 * comparing the document, selection, revision and object index afterwards. `beforeEach` gives each
 * test a new store with the boxes a, b and c, nothing to undo and a project that counts as saved,
 * and the tests rely on that start. What stands in the project is changed through the store or the
 * commands, because direct assignment throws. Many tests compare the whole document as text before
 * and after, so that a leftover in an unexpected place shows too.
 */
import { autorun } from 'mobx';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { joinBytes } from '../../../base/common/bytes.ts';
import { objectToJS } from '../file/object-writer.ts';
import { createObject } from '../file/create-object.ts';
import { type ClassInfo, makeClassInfo } from '../model/class-info.ts';
import { registerClass } from '../model/class-registry.ts';
import { getObjectPathAsString } from '../model/object-path.ts';
import { PropertyType } from '../model/property-type.ts';
import { QelObject } from '../model/qel-object.ts';
import { encodeInSlices, getJSON } from '../store/project-text.ts';
import { ProjectStore } from '../store/project-store.ts';
import { addObjects, deleteObjects, insertObject, replaceObjects } from './commands.ts';
import { UpdateCommand } from './update-command.ts';

/**
 * Can hold another box in a property (`lid`) and several in a list (`boxes`), so the tests can
 * move objects between both kinds of place. `declare` makes the fields types only: no initialiser
 * runs that could overwrite values set elsewhere.
 */
class Box extends QelObject {
    declare name: string;
    declare key?: string;
    declare identifier?: string;
    declare left: number;
    declare lid?: Box;
    declare boxes: Box[];

    /**
     * `typeClass: Box` may name the class inside its own body, because the class binding is ready
     * when static fields are evaluated.
     */
    static override classInfo: ClassInfo<Box> = makeClassInfo({
        properties: [
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'key', type: PropertyType.GUID, unique: true },
            { name: 'identifier', type: PropertyType.String, uniqueInProject: true },
            { name: 'left', type: PropertyType.Number },
            { name: 'lid', type: PropertyType.Object, typeClass: Box, isOptional: true },
            { name: 'boxes', type: PropertyType.Array, typeClass: Box }
        ],
        // The lid moves with its box.
        updateObjectValueHook: ({ lid }, { left }) => {
            // An update that leaves out `left` does not touch the lid, while 0 counts as a value.
            // The nested update has to land in the same undo step as the one that caused it.
            if (lid && left !== undefined) store.updateObject(lid, { left });
        }
    });
}
// Runs when the module loads, so the class is registered before the first `beforeEach` makes a
// project.
registerClass('Page', Box);

/**
 * Replaced before each test. The hook in `Box` reads it when it runs, so it works on the current
 * test's store.
 */
let store: ProjectStore;
/**
 * The project's own list and no copy: after a deletion `boxes[0]` is another box, which several
 * tests make use of.
 */
let boxes: Box[];
let selection: unknown;

beforeEach(() => {
    store = ProjectStore.create({ type: 'project-editor' });
    store.newProject();
    boxes = (store.project as unknown as { userPages: Box[] }).userPages;
    addObjects(boxes, ['a', 'b', 'c'].map(makeBox));
    // Adding the three boxes is itself a change. Without this, `canUndo` would be true at the
    // start and one undo too many would empty the list.
    store.undoManager.clear();
    // Adding the boxes also made a new revision. Taking it as the saved one lets `isModified`
    // start as false.
    store.savedRevision = store.lastRevision;
    selection = undefined;
    // Both functions work on the variable itself, so a test plays the selecting view by assigning
    // `selection`.
    store.undoManager.selection = { get: () => selection, set: value => (selection = value) };
});

/**
 * The box stands nowhere until it is added, and may be changed directly until then.
 */
const makeBox = (name: string) => createObject(store, { name, left: 0 }, Box);
const names = () => boxes.map(({ name }) => name).join(' ');
/**
 * The whole project as one string, so that `toBe` also notices differences in order.
 */
const document = () => JSON.stringify(objectToJS(store.project!));

describe('steps', () => {
    test('outside groups each change is one, called by what it changes', () => {
        const { undoManager } = store;
        store.updateObject(boxes[0], { left: 1 });
        store.updateObject(boxes[0], { left: 2, name: 'first' });
        // The box's new name appears here, and the old one after undoing, because a description is
        // worked out when it is read.
        expect(undoManager.undoDescription).toBe('Changed (Left, Name): first');
        undoManager.undo();
        expect([boxes[0].left, boxes[0].name, undoManager.undoDescription]).toEqual([1, 'a', 'Changed (Left): a']);
        undoManager.undo();
        // The redo stack now holds both steps; the one undone last, which was made first, is on
        // top.
        expect([boxes[0].left, undoManager.canUndo, undoManager.redoDescription]).toEqual([0, false, 'Changed (Left): a']);
        undoManager.redo();
        // One step can still be redone at this point. Executing a new command empties the redo
        // stack.
        store.updateObject(boxes[1], { left: 5 });
        expect(undoManager.canRedo).toBe(false);
    });

    test('a group is one, whatever groups it holds, and ends with its owner', () => {
        const { undoManager } = store;
        const outer = undoManager.openGroup();
        store.updateObject(boxes[0], { left: 1 });
        const inner = undoManager.openGroup();
        store.deleteObject(boxes[1]);
        // The inner group is still open, so the step stays open too. Only closing the last group
        // completes it, with the update and the deletion together.
        outer.close();
        inner.close();
        expect(undoManager.isGroupOpen).toBe(false);
        undoManager.undo();
        expect([boxes[0].left, names(), undoManager.canUndo]).toEqual([0, 'a b c', false]);
    });

    test('groups that overlap are one step, and the younger can still be cancelled', () => {
        const { undoManager } = store;
        const older = undoManager.openGroup();
        store.updateObject(boxes[0], { left: 1 });
        const younger = undoManager.openGroup();
        store.updateObject(boxes[1], { left: 2 });
        older.close();
        store.updateObject(boxes[2], { left: 3 });
        expect(undoManager.isGroupOpen).toBe(true);
        // The younger group began when the step held one command. Cancelling reverses what came
        // after that, the values 3 and 2, although the older group has closed in between, and
        // keeps the first update.
        younger.cancel();
        expect(boxes.map(({ left }) => left)).toEqual([1, 0, 0]);
        undoManager.undo();
        expect([boxes[0].left, undoManager.canUndo]).toEqual([0, false]);
    });

    test('views see the changes of a group at once', () => {
        const seen: string[] = [];
        const stop = autorun(() => seen.push(`${boxes[0].left} ${boxes[1].left}`));
        store.undoManager.inGroup(() => {
            store.updateObject(boxes[0], { left: 1 });
            store.updateObject(boxes[1], { left: 2 });
        });
        stop();
        // There is no "1 0" between the two: `inGroup` runs in a transaction, so the autorun waits
        // until both updates are made.
        expect(seen).toEqual(['0 0', '1 2']);
    });

    test('a gesture leaves one update of each object, however often it has moved it', () => {
        // The spy still calls the real method and only counts how many commands are reversed.
        const undo = vi.spyOn(UpdateCommand.prototype, 'undo');
        const drag = store.undoManager.openGroup();
        // The first update stays as a command and each later one merges into it, so nine moves
        // leave one command that leads from 9 back to 0.
        for (let left = 1; left <= 9; left++) store.updateObject(boxes[0], { left });
        drag.close();
        store.undoManager.undo();
        expect([boxes[0].left, undo.mock.calls.length]).toEqual([0, 1]);
    });

    test('cancelling restores the document, the selection and what could be redone', () => {
        const { undoManager } = store;
        store.updateObject(boxes[0], { left: 1 });
        undoManager.undo();
        const before = document();
        selection = 'b';
        const gesture = undoManager.openGroup();
        store.updateObject(boxes[0], { left: 2 });
        // With a and b gone, `boxes[0]` is c in the lines that follow. Cancelling `part` therefore
        // sets c back to 0 and leaves the deletion in force.
        store.deleteObjects([boxes[0], boxes[1]]);
        const part = undoManager.openGroup();
        store.updateObject(boxes[0], { left: 9 });
        part.cancel();
        expect(boxes[0].left).toBe(0);
        // Changed on purpose: the "b" expected below can then only come from what the step noted
        // when it began.
        selection = undefined;
        // Nothing of the step is left after this, so the redo stack that its first command had
        // emptied is put back, as is the revision from before it.
        gesture.cancel();
        expect([document(), selection, undoManager.canUndo, undoManager.redoDescription]).toEqual([before, 'b', false, 'Changed (Left): a']);
        expect(store.isModified).toBe(false);
    });

    test.each([true, false])('what was typed is undone as a whole, in one group or in none: %s', isGroup => {
        const { undoManager } = store;
        store.updateObject(boxes[0], { left: 1 });
        const [before, begun] = [document(), store.lastRevision!];
        const group = isGroup ? undoManager.openGroup() : undefined;
        for (const name of ['x', 'xy']) store.updateObject(boxes[0], { name });
        // In a group, "x" and "xy" are one command that begins at `begun`, so one undo is enough.
        // Without a group they are two steps, and `undoTo` undoes both. The update of `left` came
        // earlier and remains.
        expect([undoManager.undoTo(begun), document(), store.lastRevision, undoManager.undoDescription]).toEqual([true, before, begun, 'Changed (Left): a']);
        // `undoTo` has completed the step while the group was open, so closing the group finds no
        // open step and adds nothing.
        group?.close();
        while (undoManager.canRedo) undoManager.redo();
        expect(boxes[0].name).toBe('xy');
        // What has become one change with another is no place to go back to.
        const middle = undoManager.inGroup(() => {
            store.updateObject(boxes[0], { left: 2 });
            const { lastRevision } = store;
            store.updateObject(boxes[0], { left: 3 });
            return lastRevision!;
        });
        // The update to 3 merged into the update to 2, and the revision between them went with it.
        // No step begins there, so nothing is undone and `left` stays 3.
        expect([undoManager.undoTo(middle), boxes[0].left]).toEqual([false, 3]);
    });

    test('what fails in a group leaves nothing behind', () => {
        const before = document();
        const change = () => {
            store.updateObject(boxes[0], { left: 1 });
            throw new Error('No');
        };
        // The update before the error is reversed when `inGroup` cancels its group, and the error
        // still reaches the caller.
        expect(() => store.undoManager.inGroup(change)).toThrow('No');
        expect([document(), store.undoManager.canUndo]).toEqual([before, false]);
    });

    test('the selection comes back with the step', () => {
        selection = 'before';
        store.deleteObject(boxes[0]);
        // The selection after a step is read when the step is undone, not when it is made, so
        // setting it here is early enough.
        selection = 'after';
        store.undoManager.undo();
        expect(selection).toBe('before');
        selection = 'elsewhere';
        store.undoManager.redo();
        expect(selection).toBe('after');
    });
});

describe('the mark of unsaved changes', () => {
    test('follows undo and redo', () => {
        store.updateObject(boxes[0], { left: 1 });
        store.undoManager.undo();
        expect(store.isModified).toBe(false);
        store.undoManager.redo();
        expect(store.isModified).toBe(true);
    });

    test('is right when a change is undone while the project is being copied for its file', async () => {
        addObjects(boxes, Array.from({ length: 100 }, (_, i) => makeBox(`box ${i}`)));
        // Leaves the update of the first box as the only change that the clock below can undo.
        store.undoManager.clear();
        let calls = 0;
        // Each reading is a second later than the last, and the fifth one undoes a change in the
        // middle of the encoder's work.
        const clock = vi.spyOn(performance, 'now').mockImplementation(() => {
            // The first boxes are copied by now, and the others are not.
            if (++calls === 5) store.undoManager.undo();
            return calls * 1000;
        });
        const encoding = encodeInSlices(store);
        // The encoding has been started but not awaited, so this change falls into its run.
        store.updateObject(boxes[0], { left: 1 });
        const pieces = await encoding;
        clock.mockRestore();
        // The first box may have been copied with `left` 1 before the undo. The finished text must
        // still equal one written now, with 0.
        expect(new TextDecoder().decode(joinBytes(pieces))).toBe(getJSON(store));
    });

    test('is true when undo goes back behind a save in the middle of typing', () => {
        const typing = store.undoManager.openGroup();
        store.updateObject(boxes[0], { name: 'x' });
        // The saved revision is that of "x". The next update merges into the same command, so undo
        // jumps from "xy" to "a" and passes the saved state by.
        store.savedRevision = store.lastRevision;
        store.updateObject(boxes[0], { name: 'xy' });
        typing.close();
        store.undoManager.undo();
        expect([boxes[0].name, store.isModified]).toEqual(['a', true]);
    });
});

describe('changes come back exactly', () => {
    // The changes are functions because `boxes` is still empty of meaning when the table is built;
    // `beforeEach` fills it later.
    const changes: [string, () => void, string][] = [
        ['inserting', () => insertObject(boxes, 1, makeBox('n')), 'a n b c'],
        ['deleting here and there, one of them twice', () => deleteObjects([boxes[2], boxes[0], boxes[2]]), 'b'],
        ['replacing several by one', () => replaceObjects([boxes[2], boxes[0]], makeBox('n')), 'b n'],
        ['an update with what its class adds', () => store.updateObject(boxes[0], { name: 'n', lid: { name: 'lid' } }), 'n b c']
    ];
    test.each(changes)('%s', (_, change, expected) => {
        const before = document();
        change();
        const after = document();
        expect(names()).toBe(expected);
        // The second round undoes commands that were redone, so `execute` has to leave them ready
        // to be reversed again.
        for (let i = 0; i < 2; i++) {
            store.undoManager.undo();
            expect(document()).toBe(before);
            store.undoManager.redo();
            expect(document()).toBe(after);
        }
    });

    test('moving an object keeps its place right on the way back and forth', () => {
        const [a, b] = boxes;
        store.undoManager.inGroup(() => {
            // The box a stands before b, so its index stays 0 throughout; b goes from
            // `userPages/1` into the boxes of a, and then into its lid.
            store.deleteObject(b, { dropPlace: a });
            store.addObject(a.boxes, b);
        });
        store.undoManager.inGroup(() => {
            store.deleteObject(b, { dropPlace: a });
            store.updateObject(a, { lid: b });
        });
        for (let i = 0; i < 2; i++) {
            expect(getObjectPathAsString(b)).toBe('userPages/0/lid');
            store.undoManager.undo();
            expect(getObjectPathAsString(b)).toBe('userPages/0/boxes/0');
            store.undoManager.undo();
            expect(getObjectPathAsString(b)).toBe('userPages/1');
            store.undoManager.redo();
            expect(getObjectPathAsString(b)).toBe('userPages/0/boxes/0');
            // Puts b back into the lid, where the next round expects it.
            store.undoManager.redo();
        }
    });

    test('an object in a property, put into another that takes its place, knows where it is', () => {
        const [a] = boxes;
        store.updateObject(a, { lid: { name: 'lid' } });
        const lid = a.lid!;
        const frame = createObject(store, { name: 'frame' }, Box);
        // The push is allowed because the frame stands nowhere yet. At this moment the lid is
        // still the lid of a as well; `replaceObjects` then puts the frame there.
        frame.boxes.push(lid);
        replaceObjects([lid], frame, frame.boxes);
        for (let i = 0; i < 2; i++) {
            expect(getObjectPathAsString(lid)).toBe('userPages/0/lid/boxes/0');
            store.undoManager.undo();
            expect(getObjectPathAsString(lid)).toBe('userPages/0/lid');
            store.undoManager.redo();
        }
    });

    test('elements can be deleted after their new order was undone', () => {
        const [a] = boxes;
        store.addObjects(a.boxes, ['x', 'y'].map(makeBox));
        // `toReversed` gives a new array with the same two boxes. After the undo they have to
        // belong to the earlier list again, or the deletion below would miss.
        store.updateObject(a, { boxes: a.boxes.toReversed() });
        store.undoManager.undo();
        store.deleteObject(a.boxes[0]);
        expect(a.boxes.map(({ name }) => name)).toEqual(['y']);
    });

    test('a moved object that had to take another name has its own again', () => {
        const [a, b] = boxes;
        // Names are unique within one list, so this box may share its name with the b outside. The
        // conflict comes when b moves in and has to become "b_1".
        store.addObject(a.boxes, makeBox('b'));
        store.undoManager.inGroup(() => {
            store.deleteObject(b, { dropPlace: a });
            store.addObject(a.boxes, b);
        });
        expect(b.name).toBe('b_1');
        store.undoManager.undo();
        expect(names()).toBe('a b c');
        store.undoManager.redo();
        expect(b.name).toBe('b_1');
    });

    test('an update and the updates that its class makes are one step', () => {
        store.updateObject(boxes[0], { lid: { name: 'lid', left: 0 } });
        store.updateObject(boxes[0], { left: 7 });
        expect(boxes[0].lid!.left).toBe(7);
        store.undoManager.undo();
        expect([boxes[0].left, boxes[0].lid!.left]).toEqual([0, 0]);
        // Deleting an object that stands in a property empties the property.
        store.deleteObject(boxes[0].lid!);
        expect(boxes[0].lid).toBe(undefined);
        store.undoManager.undo();
        expect(boxes[0].lid!.name).toBe('lid');
    });
});

test('what has gone already is not deleted again, nor what came in its place', () => {
    const [a, b] = boxes;
    store.updateObject(a, { lid: { name: 'old' } });
    const { lid } = a;
    store.updateObject(a, { lid: { name: 'new' } });
    store.deleteObject(b);
    // Noted before the deletions that should do nothing; a new command would show up as another
    // description.
    const { undoDescription } = store.undoManager;
    store.deleteObject(lid!);
    store.deleteObjects([lid!, b]);
    expect([a.lid!.name, store.undoManager.undoDescription]).toEqual(['new', undoDescription]);
});

test('added objects get values of their own', () => {
    const add = (name: string) => store.addObject(boxes, makeBox(name)).name;
    // A number at the end counts on, so the second "b_9" becomes "b_10", while a free name is kept
    // as it is.
    expect(['a', 'a', 'b_9', 'b_9', 'n'].map(add)).toEqual(['a_1', 'a_2', 'b_9', 'b_10', 'n']);
    // A time in nanoseconds is no number that can be counted on exactly.
    expect(['t_1767225600000000000', 't_1767225600000000000'].map(add).at(-1)).toBe('t_1767225600000000001');
    // The second box has to take account of the first, which is added in the same call.
    expect(store.addObjects(boxes, [makeBox('two'), makeBox('two')]).map(({ name }) => name)).toEqual(['two', 'two_1']);
    const withKey = createObject(store, { key: 'taken' }, Box);
    // The key is replaced although no other box here has "taken".
    expect(store.addObject(boxes, withKey).key).toMatch(/^[0-9a-f-]{36}$/);

    const group = () => createObject(store, { boxes: [{ identifier: 'led' }, { identifier: 'led_1' }] }, Box);
    // The two groups have lists of their own, yet the second can't keep "led" or "led_1", because
    // identifiers are unique in the whole project. "led_2" is given out first, so the next one
    // becomes "led_3".
    const added = [group(), group()].flatMap(box => store.addObject(boxes, box).boxes);
    expect(added.map(({ identifier }) => identifier)).toEqual(['led', 'led_1', 'led_2', 'led_3']);
});

test('a store that only reads refuses changes', () => {
    const reader = ProjectStore.create({ type: 'read-only' });
    reader.newProject();
    expect(() => reader.updateObject(reader.project!.settings.general, { title: 'x' })).toThrow('This project is open for reading only.');
    expect(reader.isModified).toBe(false);
});

test('the index follows the project, and its readers only the object that they ask for', () => {
    const { _objectsMap: index } = store.project!;
    const [a, b] = boxes;
    const seen: unknown[] = [];
    // Reads a single entry of the index. The boxes added and looked up below must not run it
    // again; only the removal and return of a do.
    const stop = autorun(() => seen.push(index.get(a.objID)));
    store.updateObject(b, { lid: { name: 'lid', boxes: [{ name: 'deep' }] } });
    const lid = b.lid!;
    const deep = lid.boxes[0];
    expect(index.get(deep.objID)).toBe(deep);
    store.deleteObject(a);
    store.undoManager.undo();
    stop();
    expect(seen).toEqual([a, undefined, a]);

    // What is done to a removed object concerns the project when it comes back.
    store.undoManager.inGroup(() => {
        store.deleteObject(lid);
        // The lid is out of the project here, so the new box stays out of the index too, until
        // adding the lid brings in everything below it.
        store.addObject(lid.boxes, makeBox('late'));
        expect([index.has(lid.objID), index.has(deep.objID), index.has(lid.boxes[1].objID)]).toEqual([false, false, false]);
        store.addObject(boxes, lid);
    });
    expect(index.get(lid.boxes[1].objID)).toBe(lid.boxes[1]);
    // Takes back all three changes: the late box leaves the lid, and the lid returns to b with its
    // first inner box.
    store.undoManager.undo();
    expect([lid.boxes.length, index.has(lid.objID), index.get(deep.objID)]).toEqual([1, true, deep]);
});

describe('what would be lost is refused', () => {
    test('direct changes of what stands in a project', () => {
        const [a] = boxes;
        expect(() => (a.left = 77)).toThrow('"left" can\'t be set directly');
        expect(() => boxes.pop()).toThrow('"userPages" can\'t be set directly');
        expect(() => (boxes[0] = makeBox('x'))).toThrow('"userPages" can\'t be set directly');
        // The counterpart: an object outside the project takes direct changes, to its fields and
        // its lists.
        const standsNowhere = makeBox('n');
        standsNowhere.left = 77;
        standsNowhere.boxes.push(makeBox('inner'));
        expect([a.left, names(), standsNowhere.left]).toEqual([0, 'a b c', 77]);
    });

    test('a second place for an object', () => {
        const [a, b] = boxes;
        store.updateObject(a, { lid: { name: 'lid' }, boxes: [{ name: 'inner' }] });
        const before = document();
        const twice = makeBox('twice');
        // The first four give objects that stand in the project already. `twice` stands nowhere,
        // but comes twice in one call, which is refused as well.
        const changes = [
            () => store.updateObject(b, { lid: a.lid }),
            () => store.updateObject(b, { boxes: a.boxes }),
            () => store.addObject(boxes, a),
            () => store.insertObject(b.boxes, 0, a.boxes[0]),
            () => store.addObjects(boxes, [twice, twice])
        ];
        for (const change of changes) expect(change).toThrow('The object has a place in the project already');
        // Holds after all five attempts, so a refused change leaves no part of itself behind.
        expect(document()).toBe(before);
    });

    test('changes of projects that are only used', () => {
        store.project!._isReadOnly = true;
        const changes = [() => store.updateObject(boxes[0], { left: 1 }), () => store.addObject(boxes, makeBox('n')), () => store.deleteObject(boxes[0])];
        for (const change of changes) expect(change).toThrow('is only used by this project');
        // The refusal comes before anything changes, so the project doesn't count as modified
        // either.
        expect([names(), store.isModified]).toEqual(['a b c', false]);
    });
});
