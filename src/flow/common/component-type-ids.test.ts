/*
 * Checks which numbers components get in a dashboard, an LVGL and any other project, including
 * repeated types, a declared number and a missing type.
 */
import { expect, test } from 'vitest';
import { ComponentTypeIds } from './component-type-ids.ts';

const widget = (type?: string) => ({ type, isAction: false });

test.each([
    [{ isDashboard: true, isLVGL: false }, [20000, 20001, 20000, 10000, 7, undefined]],
    [{ isDashboard: false, isLVGL: true }, [30000, 30001, 30000, 10000, 7, undefined]],
    [{ isDashboard: false, isLVGL: false }, [undefined, undefined, undefined, undefined, 7, undefined]]
])('%j gives components that the host runs the numbers %j', (traits, expected) => {
    const ids = new ComponentTypeIds(traits);
    const components = [widget('Text'), widget('TextWidget'), widget('Text'), { type: 'HTTP', isAction: true }, { ...widget('Known'), flowComponentId: 7 }, widget()];
    expect(components.map(component => ids.getId(component))).toEqual(expected);
    // Only numbers given out are named: 20000, 20001 and 10000 make three names in a dashboard,
    // while the declared 7 makes none.
    expect(Object.keys(ids.typeToNameMap)).toHaveLength(new Set(expected.filter(id => id && id >= 10000)).size);
});
