/*
 * Turns a span group and its pieces of text into LVGL calls. The group creates its object, sets
 * only the options that differ from the defaults, lets its spans add themselves in list order and
 * then refreshes once. A span relies on the group being the current object: it is added to that
 * object, and its tick refreshes the same one. Its look goes into a style of its own, and whatever
 * is left unset there comes from the group. What the spans say is checked partly by the group,
 * which knows the fonts they fall back on.
 */
import { ColorFormat } from '../../../assets/common/colors/color-format.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { isFrom } from '../../../project/common/project/settings/lvgl-version.ts';
import { getLvglVersion } from '../../../lvgl/common/versions/lvgl-versions.ts';
import type { LVGLCode, Value } from '../code/lvgl-code.ts';
import { getExpressionsInside, isExpression, type ValueKind } from '../properties/lvgl-expression-property.ts';
import { text_font_property_info } from '../styles/catalog.ts';
import { choiceProperty, listProperty, numberProperty, specific, switchProperty, textProperty } from './bound-values.ts';
import { checkText, findFonts } from './check-characters.ts';
import { STANDARD_FLAGS } from './flag-lists.ts';
import { CONTENT_SIZE, LVGLWidget } from './lvgl-widget.ts';

/** Later the size and the styles of a group say how it wraps. */
const hasModes = (widget: QelObject) => !isFrom(getLvglVersion(widget), '9.3.0');

/** A piece of a text with a look of its own. */
export class LVGLSpan extends QelObject {
    declare text: string;
    declare textType: ValueKind;
    declare useStaticText: boolean;
    declare textColor?: string;
    declare textFont?: string;
    declare textDecor?: 'NONE' | 'UNDERLINE' | 'STRIKETHROUGH';
    declare textLetterSpace?: number;
    declare textLineSpace?: number;
    declare textOpa?: number;

    /**
     * The index tells the spans of a group apart: the second one gets the state variable span_1
     * and the tick spans[1].text.
     */
    toLVGLCode(code: LVGLCode, index: number): void {
        const { text, textType, textColor, textFont, textDecor } = this;
        // The pointer goes into a state variable, not a local one, because the tick of an
        // expression needs it long after this code has run.
        const span = code.callObjectFunctionWithAssignmentToStateVar(this.objID, 'lv_span_t *', `span_${index}`, 'lv_spangroup_add_span');
        const isStatic = code.lvglBuild && textType === 'literal' && this.useStaticText;
        // A text that is an expression isn't written here; the tick at the end of the method
        // supplies it.
        if (!isExpression(this, 'text')) code.callFreeFunction(isStatic ? 'lv_span_set_text_static' : 'lv_span_set_text', span, code.stringProperty(textType, text));
        const style = code.callFreeFunctionInline(code.isV9 ? 'lv_span_get_style' : 'lvglSpanGetStyle', span);
        // Writes to this span's own style unless another target is named. The second colour
        // callback below names one, as it is handed the style to write to.
        const set = (name: string, value: Value, target: Value = style) => code.callFreeFunction(`lv_style_set_text_${name}`, target, value);
        if (textColor)
            code.buildColor(
                this,
                textColor,
                () => style,
                color => set('color', code.color(color)),
                (color, target) => set('color', code.color(color), target)
            );
        // A font that comes out as 0 is treated like none at all, and the text is then drawn in
        // the font of the group.
        const font = textFont ? code.font(textFont) : 0;
        if (font) set('font', font);
        if (textDecor && textDecor !== 'NONE') set('decor', code.constant(`LV_TEXT_DECOR_${textDecor}`));
        // Undefined and null mean that the group decides. Zero is a value of its own and is
        // written: a textOpa of 0 gives lv_style_set_text_opa with 0.
        for (const [name, value] of [
            ['letter_space', this.textLetterSpace],
            ['line_space', this.textLineSpace],
            ['opa', this.textOpa]
        ] as const)
            if (value !== undefined && value !== null) set(name, value);
        if (!isExpression(this, 'text')) return;
        code.addToTick(`spans[${index}].text`, () => {
            const next = code.evalTextProperty('const char *', 'new_val', text, `Failed to evaluate Text in Span widget span[${index}]`);
            // This is the copying setter, because the evaluated text isn't a constant that LVGL
            // could keep pointing to.
            code.callFreeFunction('lv_span_set_text', span, next);
            refresh(code);
        });
    }

    static override classInfo: ClassInfo<LVGLSpan> = makeClassInfo({
        properties: [
            ...textProperty('text'),
            { ...switchProperty('useStaticText', 'Use static text'), hideInPropertyGrid: ({ textType }) => textType !== 'literal' },
            { name: 'textColor', type: PropertyType.ThemedColor, ...specific },
            { name: 'textFont', type: PropertyType.Enum, enumItems: text_font_property_info.enumItems!, referencedObjectCollectionPath: 'fonts', ...specific },
            { name: 'textDecor', displayName: 'Text decoration', type: PropertyType.Enum, enumItems: ['NONE', 'UNDERLINE', 'STRIKETHROUGH'].map(id => ({ id })), ...specific },
            numberProperty('textLetterSpace', 'Letter spacing'),
            numberProperty('textLineSpace', 'Line spacing'),
            numberProperty('textOpa', 'Text opacity')
        ],
        defaultValue: { text: 'Span', textType: 'literal', useStaticText: true },
        // A literal "Hello" is listed as "Span: Hello"; an empty text, a translated one or an
        // expression just as "Span".
        listLabel: ({ text, textType }) => (textType === 'literal' && text ? `Span: ${text}` : 'Span'),
        beforeLoadHook: (_span, json) => {
            json.useStaticText ??= true;
        },
        // Only a colour that is set gets checked. The characters of the text are checked by the
        // group, since a span without a font has to ask there.
        check: (span, messages) => {
            if (span.textColor && !ColorFormat.isValid(span.textColor, getProject(span))) messages.push(propertyMessage(span, 'textColor', 'Invalid color'));
        }
    });
}
registerClass('LVGLSpan', LVGLSpan);

