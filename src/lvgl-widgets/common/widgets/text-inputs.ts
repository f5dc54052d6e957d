/*
 * Describes three widgets that take input, a textarea, a keyboard and a spinbox, and writes the
 * LVGL calls that create them. Each class pairs a toLVGLCode, which sends its calls to the
 * LVGLCode it is given, with a classInfo that holds properties, defaults, parts and flags, and is
 * registered right after its declaration. Values that are expressions are followed in both
 * directions: the tick brings them to the widget, and what the user does is assigned back. The
 * keyboard knows its textarea by name, so it looks the widget up each time, both when it writes
 * code and when it is checked.
 */
import { KEYBOARD_MODES } from '../../../lvgl/common/constants/enumerations.ts';
import { checkAssignableExpression } from '../../../flow/common/expression/expression.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import { propertyMessage, propertyNotFoundMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, type LvglClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { LVGLCode, Value } from '../code/lvgl-code.ts';
import { getLvglIdentifiers } from '../names/lvgl-identifiers.ts';
import { unescapeCString } from '../properties/c-strings.ts';
import { isExpression, type ValueKind } from '../properties/lvgl-expression-property.ts';
import { assignableIntegerProperty, bindInteger, changeInTick, choiceProperty, numberProperty, onUserChange, specific, switchProperty, textProperty } from './bound-values.ts';
import { checksCharacters } from './check-characters.ts';
import { oldScrolling, STANDARD_FLAGS } from './flag-lists.ts';
import { isVersion9 } from './flags.ts';
import { LVGLWidget } from './lvgl-widget.ts';

/**
 * Spread into the defaults of all three widgets, which add a size of their own.
 */
const BOX = { left: 0, top: 0, clickableFlag: true };
/**
 * A replace of a name that isn't in the list would leave the list as it was without any error, so
 * this relies on how STANDARD_FLAGS spells SCROLL_WITH_ARROW.
 */
const INPUT_FLAGS = STANDARD_FLAGS.replace('SCROLL_WITH_ARROW', 'SCROLL_ON_FOCUS');
/**
 * Version 9 gets SCROLL_ON_FOCUS in the place of SCROLL_WITH_ARROW. For others the second replace
 * puts the arrow flag back, so that both stand there, joined by a bar.
 */
const inputFlags = (project: Project) =>
    isVersion9(project) ? INPUT_FLAGS : INPUT_FLAGS.replace('SCROLL_ON_FOCUS', 'SCROLL_ON_FOCUS|SCROLL_WITH_ARROW');
/**
 * Boolean() makes a flag that is undefined come out as "false" instead of the word "undefined" in
 * the written code.
 */
const onOrOff = (code: LVGLCode, isOn: boolean) => code.constant(String(Boolean(isOn)));

/**
 * Tells whether an expression can be assigned to. The check answers by throwing, so whatever it
 * throws counts as no, and the message is dropped.
 */
function isPlace(widget: LVGLWidget, expression: string): boolean {
    try {
        checkAssignableExpression(widget, expression);
        return true;
    } catch {
        return false;
    }
}

export class LVGLTextareaWidget extends LVGLWidget {
    declare text: string;
    declare textType: ValueKind;
    declare placeholder: string;
    declare oneLineMode: boolean;
    declare passwordMode: boolean;
    declare acceptedCharacters: string;
    declare maxTextLength: number;

    /**
     * The order matters: LVGL adds a text character by character when there is a list of accepted
     * ones or a maximum length, so both have to be set before the text for them to apply to it.
     */
    override toLVGLCode(code: LVGLCode): void {
        const { text, textType } = this;
        code.createObject('lv_textarea_create');
        if (this.acceptedCharacters) code.callObjectFunction('lv_textarea_set_accepted_chars', code.stringLiteral(this.acceptedCharacters));
        // A maximum of 0 is passed on as it is. The 128 steps in just for null or undefined, and
        // is the same number as in the defaults.
        code.callObjectFunction('lv_textarea_set_max_length', this.maxTextLength ?? 128);
        // An expression has no value yet when the widget is created, so it is left to the tick. A
        // literal is written once, and an empty one needs no call because a new textarea is empty.
        if (text && isExpression(this, 'text')) this.followText(code);
        else if (text) code.callObjectFunction('lv_textarea_set_text', code.stringProperty(textType, text));
        // Escapes such as \n in the placeholder are resolved before it becomes a literal. The
        // accepted characters above go in as they were entered.
        if (this.placeholder) code.callObjectFunction('lv_textarea_set_placeholder_text', code.stringLiteral(unescapeCString(this.placeholder)));
        code.callObjectFunction('lv_textarea_set_one_line', onOrOff(code, this.oneLineMode));
        code.callObjectFunction('lv_textarea_set_password_mode', onOrOff(code, this.passwordMode));
    }

