/*
 * Changes the plain JSON of a page in place: old keys get their present names, gaps get defaults,
 * and the LVGL widgets of a page end up inside one screen widget. The screen copies the rectangle
 * of the page, so the sides must be filled in before it is made.
 */
import type { JsonObject } from '../../../project/common/model/class-info.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getUsualRect } from './new-page.ts';

/** Brings the JSON of a page up to date. */
export function convertOldPage(json: JsonObject, project: Project | undefined): void {
    const rename = (from: string, to: string) => {
        const value = takeKey(json, from);
        if (value !== undefined) json[to] = value;
    };
    // Comes first, because the keys in here may have old names too, which the renames below then
    // handle.
    Object.assign(json, takeKey(json, 'landscape'));
    rename('widgets', 'components');
    rename('x', 'left');
    rename('y', 'top');
    // Fills gaps only: a left of 10 stays, a missing top becomes 0. Without a project nothing is
    // filled in.
    for (const [side, value] of Object.entries(project ? getUsualRect(project) : {})) json[side] ??= value;
    json.connectionLines ??= [];
    rename('css', 'style');
    rename('isUsedAsCustomWidget', 'isUsedAsUserWidget');
    if (!json.isUsedAsUserWidget && project?.projectTypeTraits.isLVGL) putIntoScreen(json);
    json.createAtStart ??= true;
    json.deleteOnScreenUnload ??= false;
}

const isLvglWidget = ({ type }: JsonObject): boolean => /^LVGL.*Widget$/.test(type ?? '');

/** The widgets of an LVGL page stand in one widget for its screen. */
function putIntoScreen(json: JsonObject): void {
    const components: JsonObject[] = json.components ?? [];
    const widgets = components.filter(isLvglWidget);
    // A page that already has its screen stays as it is. A screen beside another LVGL widget
    // doesn't count, and both go into a new one.
    if (widgets.length === 1 && widgets[0]!.type === 'LVGLScreenWidget') return;
    const { left, top, width, height } = json;
    const screen = {
        type: 'LVGLScreenWidget',
        ...{ left, top, width, height },
        ...{ leftUnit: 'px', topUnit: 'px', widthUnit: 'px', heightUnit: 'px' },
        ...{ scrollbarMode: 'auto', scrollDirection: 'all' },
        ...{ hiddenFlagType: 'literal', clickableFlagType: 'literal', checkedStateType: 'literal', disabledStateType: 'literal' },
        flags: 'PRESS_LOCK|CLICK_FOCUSABLE|GESTURE_BUBBLE|SNAPPABLE|SCROLL_ELASTIC|SCROLL_MOMENTUM|SCROLL_CHAIN',
        clickableFlag: true,
        children: widgets
    };
    json.components = [...components.filter(component => !isLvglWidget(component)), screen];
}
