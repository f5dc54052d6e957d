/*
 * Checks that conversion to declared types gives the same results whatever was converted before.
 * One test makes random edits to a converted array and compares each result with that of a fresh
 * `FlowTypes`, one counts the records created while three arrays grow in turn, and one changes a
 * JSON array in place between two conversions.
 */
import { expect, test, vi } from 'vitest';
import type { FlowType } from '../../../flow/common/types/flow-value-types.ts';
import { TypedValues } from '../../../flow/common/types/typed-values.ts';
import { markAsJson } from './containers.ts';
import { FlowTypes } from './flow-types.ts';

const float: FlowType = { kind: 'basic', valueType: 'float' };
const point = { kind: 'object', valueType: 'struct:Point', fields: [{ name: 'x', valueType: 'float' }] } as FlowType;
/**
 * Entries 100 and 101 refer to the same `point` object, since record classes are kept by the
 * identity of the type.
 */
const MAP = { 100: point, 101: { kind: 'array', valueType: 'array:struct:Point', elementType: point }, 102: { kind: 'array', valueType: 'array:float', elementType: float } } as Record<string, FlowType>;

/** What a flow does to an array: elements come, go and change places. */
function change(array: readonly unknown[], random: () => number, element: unknown): unknown[] {
    const place = Math.floor(random() * array.length);
    switch (Math.floor(random() * 6)) {
        case 0:
            return array.toSpliced(place, 0, element);
        case 1:
            return array.toSpliced(place, 2);
        case 2:
            return array.toReversed();
        case 3:
            return [...array, element].slice(1);
        default:
            return [...array, element];
    }
}

test.each(['array:float', 'array:struct:Point'])('an %s that was made from others is converted as any other', type => {
    let seed = 1;
    const random = () => (seed = (seed * 48_271) % 2_147_483_647) / 2_147_483_647;
    const types = new FlowTypes(MAP);
    let array: unknown[] = [];
    for (let step = 0; step < 1000; step++) {
        const value = [random(), 0.1, String(step), null, undefined][step % 5];
        const changed = change(array, random, type === 'array:float' ? value : { x: value });
        array = types.values.convert(changed, type) as unknown[];
        // The new `FlowTypes` has seen none of the earlier arrays, so nothing it answers can rest
        // on them.
        expect(array, `step ${step}`).toEqual(new FlowTypes(MAP).values.convert(changed, type));
    }
    // A step adds (1 - 2 + 0 + 0 + 1 + 1) / 6 elements on average, about 167 after 1000, so long
    // arrays are covered too.
    expect(array.length).toBeGreaterThan(100);
});

test('arrays that grow beside each other are not converted again with each element', () => {
    const create = vi.fn(() => ({}));
    const values = new TypedValues(new FlowTypes(MAP), { create, isOfType: () => true, isShared: () => false });
    let arrays: unknown[][] = [[], [], []];
    for (let step = 0; step < 200; step++) arrays = arrays.map((array, index) => values.convert([...array, { x: step * index }], 'array:struct:Point') as unknown[]);
    // Handling every element at each step would mean 3 * (1 + ... + 200) = 60,300 of them, for
    // only 600 new ones.
    expect(create.mock.calls.length).toBeLessThan(2000);
});

test('a JSON array is converted again each time, for it may have changed where it is', () => {
    const { values } = new FlowTypes(MAP);
    const json = markAsJson(new Array<unknown>(20).fill(0.5));
    values.convert(json, 'array:float');
    json[3] = '7';
    expect((values.convert(json, 'array:float') as unknown[])[3]).toBe(7);
});