    /**
     * Ties the textarea to an expression. The tick evaluates it and sets the text where it differs
     * from the one shown; if the expression is a place that can be assigned to, a change by the
     * user is written back there.
     */
    private followText(code: LVGLCode): void {
        const { text } = this;
        code.addToTick('text', () => {
            const next = code.evalTextProperty('const char *', 'new_val', text, 'Failed to evaluate Text in Textarea widget');
            // Without this comparison the text would be set again in each tick, and LVGL would
            // move the cursor to the end while somebody is typing in the middle.
            code.ifNot(code.callFreeFunctionInline('isTextShown', code.objectAccessor, next), () => changeInTick(code, () => code.callObjectFunction('lv_textarea_set_text', next)));
        });
        // A computed text stays as it is, whatever the user types.
        if (!isPlace(this, text)) return;
        // Reads the text from the target that the handler is given and assigns it to the same
        // expression that the tick evaluates, so the next comparison finds both equal.
        onUserChange(code, target => {
            const value = code.callFreeFunctionWithAssignment('const char *', 'value', 'lv_textarea_get_text', target);
            code.assignStringProperty('text', text, value, 'Failed to assign Text in Textarea widget');
        });
    }

    static override classInfo: ClassInfo<LVGLTextareaWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Basic',
        icon: 'material:edit_note',
        properties: [
            ...textProperty('text'),
            { name: 'placeholder', type: PropertyType.String, ...specific },
            { name: 'oneLineMode', type: PropertyType.Boolean, ...specific },
            { name: 'passwordMode', type: PropertyType.Boolean, ...specific },
            { name: 'acceptedCharacters', type: PropertyType.String, ...specific },
            numberProperty('maxTextLength')
        ],
        defaultValue: {
            ...{ ...BOX, width: 150, height: 70, text: '', placeholder: '', oneLineMode: false, passwordMode: false },
            ...({ textType: 'literal', acceptedCharacters: '', maxTextLength: 128 } as const)
        },
        // A function instead of a plain object, since the default flags depend on the LVGL version
        // of the project.
        lvgl: (_widget, project: Project): LvglClassInfo => ({
            parts: ['MAIN', 'SELECTED', 'CURSOR', 'SCROLLBAR', 'TEXTAREA_PLACEHOLDER'],
            defaultFlags: inputFlags(project),
            ...oldScrolling
        }),
        check: checksCharacters('text', 'placeholder')
    });
}
registerClass('LVGLTextareaWidget', LVGLTextareaWidget);

export class LVGLKeyboardWidget extends LVGLWidget {
    /** The name of the text area that is typed into. */
    declare textarea?: string;
    /**
     * Holds the key of a mode, not its number. The key is also the end of the LVGL constant's
     * name.
     */
    declare mode: keyof typeof KEYBOARD_MODES;

    /**
     * All widgets that bear the chosen name, or an empty list if no name is chosen or nothing is
     * known by it. The flow is taken for granted, so a keyboard that names a textarea has to be
     * part of one.
     */
    private get namedWidgets(): readonly LVGLWidget[] {
        return (this.textarea && getLvglIdentifiers(this).getIdentifierByName(getFlow(this)!, this.textarea)?.widgets) || [];
    }

    /**
     * Answers a widget if the name belongs to exactly one and that one is a textarea. Two
     * textareas with the same name give undefined, because nothing says which of them is meant.
     */
    private findTextarea(): LVGLTextareaWidget | undefined {
        const [found, ...others] = this.namedWidgets;
        return others.length === 0 && found instanceof LVGLTextareaWidget ? found : undefined;
    }

    override toLVGLCode(code: LVGLCode): void {
        code.createObject('lv_keyboard_create');
        // LVGL creates keyboards in TEXT_LOWER, so that mode needs no call. Others are put
        // together from the key: USER_1 becomes LV_KEYBOARD_MODE_USER_1.
        if (this.mode !== 'TEXT_LOWER') code.callObjectFunction('lv_keyboard_set_mode', code.constant(`LV_KEYBOARD_MODE_${this.mode}`));
        const { pageRuntime, lvglBuild } = code;
        const textarea = this.findTextarea();
        // The link is postponed because the textarea can come after the keyboard in the page, and
        // then has no object yet at this point.
        if (lvglBuild && textarea) code.postPageExecute(() => code.callObjectFunction('lv_keyboard_set_textarea', lvglBuild.getLvglObjectAccessor(textarea)));
        // In the editor the keyboard stays without its textarea. A running page goes on and looks
        // the object up by name, where the build above uses an accessor.
        if (!pageRuntime || pageRuntime.isEditor || !textarea) return;
        const find = pageRuntime.objectFinder();
        code.postPageExecute(() => code.callObjectFunction('lv_keyboard_set_textarea', find(this.textarea!)));
    }

