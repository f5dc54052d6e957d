/*
 * Selects objects on both faces of a page, looks at the trees stored for them, and reads them back
 * through new tab states of the same page. Later steps change the page or the stored trees first,
 * to show that missing objects are passed over and that numbered keys are still understood.
 */
import { expect, test } from 'vitest';
import { openPage } from '../../../../pages/common/testing/open-page.ts';
import { UIStateStore } from '../../session/ui-state/ui-state-store.ts';
import { FlowTabState } from '../flow-tab-state.ts';

const at = (objID: string, type: string, rest = {}) => ({ objID, type, left: 0, top: 0, width: 50, height: 20, ...rest });

test('what was selected is so when the page is opened again; each face of it for itself', () => {
    const { page, store, find } = openPage({
        components: [at('step', 'Probe'), at('box', 'Container', { widgets: [at('one', 'Plain'), at('two', 'Plain')] }), at('next', 'Probe')],
        lines: ['step -> next']
    });
    const uiState = (store.uiStateStore = new UIStateStore(store, () => undefined));
    const before = new FlowTabState(page);
    const stop = before.keepSelection();
    before.selectObjects([find('step'), find('two'), page.connectionLines[0]!]);
    // From here on a selection belongs to the front; the one made before stays stored for the
    // back.
    uiState.pageEditorFrontFace = true;
    before.selectObjects([find('one')]);
    stop();

    const names = ({ selectedObjects }: FlowTabState) => selectedObjects.map(({ objID }) => objID);
    const line = page.connectionLines[0]!.objID;
    // '#box' only leads to the widget inside it. It has no mark of its own, as it wasn't selected
    // itself.
    expect(uiState.getObjectUIState(page, 'flow-state')).toEqual({
        selectionFront: { '#box': { '#one': { $selected: true } } },
        selectionBack: { '#step': { $selected: true }, '#box': { '#two': { $selected: true } }, [`#${line}`]: { $selected: true } }
    });
    expect([names(before), names(new FlowTabState(page))]).toEqual([['one'], ['one']]);
    uiState.pageEditorFrontFace = false;
    // Somebody else may have changed the file.
    store.deleteObject(find('next'));
    // The line that led to 'next' isn't found any more either, so its key has no effect.
    expect(names(new FlowTabState(page))).toEqual(['step', 'two']);
    // As earlier versions have stored it.
    uiState.updateObjectUIState(page, 'flow-state', { selectionBack: { 0: { $selected: true }, 1: { 1: { $selected: true } } } });
    // The numbers are positions in the lists: 0 is 'step', 1 is 'box', and 1 within that is 'two'.
    expect(names(new FlowTabState(page))).toEqual(['step', 'two']);
});
