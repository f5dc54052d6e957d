/*
 * Checks which scale and translation showWholeFlow gives a page that is opened for the first time,
 * and that a view set later outlasts closing and opening. The view is fitted only when clientRect
 * has a width and the components are measured. The first test therefore sets both by hand, and the
 * second shows the front face, where no component is waited for.
 */
import { runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { openPage } from '../../../../pages/common/testing/open-page.ts';
import { UIStateStore } from '../../session/ui-state/ui-state-store.ts';
import { showWholeFlow } from './first-view.ts';
import { FlowTabState } from '../flow-tab-state.ts';

/**
 * Less the margin of 20 on each side, 800 by 600 remain for what is shown.
 */
const view = { left: 0, top: 0, width: 840, height: 640 };

// For the large page 800 / 1600 gives 0.5, and its middle at (800, 150) becomes (-400, -75). The
// component at 600 widens the whole to 650, hence -325. The one at 9000 would need a scale of
// 0.08, below what is readable, so the page is shown alone.
test.each([
    ['a small page, at its own size', { width: 400, height: 300 }, [], { scale: 1, x: -200, y: -150 }],
    ['a large page, smaller', { width: 1600, height: 300 }, [], { scale: 0.5, x: -400, y: -75 }],
    ['a page with its flow', { width: 400, height: 300 }, [[600, 0]], { scale: 1, x: -325, y: -150 }],
    ['a page alone, where its flow is too far away', { width: 400, height: 300 }, [[9000, 0]], { scale: 1, x: -200, y: -150 }],
    ['a page whose file names no size as large as a new one', { width: undefined, height: null }, [], { scale: 1, x: -400, y: -225 }]
])('at first one sees %s', (_, size, places, { scale, x, y }) => {
    const components = places.map(([left, top], index) => ({ objID: `c${index}`, type: 'Plain', left, top, width: 50, height: 20 }));
    const { page } = openPage({ ...size, components });
    const tabState = new FlowTabState(page);
    const stop = showWholeFlow(tabState);
    // In one action, so that the waiting condition is looked at only when the size and all
    // geometries are there.
    runInAction(() => {
        tabState.transform.clientRect = view;
        for (const component of page.components) component.geometry = { left: component.left, top: component.top, width: 50, height: 20, inputs: {}, outputs: {} };
    });
    expect(tabState.transform.scale).toBe(scale);
    expect(tabState.transform.translate).toEqual({ x, y });
    stop();
});

test('a canvas that comes back, as after a run, is where the user has left it', () => {
    const { page, store } = openPage({ width: 1600, components: [{ objID: 'step', type: 'Plain', left: 0, top: 0 }] });
    store.uiStateStore = new UIStateStore(store, () => undefined);
    // Actions aren't drawn there, so nobody measures them.
    store.uiStateStore.pageEditorFrontFace = true;
    const tabState = new FlowTabState(page);
    const { transform } = tabState;
    transform.clientRect = view;
    const open = () => {
        const stops = [tabState.keepView(), showWholeFlow(tabState)];
        return () => stops.forEach(stop => stop());
    };
    const close = open();
    expect(transform.scale).toBe(0.5);
    transform.set({ scale: 2, translate: { x: 30, y: 40 } });
    close();
    // The same tab state is opened a second time, and fitting must not replace the view that was
    // set in between.
    open()();
    expect([transform.scale, transform.translate]).toEqual([2, { x: 30, y: 40 }]);
});
