/*
 * Makes one of everything a palette offers, for each type of project that can run, and looks
 * whether the editor draws it without complaint. Actions are laid out here, while the page of
 * widgets comes from a helper; both are written to files and opened as tabs of one application.
 * Types that run here are then started as well. Failures are gathered as lists of texts and
 * compared with an empty one, so a broken entry is named in the result.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { getComponentVisualData } from '../../src/pages/common/palette/component-palette.ts';
import { newComponent } from '../../src/pages/common/palette/new-component.ts';
import { objectToJS } from '../../src/project/common/file/object-writer.ts';
import type { Project } from '../../src/project/common/project/project.ts';
import { getPalette, openEmptyProject, openPaletteProject, RUNNING_TYPES } from '../../src/runtime/node/testing/palette-project.ts';
import { Application } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());
/**
 * Not awaited here: the promise is kept, and whoever needs the first window awaits the same one.
 */
const started = application.start();

/** Opens it in a tab of its own, and answers that once everything on its page was drawn. */
async function open(name: string, project: Project) {
    const file = join(application.userData, `${name}.qel-project`);
    writeFileSync(file, JSON.stringify(objectToJS(project)));
    // Of two that start at once, either can be the one that goes on.
    const home = await started;
    // Hands the file to the application that is already running, so the tab appears in the first
    // window.
    await application.startAgain(file);
    const tab = home.getByRole('main', { name });
    const { length } = project.userPages[0]!.components;
    // At least as many, not exactly: a component can bring others inside it, which have enclosures
    // of their own.
    await expect.poll(() => tab.locator('.Brivon_ComponentEnclosure').count()).toBeGreaterThanOrEqual(length);
    return tab;
}

/** Others run on a device alone. */
const RUNNING_HERE = ['dashboard', 'firmware', 'lvgl'];

/** What views say that can't be drawn, and what is told about them. */
const FAILURES = '.component-error, .toast-error, [role=alert]';

test.each(RUNNING_TYPES)('all that the palette of a %s project makes is drawn, and its widgets run', async projectType => {
    const { project, store, page } = openEmptyProject(projectType);
    // An action without an icon would still be drawn, so it wouldn't show up among the failures
    // below.
    expect(getPalette(store, 'ActionComponent').filter(entry => !getComponentVisualData(entry, store).icon)).toEqual([]);
    // Eight in a row, 200 apart, with rows 120 apart, so that they don't pile up. The entry at
    // index 10 comes to left 400 and top 120.
    for (const [index, entry] of getPalette(store, 'ActionComponent').entries())
        store.updateObject(store.addObject(page.components, newComponent(store, entry)), { left: 200 * (index % 8), top: 120 * Math.floor(index / 8) });
    const actions = await open(`${projectType}-actions`, project);
    expect(await actions.locator(FAILURES).allTextContents()).toEqual([]);

    const widgets = await open(`${projectType}-widgets`, openPaletteProject(projectType));
    expect(await widgets.locator(FAILURES).allTextContents()).toEqual([]);
    if (!RUNNING_HERE.includes(projectType)) return;
    await widgets.locator('.run-modes button', { hasText: 'Run' }).click();
    // A dashboard is made of elements, the others paint on a canvas, so there are two signs that
    // the page runs.
    await widgets.locator(projectType === 'dashboard' ? '.running-page .qel-widget' : '.running-page canvas').first().waitFor();
    expect(await widgets.locator(FAILURES).allTextContents()).toEqual([]);
    // Messages can also appear outside the tab, so the whole window is searched at the end.
    expect(await (await started).locator('.toast').allTextContents()).toEqual([]);
});
