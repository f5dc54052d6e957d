/*
 * Shows text on a page, either fixed or computed by an expression. toLVGLCode creates the label,
 * sets how long text is treated and puts the text in only after the widget is otherwise finished;
 * for an expression it also adds a step to the tick that rewrites the text when it has changed.
 * The classInfo hides or locks the settings that would have no effect, using the same conditions
 * as the generated code.
 */
import { LONG_MODE_CODES } from '../../../lvgl/common/constants/enumerations.ts';
import { getLvglVersion } from '../../../lvgl/common/versions/lvgl-versions.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { LVGLCode } from '../code/lvgl-code.ts';
import { isExpression, type ValueKind } from '../properties/lvgl-expression-property.ts';
import { changeInTick, choiceProperty, previewProperty, switchProperty, textProperty } from './bound-values.ts';
import { checksCharacters } from './check-characters.ts';
import { NOT_CLICKABLE, oldLabel } from './flag-lists.ts';
import { CONTENT_SIZE, LVGLWidget } from './lvgl-widget.ts';

/**
 * Exported so that others can start from the same values. CONTENT_SIZE is spread after the plain
 * sizes, so whatever it sets wins over them.
 */
export const defaultLabel = {
    ...{ left: 0, top: 0, width: 80, height: 32, widgetFlags: NOT_CLICKABLE },
    ...CONTENT_SIZE,
    ...({ text: 'Text', textType: 'literal', useStaticText: true, longMode: 'WRAP', recolor: false } as const)
};

/** One version has no colours inside texts. */
const canRecolor = (label: QelObject) => getLvglVersion(label) !== '9.2.2';

export class LVGLLabelWidget extends LVGLWidget {
    /**
     * Holds the text itself or the source of an expression; textType tells which.
     */
    declare text: string;
    declare textType: ValueKind;
    /**
     * A wish, not a promise: toLVGLCode follows it only under further conditions.
     */
    declare useStaticText: boolean;
    declare previewValue?: string;
    declare longMode: keyof typeof LONG_MODE_CODES;
    declare recolor: boolean;

    override toLVGLCode(code: LVGLCode): void {
        const { text, textType, previewValue, longMode } = this;
        code.createObject('lv_label_create');
        // WRAP is what LVGL starts with and needs no call.
        if (longMode !== 'WRAP') code.callObjectFunction('lv_label_set_long_mode', code.constant(`LV_LABEL_LONG_${longMode}`));
        // The stored choice is kept for 9.2.2 too, where it merely emits nothing, so it works
        // again once the project has another version.
        if (this.recolor && canRecolor(this)) code.callObjectFunction('lv_label_set_recolor', code.constant('true'));
        // The text is measured with its styles.
        code.postWidgetExecute(() => {
            // lv_label_set_text_static keeps the pointer and makes no copy, so the text must
            // outlive the label and stay unchanged. A literal in built code does. DOT mode writes
            // its dots into the text, so there the label needs a copy of its own.
            const isStatic = code.lvglBuild && textType === 'literal' && longMode !== 'DOT' && this.useStaticText;
            code.callObjectFunction(isStatic ? 'lv_label_set_text_static' : 'lv_label_set_text', code.stringProperty(textType, text, previewValue));
        });
        // A text that isn't an expression never changes by itself, so it gets no step in the tick.
        if (!isExpression(this, 'text')) return;
        code.addToTick('text', () => {
            const next = code.evalTextProperty('const char *', 'new_val', text, 'Failed to evaluate Text in Label widget');
            // Compares with what the label shows now and sets only a different text, which spares
            // LVGL a new layout and drawing in each tick.
            code.ifStringNotEqual(next, code.callObjectFunctionWithAssignment('const char *', 'cur_val', 'lv_label_get_text'), () =>
                changeInTick(code, () => code.callObjectFunction('lv_label_set_text', next)));
        });
    }

    static override classInfo: ClassInfo<LVGLLabelWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Basic',
        icon: 'material:text_fields',
        properties: [
            ...textProperty('text'),
            {
                ...switchProperty('useStaticText', 'Use static text'),
                // The mirror of the conditions for isStatic: where the switch could change
                // nothing, it isn't shown.
                hideInPropertyGrid: ({ textType, longMode }) => textType !== 'literal' || longMode === 'DOT'
            },
            previewProperty('previewValue', 'text'),
            choiceProperty('longMode', Object.keys(LONG_MODE_CODES)),
            { ...switchProperty('recolor'), readOnlyInPropertyGrid: label => !canRecolor(label) }
        ],
        defaultValue: defaultLabel,
        lvgl: { parts: ['MAIN'], defaultFlags: NOT_CLICKABLE, ...oldLabel },
        // JSON that doesn't mention the switch gets true; a stored false is kept.
        beforeLoadHook: (_label, json) => {
            json.useStaticText ??= true;
        },
        // Adds the text to the label that every widget has, such as ": Text" for a new one. An
        // expression is left out, as its source isn't what the label shows.
        label: label => LVGLWidget.classInfo.label!(label) + (label.textType === 'literal' && label.text ? `: ${label.text}` : ''),
        check: checksCharacters('text')
    });
}
registerClass('LVGLLabelWidget', LVGLLabelWidget);
