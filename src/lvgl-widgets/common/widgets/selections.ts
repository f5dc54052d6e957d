/*
 * Turns roller, dropdown, checkbox, switch and spinner widgets into LVGL calls, and describes each
 * of them to the editor in a class info. The same toLVGLCode serves two outputs: with
 * code.lvglBuild it yields C text, otherwise values and calls for a running page, so some names
 * and expressions are picked by that flag. Each creates its object first, because the setters
 * after it act on that object. Options given as an expression are handled in a tick, which
 * compares them with what the object holds. Roller and dropdown also share the edited state, which
 * keeps an expression from moving the selection while the user chooses.
 */
import { ROLLER_MODES } from '../../../lvgl/common/constants/enumerations.ts';
import { type ClassInfo, type LvglClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { LVGLCode, Value } from '../code/lvgl-code.ts';
import { isExpression, makeLvglExpressionProperty, type ValueKind } from '../properties/lvgl-expression-property.ts';
import { getStateCode } from '../styles/selectors.ts';
import { assignableIntegerProperty, bindInteger, changeInTick, choiceProperty, getTarget, specific, switchProperty, textProperty } from './bound-values.ts';
import { checksCharacters } from './check-characters.ts';
import { NOT_CLICKABLE, oldCheckbox, oldPlain, oldSpinner, STANDARD_FLAGS } from './flag-lists.ts';
import { isVersion9 } from './flags.ts';
import { CONTENT_SIZE, LVGLWidget } from './lvgl-widget.ts';

const BOX = { left: 0, top: 0, clickableFlag: true };
/**
 * Shared defaults of roller and dropdown. One string holds a line per option, and the selection
 * counts from zero, so 0 is "Option 1". Both types are literal, so a new widget registers no tick
 * for its options.
 */
const OPTIONS = { options: 'Option 1\nOption 2\nOption 3', optionsType: 'literal', selected: 0, selectedType: 'literal' };
const INPUT = '!1Input';

/** While the user chooses, an expression doesn't interfere. */
const isEdited = (code: LVGLCode, widget: LVGLWidget): Value => {
    // In a build the state is a piece of C text and the mask is written around it; otherwise it is
    // a number that can be masked at once. Either way the result is nonzero exactly when the
    // edited bit is set, whatever other states the object has.
    const states = code.callObjectFunctionInline('lv_obj_get_state');
    return code.lvglBuild ? `(${states} & LV_STATE_EDITED)` : Number(states) & getStateCode(widget, 'EDITED');
};

/** Arrow keys only show an option until Enter takes it: so long the object counts as edited, as it does with an encoder. */
function markWhileKeysChoose(code: LVGLCode): void {
    const edited = code.constant('LV_STATE_EDITED');
    code.addEventHandler('KEY', event => {
        const target = getTarget(code, event);
        // An encoder sends Enter when the option is taken already.
        const key = code.callFreeFunctionWithAssignment('uint32_t', 'key', 'lv_event_get_key', event);
        // Adding the state on Enter as well would leave an encoder's object edited after its
        // choice is over, with no event to follow that takes the state away.
        code.ifNotEqual(key, code.constant('LV_KEY_ENTER'), () => void code.callFreeFunction('lv_obj_add_state', target, edited));
    });
    // A choice ends by being taken or by being given up. Without CANCEL, a state added by an arrow
    // key would outlast an abandoned choice, and isEdited would go on reporting it.
    for (const eventName of ['VALUE_CHANGED', 'CANCEL']) code.addEventHandler(eventName, event => void code.callFreeFunction('lv_obj_remove_state', getTarget(code, event), edited));
}

/**
 * Gives stored widgets without a selection the first option. Value and type are written together,
 * so a leftover expression type can't be paired with the number 0. Only undefined counts as
 * missing; a stored 0 stays as it is. The object passed in is changed in place.
 */
function updateOptions(json: Record<string, unknown>): void {
    if (json.selected === undefined) Object.assign(json, { selected: 0, selectedType: 'literal' });
}

/**
 * Sets the options before the selection, because LVGL limits a selected index to the options the
 * object has at that moment.
 */
export class LVGLRollerWidget extends LVGLWidget {
    declare options: string;
    declare optionsType: ValueKind;
    declare selected: number | string;
    declare mode: keyof typeof ROLLER_MODES;

    override toLVGLCode(code: LVGLCode): void {
        const { options, optionsType } = this;
        // The stored name completes the LVGL constant: NORMAL gives LV_ROLLER_MODE_NORMAL. The
        // tick below needs it too, as LVGL takes the mode anew with each list of options.
        const mode = code.constant(`LV_ROLLER_MODE_${this.mode}`);
        code.createObject('lv_roller_create');
        code.callObjectFunction('lv_roller_set_options', code.stringProperty(optionsType, options), mode);
        if (isExpression(this, 'options'))
            code.addToTick('options', () => {
                // The expression yields an array of strings while LVGL wants one text, so the
                // entries are joined before anything is compared.
                const next = code.evalStringArrayPropertyAndJoin('const char *', 'new_val', options, 'Failed to evaluate Options in Roller widget');
                const current = code.callObjectFunctionWithAssignment('const char *', 'cur_val', 'lv_roller_get_options');
                // A plain string comparison, as the dropdown has, wouldn't do here: in infinite
                // mode LVGL keeps the list repeated in its label, so the text it returns differs
                // from the one that was set. That is why the comparison also gets the object and
                // the mode.
                code.if(code.callFreeFunctionInline('compareRollerOptions', code.objectAccessor, next, current, mode), () =>
                    changeInTick(code, () => code.callObjectFunction('lv_roller_set_options', next, mode)));
            });
        const write = (value: Value) => code.callObjectFunction('lv_roller_set_selected', value, code.constant('LV_ANIM_OFF'));
        bindInteger(code, this, 'Roller', {
            ...{ property: 'selected', label: 'Selected', getter: 'lv_roller_get_selected', write, isAssigned: true, isBusy: () => isEdited(code, this) },
            // A new roller already stands at option 0, so a literal 0 needs no call. A literal 2
            // leads to lv_roller_set_selected with 2 and LV_ANIM_OFF.
            writeLiteral: value => value !== 0 && write(value)
        });
        // The handlers only maintain the state that isEdited reads, so they are added just where
        // an expression competes with the user for the selection.
        if (isExpression(this, 'selected')) markWhileKeysChoose(code);
    }

    static override classInfo: ClassInfo<LVGLRollerWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: INPUT,
        icon: 'material:unfold_more',
        properties: [...textProperty('options', {}, 'array:string'), ...assignableIntegerProperty('selected'), choiceProperty('mode', Object.keys(ROLLER_MODES))],
        defaultValue: { ...BOX, width: 80, height: 100, ...OPTIONS, mode: 'NORMAL' } as object,
        lvgl: {
            parts: ['MAIN', 'SELECTED'],
            defaultFlags: 'CLICKABLE|CLICK_FOCUSABLE|GESTURE_BUBBLE|PRESS_LOCK|SCROLL_CHAIN_HOR|SCROLL_ELASTIC|SCROLL_MOMENTUM|SCROLL_WITH_ARROW|SNAPPABLE',
            ...oldPlain
        },
        beforeLoadHook: (_roller, json) => updateOptions(json),
        check: checksCharacters('options')
    });
}
registerClass('LVGLRollerWidget', LVGLRollerWidget);

