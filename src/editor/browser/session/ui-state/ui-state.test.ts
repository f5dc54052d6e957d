/*
 * Checks that stored UI state belongs to objects and not to places, through deleting, inserting
 * and a round trip as JSON. It also checks that keys by place are understood and that unusable
 * values give way to first ones. Each test opens its own project with three user pages, and no
 * runtime is there to be told of breakpoints.
 */
import { expect, test } from 'vitest';
import { Page } from '../../../../pages/common/pages/page.ts';
import { openPage } from '../../../../pages/common/testing/open-page.ts';
import { newObject } from '../../../../project/common/file/create-object.ts';
import { UIStateStore } from './ui-state-store.ts';

const open = () => {
    const opened = openPage({ components: [] }, { userPages: ['One', 'Two', 'Three'].map(name => ({ name })) });
    return { ...opened, pages: opened.project.userPages, uiState: new UIStateStore(opened.store, () => undefined) };
};

test('what is remembered of objects follows them, and goes with them', () => {
    const { store, pages, uiState } = open();
    const [one, two, three] = pages;
    uiState.updateObjectUIState(one!, 'flow-state', { scale: 1 });
    uiState.updateObjectUIState(three!, 'flow-state', { scale: 3 });
    // The second change of the same kind has to add to the scale, not replace it.
    uiState.updateObjectUIState(three!, 'flow-state', { selection: 'x' });
    uiState.addBreakpoint(two!);
    store.deleteObject(one!);
    // The round trip through JSON proves that the record survives being written as text.
    const saved = JSON.parse(JSON.stringify(uiState.save()));
    expect(saved).toMatchObject({ objects: { [`#${three!.objID}[flow-state]`]: { scale: 3, selection: 'x' } }, breakpoints: { [`#${two!.objID}`]: true } });
    expect(Object.keys(saved.objects)).toHaveLength(1);

    // Another program puts a page before them.
    store.insertObjectBefore(two!, newObject(store, Page, { name: 'Zero' }));
    // When the state was saved, Three was at index 1; now Two is there and Three is at index 2.
    // Keys by place would give Three's state to Two.
    const again = new UIStateStore(store, () => undefined);
    again.load(saved);
    expect(again.getObjectUIState(three!, 'flow-state')).toEqual({ scale: 3, selection: 'x' });
    expect([...again.breakpoints]).toEqual([[two, true]]);
});

test('what earlier versions have stored by place is taken over', () => {
    const { pages, uiState } = open();
    // There are three pages, so index 7 leads nowhere; that entry is dropped and the others still
    // load.
    uiState.load({ objects: { 'userPages/1[flow-state]': { scale: 2 } }, breakpoints: { 'userPages/0': false, 'userPages/7': true } });
    expect(uiState.getObjectUIState(pages[1]!, 'flow-state')).toEqual({ scale: 2 });
    expect([...uiState.breakpoints]).toEqual([[pages[0], false]]);
});

test('a value that can not be used gives way to the first one', () => {
    const { uiState } = open();
    // Mixes values that are out of range, empty, not in the list or of the wrong type with two
    // good ones. The good `false` differs from the first value `true`, so it shows that a stored
    // value really is taken.
    uiState.load({ flowZoom: 0, selectedBuildConfiguration: '', logsPanelFilter: 'loud', searchPattern: 'a b', showComponentDescriptions: false, lvglPart: null, watchExpressions: ['a', 1] });
    const { flowZoom, selectedBuildConfiguration, logsPanelFilter, searchPattern, showComponentDescriptions, lvglPart, watchExpressions } = uiState;
    expect([flowZoom, selectedBuildConfiguration, logsPanelFilter, searchPattern, showComponentDescriptions, lvglPart]).toEqual([1, 'Default', 'all', 'a b', false, 'MAIN']);
    expect([...watchExpressions]).toEqual(['a']);
});
