/*
 * Checks which lists still hear of an element's address once a place has moved to another list or
 * has been released.
 */
import { expect, test } from 'vitest';
import type { FlowType } from '../../../flow/common/types/flow-value-types.ts';
import { ValueHolders } from './value-holders.ts';

test('elements follow while a place shows their list, and nothing stays of lists that are gone', () => {
    const holders = new ValueHolders({ types: { 1: { kind: 'basic', valueType: 'array:any' } as FlowType } });
    const shown: Record<string, any> = {};
    const places = ['a', 'b'].map((name, index) => {
        const place = (value: unknown) => void (shown[name] = value);
        holders.register(index + 1, place);
        // Both show the list whose element stands at 10.
        holders.set(index + 1, '{9,1,1,10}');
        return place;
    });
    const first = shown.a;
    holders.set(0x10, '5');
    expect([shown.a, shown.b].map(list => [...list])).toEqual([[5], [5]]);
    // The text names 0x20 as the new element address, so the first list hears no more of 0x10: the
    // 6 reaches only the second place's list.
    holders.set(1, '{19,1,1,20}');
    holders.set(0x10, '6');
    holders.set(0x20, '7');
    expect([first, shown.a, shown.b].map(list => [...list])).toEqual([[5], [7], [6]]);
    // Letting go of the last place at 2 also ends what its list had at 0x10.
    holders.release(2, places[1]!);
    holders.set(0x10, '8');
    expect([...shown.b]).toEqual([6]);
});
