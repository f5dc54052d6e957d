/*
 * Adds sample trees and a tree table to the gallery. The data is built once; where a sample can be
 * selected in, each render marks the node with the selected id in a copy of that data, and
 * selecting a node puts its id into the component's state. The tests of the trees find these
 * samples by the names of the states and the labels of the nodes, so a change to either has to be
 * made there too.
 */
import { observable } from 'mobx';
import { useState } from 'react';
import { Button } from '../action/button.tsx';
import { addToGallery } from '../gallery/gallery.ts';
import { Tree, type TreeNode, type TreeProps } from './tree.tsx';
import { TreeTable, type TreeTableNode } from './tree-table.tsx';

const leaf = (id: string): TreeNode => ({ id, label: id, children: [] });
const branch = (id: string, expanded: boolean, ...children: TreeNode[]): TreeNode => ({ id, label: id, expanded, children });

const commands = branch(
    'All',
    true,
    branch('MEASure', true, branch('VOLTage', true, leaf('DC?'), leaf('AC?')), leaf('CURRent?')),
    branch('SOURce', false, leaf('FREQuency'), leaf('AMPLitude')),
    branch('SYSTem', true, branch('COMMunicate', true, branch('LAN', true, leaf('ADDRess'), leaf('GATEway')))),
    leaf('*IDN?')
);

/**
 * Copies the whole tree, so the shared sample stays as it is. New node objects on each render
 * don't lose what the user has opened, because `Tree` remembers branches by level and id. With
 * `selected` undefined no node is marked.
 */
const marked = (node: TreeNode, selected: unknown): TreeNode => ({
    ...node,
    selected: node.id === selected,
    children: node.children.map(child => marked(child, selected))
});

function Commands({ selected: first, ...props }: Partial<TreeProps<TreeNode>> & { selected?: string }) {
    const [selected, select] = useState<unknown>(first);
    return (
        <div style={{ maxWidth: 320 }}>
            <Tree rootNode={marked(commands, selected)} selectNode={node => select(node.id)} {...props} />
        </div>
    );
}

/** As where the same thing is selected in another view. */
function SelectedElsewhere() {
    const [selected, select] = useState<unknown>('*IDN?');
    // With all branches closed, ADDRess has no row at first, so selecting it by the button has to
    // open the branches around it.
    const closed = (node: TreeNode): TreeNode => ({ ...node, expanded: false, children: node.children.map(closed) });
    return (
        <div style={{ maxWidth: 320 }}>
            <Button onClick={() => select('ADDRess')}>Select ADDRess</Button>
            <Tree rootNode={marked(closed(commands), selected)} selectNode={node => select(node.id)} showOnlyChildren collapseSingleChild />
        </div>
    );
}

/**
 * The 1000 open groups of 100 leaves make 101,000 rows, groups included. Numbering runs on across
 * groups: `at` 2 and `leafAt` 4 give "Node 205".
 */
const manyNodes: TreeNode = branch(
    'root',
    true,
    ...Array.from({ length: 1000 }, (_, at) =>
        branch(`Group ${at + 1}`, true, ...Array.from({ length: 100 }, (_, leafAt) => leaf(`Node ${at * 100 + leafAt + 1}`)))
    )
);

/**
 * Without `children` the result is a leaf. An empty array still makes a branch, as for `none`: it
 * gets a triangle, but opening it adds no rows.
 */
const cell = (id: string, Value: string, Type: string, children?: TreeTableNode[], expanded = true) => ({
    id,
    Name: id,
    Value,
    ValueTitle: `${id} is ${Value}`,
    Type,
    expanded: observable.box(expanded),
    children: children && (() => children)
});

const watched = cell('', '', '', [
    cell('settings', '', 'struct:Settings', [cell('voltage', '5.02', 'float'), cell('name', '"Bench supply"', 'string')]),
    cell('history', '3 items', 'array:float', [cell('[0]', '1.5', 'float')], false),
    cell('none', '0 items', 'array:float', []),
    cell('counter', '42', 'integer')
]);

function Watch() {
    const [selected, select] = useState<unknown>('counter');
    // The spread copies the reference to the `expanded` box, not the box itself, so opening a
    // marked copy opens the node in `watched` and lasts beyond this render. Children are marked
    // only when they are asked for.
    const mark = (node: TreeTableNode): TreeTableNode => ({
        ...node,
        selected: node.id === selected,
        children: node.children && (() => node.children!().map(mark))
    });
    return (
        <div style={{ maxWidth: 520 }}>
            <TreeTable
                columns={['Name', 'Value', 'Type'].map(name => ({ name, title: name }))}
                rootNode={mark(watched)}
                showOnlyChildren
                selectNode={node => select(node.id)}
            />
        </div>
    );
}

addToGallery({
    title: 'Trees',
    states: {
        'With its root': () => <Commands selected="CURRent?" />,
        'Only the children, single branches joined': () => <Commands showOnlyChildren collapseSingleChild selected="GATEway" />,
        'Nothing to collapse': () => <Commands showOnlyChildren collapsable={false} rowPadding={12} />,
        'Selected elsewhere': SelectedElsewhere,
        'Tree table': Watch,
        '100,000 nodes': () => (
            <div id="many-nodes" style={{ height: 260, maxWidth: 320, overflow: 'auto', border: '1px solid var(--border)' }}>
                <Tree rootNode={manyNodes} showOnlyChildren selectNode={() => {}} />
            </div>
        )
    }
});
