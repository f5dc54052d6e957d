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
    uiState.pageEditorFrontFace = true;
    before.selectObjects([find('one')]);
    stop();

    const names = ({ selectedObjects }: FlowTabState) => selectedObjects.map(({ objID }) => objID);
    expect(uiState.getObjectUIState(page, 'flow-state')).toEqual({
        selectionFront: { 0: { 0: { $selected: true } } },
        selectionBack: { 0: { $selected: true }, 1: { 1: { $selected: true } }, 3: { $selected: true } }
    });
    expect([names(before), names(new FlowTabState(page))]).toEqual([['one'], ['one']]);
    uiState.pageEditorFrontFace = false;
    expect(names(new FlowTabState(page))).toEqual(['step', 'two', page.connectionLines[0]!.objID]);
});
