/*
 * Checks what observers of objects and lists get to hear, that a list behaves as an array, and
 * that registration refuses a field with a value.
 */
import { autorun } from 'mobx';
import { expect, test } from 'vitest';
import { type ClassInfo, makeClassInfo } from './class-info.ts';
import { registerClass } from './class-registry.ts';
import { createObjectList } from './object-list.ts';
import { PropertyType } from './property-type.ts';
import { QelObject } from './qel-object.ts';

class Lamp extends QelObject {
    declare name: string;
    declare lamps: Lamp[];

    static override classInfo: ClassInfo<Lamp> = makeClassInfo({
        label: lamp => lamp.name,
        properties: [
            { name: 'name', type: PropertyType.String },
            { name: 'lamps', type: PropertyType.Array, typeClass: Lamp }
        ]
    });
}
registerClass('Lamp', Lamp);

test('readers hear of the values they read, and only of these', () => {
    const lamp = new Lamp();
    lamp.lamps = createObjectList();
    const seen: string[] = [];
    // The autorun runs once right away, so 'undefined 0' is there before any change.
    const stop = autorun(() => seen.push(`${lamp.name} ${lamp.lamps.length}`));

    lamp.name = 'red';
    // The autorun never read objID, so this adds no entry.
    lamp.objID = 'unread';
    // One report for the whole call: 'red 0' is followed by 'red 2', without a 'red 1' between
    // them.
    lamp.lamps.push(new Lamp(), new Lamp());
    lamp.lamps.splice(0, 1);
    expect(seen).toEqual(['undefined 0', 'red 0', 'red 2', 'red 1']);

    stop();
    expect(lamp._qel_atoms?.size).toBe(0);
});

test('a list is an array to its readers', () => {
    const list = createObjectList<Lamp>();
    const [first, second] = [new Lamp(), new Lamp()];
    list.push(second);
    list.unshift(first);
    expect([...list]).toEqual([first, second]);
    expect(list.indexOf(second)).toBe(1);
    expect(list.map(lamp => lamp === first)).toEqual([true, false]);
    expect(Object.keys(list)).toEqual(['0', '1']);
    // The method runs on the raw array and returns it; the list must hand back its proxy instead,
    // or later changes would go unreported.
    expect(list.reverse()).toBe(list);
    expect(list[0]).toBe(second);
});

test('a field that would hide its observable property is refused', () => {
    class Wrong extends QelObject {
        /**
         * The initializer creates an own field on each instance, which would cover the property
         * that registerClass makes.
         */
        name = '';
        static override classInfo: ClassInfo<Wrong> = makeClassInfo({ properties: [{ name: 'name', type: PropertyType.String }] });
    }
    expect(() => registerClass('Wrong', Wrong)).toThrow('Wrong.name: write "declare name: …", without a value');
});
