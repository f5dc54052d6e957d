/*
 * Checks that a shared zoom is handed to every page, using one page with an open editor and one
 * without.
 */
import { expect, test, vi } from 'vitest';
import { openPage } from '../../../pages/common/testing/open-page.ts';
import { UIStateStore } from '../session/ui-state/ui-state-store.ts';
import { keepSharedZoom } from './all-pages.ts';
import { FlowTabState } from './flow-tab-state.ts';
import { recallView } from './view/remembered-view.ts';

const { getEditorByObject } = vi.hoisted(() => ({ getEditorByObject: vi.fn() }));
// Vitest moves this call above the imports, so the function it uses has to come from vi.hoisted.
vi.mock('../session/editor-session.ts', () => ({ findEditorSession: () => ({ editorsStore: { getEditorByObject } }) }));

test('a zoom that all pages have shared stays with each of them, open or not', () => {
    const { store, project } = openPage({}, { userPages: ['open', 'closed'].map(name => ({ name, left: 0, top: 0, width: 400, height: 300, components: [] })) });
    store.uiStateStore = new UIStateStore(store, () => undefined);
    const state = new FlowTabState(project.userPages[0]!);
    getEditorByObject.mockImplementation(page => (page === state.flow ? { state } : undefined));
    keepSharedZoom(store, 2);
    // Half of 400 by 300, doubled by the zoom, keeps the middle of the page in place.
    expect(state.transform).toMatchObject({ scale: 2, translate: { x: -400, y: -300 } });
    expect(project.userPages.map(page => recallView(page)?.scale)).toEqual([2, 2]);
});
