/*
 * Checks that side dock layouts survive a round through storage, that outdated or broken ones give
 * way to the defaults, and that selecting a tab does nothing needless. A second LayoutModels
 * reading the same stubbed localStorage plays the part of the next window.
 */
import { Actions, type TabNode } from 'flexlayout-react';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { LayoutModels } from './layout-models.ts';

/**
 * Must equal the key that layout-models.ts stores under.
 */
const KEY = 'SideDockLayoutModels';
const stored = new Map<string, string>();
vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text)
});
beforeEach(() => stored.clear());

const tabNames = (models: LayoutModels, name: 'scrapbook' | 'historyViewModel4') => {
    const names: string[] = [];
    models[name].visitNodes(node => node.getType() === 'tab' && names.push((node as TabNode).getName()));
    return names.join();
};

describe('layouts of the side docks', () => {
    test('come back as the user left them, but for those that have a new version', () => {
        const models = new LayoutModels();
        models.historyViewModel4.doAction(Actions.renameTab('Filters', 'Mine'));
        // The tabs of the scrapbook are given no id in the defaults, so they are reached by
        // walking the model.
        models.scrapbook.visitNodes(node => node.getType() === 'tab' && models.scrapbook.doAction(Actions.renameTab(node.getId(), 'Old')));
        models.saveToLocalStorage();
        expect([tabNames(new LayoutModels(), 'scrapbook'), tabNames(new LayoutModels(), 'historyViewModel4')]).toEqual(['Old,Old', 'Calendar,Mine,Scrapbook']);

        const saved = JSON.parse(stored.get(KEY)!);
        expect(saved.scrapbook.version).toBe(1);
        // Version 0 no longer matches the 1 of the defaults. Only the scrapbook falls back; the
        // renamed "Mine" in the other layout stays, as versions count per layout.
        saved.scrapbook.version = 0;
        stored.set(KEY, JSON.stringify(saved));
        expect([tabNames(new LayoutModels(), 'scrapbook'), tabNames(new LayoutModels(), 'historyViewModel4')]).toEqual([
            'Items,Selected Item Info',
            'Calendar,Mine,Scrapbook'
        ]);
    });

    // From JSON that breaks off, through a value of the wrong kind, to entries whose layout is
    // missing or empty.
    test.each(['{', '[]', '{"scrapbook":{"version":1,"json":{}}}', '{"scrapbook":{"version":1}}', '{"scrapbook":{"version":1,"json":{"layout":{}}}}'])('%s in storage gives the defaults', text => {
        vi.spyOn(console, 'warn').mockImplementation(() => {});
        stored.set(KEY, text);
        expect(tabNames(new LayoutModels(), 'scrapbook')).toBe('Items,Selected Item Info');
    });

    test('selecting a tab acts only when it is there and not selected yet', () => {
        const models = new LayoutModels();
        const model = models.getHistoryViewModel(false, true);
        const actions: string[] = [];
        model.addChangeListener(action => actions.push(action.type));
        // Calendar is the first tab and already selected, "missing" has no node, and the second
        // "sessions" finds its tab selected, so one action is left of four calls.
        for (const id of ['Calendar', 'missing', 'sessions', 'sessions']) models.selectTab(model, id);
        expect(actions).toEqual([Actions.SELECT_TAB]);
        expect((model.getNodeById('sessions') as TabNode).isSelected()).toBe(true);
    });
});
