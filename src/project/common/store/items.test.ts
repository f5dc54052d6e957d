/*
 * Tries out class descriptions and the list operations built on them, with two small classes in a
 * real project store. Shape is registered as the class of pages and Circle derives from it, so the
 * project's userPages list serves as the playground. Before each test a new store gets the shapes
 * a, b and c, and the tests address them by their index in that live list.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { provideProjectDialogs } from '../dialogs/project-dialogs.ts';
import { createObject } from '../file/create-object.ts';
import { getChildren } from '../model/children.ts';
import { type ClassInfo, makeClassInfo, makeDerivedClassInfo } from '../model/class-info.ts';
import { registerClass } from '../model/class-registry.ts';
import { getCommonProperties, getPropertySourceInfo, isAnyPropertyModified } from '../model/common-properties.ts';
import { objectToString } from '../model/labels.ts';
import { findPropertyByNameInClassInfo } from '../model/property-path.ts';
import { PropertyType } from '../model/property-type.ts';
import { QelObject } from '../model/qel-object.ts';
import { getChildOfObject } from '../model/value-object.ts';
import { addItem, deleteItems, getAddItemName, isObjectReferencable, pasteItem } from './items.ts';
import { ProjectStore } from './project-store.ts';

/**
 * Filled by the beforeLoadHook of both classes, to show the order in which they run.
 */
const calls: string[] = [];

class Shape extends QelObject {
    /**
     * With declare, these are types only: no field is created that could overwrite a value set by
     * the base constructor.
     */
    declare name: string;
    declare color?: string;
    declare next?: string;
    declare shapes: Shape[];

    static override classInfo: ClassInfo<Shape> = makeClassInfo({
        defaultValue: { name: 'shape', color: 'red' },
        properties: [
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'color', type: PropertyType.Color, inheritable: true },
            { name: 'next', type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'userPages' },
            { name: 'shapes', type: PropertyType.Array, typeClass: Shape }
        ],
        beforeLoadHook: () => void calls.push('shape'),
        // An element's parent is the list that holds it, so each shape names the first one of its
        // list as the source of the inherited color.
        getInheritedValue: shape => ({ value: 'blue', source: (shape._qel_parent as Shape[])[0] }),
        // Looks up newShape at the time of the call, so a test can swap it. Being async, it turns
        // an error thrown there into a rejection, which addItem reports.
        newItem: async () => newShape()
    });
}
class Circle extends Shape {
    declare radius: number;

    static override classInfo: ClassInfo<Circle> = makeDerivedClassInfo(Shape.classInfo, {
        defaultValue: { color: 'green' },
        properties: [
            { name: 'radius', type: PropertyType.Number },
            { name: 'name', type: PropertyType.String, displayName: 'Circle name' }
        ],
        beforeLoadHook: () => void calls.push('circle')
    });
}
// The tests meet this name again in the text of a failed addition and as the objectClassName of a
// pasted item.
registerClass('Page', Shape);
registerClass('Circle', Circle);

let newShape: () => QelObject | undefined;
let store: ProjectStore;
let shapes: Shape[];
beforeEach(() => {
    store = ProjectStore.create({ type: 'project-editor' });
    store.newProject();
    shapes = (store.project as unknown as { userPages: Shape[] }).userPages;
    // The reference from a to b makes deleting b ask first, and b is the only shape with a color
    // of its own.
    store.addObjects(shapes, createObject(store, [{ name: 'a', next: 'b' }, { name: 'b', color: 'red' }, { name: 'c' }], Shape));
});

test('a subclass overrides in place, adds behind, and runs after its base', () => {
    const { properties, defaultValue } = Circle.classInfo;
    // The overridden name keeps its first place; only radius, which is new, goes to the end.
    expect(properties.map(({ name }) => name)).toEqual(['name', 'color', 'next', 'shapes', 'radius']);
    expect([properties[0].displayName, defaultValue]).toEqual(['Circle name', { name: 'shape', color: 'green' }]);
    // Creating the shapes before the test has already run hooks, so the record starts afresh here.
    calls.length = 0;
    createObject(store, {}, Circle);
    expect(calls).toEqual(['shape', 'circle']);
    // Only the class description is searched, so index 2 needs no such element. A color is no list
    // and leads nowhere.
    expect(findPropertyByNameInClassInfo(Circle.classInfo, 'shapes[2].color')?.type).toBe(PropertyType.Color);
    expect(findPropertyByNameInClassInfo(Circle.classInfo, 'color[2].name')).toBe(undefined);
});

