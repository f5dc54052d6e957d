/*
 * Describes a grid of buttons that LVGL draws as one object, and writes the calls that build it.
 * One list holds buttons and row ends in reading order, and from it come two arrays: the map of
 * texts, which includes the row ends, and the control map, which has an entry for real buttons
 * only. Each button packs its own width and switches into one control value, and the widget
 * collects these once the map is set. The checks run apart from this and only report, so code
 * generation copes with bad values by itself.
 */
import { clamp } from '../../../base/common/numbers.ts';
import type { Message } from '../../../project/common/model/message.ts';
import { propertyMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { LVGLCode, Value } from '../code/lvgl-code.ts';
import { unescapeCString } from '../properties/c-strings.ts';
import { listProperty, switchProperty } from './bound-values.ts';
import { checkText, findFonts } from './check-characters.ts';
import { STANDARD_FLAGS } from './flag-lists.ts';
import { isVersion9 } from './flags.ts';
import { LVGLWidget } from './lvgl-widget.ts';

/**
 * Pairs a button's property with the end of its LVGL constant's name. Both the property list and
 * `getControl` are built from these rows, so a new control needs a row here and a declared field
 * of the same name.
 */
const CONTROLS = [
    ['ctrlHidden', 'HIDDEN'],
    ['ctrlNoRepeat', 'NO_REPEAT'],
    ['ctrlDisabled', 'DISABLED'],
    ['ctrlCheckable', 'CHECKABLE'],
    ['ctrlChecked', 'CHECKED'],
    ['ctrlClickTrig', 'CLICK_TRIG'],
    ['ctrlPopover', 'POPOVER'],
    ['ctrlRecolor', 'RECOLOR'],
    ['ctrlCustom1', 'CUSTOM_1'],
    ['ctrlCustom2', 'CUSTOM_2']
] as const;

/** A button of a matrix, or the end of a row. */
export class LVGLMatrixButton extends QelObject {
    /**
     * When set, the entry only ends a row: its text, width and controls are ignored, and it gets
     * no number.
     */
    declare newLine?: boolean;
    /**
     * May contain C escapes, which are resolved when the map is written.
     */
    declare text: string;
    /** In shares of the row: 1 to 7. */
    declare width: number;
    declare ctrlHidden?: boolean;
    declare ctrlNoRepeat?: boolean;
    declare ctrlDisabled?: boolean;
    declare ctrlCheckable?: boolean;
    declare ctrlChecked?: boolean;
    declare ctrlClickTrig?: boolean;
    declare ctrlPopover?: boolean;
    declare ctrlRecolor?: boolean;
    declare ctrlCustom1?: boolean;
    declare ctrlCustom2?: boolean;

    /** Its width, with the bits of what is set. */
    getControl(code: LVGLCode): Value {
        const prefix = code.isV9 ? 'LV_BUTTONMATRIX_CTRL_' : 'LV_BTNMATRIX_CTRL_';
        // `ctrlRecolor` can still be set in a project that uses version 9, so it is left out here
        // as well as disabled in the property grid.
        const bits = CONTROLS.filter(([name, control]) => this[name] && !(code.isV9 && control === 'RECOLOR')).map(([, control]) => code.constant(prefix + control));
        // The width shares one number with the control bits, so it has to stay within 1 to 7: 0 or
        // nothing gives 1, 2.8 gives 2 and 9 gives 7. A hidden button of width 3 becomes 3
        // combined with the HIDDEN bit.
        return code.or(Math.trunc(clamp(this.width || 1, 1, 7)), ...bits);
    }

    static override classInfo: ClassInfo<LVGLMatrixButton> = makeClassInfo({
        properties: [
            switchProperty('newLine'),
            { name: 'text', type: PropertyType.String, disabled: ({ newLine }) => Boolean(newLine) },
            { name: 'width', type: PropertyType.Number, disabled: ({ newLine }) => Boolean(newLine) },
            ...CONTROLS.map(([name, control]) => ({
                ...switchProperty(name, control),
                disabled: (button: LVGLMatrixButton) =>
                    Boolean(button.newLine) || (control === 'RECOLOR' && isVersion9(getProject(button)))
            }))
        ],
        defaultValue: { text: 'Btn', width: 1 },
        // Numbers skip row ends, as LVGL's own button indexes do: in A, row end, B, the label of B
        // starts with #1.
        listLabel: (button, isCollapsed) => {
            if (button.newLine) return isCollapsed ? 'New line' : '';
            const buttons = (getParent(button) as LVGLMatrixButton[]).filter(({ newLine }) => !newLine);
            return `#${buttons.indexOf(button)}${isCollapsed ? ` ${button.text}` : ''}`;
        },
        // A width of 9 is reported here, yet `getControl` still writes it as 7.
        check: (button, messages) => {
            if (button.newLine) return;
            if (!button.text) messages.push(propertyNotSetMessage(button, 'text'));
            if (button.width < 1 || button.width > 7) messages.push(propertyMessage(button, 'width', 'The width must be in the range of 1..7'));
        }
    });
}
registerClass('LVGLMatrixButton', LVGLMatrixButton);

/** When keys come to a matrix, version 8 looks for the first button that they can choose, and doesn't stop at the last. */
function checkFirstChoice(matrix: LVGLButtonMatrixWidget, messages: Message[]): void {
    const { buttons, group, oneCheck } = matrix;
    // With `oneCheck`, a visible and enabled button counts only if it is also checked, so three
    // plain unchecked buttons lead to the message.
    const isThere = buttons.some(({ newLine, ctrlHidden, ctrlDisabled, ctrlChecked }) => !newLine && !ctrlHidden && !ctrlDisabled && (ctrlChecked || !oneCheck));
    if (!group || buttons.length === 0 || isThere || isVersion9(getProject(matrix))) return;
    const wanted = oneCheck ? 'With "One check", a button that can be used must be checked' : 'One of the buttons must be neither hidden nor disabled';
    messages.push(propertyMessage(matrix, oneCheck ? 'oneCheck' : 'buttons', `${wanted}, or LVGL 8 reads memory that isn't its own when keys reach the group`));
}

/**
 * The buttons are data of this one object, not child widgets.
 */
export class LVGLButtonMatrixWidget extends LVGLWidget {
    declare buttons: LVGLMatrixButton[];
    declare oneCheck: boolean;

    override toLVGLCode(code: LVGLCode): void {
        code.createObject('lv_buttonmatrix_create');
        // LVGL takes an empty string as the end of the map, so a button without text gets a space;
        // otherwise the buttons after it would be lost.
        const texts = this.buttons.map(({ newLine, text }) => code.stringLiteral(newLine ? '\n' : unescapeCString(text ?? '') || ' '));
        // The final 0 ends the map: A, row end, B becomes "A", "\n", "B", 0.
        code.callObjectFunction('lv_buttonmatrix_set_map', code.array('const char *', 'map', [...texts, 0]));
        // It unchecks all buttons, so those that are checked at the start come later.
        if (this.oneCheck) code.callObjectFunction('lv_buttonmatrix_set_one_checked', code.constant('true'));
        // Row ends must be dropped here, because LVGL matches controls to buttons by index and a
        // further entry would shift all later ones.
        const controls = this.buttons.filter(({ newLine }) => !newLine).map(button => button.getControl(code));
        // LVGL's own buttons are one share wide.
        if (controls.every(control => Number(control) === 1)) return;
        // LVGL reads as many entries as the map has buttons, so the map must be set before this
        // call.
        code.callObjectFunction('lv_buttonmatrix_set_ctrl_map', code.array(code.isV9 ? 'lv_buttonmatrix_ctrl_t' : 'lv_btnmatrix_ctrl_t', 'ctrl_map', controls));
    }

    static override classInfo: ClassInfo<LVGLButtonMatrixWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Basic',
        icon: 'material:apps',
        properties: [
            { ...listProperty('buttons', LVGLMatrixButton), showArrayCollapsedByDefaultInPropertyGrid: true, hideElementIndexInPropertyGrid: true },
            switchProperty('oneCheck')
        ],
        defaultValue: { left: 0, top: 0, width: 240, height: 240, clickableFlag: true, oneCheck: false },
        lvgl: { parts: ['MAIN', 'ITEMS'], defaultFlags: STANDARD_FLAGS },
        // Row ends are passed over, as their text is never drawn.
        check: (matrix, messages) => {
            checkFirstChoice(matrix, messages);
            for (const button of matrix.buttons) if (!button.newLine) checkText(button, 'text', findFonts(matrix), messages);
        }
    });
}
registerClass('LVGLButtonMatrixWidget', LVGLButtonMatrixWidget);
