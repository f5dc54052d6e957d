/*
 * Checks how a window's tab set opens, activates, closes, moves, saves and restores tabs. Fake
 * tabs stand in for real ones and a map for `localStorage`. Most tests build a set with `open`,
 * act on it, and compare the row that `shown` writes or the `log` of activations and terminations.
 * Both log and storage start empty for each test, and registrations are undone after it, so that
 * nothing carries over.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { delay } from '../../../base/common/delay.ts';
import type { ITab } from './tab.ts';
import { registerHomeSection, registerTabDefinition, registerTabKind } from './tab-registry.ts';
import { Tabs } from './tabs.ts';

const storage = new Map<string, string>();
const undo: (() => void)[] = [];
let log: string[];

/**
 * A tab that logs `7:true` or `7:false` when the set changes its activity, and `-7` when it is
 * terminated. `more` is spread last, so a test can replace any member.
 */
function tab(id: string, more: Partial<ITab> = {}): ITab {
    let active = false;
    return {
        id,
        title: id,
        titleStr: id,
        category: 'none',
        permanent: true,
        makeActive: () => {},
        render: () => null,
        terminate: () => log.push(`-${id}`),
        get active() {
            return active;
        },
        set active(value) {
            active = value;
            log.push(`${id}:${value}`);
        },
        ...more
    };
}

beforeEach(() => {
    log = [];
    storage.clear();
    vi.stubGlobal('localStorage', { getItem: (key: string) => storage.get(key) ?? null, setItem: (key: string, text: string) => storage.set(key, text) });
    // `home` must be registered before a `Tabs` is made, because the constructor opens it by its
    // id.
    for (const id of ['home', 'history', 'homeSection_notebooks'])
        undo.push(registerTabDefinition({ id, title: id, icon: '', category: 'none', create: () => tab(id) }));
    // Ids made of digits lead to a tab, except 404, which plays a record that is gone.
    undo.push(registerTabKind({ create: id => (/^\d+$/.test(id) && id !== '404' ? tab(id) : undefined) }));
});
afterEach(() => {
    // `splice(0)` empties the list while handing it over, so that no registration is undone a
    // second time after the next test.
    for (const undoOne of undo.splice(0)) undoOne();
    vi.unstubAllGlobals();
});

/**
 * Each id is opened and made active in turn, so the last one that leads to a tab ends up active.
 * `settings` counts as a page of the Home tab.
 */
const open = (...ids: string[]) => {
    const tabs = new Tabs(id => id === 'settings');
    for (const id of ids) tabs.openTabById(id, true);
    return tabs;
};
/**
 * Writes the tabs in order with the active one in brackets, as in `home [history] 7`.
 */
const shown = (tabs: Tabs) => tabs.saved.map(({ id, active }) => (active ? `[${id}]` : id)).join(' ');

test('an id opens its tab once; a page of the Home tab and unknown ids open none', () => {
    const tabs = open('history', '7', 'notebooks', 'history');
    expect(shown(tabs)).toBe('home [history] 7 homeSection_notebooks');
    expect(tabs.openTabById('404', true)).toBeUndefined();
    // The id of a Home page activates the Home tab and adds none.
    tabs.openTabById('settings', true);
    expect(shown(tabs)).toBe('[home] history 7 homeSection_notebooks');
});

test('a feature is asked to select an item on its page', () => {
    const selectItem = vi.fn();
    undo.push(registerHomeSection({ id: 'scripts', title: 'Scripts', icon: '', category: 'none', renderContent: () => null, selectItem }));
    const tabs = open();
    tabs.navigateToTab('scripts', '7');
    // No definition answers to `none`, so the call returns before it changes the active tab or
    // selects anything.
    tabs.navigateToTab('none', '7');
    expect(shown(tabs)).toBe('home [homeSection_scripts]');
    expect(selectItem.mock.calls).toEqual([['7']]);
});

test('the old tab lets go before the new one is told', () => {
    open('history');
    expect(log).toEqual(['home:true', 'home:false', 'history:true']);
});

test.each([
    ['the active tab in the middle', '7', '7', 'home history [8]'],
    ['the active last tab', '8', '8', 'home history [7]'],
    ['an inactive tab', '7', 'history', 'home [7] 8'],
    ['the Home tab, which stays', 'home', 'home', '[home] history 7 8']
])('removing %s', (_, active, removed, left) => {
    // `active` is already open by then, so naming it again only activates it. With 7 removed from
    // index 2, tab 8 moves up to that index and becomes active; with 8 removed from index 3, the
    // index is capped at 2, which is 7.
    const tabs = open('history', '7', '8', active);
    tabs.removeTab(tabs.findTab(removed)!);
    expect(shown(tabs)).toBe(left);
});