    static override classInfo: ClassInfo<LVGLKeyboardWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Input',
        icon: 'material:keyboard',
        properties: [
            {
                name: 'textarea',
                type: PropertyType.Enum,
                ...specific,
                // Offers the names of textareas alone, so a wrong kind of widget can get here by a
                // later rename or change, which the check below reports.
                enumItems: keyboard =>
                    getLvglIdentifiers(keyboard)
                        .getWidgetNames(keyboard, widget => widget instanceof LVGLTextareaWidget)
                        .map(id => ({ id, label: id }))
            },
            choiceProperty('mode', Object.keys(KEYBOARD_MODES))
        ],
        defaultValue: { ...BOX, width: 300, height: 120, mode: 'TEXT_LOWER', localStyles: { definition: { MAIN: { DEFAULT: { align: 'DEFAULT' } } } } },
        lvgl: { parts: ['MAIN', 'ITEMS'], defaultFlags: STANDARD_FLAGS.replace('CLICK_FOCUSABLE|', ''), ...oldScrolling },
        // Turns USER1 into USER_1, the spelling that the LVGL constant needs. A mode that has the
        // underscore already doesn't match and stays.
        beforeLoadHook: (_keyboard, json) => {
            json.mode = String(json.mode).replace(/^USER(\d)$/, 'USER_$1');
        },
        // No name at all is fine. Otherwise the number of widgets with that name picks the
        // message: none is not found, two or more are ambiguous, and a single one that
        // findTextarea refused must be of another kind.
        check: (keyboard, messages) => {
            const { textarea } = keyboard;
            if (!textarea || keyboard.findTextarea()) return;
            const { length } = keyboard.namedWidgets;
            if (length === 0) messages.push(propertyNotFoundMessage(keyboard, 'textarea'));
            else messages.push(propertyMessage(keyboard, 'textarea', length > 1 ? 'Multiple widgets with the same name' : `Widget "${textarea}" is not a Textarea`));
        }
    });
}
registerClass('LVGLKeyboardWidget', LVGLKeyboardWidget);

/**
 * Used twice, as defaults of new spinboxes and to fill gaps in loaded ones. The default range of
 * -99999 to 99999 is what five digits can show.
 */
const SPINBOX = { digitCount: 5, separatorPosition: 0, min: -99999, max: 99999, rollover: false, step: 1, stepType: 'literal', value: 0, valueType: 'literal' };

export class LVGLSpinboxWidget extends LVGLWidget {
    declare digitCount: number;
    declare separatorPosition: number;
    declare min: number;
    declare max: number;
    declare rollover: boolean;
    declare step: number | string;
    declare value: number | string;

    /**
     * The range goes before the value, because LVGL clamps a value to the range in force at that
     * moment. With a maximum of 300000, a value of 200000 set first would end as 99999, where
     * LVGL's own range stops.
     */
    override toLVGLCode(code: LVGLCode): void {
        code.createObject('lv_spinbox_create');
        code.callObjectFunction('lv_spinbox_set_digit_format', this.digitCount, this.separatorPosition);
        code.callObjectFunction('lv_spinbox_set_range', this.min, this.max);
        code.callObjectFunction('lv_spinbox_set_rollover', onOrOff(code, this.rollover));
        for (const [property, label] of [
            ['step', 'Step'],
            ['value', 'Value']
        ] as const) {
            const write = (value: Value) => code.callObjectFunction(`lv_spinbox_set_${property}`, value);
            // A finger that chooses a digit changes the step, and LVGL doesn't tell.
            const more = property === 'step' && { changesWith: 'RELEASED' };
            // For the value, more is false, and spreading false adds nothing. Both names of LVGL
            // functions are made from the property, so step uses lv_spinbox_set_step and
            // lv_spinbox_get_step.
            bindInteger(code, this, 'Spinbox', { property, label, getter: `lv_spinbox_get_${property}`, write, isAssigned: true, ...more });
        }
    }

    static override classInfo: ClassInfo<LVGLSpinboxWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Input',
        icon: 'material:pin',
        properties: [
            numberProperty('digitCount'),
            numberProperty('separatorPosition'),
            numberProperty('min'),
            numberProperty('max'),
            switchProperty('rollover'),
            ...assignableIntegerProperty('step'),
            ...assignableIntegerProperty('value')
        ],
        defaultValue: { ...BOX, width: 180, height: 100, ...SPINBOX } as object,
        lvgl: (_widget, project: Project): LvglClassInfo => ({ parts: ['MAIN', 'SELECTED', 'CURSOR'], defaultFlags: inputFlags(project) }),
        // Fills in what a loaded spinbox lacks. Just null and undefined are replaced, so a stored
        // 0 or false survives.
        beforeLoadHook: (_spinbox, json) => {
            for (const [name, value] of Object.entries(SPINBOX)) json[name] ??= value;
        }
    });
}
registerClass('LVGLSpinboxWidget', LVGLSpinboxWidget);
