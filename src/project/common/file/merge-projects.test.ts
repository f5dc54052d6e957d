/*
 * Runs mergeProjects over a table of small projects: each row gives the common base, the two
 * sides, the project they should become and the disputed properties. The helpers build one page
 * around the given components, so a row shows little more than what differs. Lists are compared
 * with their order, which is part of what a merge has to get right.
 */
import { expect, test } from 'vitest';
import { type Disputed, mergeProjects } from './merge-projects.ts';

const object = (objID: string, values: object = {}) => ({ objID, ...values });
const page = (components: object[], connectionLines: object[] = []) => ({ userPages: [object('page', { name: 'Main', components, connectionLines })] });
const [a, b] = [object('a', { type: 'Text', left: 1 }), object('b', { type: 'Text', left: 1 })];

// In the row on colors, theirs puts z before x and ours adds y, so the order becomes z, x, y.
// Theme t takes '#5' and '#6' from theirs and '#2' from ours. Theme u, known only to ours, has no
// value for z and gets '#5' from the first theme.
test.each<[what: string, base: object, ours: object, theirs: object, merged: object, disputed: Disputed[]]>([
    ['both add at the end', page([a]), page([a, b]), page([a, object('c')]), page([a, object('c'), b]), []],
    ['each changes another value of the same object', page([a]), page([{ ...a, left: 2 }]), page([{ ...a, top: 3 }]), page([{ ...a, left: 2, top: 3 }]), []],
    ['both change the same value', page([a]), page([{ ...a, left: 2 }]), page([{ ...a, left: 3 }]), page([{ ...a, left: 2 }]), [{ objID: 'a', property: 'left' }]],
    ['one deletes what the other leaves alone', page([a, b]), page([a]), page([a, b]), page([a]), []],
    ['one deletes what the other changes', page([a, b]), page([a]), page([a, { ...b, left: 2 }]), page([a, { ...b, left: 2 }]), []],
    ['one puts in another order what the other adds to', page([a, b]), page([a, b, object('c')]), page([b, a]), page([b, object('c'), a]), []],
    ['one deletes to what the other draws a line', page([a, b]), page([a]), page([a, b], [object('line', { source: 'a', target: 'b' })]), page([a]), []],
    [
        'each adds a color',
        { colors: [object('x')], themes: [object('t', { colors: ['#1'] })] },
        { colors: [object('x'), object('y')], themes: [object('t', { colors: ['#1', '#2'] }), object('u', { colors: ['#3', '#4'] })] },
        { colors: [object('z'), object('x')], themes: [object('t', { colors: ['#5', '#6'] })] },
        { colors: [object('z'), object('x'), object('y')], themes: [object('t', { colors: ['#5', '#6', '#2'] }), object('u', { colors: ['#5', '#3', '#4'] })] },
        []
    ]
])('of two sides, %s', (_what, base, ours, theirs, project, disputed) => {
    expect(mergeProjects(base, ours, theirs)).toEqual({ project, disputed });
});
