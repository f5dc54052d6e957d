/*
 * Tries the tree model, renaming and dragging on small projects. Before each test a fresh project
 * gets three integer variables, beta, Alpha and gamma, where gamma's default value is `beta + 1`.
 * `list` is the project's own array of them, so edits made through a tree show up in it. Tests
 * that need nested branches use the settings or open a project of styles.
 */
import { autorun } from 'mobx';
import { beforeEach, describe, expect, test } from 'vitest';
import { openPage } from '../../../pages/common/testing/open-page.ts';
import { getParent, type QelNode } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { canDrop, drop, startDrag } from './drag-and-drop.ts';
import { renameItem } from './rename-item.ts';
import { TreeAdapter, type TreeOptions } from './tree-adapter.ts';
import { labelOf } from './label-of.ts';

let opened: ReturnType<typeof openPage>;
let list: QelObject[];

beforeEach(() => {
    opened = openPage(
        { components: [] },
        { variables: { globalVariables: ['beta', 'Alpha', 'gamma'].map(name => ({ name, type: 'integer', defaultValue: name === 'gamma' ? 'beta + 1' : '0' })), structures: [], enums: [] } }
    );
    list = opened.project.variables.globalVariables;
});

const namesOf = (objects: readonly QelNode[]) => objects.map(object => (object as QelObject & { name: string }).name);
/**
 * The root is the array itself, so its elements are the rows, and maxLevel 0 keeps anything below
 * them out. Options that are passed in override both.
 */
const listOf = (options: Partial<TreeOptions> = {}) => new TreeAdapter({ root: list, maxLevel: 0, ...options });
const rows = (tree: TreeAdapter) => namesOf(tree.allRows.map(({ object }) => object));

test('rows are sorted and searched without looking at the case of letters', () => {
    expect(rows(listOf())).toEqual(['beta', 'Alpha', 'gamma']);
    expect(rows(listOf({ sortDirection: 'asc' }))).toEqual(['Alpha', 'beta', 'gamma']);
    expect(rows(listOf({ sortDirection: 'desc' }))).toEqual(['gamma', 'beta', 'Alpha']);
    // The search text is trimmed and put in lower case, as ' ALPHA ' to 'alpha', and compared with
    // the lower-case text of each row.
    expect(rows(listOf({ searchText: ' ALPHA ' }))).toEqual(['Alpha']);
});

test('a search keeps the rows around what it finds, and looks only into open branches', () => {
    const { settings } = opened.project;
    const tree = new TreeAdapter({ root: settings, collapsable: true, searchText: 'files' });
    const labels = () => tree.allRows.map(({ object, level }) => `${level} ${labelOf(object)}`);
    // Without `closedBranches` a collapsable tree begins with all branches closed, so nothing
    // inside them is searched.
    expect(labels()).toEqual([]);
    tree.expandItem(settings.build);
    expect(labels()).toEqual([]);
    opened.store.updateObject(settings.general, { projectType: 'firmware' });
    // Opening Build wasn't enough: nothing in it matched until the project type changed. Build
    // doesn't match by itself either; its row is there only because a row below it matches.
    expect(labels()).toEqual(['0 Build', '1 Files']);
});

test('an open branch shows what comes and goes in it, wherever it stands', () => {
    const style = (name: string, ...childStyles: object[]) => ({ name, conditionalStyles: [], childStyles });
    const { project, store } = openPage({ components: [] }, { styles: [style('a', style('b', style('c'))), style('d')] });
    const styles = project.styles!;
    const [a, d] = styles;
    const tree = new TreeAdapter({ root: styles, collapsable: true });
    const shown = () => tree.allRows.map(({ object, level, isOpen }) => `${level} ${namesOf([object])}${isOpen ? ' open' : ''}`);
    // While something observes allRows, mobx keeps the computed rows of each branch. Without this
    // autorun they would be computed again at each read, and rows that fail to follow a change
    // would go unnoticed.
    const stop = autorun(() => void tree.allRows);
    expect(shown()).toEqual(['0 a', '0 d']);
    const [b] = a!.childStyles;
    const [c] = b!.childStyles;
    // Opens b and then a, the parents of c, but not c itself.
    tree.selectItem(c!);
    expect(shown()).toEqual(['0 a open', '1 b open', '2 c', '0 d']);
    startDrag(b!, { dataTransfer: { setData: () => {} } } as never);
    // Moves b with its child c from level 1 to level 0. Branch rows are kept together with their
    // level, so those made for b at level 1 are not used again.
    drop(d!, 'before', false);
    // a still counts as expanded, but with nothing left to open its row has no open state. The
    // same happens to b once c is deleted.
    expect(shown()).toEqual(['0 a', '0 b open', '1 c', '0 d']);
    store.deleteObject(c!);
    expect(shown()).toEqual(['0 a', '0 b', '0 d']);
    stop();
});

