import { Actions, DockLocation, type IJsonModel, type TabNode } from 'flexlayout-react';
import { describe, expect, test } from 'vitest';
import { copyLayout, layoutFromJson, layoutOption, layoutToJson } from './layout-json.ts';

/** As an earlier release of the layout manager wrote it, with options that have gone since. */
const stored = () =>
    ({
        global: { borderEnableAutoHide: true, splitterSize: 4, splitterExtra: 4, legacyOverflowMenu: false, tabEnableRename: false },
        borders: [
            { type: 'border', location: 'top', children: [] },
            { type: 'border', location: 'right', size: 240, barSize: 20, children: [{ type: 'tab', id: 'styles', name: 'Styles', component: 'styles', icon: 'svg:x', enableClose: false }] }
        ],
        layout: {
            type: 'row',
            children: [
                {
                    type: 'tabset',
                    id: 'EDITORS',
                    weight: 60,
                    headerHeight: 30,
                    children: [
                        { type: 'tab', id: 'a', name: 'Main', component: 'editor', config: { objectPath: '/pages/0', permanent: true }, floating: false },
                        { type: 'tab', id: 'b', name: 'Old', component: 'editor', config: '/pages/1' }
                    ]
                },
                { type: 'tabset', weight: 40, children: [{ type: 'tab', id: 'c', name: 'Properties', component: 'properties' }] }
            ]
        }
    }) as unknown as IJsonModel;

describe('JSON of a docking layout', () => {
    test('passes through unchanged', () => {
        const model = layoutFromJson(stored());
        expect(layoutToJson(model)).toEqual(stored());
        expect(layoutOption(model, 'splitterSize')).toBe(4);
    });

    test('changes of the user change only what they concern', () => {
        const model = layoutFromJson(stored());
        model.doAction(Actions.renameTab('a', 'Start'));
        model.doAction(Actions.updateNodeAttributes('b', { config: { objectPath: '/pages/1', permanent: true } }));
        model.doAction(Actions.moveNode('c', 'EDITORS', DockLocation.CENTER, 0));
        const json = layoutToJson(model) as any;
        expect(json.global).toEqual(stored().global);
        expect(json.borders[1]).toMatchObject({ size: 240, barSize: 20, children: [{ id: 'styles', icon: 'svg:x' }] });
        const [editors, ...others] = json.layout.children;
        expect(others).toEqual([]);
        expect(editors).toMatchObject({
            id: 'EDITORS',
            headerHeight: 30,
            children: [
                { id: 'c', component: 'properties' },
                { id: 'a', name: 'Start', config: { objectPath: '/pages/0', permanent: true }, floating: false },
                { id: 'b', config: { objectPath: '/pages/1', permanent: true } }
            ]
        });
        // What was written opens again as the same layout.
        expect((layoutFromJson(json).getNodeById('a') as TabNode).getName()).toBe('Start');
    });

    test('of a layout that is shown as copies is as the user has arranged one of them last', () => {
        const given = layoutFromJson(stored());
        const [copy, other] = [copyLayout(given), copyLayout(given)];
        copy.doAction(Actions.moveNode('b', 'EDITORS', DockLocation.BOTTOM, -1));
        // Into the tab set that the move has made, which no other copy knows.
        copy.doAction(Actions.moveNode('c', copy.getNodeById('b')!.getParent()!.getId(), DockLocation.CENTER, -1));
        expect(layoutToJson(given)).toEqual(layoutToJson(copy));
        other.doAction(Actions.selectTab('b'));
        const next = copyLayout(given);
        expect(next.getNodeById('b')!.getParent()!.getChildren().map(tab => [tab.getId(), (tab as TabNode).isSelected()])).toEqual([['b', true], ['c', false]]);
        expect(layoutOption(next, 'splitterSize')).toBe(4);
    });
});