/** The arrows that point to where the list opens: their names in C, and what they are in a symbol font. */
const ARROWS = { top: ['LV_SYMBOL_UP', '\uf077'], left: ['LV_SYMBOL_LEFT', '\uf053'], right: ['LV_SYMBOL_RIGHT', '\uf054'] } as const;

/**
 * Works like the roller, with options first and selection last, but adds static text and the side
 * to which the list opens.
 */
export class LVGLDropdownWidget extends LVGLWidget {
    declare options: string;
    declare optionsType: ValueKind;
    declare useStaticText: boolean;
    declare selected: number | string;
    declare direction: 'top' | 'left' | 'bottom' | 'right';

    override toLVGLCode(code: LVGLCode): void {
        const { options, optionsType, direction } = this;
        code.createObject('lv_dropdown_create');
        // LVGL keeps only the pointer to a static text, so the text must live as long as the
        // object. A literal compiled into the program does; an expression's result need not, and
        // outside a build the copying setter is used.
        const isStatic = code.lvglBuild && optionsType === 'literal' && this.useStaticText;
        code.callObjectFunction(isStatic ? 'lv_dropdown_set_options_static' : 'lv_dropdown_set_options', code.stringProperty(optionsType, options));
        if (isExpression(this, 'options'))
            code.addToTick('options', () => {
                const next = code.evalStringArrayPropertyAndJoin('const char *', 'new_val', options, 'Failed to evaluate Options in Dropdown widget');
                // LVGL goes back to the first option whenever options are set, so setting the same
                // text at each tick would lose the selection. A dropdown returns its options as
                // they were set, which makes a string comparison enough.
                code.ifStringNotEqual(next, code.callObjectFunctionWithAssignment('const char *', 'cur_val', 'lv_dropdown_get_options'), () =>
                    changeInTick(code, () => code.callObjectFunction(code.lvglBuild ? 'changeDropdownOptions' : 'lv_dropdown_set_options', next)));
            });
        // A new dropdown opens downwards and has a matching arrow, so "bottom" needs neither call.
        // This test also leaves just the directions that ARROWS has an entry for.
        if (direction !== 'bottom') {
            code.callObjectFunction('lv_dropdown_set_dir', code.constant(`LV_DIR_${direction.toUpperCase()}`));
            // For "left" the direction is LV_DIR_LEFT, and the symbol is the macro name
            // LV_SYMBOL_LEFT in a build. The macro means something only to a C compiler, so
            // otherwise the character itself is passed as a string.
            const [name, character] = ARROWS[direction];
            code.callObjectFunction('lv_dropdown_set_symbol', code.lvglBuild ? name : code.stringLiteral(character));
        }
        const write = (value: Value) => code.callObjectFunction('lv_dropdown_set_selected', value);
        const bound = { property: 'selected', label: 'Selected', getter: 'lv_dropdown_get_selected', write, isAssigned: true, isBusy: () => isEdited(code, this) };
        bindInteger(code, this, 'Dropdown', bound);
        if (isExpression(this, 'selected')) markWhileKeysChoose(code);
    }

