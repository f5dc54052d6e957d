/*
 * Opens projects of several types from small JSON values, checks which features each is offered,
 * and checks that added and removed parts can be undone. `open` gives each project a store of its
 * own, so one project's parts don't show in another. The first test only asks; the second changes
 * a project and reads the outcome back from its JSON text.
 */
import { expect, test, vi } from 'vitest';
import { provideProjectDialogs } from '../../dialogs/project-dialogs.ts';
import { getJSON, loadProject } from '../../store/project-text.ts';
import type { Project } from '../project.ts';
import { ProjectStore } from '../../store/project-store.ts';
import { addFeature, getOfferedFeatures, isFeatureRemovable, removeFeature } from './project-feature-changes.ts';
import { getProjectFeatures } from './project-features.ts';
import { getProjectStore } from '../../store/get-project-store.ts';

function open(projectType: string, parts: object = {}): Project {
    const store = ProjectStore.create({ type: 'project-editor' });
    store.setProject(loadProject(store, { settings: { general: { projectType }, build: {} }, ...parts }), undefined);
    return store.project!;
}

test('each kind of project is offered what it can use', () => {
    // An exclamation mark is put behind a part that can't be removed: a dashboard gives `bitmaps`,
    // an LVGL project `bitmaps!`.
    const offered = (project: Project) => getOfferedFeatures(project).map(feature => feature.key + (isFeatureRemovable(project, feature) ? '' : '!'));
    const common = ['userPages!', 'userWidgets!', 'actions!', 'variables!'];
    expect(offered(open('lvgl'))).toEqual([...common, 'lvglStyles!', 'fonts!', 'bitmaps!', 'changes', 'readme', 'lvglGroups!']);
    expect(offered(open('dashboard'))).toEqual([...common, 'styles!', 'bitmaps', 'texts', 'changes', 'readme']);
    expect(offered(open('dashboard', { fonts: [] }))).toContain('fonts');
    expect(offered(open('qel-gui-lite'))).toEqual([...common, 'styles!', 'fonts', 'changes', 'readme']);
    expect(offered(open('zidi', { extensionDefinitions: [] }))).toEqual(['extensionDefinitions!', 'scpi!', 'shortcuts', 'changes', 'readme']);
});

test('a part is added and removed in one undo step each', async () => {
    const project = open('firmware');
    const store = getProjectStore(project);
    // The first two keys aren't parts. The others come in the order in which they are written,
    // which isn't the order in which they were added.
    const parts = () => Object.keys(JSON.parse(getJSON(store))).slice(2);
    const feature = (key: string) => getProjectFeatures().find(feature => feature.key === key)!;
    for (const key of ['extensionDefinitions', 'scpi', 'shortcuts']) addFeature(project, feature(key));
    expect(parts()).toEqual(['scpi', 'shortcuts', 'extensionDefinitions']);

    provideProjectDialogs({ confirm: async () => true });
    removeFeature(project, feature('extensionDefinitions'));
    // The removal goes on only after the dialog's promise has settled, so the outcome has to be
    // waited for. `scpi` and `shortcuts` go together with the definitions.
    await vi.waitFor(() => expect(parts()).toEqual([]));
    store.undoManager.undo();
    expect(parts()).toEqual(['scpi', 'shortcuts', 'extensionDefinitions']);
});
