/*
 * Checks treeRows with trees written as short texts. A parser turns the text into nodes, and draw
 * writes each resulting row as a string: a dot per level, the ids that share the row joined by
 * slashes, then "-" for an open branch, "+" for a closed one and nothing for a leaf.
 */
import { describe, expect, test } from 'vitest';
import { treeRows, type TreeNode } from './tree-rows.ts';

/** "A(B C(D))" as a tree whose nodes have their letter as id and label. */
function parse(text: string): TreeNode {
    const tokens = text.match(/\w+|[()]/g)!;
    // All depths of the recursion take from the same tokens. A list ends before its closing
    // bracket, which the caller removes.
    const readList = (): TreeNode[] => {
        const nodes: TreeNode[] = [];
        while (tokens.length > 0 && tokens[0] !== ')') {
            const id = tokens.shift()!;
            const hasChildren = tokens[0] === '(' && tokens.shift();
            nodes.push({ id, label: id, children: hasChildren ? readList() : [] });
            if (hasChildren) tokens.shift();
        }
        return nodes;
    };
    return readList()[0];
}

describe('rows of a tree', () => {
    const draw = (tree: string, options: { only?: boolean; single?: boolean; closed?: string[] } = {}) =>
        treeRows({
            rootNode: parse(tree),
            showOnlyChildren: options.only ?? false,
            collapseSingleChild: options.single ?? false,
            // Level and id together name a branch, so "1:A" closes the inner A of R(A(A(B))) and
            // leaves the outer one open.
            isExpanded: (node, level) => !options.closed?.includes(`${level}:${node.id}`)
        }).map(row => '.'.repeat(row.level) + [row.node, ...row.chain].map(node => node.id).join('/') + (row.expanded ? '-' : row.children.length > 0 ? '+' : ''));

    // In the last case B joins A because it has a child, while the leaf C gets its own row.
    test.each([
        ['branches in display order', 'R(A(B C) D)', {}, ['R-', '.A-', '..B', '..C', '.D']],
        ['a hidden root leaves its children on top', 'R(A(B) D)', { only: true }, ['A-', '.B', 'D']],
        ['a closed branch hides what it holds', 'R(A(B C) D)', { only: true, closed: ['0:A'] }, ['A+', 'D']],
        ['the same id on another level is another branch', 'R(A(A(B)))', { only: true, closed: ['1:A'] }, ['A-', '.A+']],
        ['single branches share a row', 'R(A(B(C(D E))))', { only: true, single: true }, ['A/B/C-', '.D', '.E']],
        ['a single leaf does not join', 'R(A(B(C)))', { only: true, single: true }, ['A/B-', '.C']]
    ])('%s', (_, tree, options, expected) => expect(draw(tree, options)).toEqual(expected));
});
