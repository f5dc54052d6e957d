/*
 * Registers the enumerations that flows and action properties of LVGL projects refer to by name,
 * as a side effect of the import. `registerLvglEnum` turns a table of names and codes into members
 * and limits the enumeration to LVGL projects. Flags, parts and states differ between LVGL
 * versions and get one registration per version; the others hold for whichever version is set.
 */
import {
    LV_BUTTONMATRIX_CTRL,
    LV_BUTTONMATRIX_CTRL_ENUM_NAME,
    LV_SCR_LOAD_ANIM_ENUM_NAME,
    LVGL_DIR_ENUM_NAME,
    LVGL_KEY_ENUM_NAME
} from '../../../lvgl/common/constants/enumerations.ts';
import { Key } from '../../../lvgl/common/constants/keys.ts';
import {
    flagsOf,
    inOrder,
    LV_OBJ_FLAG_ENUM_NAME,
    LV_PART_ENUM_NAME,
    LV_STATE_ENUM_NAME,
    type LvglCodes,
    partsOf,
    statesOf
} from '../../../lvgl/common/constants/object-codes.ts';
import { LVGL_VERSIONS } from '../../../project/common/project/settings/lvgl-version.ts';
import { registerSystemEnum } from '../../../flow/common/types/system-enums.ts';

/* What flows of LVGL projects can name: "LV_ANIM_PATH.LINEAR". */

function registerLvglEnum(name: string, codes: LvglCodes, lvglVersions?: string[]): void {
    const members = Object.entries(codes).map(([member, value]) => ({ name: member, value }));
    // Without versions the field is left out altogether instead of being there as `undefined`.
    registerSystemEnum({ name, members, projectTypes: ['lvgl'], ...(lvglVersions && { lvglVersions }) });
}

registerLvglEnum('LV_ANIM_PATH', inOrder('LINEAR EASE_IN EASE_OUT EASE_IN_OUT OVERSHOOT BOUNCE'));
registerLvglEnum(
    LV_SCR_LOAD_ANIM_ENUM_NAME,
    inOrder('NONE OVER_LEFT OVER_RIGHT OVER_TOP OVER_BOTTOM MOVE_LEFT MOVE_RIGHT MOVE_TOP MOVE_BOTTOM FADE_IN FADE_OUT OUT_LEFT OUT_RIGHT OUT_TOP OUT_BOTTOM')
);
// The same three names are registered again for each version, bound to that version alone, so
// finding the right members takes the project's version.
for (const version of LVGL_VERSIONS) {
    registerLvglEnum(LV_OBJ_FLAG_ENUM_NAME, flagsOf(version), [version]);
    registerLvglEnum(LV_PART_ENUM_NAME, partsOf(version), [version]);
    registerLvglEnum(LV_STATE_ENUM_NAME, statesOf(version), [version]);
}
registerLvglEnum(LV_BUTTONMATRIX_CTRL_ENUM_NAME, LV_BUTTONMATRIX_CTRL);
// One bit per direction, so that they can be combined: LEFT and RIGHT make 3.
registerLvglEnum(LVGL_DIR_ENUM_NAME, { NONE: 0, LEFT: 1, RIGHT: 2, TOP: 4, BOTTOM: 8 });
/**
 * `delete` is a reserved word and can't name a variable, hence `remove`.
 */
const { up, down, right, left, escape, delete: remove, backspace, enter, next, previous, home, end } = Key;
registerLvglEnum(LVGL_KEY_ENUM_NAME, {
    ...{ UP: up, DOWN: down, RIGHT: right, LEFT: left, ESC: escape, DEL: remove, BACKSPACE: backspace, ENTER: enter },
    ...{ NEXT: next, PREV: previous, HOME: home, END: end }
});
