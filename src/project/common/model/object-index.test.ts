/*
 * Runs random edits on a tree of boxes and compares the project's index with a fresh walk of the
 * tree after each one. The boxes draw from a few identifiers, so that clashes are frequent. At the
 * end the whole history is undone and redone, and the saved document must match at both ends.
 */
import { expect, test } from 'vitest';
import { makeRandom } from '../../../base/common/testing/random.ts';
import { newObject } from '../file/create-object.ts';
import { objectToJS } from '../file/object-writer.ts';
import { ProjectStore } from '../store/project-store.ts';
import { replaceObjects } from '../undo/commands.ts';
import { type ClassInfo, makeClassInfo } from './class-info.ts';
import { registerClass } from './class-registry.ts';
import { getParent, isAncestor } from './object-tree.ts';
import { PropertyType } from './property-type.ts';
import { QelObject } from './qel-object.ts';
import { visitObjects } from './visit-objects.ts';

class Box extends QelObject {
    declare name: string;
    declare identifier?: string;
    declare lid?: Box;
    declare boxes: Box[];

    static override classInfo: ClassInfo<Box> = makeClassInfo({
        properties: [
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'identifier', type: PropertyType.String, uniqueInProject: true, indexed: true },
            { name: 'lid', type: PropertyType.Object, typeClass: Box, isOptional: true },
            { name: 'boxes', type: PropertyType.Array, typeClass: Box }
        ]
    });
}
registerClass('Page', Box);

test.each(Array.from({ length: 40 }, (_, seed) => seed))('random edits, their undo and redo keep the index true (%i)', seed => {
    const random = makeRandom(seed);
    const store = ProjectStore.create({ type: 'project-editor' });
    store.newProject();
    const project = store.project!;
    const { undoManager } = store;
    const { userPages } = project as unknown as { userPages: Box[] };
    const index = project._objectsMap;
    // Takes the second property of the record, so identifier must stay in that place.
    const [, identifier] = Box.classInfo.properties;
    const document = () => JSON.stringify(objectToJS(project));
    const empty = document();

    const makeBox = () => newObject(store, Box, { name: 'a', identifier: `i${random(4)}`, boxes: random(3) ? [] : [{ identifier: 'i1' }] });
    const expectTrue = () => {
        const objects = [...visitObjects(project)];
        // This finds objects that the index lacks; the size below finds those it should have
        // dropped.
        expect(objects.filter(object => !index.holds(object))).toEqual([]);
        expect(index.size).toBe(objects.length);
        // An empty or undefined identifier becomes an empty list, which flatMap drops: it takes no
        // name.
        const taken = new Set(objects.flatMap(object => (object as Box).identifier || []));
        // findFree answers the name itself exactly when no object holds it.
        for (const name of ['i0', 'i1', 'i2', 'i3', 'i1_1', 'i2_1'])
            expect(index.getTakenValues(identifier!).findFree(name) === name, name).toBe(!taken.has(name));
        const holders = objects.filter(object => (object as Box).identifier === 'i1');
        expect(new Set(index.getHolders(identifier!, 'i1'))).toEqual(new Set(holders));
    };
    // The order matters: the cancelled gesture at the end picks from the first six, which leaves
    // out framing, undo, redo and itself.
    const edits: ((a: Box, b: Box) => void)[] = [
        a => store.addObject(a.boxes, makeBox()),
        a => store.addObject(userPages, makeBox()) && store.updateObject(a, { identifier: `i${random(4)}` }),
        (a, b) => store.deleteObjects([a, b]),
        a => store.updateObject(a, { lid: random(2) ? makeBox() : undefined }),
        a => store.updateObject(a, { boxes: a.boxes.toReversed() }),
        (a, b) => {
            // A box moved into its own descendant would be cut off from the tree.
            if (isAncestor(b, a)) return;
            // Removing and adding form one undo step, so undo never stops with the box gone.
            undoManager.inGroup(() => {
                store.deleteObject(a, { dropPlace: b });
                store.addObject(b.boxes, a);
            });
        },
        a => {
            const frame = newObject(store, Box);
            const list = getParent(a);
            // A lid stands in no list and is framed alone. Otherwise the first three of the list
            // are framed, whether or not the chosen box is among them.
            const siblings = Array.isArray(list) ? (list.slice(0, 3) as Box[]) : [a];
            frame.boxes.push(...siblings);
            replaceObjects(siblings, frame, frame.boxes);
        },
        () => undoManager.undo(),
        () => undoManager.redo(),
        (a, b) => {
            const gesture = undoManager.openGroup();
            edits[random(6)]!(a, b);
            gesture.cancel();
        }
    ];
    for (let i = 0; i < 40; i++) {
        const boxes = [...visitObjects(userPages)] as Box[];
        // The edits need a box to work on, so an empty tree is filled again. Both picks may be the
        // same box.
        if (boxes.length) edits[random(edits.length)]!(boxes[random(boxes.length)]!, boxes[random(boxes.length)]!);
        else store.addObjects(userPages, [makeBox(), makeBox()]);
        expectTrue();
    }
    // The random run may end with steps undone; redoing them first makes "full" the end of the
    // history.
    while (undoManager.canRedo) undoManager.redo();
    const full = document();
    while (undoManager.canUndo) undoManager.undo();
    expect(document()).toBe(empty);
    expectTrue();
    while (undoManager.canRedo) undoManager.redo();
    expect(document()).toBe(full);
    expectTrue();
});