describe('what is done with the selection', () => {
    test('is one undo step, and leaves new objects selected', () => {
        const tree = listOf();
        tree.selectItems(list.slice(0, 2));
        tree.copySelection();
        tree.pasteSelection();
        expect(list).toHaveLength(5);
        // The two copies stand at the end of the list, at index 3 and 4, and have replaced the
        // originals as the selection.
        expect(tree.selectedObjects).toEqual(list.slice(3));
        tree.deleteSelection();
        // The adapter still holds the deleted objects, but its selection leaves out whatever is no
        // longer in place.
        expect([list.length, tree.selectedObjects]).toEqual([3, []]);
        // One undo for the deletion and one for the paste.
        opened.store.undoManager.undo();
        opened.store.undoManager.undo();
        expect(namesOf(list)).toEqual(['beta', 'Alpha', 'gamma']);
    });

    test.each(['duplicate', 'copy and paste'])('copies stand beside their originals, and no two styles have one name: %s', how => {
        const style = (name: string, ...childStyles: object[]) => ({ name, conditionalStyles: [], childStyles });
        const { project } = openPage({ components: [] }, { styles: [style('a', style('b')), style('c')] });
        const tree = new TreeAdapter({ root: project.styles!, closedBranches: { has: () => false, set: () => {} } });
        tree.selectItem(project.styles![0]!);
        // Duplicating hands the copied text straight to the paste step, without the clipboard, so
        // both ways must give the same result.
        if (how === 'duplicate') tree.duplicateSelection();
        else tree.copySelection();
        if (how !== 'duplicate') tree.pasteSelection();
        // b_1 is the child of a_1. It gets a new name although its own list holds no other b,
        // because style names are unique across all levels.
        expect(rows(tree)).toEqual(['a', 'b', 'a_1', 'b_1', 'c']);
        expect(namesOf(tree.selectedObjects)).toEqual(['a_1']);
    });

    test('changes nothing where users may only look', () => {
        const tree = listOf({ isEditable: false });
        tree.selectItem(list[0]!);
        tree.copySelection();
        tree.cutSelection();
        tree.pasteSelection();
        tree.deleteSelection();
        // Copying is still allowed here. Cut, paste and delete each ask isEditable first and
        // return before they touch the list.
        expect([tree.canCopy(), tree.canPaste(), list.length]).toEqual([true, false, 3]);
    });
});

test('a new name is one that the list can hold, and reaches whatever uses the old one', () => {
    const [beta, , gamma] = list as [QelObject, QelObject, QelObject & { defaultValue: string }];
    // In turn: empty, a digit in front, a name another variable has, and a space inside.
    for (const name of ['', '2nd', 'Alpha', 'a b']) expect(renameItem(beta, name)).toEqual(expect.any(String));
    expect(renameItem(beta, 'first')).toBe(undefined);
    expect(gamma.defaultValue).toBe('first + 1');
});

describe('an object that is dragged', () => {
    const event = { dataTransfer: { setData: () => {} } } as never;
    // Two answers for each variable, before and after, so six in the order of the list.
    const places = () => list.flatMap(target => (['before', 'after'] as const).map(position => canDrop(target, position)));

    test('goes anywhere but where it stands', () => {
        // After beta and before gamma both mean the place Alpha already has, so they are refused
        // like a drop on itself.
        startDrag(list[1]!, event);
        // beta, then the dragged one itself, then gamma.
        expect(places()).toEqual([true, false, false, false, false, true]);
    });

    test('is moved or copied in one undo step', () => {
        startDrag(list[2]!, event);
        drop(list[0]!, 'before', false);
        expect(namesOf(list)).toEqual(['gamma', 'beta', 'Alpha']);
        startDrag(list[0]!, event);
        // With `true` the object is copied: the list grows to four, and the copy has the same
        // parent but an objID of its own.
        const copy = drop(list[2]!, 'after', true)!;
        expect([list.length, getParent(copy) === list, copy.objID === list[0]!.objID]).toEqual([4, true, false]);
        opened.store.undoManager.undo();
        opened.store.undoManager.undo();
        expect(namesOf(list)).toEqual(['beta', 'Alpha', 'gamma']);
    });
});

test('a tree that remembers its closed branches begins with all others open', () => {
    const { project } = openPage({ components: [] }, { styles: [{ name: 'a', childStyles: [{ name: 'b' }] }, { name: 'c', childStyles: [{ name: 'd' }] }] });
    // Only c begins closed; a isn't in the set, so it counts as open.
    const closed = new Set<QelNode>([project.styles![1]!]);
    const closedBranches = { has: (object: QelNode) => closed.has(object), set: (object: QelNode, on: boolean) => void (on ? closed.add(object) : closed.delete(object)) };
    const open = () => new TreeAdapter({ root: project.styles!, collapsable: true, closedBranches });
    const tree = open();
    expect(rows(tree)).toEqual(['a', 'b', 'c']);
    tree.toggleExpanded(project.styles![0]!);
    tree.expandItem(project.styles![1]!);
    expect(rows(tree)).toEqual(['a', 'c', 'd']);
    // The second adapter shares nothing with the first but this set, so equal rows show that the
    // state is kept there.
    expect(rows(open())).toEqual(['a', 'c', 'd']);
});