test('what a selection has in common', () => {
    const circle = store.addObject(shapes, createObject(store, { name: 'd' }, Circle));
    const names = (objects: Parameters<typeof getCommonProperties>[0]) => getCommonProperties(objects).map(({ name }) => name);
    expect(names([shapes[0]])).toEqual(['name', 'color', 'next', 'shapes']);
    // The undefined entry is passed over, while radius belongs to Circle alone.
    expect(names([shapes[0], circle, undefined])).toEqual(['color', 'next']);
    expect(names([shapes[0], shapes])).toEqual([]);

    const [, color] = Shape.classInfo.properties;
    const source = (...objects: Shape[]) => getPropertySourceInfo({ objects, propertyInfo: color });
    expect(source(shapes[1])).toEqual({ source: 'modified' });
    // Neither a nor c sets a color, and both inherit from a, the first in the list. With b in the
    // selection, one color of its own is enough for "modified".
    expect(source(shapes[0], shapes[2])).toEqual({ source: 'inherited', inheritedFrom: shapes[0] });
    expect(source(shapes[0], shapes[1])).toEqual({ source: 'modified' });
    // Although a sets name and next, it counts as unmodified; color is the only inheritable
    // property here.
    expect([shapes[0], shapes[1]].map(isAnyPropertyModified)).toEqual([false, true]);
});

test('children and values', () => {
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    // With three shapes, "2" is the last valid index and "3" is reported. A number is no key for
    // an object, which gives the second report.
    expect([getChildOfObject(shapes, '2'), getChildOfObject(shapes, '3'), getChildOfObject(shapes[0], 1)]).toEqual([shapes[2], undefined, undefined]);
    expect(report.mock.calls.flat()).toEqual(['invalid array index', 'invalid key type']);
    expect(objectToString(getChildOfObject(shapes[1], 'color')!)).toBe('Color: red');
    // toBe asks for the very list, not for a copy of it.
    expect(getChildren(shapes[0])).toBe(shapes[0].shapes);
});

test('items are added, pasted and deleted', async () => {
    const errors: string[] = [];
    const questions: string[] = [];
    // push returns the new length, which is never below zero, so each question is recorded and
    // answered with no.
    provideProjectDialogs({ error: text => errors.push(text), confirm: async question => questions.push(question) < 0 });
    const names = () => shapes.map(({ name }) => name).join(' ');

    newShape = () => createObject(store, { name: 'a' }, Shape);
    // The target is a shape, yet the new item lands at the end of the list around it. Its name is
    // taken, so it becomes a_1.
    await addItem(shapes[0]);
    newShape = () => {
        throw new Error('No space');
    };
    await addItem(shapes);
    expect([names(), errors, getAddItemName(shapes)]).toEqual(['a b c a_1', ['Adding Page failed: No space!'], 'Page']);

    // The paste place is the list that holds the target, so n goes directly behind a and not to
    // the end.
    pasteItem(shapes[0], {
        serializedData: { objectClassName: 'Page', object: createObject(store, { name: 'n' }, Shape) },
        pastePlace: shapes
    });
    expect(names()).toBe('a n b c a_1');

    // Takes out n and c, which nobody refers to, without a question. After that index 1 is b,
    // which a refers to, so the second call asks and the refusal keeps b.
    deleteItems([shapes[1], shapes[3]]);
    deleteItems([shapes[1]]);
    await vi.waitFor(() => expect(questions).toEqual(['Are you sure you want to delete this item?']));
    expect([names(), isObjectReferencable(shapes[0]), isObjectReferencable(store.project!)]).toEqual(['a b a_1', true, false]);
});
