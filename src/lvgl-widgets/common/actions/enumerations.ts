import {
    LV_BUTTONMATRIX_CTRL,
    LV_BUTTONMATRIX_CTRL_ENUM_NAME,
    LV_SCR_LOAD_ANIM_ENUM_NAME,
    LVGL_DIR_ENUM_NAME,
    LVGL_KEY_ENUM_NAME
} from '../../../lvgl/common/constants/enumerations.ts';
import { Key } from '../../../lvgl/common/constants/keys.ts';
import {
    inOrder,
    LV_OBJ_FLAG_ENUM_NAME,
    LV_PART_ENUM_NAME,
    LV_STATE_ENUM_NAME,
    LVGL_FLAG_CODES,
    LVGL_FLAG_CODES_90,
    LVGL_PARTS_8,
    LVGL_PARTS_9,
    type LvglCodes,
    lvglStates,
    lvglStates_V9_5_0
} from '../../../lvgl/common/constants/object-codes.ts';
import { LVGL_VERSIONS } from '../../../lvgl/common/constants/versions.ts';
import { registerSystemEnum } from '../../../flow/common/types/system-enums.ts';

/* What flows of LVGL projects can name: "LV_ANIM_PATH.LINEAR". */

const [first, ...later] = LVGL_VERSIONS;

function registerLvglEnum(name: string, codes: LvglCodes, lvglVersions?: string[]): void {
    const members = Object.entries(codes).map(([member, value]) => ({ name: member, value }));
    registerSystemEnum({ name, members, projectTypes: ['lvgl'], ...(lvglVersions && { lvglVersions }) });
}

registerLvglEnum('LV_ANIM_PATH', inOrder('LINEAR EASE_IN EASE_OUT EASE_IN_OUT OVERSHOOT BOUNCE'));
registerLvglEnum(
    LV_SCR_LOAD_ANIM_ENUM_NAME,
    inOrder('NONE OVER_LEFT OVER_RIGHT OVER_TOP OVER_BOTTOM MOVE_LEFT MOVE_RIGHT MOVE_TOP MOVE_BOTTOM FADE_IN FADE_OUT OUT_LEFT OUT_RIGHT OUT_TOP OUT_BOTTOM')
);
registerLvglEnum(LV_OBJ_FLAG_ENUM_NAME, LVGL_FLAG_CODES, [first]);
registerLvglEnum(LV_OBJ_FLAG_ENUM_NAME, LVGL_FLAG_CODES_90, later);
registerLvglEnum(LV_PART_ENUM_NAME, LVGL_PARTS_8, [first]);
registerLvglEnum(LV_PART_ENUM_NAME, LVGL_PARTS_9, later);
registerLvglEnum(LV_STATE_ENUM_NAME, lvglStates, LVGL_VERSIONS.filter(version => version !== '9.5.0'));
registerLvglEnum(LV_STATE_ENUM_NAME, lvglStates_V9_5_0, ['9.5.0']);
registerLvglEnum(LV_BUTTONMATRIX_CTRL_ENUM_NAME, LV_BUTTONMATRIX_CTRL);
registerLvglEnum(LVGL_DIR_ENUM_NAME, { NONE: 0, LEFT: 1, RIGHT: 2, TOP: 4, BOTTOM: 8 });
const { up, down, right, left, escape, delete: remove, backspace, enter, next, previous, home, end } = Key;
registerLvglEnum(LVGL_KEY_ENUM_NAME, {
    ...{ UP: up, DOWN: down, RIGHT: right, LEFT: left, ESC: escape, DEL: remove, BACKSPACE: backspace, ENTER: enter },
    ...{ NEXT: next, PREV: previous, HOME: home, END: end }
});
