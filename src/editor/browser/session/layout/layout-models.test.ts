/*
 * Checks how LayoutModels carries stored arrangements over and keeps the tabs in step with the
 * project. The tests open a project, load the default layout, then change the model, the stored
 * JSON or the project and look at which tabs stand where. The panels registered below go into a
 * registry that the whole file shares, so those added inside the first test stay for the later
 * ones.
 */
import { Actions, BorderNode, DockLocation, type Model, TabNode, TabSetNode } from 'flexlayout-react';
import { expect, test, vi } from 'vitest';
import { openProject } from '../../../../flow/common/testing/open-project.ts';
import '../../../../assets/common/register-assets.ts';
import { LayoutModels } from './layout-models.ts';
import { registerPanel } from './panel-registry.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';

// Vitest hoists this above the imports, so layout-models.ts gets the empty object too.
vi.mock('../../../../ui/browser/settings/settings-controller.ts', () => ({ settingsController: {} }));

const View = () => null;
// Without a `place`, these two stand only where the default layouts name them. Their ids differ
// from the component names, and the moves below go by the ids.
registerPanel('propertiesPanel', View, { id: 'PROPERTIES', name: 'Properties' });
registerPanel('pages', View, { id: 'PAGES', name: 'Pages' });
// `isWanted` counts by truthiness: an empty array or object keeps the tab, undefined removes it.
registerPanel('fonts', View, { name: 'Fonts', place: 'right', isWanted: project => project.fonts });
registerPanel('scpi', View, { name: 'SCPI', place: 'left', isWanted: project => project.scpi });

/** Each place with its tabs. */
function arrangement(model: Model): string[] {
    const found: string[] = [];
    model.visitNodes(node => {
        const tabs = node.getChildren().filter(child => child instanceof TabNode).map(tab => tab.getId());
        const isPlace = node instanceof BorderNode || node instanceof TabSetNode;
        // Places without tabs are left out, so an empty tab set never shows up in the expected
        // lists.
        if (isPlace && tabs.length) found.push(`${node instanceof BorderNode ? node.getLocation().getName() : 'middle'}: ${tabs.join(' ')}`);
    });
    return found;
}

test('a panel that is new comes into what a user has arranged, which stays as it is', () => {
    const project = openProject({ fonts: [] });
    const before = new LayoutModels(getProjectStore(project));
    before.load(undefined);
    const { rootEditor, rootRuntime } = before;
    // CENTER joins the tab set instead of splitting it, and index 0 puts PAGES before PROPERTIES.
    rootEditor.doAction(Actions.moveNode('PAGES', rootEditor.getNodeById('PROPERTIES')!.getParent()!.getId(), DockLocation.CENTER, 0));
    expect(arrangement(rootEditor)).toEqual(['right: fonts', 'middle: PAGES PROPERTIES']);

    registerPanel('statistics', View, { name: 'Statistics', place: 'right' });
    // PAGES is no side of the window, so `showTab` takes the parent of that tab and appends: the
    // tab lands after PROPERTIES, not right after PAGES.
    registerPanel('notes', View, { name: 'Notes', place: 'PAGES', layouts: ['rootEditor', 'rootRuntime'] });
    const after = new LayoutModels(getProjectStore(project));
    after.load(before.save());
    expect(arrangement(after.rootEditor)).toEqual(['right: fonts statistics', 'middle: PAGES PROPERTIES notes']);
    expect(arrangement(after.rootRuntime)).toEqual(arrangement(rootRuntime).map(place => place.replace('PAGES', 'PAGES notes')));
});

test('a place whose last panel has left it is gone, also in what was stored while such places stayed', () => {
    const layouts = new LayoutModels(getProjectStore(openProject({})));
    const countPlaces = () => {
        let places = 0;
        layouts.rootEditor.visitNodes(node => void (places += Number(node instanceof TabSetNode)));
        return places;
    };
    layouts.load(undefined);
    const before = countPlaces();
    // Taken before any move, with the flag set on each tab set, so the second round starts from
    // the same number of places.
    const asBefore = JSON.parse(JSON.stringify(layouts.save()), (_, node) => (node?.type === 'tabset' ? { ...node, enableClose: false } : node));
    for (const saved of [undefined, asBefore]) {
        layouts.load(saved);
        const { rootEditor } = layouts;
        rootEditor.doAction(Actions.moveNode('PROPERTIES', rootEditor.getNodeById('PAGES')!.getParent()!.getId(), DockLocation.CENTER, 0));
        expect(countPlaces()).toBeLessThan(before);
    }
});

test('panels about what a project may lack follow it, also when a change is undone', () => {
    const project = openProject({ fonts: [], scpi: {} });
    const layouts = new LayoutModels(getProjectStore(project));
    layouts.load(undefined);
    const hasScpi = () => layouts.rootEditor.getNodeById('scpi') !== undefined;
    expect(hasScpi()).toBe(true);
    // The reaction set up in the constructor runs as soon as this change is done, so the tab can
    // be checked without waiting.
    getProjectStore(project).updateObject(project, { scpi: undefined } as Record<string, unknown>);
    expect(hasScpi()).toBe(false);
    getProjectStore(project).undoManager.undo();
    expect(hasScpi()).toBe(true);
});

test('a stored arrangement whose names are no texts, as a file from elsewhere may have it, gives way to the first one', () => {
    const layouts = new LayoutModels(getProjectStore(openProject({})));
    layouts.load(undefined);
    const first = arrangement(layouts.rootEditor);
    // The size stays usual, so `isOfUsualSize` lets this through and the fallback has to come from
    // a later step of loading.
    const saved = JSON.parse(JSON.stringify(layouts.save()), (key, value) => (key === 'id' && value === 'PAGES' ? [[]] : value));
    layouts.load(saved);
    expect(arrangement(layouts.rootEditor)).toEqual(first);
});

// Each case breaks one limit of `isOfUsualSize`. A nested row adds two levels, its object and its
// `children`, so the 50th row lies at depth 101, over 100. The wide one stays shallow, but each
// tab set brings three objects, which passes 10,000 after some 3,300 of them.
test.each([
    ['deep', Array.from({ length: 20_000 }).reduce<object>(row => ({ type: 'row', children: [row] }), { type: 'tabset', children: [] })],
    ['wide', { type: 'row', children: Array.from({ length: 20_000 }, () => ({ type: 'tabset', children: [{ type: 'tab', component: 'bitmaps' }] })) }]
])('a stored arrangement that is too %s to be drawn gives way to the first one', (_, layout) => {
    const layouts = new LayoutModels(getProjectStore(openProject({})));
    layouts.load(undefined);
    const first = arrangement(layouts.rootEditor);
    const { rootEditor } = layouts.save();
    // All but `layout` stays as saved, so nothing else can cause the refusal.
    layouts.load({ rootEditor: { ...rootEditor, json: { ...rootEditor!.json, layout } } });
    expect(arrangement(layouts.rootEditor)).toEqual(first);
});
