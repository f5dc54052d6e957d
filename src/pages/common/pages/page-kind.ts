/*
 * Adapts a page to the list that it enters: its flag follows the list, and in an LVGL project a
 * former user widget without a screen gets one around its widgets.
 */
import { createObject, newObject } from '../../../project/common/file/create-object.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import { getClass, getKey } from '../../../project/common/model/object-tree.ts';
import type { QelObject, QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { isLVGLProject } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { replaceObjects } from '../../../project/common/undo/commands.ts';
import { Component } from '../components/component.ts';
import type { Page } from './page.ts';

/** A page that comes among the user widgets is one, and the other way round. */
export function becomeKindOfList(page: Page, list: QelObject[]): void {
    const isUsedAsUserWidget = getKey(list) === 'userWidgets';
    // Nothing to do when the flag already fits, a missing one counting as false, or when the list
    // is neither of the two.
    if (isUsedAsUserWidget === Boolean(page.isUsedAsUserWidget) || (!isUsedAsUserWidget && getKey(list) !== 'userPages')) return;
    getProjectStore(list).updateObject<Page>(page, { isUsedAsUserWidget });
    if (!isUsedAsUserWidget && isLVGLProject(page) && !page.lvglScreenWidget) putOntoScreen(page);
}

/** The widgets of a user widget have none around them. */
function putOntoScreen(page: Page): void {
    const store = getProjectStore(page);
    const { widgets, rect } = page;
    // Made only for the screen widget that comes with it; this page itself isn't added to the
    // project here.
    const emptyPage = newObject(store, getClass(page) as QelObjectClass<Page>, { name: page.name, ...rect });
    const screen = createObject(store, objectToJS(emptyPage.lvglScreenWidget!), Component as QelObjectClass<NonNullable<Page['lvglScreenWidget']>>);
    // The children must be in place first, because the replacement below is given them too.
    // Without widgets there is nothing to replace, and the screen is simply added.
    screen.children.push(...widgets);
    if (widgets.length) replaceObjects(widgets, screen, screen.children);
    else store.addObject(page.components, screen);
}