    static override classInfo: ClassInfo<LVGLDropdownWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: INPUT,
        icon: 'material:arrow_drop_down_circle',
        properties: [
            ...textProperty('options', {}, 'array:string'),
            { ...switchProperty('useStaticText', 'Use static text'), hideInPropertyGrid: ({ optionsType }) => optionsType !== 'literal' },
            ...assignableIntegerProperty('selected'),
            {
                name: 'direction',
                type: PropertyType.Enum,
                enumItems: ['top', 'left', 'bottom', 'right'].map(id => ({ id, label: id.toUpperCase() })),
                enumDisallowUndefined: true,
                propertyGridGroup: 'specific'
            }
        ],
        defaultValue: { ...BOX, width: 150, height: 32, heightUnit: 'content', ...OPTIONS, useStaticText: true, direction: 'bottom' } as object,
        lvgl: { parts: ['MAIN', 'SELECTED', 'INDICATOR'], defaultFlags: STANDARD_FLAGS.replace('SCROLL_WITH', 'SCROLL_ON_FOCUS|SCROLL_WITH'), ...oldPlain },
        // Runs on the stored data. A missing or null useStaticText becomes true, while a stored
        // false is kept.
        beforeLoadHook: (_dropdown, json) => {
            updateOptions(json);
            json.useStaticText ??= true;
        },
        check: checksCharacters('options')
    });
}
registerClass('LVGLDropdownWidget', LVGLDropdownWidget);

/**
 * Shared by checkbox and switch. The checkbox inserts a flag by searching for SCROLL_CHAIN_HOR in
 * this text; if that name went missing, replace would return the text unchanged and report
 * nothing.
 */
const CHECKABLE_FLAGS =
    'CHECKABLE|CLICKABLE|CLICK_FOCUSABLE|GESTURE_BUBBLE|PRESS_LOCK|SCROLL_CHAIN_HOR|SCROLL_CHAIN_VER|SCROLL_ELASTIC|SCROLL_MOMENTUM|SCROLL_ON_FOCUS|SCROLL_WITH_ARROW|SNAPPABLE';

/**
 * The text is set once, at creation, and no tick follows. It therefore has to be a literal or a
 * translated literal, which the load hook ensures for stored widgets.
 */
