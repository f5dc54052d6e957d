/*
 * Registers one gallery entry that shows how a view with nothing in it looks: the component by
 * itself as a whole page, then inside lists, a tree and a table that have no rows. The hosts take
 * theirs through `empty`, either as a bare sentence or as a description with an icon and buttons;
 * `nothingCalled` builds such a description for a search. The button handlers do nothing, so a
 * click in the gallery has no effect.
 */
import { addToGallery } from '../gallery/gallery.ts';
import { List, ListContainer } from '../list/list.tsx';
import { Table } from '../table/table.tsx';
import { Tree } from '../tree/tree.tsx';
import { EmptyState, nothingCalled } from './empty-state.tsx';

/**
 * Both list states and the table use the same words, so they differ only in what surrounds them.
 */
const sentence = 'There are no recordings yet. One begins at the press of "Record".';

addToGallery({
    title: 'Empty states',
    states: {
        'Page': () => (
            <EmptyState
                icon="material:insights"
                title="Record your first signal"
                text="Choose a channel and how long to listen. What comes in is kept, and can be measured later."
                buttons={[
                    { text: 'Record', onClick: () => {} },
                    { text: 'Open a File', onClick: () => {} }
                ]}
            />
        ),
        'List': () => (
            <ListContainer maxWidth={240}>
                <List nodes={[]} empty={sentence} />
            </ListContainer>
        ),
        'List with an icon and a button': () => (
            <ListContainer maxWidth={240}>
                <List nodes={[]} empty={{ icon: 'material:insights', text: sentence, buttons: [{ text: 'Record', onClick: () => {} }] }} />
            </ListContainer>
        ),
        'Search without a result': () => (
            <ListContainer maxWidth={240}>
                <Tree rootNode={{ id: 'all', label: '', children: [] }} showOnlyChildren selectNode={() => {}} empty={nothingCalled('gau', () => {})} />
            </ListContainer>
        ),
        'Table': () => <Table columns={[{ name: 'name', title: 'Name' }]} rows={[]} persistId="gallery/empty" empty={sentence} />
    }
});
