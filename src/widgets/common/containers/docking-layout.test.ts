/*
 * Checks how stored tabs are fitted to changing children, by drawing each arrangement as a short
 * text. In `(A0 B1)`, the letter is the tab's title and the digit the child's place.
 */
import { expect, test } from 'vitest';
import { arrangeChildren, type DockedChild, type DockingLayout, rememberChildren } from './docking-layout.ts';

const children = (text: string): DockedChild[] => [...text].map(id => ({ id, title: id.toUpperCase() }));

/** Rows in brackets, tab sets in parentheses, and in them the children that their tabs show. */
const draw = (node: DockingLayout['layout']): string => {
    if (node.type === 'tab') return `${node.name}${node.component!.slice('child'.length)}`;
    const inside = (node.children ?? []).map(draw).join(' ');
    return node.type === 'row' ? `[${inside}]` : `(${inside})`;
};

const arrange = (stored: DockingLayout | undefined, ids: string) => draw(arrangeChildren(stored, children(ids)).layout);

/**
 * Has no `config`, so only its place ties it to a child. The name `old` must give way to the
 * child's title.
 */
const tab = (index: number) => ({ type: 'tab', id: `child${index}`, component: `child${index}`, name: 'old', enableClose: false });
/** As older files have it: nothing but the places of the children. */
const old: DockingLayout = {
    layout: { type: 'row', children: [{ type: 'tabset', weight: 40, children: [tab(0), tab(1)] }, { type: 'tabset', weight: 60, children: [tab(2)] }] }
};

test('children stand side by side until they are arranged', () => {
    expect(arrange(undefined, 'abc')).toBe('[(A0) (B1) (C2)]');
});

// D shares the space of C in a nested row, and E joins that same row. A tab set left empty
// disappears, but the root row stays.
test.each([
    ['abc', '[(A0 B1) (C2)]'],
    ['abcd', '[(A0 B1) [(C2) (D3)]]'],
    ['abcde', '[(A0 B1) [(C2) (D3) (E4)]]'],
    ['ab', '[(A0 B1)]'],
    ['', '[]']
])('an older arrangement of three takes the children "%s"', (ids, expected) => expect(arrange(old, ids)).toBe(expected));

test('a tab keeps its child when others go, come or change places', () => {
    const stored = arrangeChildren(old, children('abc'));
    // In `xbc`, A's tab goes, and X gets a new one below C, whose place is the highest.
    expect(['bc', 'cab', 'xbc'].map(ids => arrange(stored, ids))).toEqual(['[(B0) (C1)]', '[(A1 B2) (C0)]', '[(B1) [(C2) (X0)]]']);
});

test('an older arrangement remembers its children, so that the first may go', () => {
    // `rememberChildren` writes into the tabs themselves, and other tests share `old`.
    const stored = structuredClone(old);
    rememberChildren(stored, ['a', 'b', 'c']);
    // By places alone, this would give `[(B0 C1)]`.
    expect(arrange(stored, 'bc')).toBe('[(B0) (C1)]');
});

test('children find a place where there was none', () => {
    // A gets the first tab set; B then divides that set's place with it, hence the inner row.
    expect(arrange({ layout: { type: 'row', children: [] } }, 'ab')).toBe('[[(A0) (B1)]]');
});