export class LVGLCheckboxWidget extends LVGLWidget {
    declare text: string;
    declare textType: ValueKind;
    declare useStaticText: boolean;

    override toLVGLCode(code: LVGLCode): void {
        code.createObject('lv_checkbox_create');
        // A translated text is excluded along with everything outside a build, so LVGL makes its
        // own copy of it.
        const isStatic = code.lvglBuild && this.textType === 'literal' && this.useStaticText;
        code.callObjectFunction(isStatic ? 'lv_checkbox_set_text_static' : 'lv_checkbox_set_text', code.stringProperty(this.textType, this.text));
    }

    static override classInfo: ClassInfo<LVGLCheckboxWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: INPUT,
        icon: 'material:check_box',
        properties: [
            ...makeLvglExpressionProperty('text', 'string', 'input', ['literal', 'translated-literal'], specific),
            { ...switchProperty('useStaticText', 'Use static text'), hideInPropertyGrid: ({ textType }) => textType !== 'literal' }
        ],
        defaultValue: { ...BOX, width: 105, height: 20, ...CONTENT_SIZE, text: 'Checkbox', textType: 'literal', useStaticText: true },
        // A function instead of a fixed object, because the flags depend on the project's LVGL
        // version. Before version 9 "PRESS_LOCK|SCROLL_CHAIN_HOR" becomes
        // "PRESS_LOCK|SCROLLABLE|SCROLL_CHAIN_HOR".
        lvgl: (_widget, project: Project): LvglClassInfo => ({
            parts: ['MAIN', 'INDICATOR'],
            defaultFlags: isVersion9(project) ? CHECKABLE_FLAGS : CHECKABLE_FLAGS.replace('SCROLL_CHAIN_HOR', 'SCROLLABLE|SCROLL_CHAIN_HOR'),
            ...oldCheckbox
        }),
        // Other types, a missing one included, become literal while the text stays untouched, so a
        // former expression is shown as its own source.
        beforeLoadHook: (_checkbox, json) => {
            // Nobody evaluates an expression here.
            if (json.textType !== 'translated-literal') json.textType = 'literal';
            json.useStaticText ??= true;
        },
        check: checksCharacters('text')
    });
}
registerClass('LVGLCheckboxWidget', LVGLCheckboxWidget);

export class LVGLSwitchWidget extends LVGLWidget {
    override toLVGLCode(code: LVGLCode): void {
        code.createObject('lv_switch_create');
    }

    static override classInfo: ClassInfo<LVGLSwitchWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: INPUT,
        icon: 'material:toggle_on',
        defaultValue: { ...BOX, width: 50, height: 25 },
        lvgl: { parts: ['MAIN', 'INDICATOR', 'KNOB'], defaultFlags: CHECKABLE_FLAGS, ...oldPlain }
    });
}
registerClass('LVGLSwitchWidget', LVGLSwitchWidget);

export class LVGLSpinnerWidget extends LVGLWidget {
    override toLVGLCode(code: LVGLCode): void {
        // Up to version 8 the create call takes the time of a turn in milliseconds and the length
        // of the arc in degrees; in version 9 it takes the parent alone.
        if (code.isV9) code.createObject('lv_spinner_create');
        else code.createObject('lv_spinner_create', 1000, 60);
        // Creating a spinner starts its animations, so this has to come afterwards to make it
        // stand still in the editor. The call ends all running LVGL animations, not just those of
        // this object.
        if (code.pageRuntime?.isEditor) code.callFreeFunction('lv_anim_delete_all');
    }

    /**
     * The three scroll flags are cut out of the default flags as one piece of text. They must
     * stand side by side in that order in NOT_CLICKABLE, since replace does nothing without an
     * exact match.
     */
    static override classInfo: ClassInfo<LVGLSpinnerWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Visualiser',
        icon: 'material:autorenew',
        defaultValue: { left: 0, top: 0, width: 80, height: 80 },
        lvgl: { parts: ['MAIN', 'INDICATOR'], defaultFlags: NOT_CLICKABLE.replace('SCROLLABLE|SCROLL_CHAIN_HOR|SCROLL_CHAIN_VER|', ''), ...oldSpinner }
    });
}
registerClass('LVGLSpinnerWidget', LVGLSpinnerWidget);