/**
 * Makes LVGL lay the group out again after its texts or styles have changed. It acts on the
 * current object, which must be the group.
 */
const refresh = (code: LVGLCode) => code.callObjectFunction('lv_spangroup_refresh');

/**
 * The defaults of a new group, and also the values for which toLVGLCode makes no call, so both
 * must change together. In LVGL -1 lines means no limit. FIXED is the exception: it lets the size
 * decide.
 */
const SPANGROUP = { mode: 'FIXED', overflow: 'CLIP', indent: 0, maxLines: -1, align: 'AUTO' } as const;

export class LVGLSpanWidget extends LVGLWidget {
    declare mode: 'FIXED' | 'EXPAND' | 'BREAK';
    declare overflow: 'CLIP' | 'ELLIPSIS';
    declare indent: number;
    declare maxLines: number;
    declare align: 'AUTO' | 'LEFT' | 'CENTER' | 'RIGHT';
    declare spans: LVGLSpan[];

    /** What makes a group as large as its size says. One that is as wide as its text is so without being told. */
    private get modeOfSize(): 'FIXED' | 'BREAK' | undefined {
        if (this.widthUnit === 'content') return undefined;
        // With the width fixed, a height that follows the content means that lines break and the
        // group grows downwards; a fixed height as well means that nothing grows.
        return this.heightUnit === 'content' ? 'BREAK' : 'FIXED';
    }

    override toLVGLCode(code: LVGLCode): void {
        const call = (name: string, value: Value) => code.callObjectFunction(`lv_spangroup_set_${name}`, value);
        code.createObject('lv_spangroup_create');
        // FIXED gives way to what the size says: with a width in pixels and a height by content it
        // becomes BREAK. EXPAND and BREAK are taken as they are.
        const mode = this.mode === 'FIXED' ? this.modeOfSize : this.mode;
        // From 9.3.0 on no mode is written, whatever is stored. Before that, an undefined mode
        // leaves the object as LVGL created it.
        if (hasModes(this) && mode) call('mode', code.constant(`LV_SPAN_MODE_${mode}`));
        if (this.overflow !== 'CLIP') call('overflow', code.constant(`LV_SPAN_OVERFLOW_${this.overflow}`));
        if (this.indent !== 0) call('indent', this.indent);
        if (hasModes(this) && this.align !== 'AUTO') call('align', code.constant(`LV_TEXT_ALIGN_${this.align}`));
        // The setter has another name since version 9: a limit of 3 calls
        // lv_spangroup_set_max_lines there and lv_spangroup_set_lines before.
        if (this.maxLines !== -1) call(code.isV9 ? 'max_lines' : 'lines', this.maxLines);
        // The order matters, as LVGL strings the spans together in the order in which they are
        // added.
        for (const [index, span] of this.spans.entries()) span.toLVGLCode(code, index);
        if (this.spans.length > 0) refresh(code);
    }

    static override classInfo: ClassInfo<LVGLSpanWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Basic',
        componentPaletteLabel: 'Spangroup',
        icon: 'material:format_size',
        properties: [
            { ...choiceProperty('mode', ['FIXED', 'EXPAND', 'BREAK']), readOnlyInPropertyGrid: widget => !hasModes(widget) },
            choiceProperty('overflow', ['CLIP', 'ELLIPSIS']),
            numberProperty('indent'),
            numberProperty('maxLines', 'Max lines'),
            { ...choiceProperty('align', ['AUTO', 'LEFT', 'CENTER', 'RIGHT']), readOnlyInPropertyGrid: widget => !hasModes(widget) },
            listProperty('spans', LVGLSpan)
        ],
        defaultValue: { left: 0, top: 0, width: 180, height: 100, ...CONTENT_SIZE, clickableFlag: true, ...SPANGROUP, spans: [LVGLSpan.classInfo.defaultValue!] },
        lvgl: { parts: ['MAIN'], defaultFlags: STANDARD_FLAGS },
        label: ({ identifier }) => `Spangroup${identifier ? ` [${identifier}]` : ''}`,
        // Generating code and checking both loop over the spans, so a stored group without a list
        // gets an empty one.
        beforeLoadHook: (_group, json) => {
            json.spans ??= [];
        },
        // A span with a font of its own is checked against that font alone, any other against the
        // fonts found for the group.
        check: (group, messages) => {
            for (const span of group.spans) checkText(span, 'text', span.textFont ? [span.textFont] : findFonts(group), messages);
        },
        // Reports the expressions within the spans under paths such as spans[1], with the same
        // index that names the tick of that span.
        getAdditionalFlowProperties: ({ spans }) => spans.flatMap((span, index) => getExpressionsInside(span, `spans[${index}]`))
    });
}
registerClass('LVGLSpanWidget', LVGLSpanWidget);
