/*
 * Makes projects for tests from the component palette: an empty one with a single page, or one
 * whose page holds a widget for each palette entry. The imports for their effects register the
 * component classes, which must have happened before the palette is asked for. The full project
 * starts as the empty one and is then filled row by row through its store.
 */
import '../../../actions/common/register-actions.ts';
import '../../../lvgl-widgets/common/register-lvgl-widgets.ts';
import '../../../pages/common/register-pages.ts';
import '../../../widgets/common/register-widgets.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import { getAllComponentClasses, getGroups, type PaletteEntry } from '../../../pages/common/palette/component-palette.ts';
import { newComponent } from '../../../pages/common/palette/new-component.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { findClass } from '../../../project/common/model/class-registry.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

const [WIDTH, HEIGHT, GAP] = [1200, 2000, 40];

/** The types of projects that run. */
export const RUNNING_TYPES = ['dashboard', 'firmware', 'firmware-module', 'resource', 'applet', 'lvgl'];

/**
 * Puts the entries of all groups into one list, in the order of the groups. The base class is
 * looked up by its name and has to be registered.
 */
export function getPalette(store: ProjectStore, base: 'Widget' | 'ActionComponent'): PaletteEntry[] {
    return [...getGroups(getAllComponentClasses(store, findClass(base)!), store).values()].flat();
}

/** An empty project with one page. */
export function openEmptyProject(projectType: string): { project: Project; store: ProjectStore; page: Page } {
    const general = { projectVersion: 'v3', displayWidth: WIDTH, displayHeight: HEIGHT };
    const project = openProject({ projectType, flowSupport: true, general, userPages: [], actions: [] });
    const store = getProjectStore(project);
    return { project, store, page: store.addObject(project.userPages, newObject(store, Page, { name: 'Main', left: 0, top: 0, width: WIDTH, height: HEIGHT })) };
}

/** Its page holds each widget of its palette as the palette makes it, side by side. */
export function openPaletteProject(projectType: string): Project {
    const { project, store, page } = openEmptyProject(projectType);
    // The widgets of LVGL stand on its screen.
    const screen = page.components[0] as (Component & { children?: Component[] }) | undefined;
    // The screen above is looked up before this loop because on a page that starts empty the first
    // widget placed would later stand at index 0 and be taken for it.
    let [left, top, rowHeight] = [GAP, GAP, 0];
    for (const entry of getPalette(store, 'Widget')) {
        const widget = newComponent(store, entry);
        const { width, height } = widget;
        // Starts a new row when the widget would reach into the right margin, beyond 1160. Three
        // widgets of 500 × 100 stand at 40 and 580, and the third, which would reach from 1120 to
        // 1620, goes to left 40 and top 40 + 100 + 40 = 180. The height of the page isn't checked.
        if (left + width > WIDTH - GAP) [left, top, rowHeight] = [GAP, top + rowHeight + GAP, 0];
        store.updateObject(store.addObject(screen?.children ?? page.components, widget), { left, top });
        left += width + GAP;
        // The tallest widget of a row decides where the next row begins.
        rowHeight = Math.max(rowHeight, height);
    }
    return project;
}