test('a tab that refuses stays open, and the tabs after it are not asked', async () => {
    const tabs = open('history');
    const asked = vi.fn(async () => true);
    const stubborn = tabs.addTab(tab('stubborn', { beforeAppClose: async () => false }));
    const later = tabs.addTab(tab('later', { beforeAppClose: asked }));
    expect(await tabs.closeTab(stubborn)).toBe(false);
    expect(await tabs.beforeAppClose()).toBe(false);
    expect(tabs.findTab('stubborn')).toBe(stubborn);
    // Nor is one that has gone by the time it would be asked.
    tabs.removeTab(stubborn);
    // Not awaited yet: the call stops at its first `await`, for the Home tab, so `later` is
    // removed before its turn comes.
    const answer = tabs.beforeAppClose();
    tabs.removeTab(later);
    expect(await answer).toBe(true);
    expect(asked).not.toHaveBeenCalled();
});

test('a tab asks the user once, however often it is to close, and anew after an answer', async () => {
    const tabs = open();
    const answers: ((mayClose: boolean) => void)[] = [];
    const asking = tabs.addTab(tab('asking', { beforeAppClose: () => new Promise(resolve => answers.push(resolve)) }));
    const all = Promise.all([tabs.closeTab(asking), tabs.closeTab(asking), tabs.beforeAppClose()]);
    // `beforeAppClose` waits for the Home tab's answer first. The delay lets it reach `asking`
    // while the question is still open; answered sooner, the tab would be asked a second time and
    // nobody would reply.
    await delay(0);
    answers.shift()!(false);
    // No resolver is left after one was taken, so three callers led to a single question.
    expect([await all, answers.length]).toEqual([[false, false, false], 0]);
    const last = Promise.all([tabs.closeTab(asking), tabs.closeTab(asking)]);
    answers.shift()!(true);
    // Both callers hear true, yet `-asking` is logged once: the second `removeTab` no longer finds
    // the tab and returns.
    expect([await last, log]).toEqual([[true, true], ['home:true', '-asking']]);
});

test('stepping goes round, and the Home tab stays first when tabs are moved', () => {
    const tabs = open('history', '7');
    // From index 2 of three tabs, (2 + 1 + 3) % 3 is 0, the Home tab. Stepping back gives (0 - 1 +
    // 3) % 3, which is 2 again.
    tabs.showNextTab();
    expect(shown(tabs)).toBe('[home] history 7');
    tabs.showPreviousTab();
    // The target 0 is raised to 1, behind the Home tab. The next move does nothing, as index 0 may
    // not be moved.
    tabs.moveTab(2, 0);
    tabs.moveTab(0, 2);
    expect(shown(tabs)).toBe('home [7] history');
});

test.each([
    ['in their order, whatever leads nowhere left out', '[{"id":"8","active":true},{"id":"404"},{"id":"home"},{"id":"history"}]', 'home [8] history'],
    ['not at all when the text is damaged', '{"id":', '[home]'],
    ['not at all when it is no list', '{"id":"8"}', '[home]'],
    ['except for broken records', '[{"active":true},null,5,{"id":"workbench"},{"id":"history","active":false}]', '[home] history']
])('saved tabs come back %s', (_, text, expected) => {
    storage.set('home/tabs', text);
    const tabs = open();
    tabs.restore('home/tabs');
    expect(shown(tabs)).toBe(expected);
});

test('saved tabs come back behind the one that is in use already', () => {
    storage.set('home/tabs', '[{"id":"history"},{"id":"7","active":true}]');
    const tabs = open();
    tabs.restore('home/tabs', { isInUse: true });
    // The log shows that 7 wasn't activated even for a moment, though it was saved as active.
    expect([shown(tabs), log]).toEqual(['[home] history 7', ['home:true']]);
});

test('tabs of records come back with their database, or where the record is found again, all others with each', () => {
    const saved = () => JSON.parse(storage.get('home/tabs')!).map(({ id }: { id: string }) => id);
    storage.set('home/tabs', '[{"id":"home"},{"id":"7","database":"@other.db"},{"id":"history"},{"id":"8","database":""},{"id":"5","database":"@other.db","recordUuid":"404"},{"id":"5","database":"@other.db","recordUuid":"9"}]');
    const tabs = open();
    tabs.restore('home/tabs');
    const stop = tabs.follow('home/tabs');
    // 7 belongs to another database and has no `recordUuid`, so it is not opened. The first 5 is
    // looked up as 404 and not found; the second is found as 9.
    expect(shown(tabs)).toBe('[home] history 8 9');
    tabs.removeTab(tabs.findTab('history')!);
    stop();
    // Following writes only after a change, here the removal. Tabs that couldn't be opened are
    // kept behind the open ones, under their old ids.
    expect(saved()).toEqual(['home', '8', '9', '7', '5']);
});

test('changes are kept, the restored state itself is not written again', () => {
    const restored = '[{"id":"history","active":true}]';
    storage.set('home/tabs', restored);
    const tabs = open();
    tabs.restore('home/tabs');
    const stop = tabs.follow('home/tabs');
    // The restored text lacks the Home tab, so any write at this point would show.
    expect(storage.get('home/tabs')).toBe(restored);
    tabs.openTabById('7', false);
    stop();
    expect(JSON.parse(storage.get('home/tabs')!)).toEqual(tabs.saved);
});
