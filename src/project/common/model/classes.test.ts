/*
 * Checks with a base class and a subclass how class records become working objects: defaults,
 * saving, transient fields and cached getters. Shape is registered, while Circle is reached
 * through Shape's getClass and gets its accessors when one is first constructed. Each test gets
 * its own store with a new project.
 */
import { autorun } from 'mobx';
import { beforeEach, expect, test } from 'vitest';
import { createObject, newObject } from '../file/create-object.ts';
import { objectToJS } from '../file/object-writer.ts';
import { ProjectStore } from '../store/project-store.ts';
import { cacheGetters } from './cached-getters.ts';
import { type ClassInfo, makeClassInfo, makeDerivedClassInfo } from './class-info.ts';
import { construct, registerClass } from './class-registry.ts';
import { PropertyType } from './property-type.ts';
import { QelObject } from './qel-object.ts';

class Shape extends QelObject {
    /**
     * "declare" leaves no own field on the instance. An own field would hide the accessor on the
     * prototype, and registerClass throws when it finds one.
     */
    declare type: string;
    declare name: string;
    declare left: number;
    declare shapes: Shape[];
    declare measuredWidth?: number;
    /**
     * Left out of the record below on purpose, so it gets no accessor.
     */
    declare forgotten?: string;

    get label(): string {
        return this.name;
    }

    static override classInfo: ClassInfo<Shape> = makeClassInfo({
        // Circle is declared further down, which works because this runs only when an object is
        // made. Any other type answers undefined.
        getClass: (_store, { type }) => (type === 'Circle' ? Circle : undefined),
        defaultValue: { name: 'Shape' },
        transient: ['measuredWidth'],
        properties: [
            { name: 'type', type: PropertyType.String },
            { name: 'name', type: PropertyType.String },
            { name: 'left', type: PropertyType.Number, defaultValue: 5 },
            { name: 'shapes', type: PropertyType.Array, typeClass: Shape }
        ]
    });
}
registerClass('Shape', Shape);
cacheGetters(Shape, ['label']);

class Circle extends Shape {
    declare radius: number;
    declare isShown?: boolean;

    override get label(): string {
        return `(${super.label})`;
    }

    /**
     * Merged with the base, the default name "Circle" replaces "Shape", and radius follows the
     * four inherited properties.
     */
    static override classInfo: ClassInfo<Circle> = makeDerivedClassInfo(Shape.classInfo, {
        defaultValue: { name: 'Circle', radius: 10 },
        transient: ['isShown'],
        properties: [{ name: 'radius', type: PropertyType.Number }]
    });
}
cacheGetters(Circle, ['label']);

let store: ProjectStore;
beforeEach(() => {
    store = ProjectStore.create({ type: 'project-editor' });
    store.newProject();
});

test('a new object has the defaults of its properties, of its class, and what is given, live objects included', () => {
    const inner = newObject(store, Circle, { radius: 1 });
    // The given name wins over the class's "Circle"; left comes from its property's default,
    // radius from the class's.
    const circle = newObject(store, Circle, { name: 'Sun', shapes: [{ type: 'Circle' }] });
    expect(objectToJS(circle)).toMatchObject({ name: 'Sun', left: 5, radius: 10, shapes: [{ type: 'Circle' }] });
    const copy = createObject(store, { type: 'Circle', shapes: [inner] }, Shape);
    expect(copy.shapes[0]!.objID).not.toBe(inner.objID);
    expect(() => createObject(store, { name: 'of no class' }, Shape)).toThrow('This makes no Shape.');
});

test('transient fields are seen by readers, and neither saved nor undone', () => {
    const circle = newObject(store, Circle);
    const seen: unknown[] = [];
    // The autorun runs once at once, which gives the undefined, and again when the width becomes
    // 7.
    const stop = autorun(() => seen.push(circle.measuredWidth));
    circle.measuredWidth = 7;
    circle.isShown = true;
    stop();
    expect(seen).toEqual([undefined, 7]);
    // No type was set, so it's missing here, as are both transient fields although they have
    // values.
    expect(Object.keys(objectToJS(circle))).toEqual(['objID', 'name', 'left', 'shapes', 'radius']);
    expect([store.isModified, store.undoManager.canUndo]).toEqual([false, false]);
});

test('a field that is missing from the record is no place for a value: it would not be saved', () => {
    const shape = construct(Shape) as Shape;
    // construct prevents extensions, so without a setter the assignment throws instead of adding a
    // field.
    expect(() => (shape.forgotten = 'lost')).toThrow('forgotten');
});

test('cached getters may ask those of their base', () => {
    const circle = newObject(store, Circle);
    const seen: string[] = [];
    autorun(() => seen.push(circle.label))();
    expect(seen).toEqual(['(Circle)']);
});

test('changes without an undo step mark the project as modified until it is saved, whatever is undone', () => {
    const { general } = store.project!.settings;
    store.updateObject(general, { title: 'first' });
    store.updateWithoutUndo(general, { hiddenWidgetLines: 'hidden' });
    // Takes back the title, the only change with an undo step.
    store.undoManager.undo();
    expect([general.title, general.hiddenWidgetLines, store.isModified]).toEqual([undefined, 'hidden', true]);
});
