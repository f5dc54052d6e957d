/*
 * Adds sample tables to the gallery: a short one, an empty one and one of 100,000 rows in a box
 * that scrolls. Rows are computed from their index, so each load gives the same ones and tests can
 * name exact values. Each state has its own persistId, and with it its own sort order.
 */
import { useState } from 'react';
import { addToGallery } from '../gallery/gallery.ts';
import { Table, type TableColumn } from './table.tsx';

const columns: TableColumn[] = [
    { name: 'name', title: 'Name', sortEnabled: true },
    { name: 'group', title: 'Group', sortEnabled: true },
    { name: 'uses', title: 'Uses', sortEnabled: true },
    { name: 'color', title: 'Colour' }
];

/**
 * 7919 has no factor in common with 6 or 100,000, so every number from 1 to the count occurs once,
 * out of order: six rows get 1, 6, 5, 4, 3, 2.
 */
const makeRows = (count: number) =>
    Array.from({ length: count }, (_, id) => ({
        id,
        name: `Shortcut ${((id * 7919) % count) + 1}`,
        group: ['Measure', 'source', 'Trigger'][id % 3],
        uses: (id * 31) % 97,
        colorComponent: <span style={{ color: 'var(--accent)' }}>■</span>
    }));

function Rows({ count, persistId }: { count: number; persistId: string }) {
    const [selected, select] = useState<number>(1);
    // Built once per mount; a later render copies only the row that is selected.
    const [rows] = useState(() => makeRows(count).map(row => ({ ...row, onClick: () => select(row.id) })));
    return (
        <Table
            columns={columns}
            rows={rows.map(row => (row.id === selected ? { ...row, selected: true } : row))}
            persistId={persistId}
            defaultSortColumn="name"
        />
    );
}

addToGallery({
    title: 'Tables',
    states: {
        'Sorted by the first column': () => (
            <div style={{ maxWidth: 620 }}>
                <Rows count={6} persistId="gallery/few" />
            </div>
        ),
        'No rows': () => (
            <div style={{ maxWidth: 620 }}>
                <Table columns={columns} rows={[]} persistId="gallery/none" defaultSortColumn="uses" />
            </div>
        ),
        '100,000 rows': () => (
            <div id="many-rows" style={{ height: 260, maxWidth: 620, overflow: 'auto', border: '1px solid var(--border)' }}>
                <Rows count={100_000} persistId="gallery/many" />
            </div>
        )
    }
});
