/*
 * Checks which group entries the menu offers for a selection, and what choosing them does to the
 * page's groups. Each test calls open for a page of its own, with helpers that select by name,
 * choose an entry by its text and print the groups as short strings. The second test undoes each
 * change before the next, so all its steps start from the same groups.
 */
import { expect, test } from 'vitest';
import { openPage } from '../../../pages/common/testing/open-page.ts';
import { EditorFlowContext } from './editor-flow-context.ts';
import { type FlowObject, FlowTabState } from './flow-tab-state.ts';
import { groupItems } from './group-menu.ts';

const step = (objID: string) => ({ objID, type: 'Probe', left: 0, top: 0, width: 0, height: 0 });
const group = (objID: string, description: string, ...components: string[]) => ({ objID, description, components });

function open() {
    // The groups cover the awkward cases: 'a' is in two of them, one description is blank and one
    // has spaces around it.
    const opened = openPage({
        components: ['a', 'b', 'c', 'free', 'other'].map(step),
        componentGroups: [group('first', 'Read', 'a', 'b'), group('second', ' ', 'c'), group('third', ' Show ', 'a')]
    });
    const context = new EditorFlowContext(opened.store, new FlowTabState(opened.page));
    const select = (names: string) => context.viewState.selectObjects(names.split(' ').map(name => opened.find(name) as FlowObject));
    // Built anew at each call, so the entries fit the selection of that moment.
    const entries = () => groupItems(context, context.viewState.selectedObjects) as { text: string; onClick(): void }[];
    const choose = (text: string) => entries().find(entry => entry.text === text)!.onClick();
    const groups = () => opened.page.componentGroups.map(({ description, components }) => `${description}: ${components.join(' ')}`);
    return { ...opened, context, select, entries, choose, groups };
}

// In 'free a b' the lookup has to give 'first' for both members, though 'a' is in 'third' too. In
// 'free a c' the members' groups differ, so there is none to join and a new one is offered.
test.each([
    ['free other', 'Group'],
    ['free first', 'Add to Group, Ungroup All'],
    ['free a b', 'Add to Group, Remove from Group'],
    ['free a c', 'Group, Remove from Group'],
    ['a first', 'Remove from Group'],
    ['free first second', 'Group, Ungroup All, Merge Groups']
])('what the menu offers for "%s": %s', (selected, expected) => {
    const { select, entries } = open();
    select(selected);
    expect(entries().map(({ text }) => text).join(', ')).toBe(expected);
});

test('groups are made, joined and left, each in one undo step', () => {
    const { store, context, select, choose, groups } = open();
    const before = groups();
    const undone = () => {
        store.undoManager.undo();
        return groups();
    };
    select('free other');
    choose('Group');
    // The new group comes last and is all that is selected.
    expect([groups().at(-1), context.viewState.selectedObjects.length]).toEqual(['Group: free other', 1]);
    expect(undone()).toEqual(before);
    select('first second third');
    choose('Merge Groups');
    // The blank description is left out, the others are trimmed, and 'a' is listed once though two
    // groups had it.
    expect(groups()).toEqual(['Read, Show: a b c']);
    expect(undone()).toEqual(before);
    select('b c');
    choose('Remove from Group');
    // 'second' held only 'c', so it goes with its last member.
    expect(groups()).toEqual(['Read: a', ' Show : a']);
    expect(undone()).toEqual(before);
});
