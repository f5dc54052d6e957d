/*
 * Shows lists in the gallery: small ones with fixed data, one of 100,000 rows, and one whose rows
 * differ in height and change while one looks. The examples that can change keep their state
 * themselves and hand it down anew at each render. Most go through `List`; the one of unequal rows
 * puts `useVirtualRows` and `drawRows` together by hand.
 */
import { useState } from 'react';
import { showContextMenu } from '../menu/context-menu.tsx';
import { addToGallery } from '../gallery/gallery.ts';
import { Button } from '../action/button.tsx';
import { Completions } from './completions.tsx';
import { drawRows } from './draw-rows.tsx';
import { List, ListContainer, ListItem } from './list.tsx';
import { useVirtualRows } from './use-virtual-rows.ts';

const names = ['Bench supply', 'Electronic load', 'Function generator', 'Oscilloscope', 'Multimeter'];

/**
 * Ids are positions in `names`, so a start of -1 matches no node and nothing is selected.
 */
function Selectable({ selected: first }: { selected: number }) {
    const [selected, select] = useState(first);
    return (
        <ListContainer maxWidth={320}>
            <List
                nodes={names.map((label, id) => ({ id, label, selected: id === selected }))}
                selectNode={node => select(node.id)}
                onContextMenu={(node, event) => showContextMenu(event, [{ text: `Open ${node.label}` }, { text: 'Remove' }])}
            />
        </ListContainer>
    );
}

/**
 * Built once for the module; the selection is added to copies of these nodes, which stay
 * unchanged.
 */
const many = Array.from({ length: 100_000 }, (_, id) => ({ id, label: `Row ${id + 1}` }));

function ManyRows() {
    const [selected, select] = useState(2);
    return (
        <div id="many-list" style={{ height: 260, maxWidth: 320, overflow: 'auto', border: '1px solid var(--border)' }}>
            <List nodes={many.map(node => ({ ...node, selected: node.id === selected }))} selectNode={node => select(node.id)} />
        </div>
    );
}

/**
 * The number of repetitions goes from 0 to 6 by the entry's number, so a text stays the same
 * wherever its row moves. Entries below zero need the second remainder: -50 % 7 is -1, which
 * `repeat` would refuse with an error, and adding 7 makes it 6.
 */
const textOf = (entry: number) => `Entry ${entry}. ${'Its text takes some room. '.repeat(((entry % 7) + 7) % 7)}`;

/** Like a log: it opens at its end, stays there while entries are added, and keeps the reader's place otherwise. */
function UnequalRows() {
    // Entries are the numbers from `oldest` up to, but without, `newest`: 0 to 299 at first. Older
    // ones go below zero.
    const [[oldest, newest], setEntries] = useState([0, 300]);
    const [tall, setTall] = useState(false);
    const entries = Array.from({ length: newest - oldest }, (_, index) => oldest + index);
    const { rows, holder } = useVirtualRows({
        count: entries.length,
        // The key is the entry's number and not its index: after 50 older ones are added, entry 0
        // moves from index 0 to 50 but keeps its key. The `key` of the drawn element below has to
        // be the same number.
        keyAt: index => entries[index],
        rowHeight: 40,
        anchor: 'end'
    });
    // Each button changes the rows in another way. Replacing moves both ends by 50, so the count
    // stays the same while the keys at all indexes change. Changing heights leaves count and keys
    // alone, and makes each row 12 pixels taller by its padding.
    return (
        <>
            <div className="gallery-row">
                <Button onClick={() => setEntries([oldest - 50, newest])}>Add older ones</Button>
                <Button onClick={() => setEntries([oldest - 50, newest - 50])}>Replace newer by older ones</Button>
                <Button onClick={() => setEntries([oldest, newest + 1])}>Add a newer one</Button>
                <Button onClick={() => setTall(!tall)}>Change heights</Button>
            </div>
            <div id="unequal-rows" style={{ height: 260, maxWidth: 320, overflow: 'auto', border: '1px solid var(--border)' }}>
                <div ref={holder}>
                    {drawRows(rows, index => (
                        <div key={entries[index]} data-row={index} style={{ padding: tall ? 10 : 4 }}>
                            {textOf(entries[index]!)}
                        </div>
                    ))}
                </div>
            </div>
        </>
    );
}

// Runs when the module is imported. The views with hooks are components of their own, so that each
// instance has its own state.
addToGallery({
    title: 'Lists',
    states: {
        'Selected row': () => <Selectable selected={1} />,
        'Nothing selected': () => <Selectable selected={-1} />,
        'Rows with icons': () => (
            <ListContainer maxWidth={320}>
                <List
                    nodes={names.map((label, id) => ({ id, label, selected: id === 0 }))}
                    selectNode={() => {}}
                    renderNode={node => (
                        <ListItem label={node.label} leftIcon="material:straighten" leftIconSize={20} rightIcon={node.id === 2 ? 'material:star' : undefined} rightIconSize={16} />
                    )}
                />
            </ListContainer>
        ),
        'What can be typed': () => (
            <div style={{ width: 320 }}>
                <Completions
                    label="Commands"
                    completions={['MEASure:VOLTage?', 'MEASure:CURRent?', 'MEASure:POWer?'].map((label, index) => ({ label, detail: index === 1 ? 'Tab' : undefined }))}
                    chosen={0}
                    help="Answers the voltage at the output."
                    onChoose={() => {}}
                />
            </div>
        ),
        'Empty': () => (
            <ListContainer maxWidth={320} minHeight={60}>
                <List nodes={[]} />
            </ListContainer>
        ),
        '100,000 rows': ManyRows,
        'Rows of unequal height': UnequalRows
    }
});
