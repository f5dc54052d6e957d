import '../../../actions/common/register-actions.ts';
import '../../../lvgl-widgets/common/register-lvgl-widgets.ts';
import '../../../pages/common/register-pages.ts';
import '../../../widgets/common/register-widgets.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import { getAllComponentClasses, getGroups } from '../../../pages/common/palette/component-palette.ts';
import { newComponent } from '../../../pages/common/palette/new-component.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { findClass } from '../../../project/common/model/class-registry.ts';

const [WIDTH, GAP] = [1200, 40];

/** A project that holds each component of its palette once, as the palette makes it: widgets on its page, and actions in an action. */
export function openPaletteProject(settings: Parameters<typeof openProject>[0]): Project {
    const page = { name: 'Main', left: 0, top: 0, width: WIDTH, height: 2000, components: [], connectionLines: [] };
    const project = openProject({ userPages: [page], actions: [{ name: 'All', components: [], connectionLines: [] }], ...settings });
    const store = project._store!;
    const make = (base: string) => [...getGroups(getAllComponentClasses(store, findClass(base)!), store).values()].flat().map(entry => newComponent(store, entry));
    const [main] = project.userPages as Page[];
    const place = placeInRows();
    for (const widget of make('Widget')) {
        store.updateObject(store.addObject(main!.components, widget), place(widget));
    }
    const placeAction = placeInRows();
    for (const action of make('ActionComponent')) {
        if (action.type === 'CallActionActionComponent') continue;
        store.updateObject(store.addObject(project.actions[0]!.components, action), placeAction({ width: 160, height: 90 }));
    }
    return project;
}

/** Beside each other, and below where there is no more room. */
function placeInRows() {
    let [left, top, rowHeight] = [GAP, GAP, 0];
    return ({ width, height }: Pick<Component, 'width' | 'height'>) => {
        if (left + width > WIDTH - GAP) [left, top, rowHeight] = [GAP, top + rowHeight + GAP, 0];
        const place = { left, top };
        left += width + GAP;
        rowHeight = Math.max(rowHeight, height);
        return place;
    };
}
