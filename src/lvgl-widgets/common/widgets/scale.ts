/*
 * Defines the scale, a widget of LVGL 9, and the sections that give parts of its range another
 * look. The scale's toLVGLCode makes the object, sets mode, range, ticks and labels, and then lets
 * each section create itself. Colors, widths and fonts wait in postWidgetExecute until the widgets
 * are made. The tables LINE, ARC and TICKS tie a property to a part and a style of LVGL, and feed
 * both the property grid and the generated calls. Section bounds given as expressions are
 * evaluated on ticks, and the range is set again when one changes.
 */
import { SCALE_MODES } from '../../../lvgl/common/constants/enumerations.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeClassInfo, makeDerivedClassInfo, type PropertyInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { findLvglStyle } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import type { LVGLCode, Value } from '../code/lvgl-code.ts';
import { getExpressionsInside, isExpression } from '../properties/lvgl-expression-property.ts';
import { getCodeIdentifier, nameInCodeProperties } from '../properties/name-in-code.ts';
import { text_font_property_info } from '../styles/catalog.ts';
import { getStyleItems } from '../styles/styled-types.ts';
import { bindInteger, bindRange, choiceProperty, integerProperty, listProperty, numberProperty, specific, switchProperty } from './bound-values.ts';
import { checkIntegers, checkMajorTicks, checkWidgetTypeLvglVersion, isOfferedInLvgl } from './check-lvgl-widget.ts';
import { STANDARD_FLAGS } from './flag-lists.ts';
import { LVGLWidget } from './lvgl-widget.ts';

const VISUALISER = '!1Visualiser';
const colorProperty = <Name extends string>(name: Name) => ({ name, type: PropertyType.ThemedColor, ...specific });
const fontProperty = <Name extends string>(name: Name) => ({
    name,
    type: PropertyType.Enum,
    enumItems: text_font_property_info.enumItems!,
    referencedObjectCollectionPath: 'fonts' as const,
    ...specific
});
/**
 * 0 and false count as set, so an opacity of 0 is written. Only undefined, null and empty text
 * leave a look to LVGL.
 */
const isSet = (value: unknown) => value !== undefined && value !== null && value !== '';

/** The looks that a scale or a section of it gives its parts: the property, the part, and LVGL's name of the style. */
type Looks = readonly (readonly [property: string, part: 'MAIN' | 'ITEMS' | 'INDICATOR', style: string])[];
const LINE: Looks = [
    ['mainLineWidth', 'MAIN', 'line_width'],
    ['mainLineColor', 'MAIN', 'line_color'],
    ['mainLineOpacity', 'MAIN', 'line_opa']
];
const ARC: Looks = [
    ['mainArcWidth', 'MAIN', 'arc_width'],
    ['mainArcColor', 'MAIN', 'arc_color'],
    ['mainArcOpacity', 'MAIN', 'arc_opa'],
    ['mainArcRounded', 'MAIN', 'arc_rounded'],
    ['mainArcImageSrc', 'MAIN', 'arc_image_src']
];
/**
 * LVGL draws minor ticks with the style of ITEMS, and major ticks and labels with that of
 * INDICATOR. Scales and sections share this table. A section has no length properties, so those
 * rows find nothing there and looksOf drops them.
 */
const TICKS: Looks = [
    ['minorTicksLength', 'ITEMS', 'length'],
    ['minorTicksWidth', 'ITEMS', 'line_width'],
    ['minorTicksColor', 'ITEMS', 'line_color'],
    ['minorTicksOpacity', 'ITEMS', 'line_opa'],
    ['majorTicksLength', 'INDICATOR', 'length'],
    ['majorTicksWidth', 'INDICATOR', 'line_width'],
    ['majorTicksColor', 'INDICATOR', 'line_color'],
    ['majorTicksOpacity', 'INDICATOR', 'line_opa'],
    ['labelsTextColor', 'INDICATOR', 'text_color'],
    ['labelsTextOpacity', 'INDICATOR', 'text_opa'],
    ['labelsTextFont', 'INDICATOR', 'text_font']
];

/**
 * The end of the name decides the kind of property: 'majorTicksColor' is a color, 'labelsTextFont'
 * a font, 'mainArcRounded' a switch and 'mainArcImageSrc' a bitmap. Any other name, such as
 * 'mainLineWidth', becomes a number, so a new row in the tables needs a fitting ending.
 */
const lookProperty = (name: string): PropertyInfo =>
    /Color$/.test(name)
        ? colorProperty(name)
        : /Font$/.test(name)
          ? fontProperty(name)
          : /Rounded$/.test(name)
            ? switchProperty(name)
            : /Src$/.test(name)
              ? { name, type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'bitmaps', ...specific }
              : numberProperty(name);
/** Properties below a heading. */
const lookSection = <Name extends string>(heading: string, names: Name[]) =>
    [{ name: heading, type: PropertyType.Any, computed: true, skipSearch: true, propertyGridRowComponent: 'heading' }, ...names.map(lookProperty)] as (PropertyInfo & { name: Name })[];
/** Straight scales have a line, round ones an arc. */
const shownFor = (looks: Looks, isRound: boolean) =>
    looks.map(([name]) => ({ ...lookProperty(name), hideInPropertyGrid: (scale: LVGLScaleWidget) => scale.isRound !== isRound }));
/**
 * Reads the properties by name and keeps those that are set, in the order of the table. For ARC, a
 * scale with only mainArcWidth 4 gives one entry: value 4, part MAIN, style arc_width.
 */
const looksOf = (object: QelObject, looks: Looks) => looks.map(([name, part, style]) => ({ value: (object as unknown as Record<string, unknown>)[name], part, style })).filter(({ value }) => isSet(value));

/** A range of a scale's values that looks different. */
export class LVGLScaleSection extends QelObject {
    /**
     * Names the variables and styles in the generated code. Where it is missing or empty,
     * 'section' is used.
     */
    declare identifier?: string;
    declare minValue: number | string;
    declare maxValue: number | string;
    /**
     * The style that the section builds on. The section's own values go before those of the style.
     */
    declare useStyle?: string;
    /**
     * Width of the arc on a round scale and of the line on a straight one. Color and opacity below
     * follow the same rule.
     */
    declare mainWidth?: number;
    declare mainColor?: string;
    declare mainOpacity?: number;
    declare minorTicksWidth?: number;
    declare minorTicksColor?: string;
    declare minorTicksOpacity?: number;
    declare majorTicksWidth?: number;
    declare majorTicksColor?: string;
    declare majorTicksOpacity?: number;
    declare labelsTextColor?: string;
    declare labelsTextOpacity?: number;
    declare labelsTextFont?: string;

    get codeIdentifier(): string {
        return getCodeIdentifier(this);
    }

    /** Gives one part of the section a style made of the named one and of its own values. */
    private createStyle(code: LVGLCode, section: Value, part: 'MAIN' | 'ITEMS' | 'INDICATOR', isRound: boolean): void {
        // The section has one set of main properties for both shapes: mainWidth becomes arc_width
        // on a round scale and line_width on a straight one.
        const main = isRound ? 'arc' : 'line';
        const looks: Looks = [['mainWidth', 'MAIN', `${main}_width`], ['mainColor', 'MAIN', `${main}_color`], ['mainOpacity', 'MAIN', `${main}_opa`], ...TICKS];
        const own = looksOf(this, looks).filter(look => look.part === part);
        // Own values are spread last and win: a line_width of 2 in the named style and 5 in the
        // section give 5. If the style, the part or its DEFAULT state is missing, that spread adds
        // nothing.
        const values = { ...findLvglStyle(getProject(this), this.useStyle)?.fullDefinition?.[part]?.DEFAULT, ...Object.fromEntries(own.map(({ style, value }) => [style, value])) };
        // A part without values gets no style, so the scale's own look stays visible there.
        if (Object.keys(values).length === 0) return;
        const name = part.toLowerCase();
        const style = code.createStyle(this, `${this.identifier || 'section'}_${name}`, values);
        // From 9.3.0 there is a setter for each part. Before that, a single function takes the
        // part as an argument.
        if (code.isFrom('9.3.0')) code.callObjectFunction(`lv_scale_set_section_style_${name}`, section, style);
        else code.callFreeFunction('lv_scale_section_set_style', section, code.constant(`LV_PART_${part}`), style);
    }

    /**
     * `index` is the section's place in the scale's list and becomes part of the property path for
     * its expressions.
     */
    create(code: LVGLCode, scale: LVGLScaleWidget, index: number): void {
        // The section's pointer goes into a state variable because the tick code needs it long
        // after the section was made.
        const section = code.callObjectFunctionWithAssignmentToStateVar(this.objID, 'lv_scale_section_t *', this.identifier || 'section', 'lv_scale_add_section');
        // What setRange passes on, minimum first. An expression begins as 0: a minimum of 20 with
        // an expression as maximum gives [20, 0]. setRange reads the array when it is called, so
        // entries replaced later take effect.
        const bounds: Value[] = [isExpression(this, 'minValue') ? 0 : Number(this.minValue), isExpression(this, 'maxValue') ? 0 : Number(this.maxValue)];
        // LVGL takes both ends in one call, so a change of one bound has to pass the other again.
        const setRange = () =>
            code.isFrom('9.3.0')
                ? code.callObjectFunction('lv_scale_set_section_range', section, bounds[0]!, bounds[1]!)
                : code.callFreeFunction('lv_scale_section_set_range', section, bounds[0]!, bounds[1]!);
        for (const [at, name, label] of [
            [0, 'minValue', 'Min value'],
            [1, 'maxValue', 'Max value']
        ] as const) {
            if (!isExpression(this, name)) continue;
            // C has a variable for it.
            const kept = code.genStateVar(`${this.objID} ${name}`, 'int32_t', `${this.identifier || 'section'}_${name}`);
            // From here on the entry stands for the variable, not for a number. Without a
            // variable, `bounds` itself remembers the last value.
            if (kept !== undefined) bounds[at] = kept;
            // The path has the same prefix that getAdditionalFlowProperties gives to the section's
            // expressions, for example sections[1].maxValue for the second section. Both must
            // change together.
            code.addToTick(`sections[${index}].${name}`, () => {
                const value = code.evalIntegerProperty('int32_t', 'new_val', this[name], `Failed to evaluate ${label} in Scale widget`);
                // Sets the range only when the value differs from the one kept. The new value has
                // to be stored before setRange, which reads it from there: going from 40 to 60,
                // the other order would send 40 again.
                code.ifNotEqual(value, bounds[at]!, () => {
                    if (kept === undefined) bounds[at] = value;
                    else code.assingToStateVar(kept, value);
                    setRange();
                });
            });
        }
        // A screen that is made again begins with what the expressions gave last.
        setRange();
        // LVGL's own styles are there only after the scale's.
        code.postWidgetExecute(() => (['MAIN', 'ITEMS', 'INDICATOR'] as const).forEach(part => this.createStyle(code, section, part, scale.isRound)));
    }

    static override classInfo: ClassInfo<LVGLScaleSection> = makeClassInfo({
        properties: [
            ...nameInCodeProperties,
            ...integerProperty('minValue'),
            ...integerProperty('maxValue'),
            {
                name: 'useStyle',
                type: PropertyType.ObjectReference,
                referencedObjectCollectionPath: 'allLvglStyles',
                enumItems: section => getStyleItems(section, 'LVGLScaleWidget')
            },
            ...lookSection('mainStyles', ['mainWidth', 'mainColor', 'mainOpacity']),
            ...lookSection('minorTicksStyles', ['minorTicksWidth', 'minorTicksColor', 'minorTicksOpacity']),
            ...lookSection('majorTicksStyles', ['majorTicksWidth', 'majorTicksColor', 'majorTicksOpacity']),
            ...lookSection('labelsStyles', ['labelsTextColor', 'labelsTextOpacity', 'labelsTextFont'])
        ],
        defaultValue: { minValue: 0, minValueType: 'literal', maxValue: 100, maxValueType: 'literal' } as object,
        listLabel: () => 'Section',
        // Takes over minorRange and majorRange where minValue and maxValue are missing, and then
        // removes them. { minorRange: 10, majorRange: 50 } becomes a range from 10 to 50. The
        // values must be copied before the deletes. Without a type, a bound counts as a literal.
        beforeLoadHook: (_section, json) => {
            json.minValue ??= json.minorRange;
            json.maxValue ??= json.majorRange;
            delete json.minorRange;
            delete json.majorRange;
            json.minValueType ??= 'literal';
            json.maxValueType ??= 'literal';
        },
        // Without a matching style the reference itself is checked. A style that is found must
        // also be made for scales, since the section takes its values for the scale's parts.
        check: (section, messages) => {
            checkIntegers(section, { minValue: 'Min value', maxValue: 'Max value' }, messages);
            const style = findLvglStyle(getProject(section), section.useStyle);
            if (!style) checkObjectReference(section, 'useStyle', messages);
            else if (style.forWidgetType !== 'LVGLScaleWidget') {
                // Strips both ends of the name for the message: 'LVGLArcWidget' becomes 'Arc'. The
                // g flag is needed to remove the second match.
                const type = style.forWidgetType.replace(/^LVGL|Widget$/g, '');
                messages.push(propertyMessage(section, 'useStyle', `The style "${style.name}" is for widget type "${type}" and cannot be used for Scale widgets.`));
            }
        }
    });
}
registerClass('LVGLScaleSection', LVGLScaleSection);

/** Calls a setter of LVGL with a value as projects store it. */
function setStyle(code: LVGLCode, style: string, value: unknown, call: (style: string, ...args: Value[]) => void): void {
    // The style's name decides how the value is turned into an argument. What is neither color,
    // font nor image becomes a number, so a switch such as arc_rounded gives 1 or 0.
    if (style.endsWith('color')) call(style, code.color(String(value)));
    else if (style === 'text_font') {
        // A font or image that can't be resolved gives no call, and LVGL keeps what it has.
        const font = code.font(String(value));
        if (font) call(style, font);
    } else if (style.endsWith('image_src')) {
        const image = code.image(String(value));
        if (image) call(style, image);
    } else call(style, Number(value));
}

/** A ruler or a dial. Lines and images inside are its needles. */
export class LVGLScaleWidget extends LVGLWidget {
    declare scaleMode: keyof typeof SCALE_MODES;
    declare minValue: number | string;
    declare maxValue: number | string;
    declare angleRange: number;
    /**
     * The angle at which a round scale begins. With the defaults of 135 and an angleRange of 270
     * it ends at 405, which is 45 degrees.
     */
    declare rotation: number | string;
    declare totalTickCount: number;
    /**
     * With 21 ticks and every fifth one major, ticks 0, 5, 10, 15 and 20 are major. On a range
     * from 0 to 100 these stand at 0, 25, 50, 75 and 100.
     */
    declare majorTickEvery: number;
    declare postDraw: boolean;
    declare drawTicksOnTop: boolean;
    declare showLabels: boolean;
    /** Separated by commas. */
    declare labelTexts: string;
    declare sections: LVGLScaleSection[];
    declare labelsTextFont?: string;

    /**
     * Chooses between the arc and the line looks, for the scale and for its sections.
     */
    get isRound(): boolean {
        return this.scaleMode.startsWith('ROUND');
    }

    override toLVGLCode(code: LVGLCode): void {
        // Below version 9 a bare object takes the scale's place, and no scale settings or sections
        // are written.
        if (!code.isV9) return code.createObject('lv_obj_create');
        const call = (name: string, ...args: Value[]) => code.callObjectFunction(`lv_scale_set_${name}`, ...args);
        code.createObject('lv_scale_create');
        call('mode', code.constant(`LV_SCALE_MODE_${this.scaleMode}`));
        const range = { getMin: 'lv_scale_get_range_min_value', getMax: 'lv_scale_get_range_max_value', set: 'lv_scale_set_range' };
        bindRange(code, this, 'Scale', { min: ['minValue', 'Min value'], max: ['maxValue', 'Max value'], ...range, isGuarded: true });
        // An unset angle leaves LVGL's own in force, while a 0 is written.
        if (isSet(this.angleRange)) call('angle_range', this.angleRange);
        if (isSet(this.rotation)) this.bindRotation(code);
        call('total_tick_count', this.totalTickCount);
        call('major_tick_every', this.majorTickEvery);
        if (this.postDraw) call('post_draw', code.constant('true'));
        if (this.drawTicksOnTop) call('draw_ticks_on_top', code.constant('true'));
        // Written for both states, unlike the two switches before it, because LVGL shows labels
        // unless told otherwise.
        call('label_show', code.constant(String(Boolean(this.showLabels))));
        // Empty entries are dropped but spaces are kept: 'A,,B' gives two texts, and 'A, B' gives
        // ' B' as the second.
        const texts = (this.labelTexts ?? '').split(',').filter(Boolean);
        // The closing 0 ends the list, because LVGL reads it up to a null pointer. 'Low,High'
        // makes an array of three entries. Without texts there is no call, and LVGL writes the
        // numbers.
        if (texts.length > 0) call('text_src', code.array('const char *', 'label_texts', [...texts.map(text => code.stringLiteral(text)), 0]));
        // Enters the queue before the loop below, so the scale's looks stand ahead of the styles
        // that its sections queue.
        code.postWidgetExecute(() => this.createLooks(code));
        for (const [index, section] of this.sections.entries()) section.create(code, this, index);
    }

    private bindRotation(code: LVGLCode): void {
        // Keeps the rotation written last. It starts at 0, which is also LVGL's own rotation.
        let last: Value = 0;
        const write = (value: Value) => {
            last = value;
            code.callObjectFunction('lv_scale_set_rotation', value);
        };
        // From 9.3.0 the getter named below is used. Before that, the value remembered in `last`
        // is what comparisons read.
        const read = code.isFrom('9.3.0') ? undefined : () => last;
        bindInteger(code, this, 'Scale', { property: 'rotation', label: 'Rotation', getter: 'lv_scale_get_rotation', read, write });
    }

    private createLooks(code: LVGLCode): void {
        // Only the table for the present shape is used, so a mainLineWidth stored on a round scale
        // has no effect but comes back when the scale is made straight.
        for (const { value, part, style } of looksOf(this, [...(this.isRound ? ARC : LINE), ...TICKS])) {
            const selector = code.constant(`LV_PART_${part}`);
            if (style.endsWith('color')) {
                const apply = (color: Value) => code.callObjectFunction(`lv_obj_set_style_${style}`, code.color(color), selector);
                // Colors go through buildColor instead of setStyle because they can depend on the
                // theme. Setting one first and changing it later need the same call, so `apply` is
                // passed twice.
                code.buildColor(this, String(value), () => code.objectAccessor, apply, apply);
            } else setStyle(code, style, value, (name, argument) => code.callObjectFunction(`lv_obj_set_style_${name}`, argument!, selector));
        }
    }

    static override classInfo: ClassInfo<LVGLScaleWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: VISUALISER,
        enabledInComponentPalette: isOfferedInLvgl('9.'),
        icon: 'material:speed',
        properties: [
            choiceProperty('scaleMode', Object.keys(SCALE_MODES)),
            ...integerProperty('minValue'),
            ...integerProperty('maxValue'),
            numberProperty('angleRange'),
            ...integerProperty('rotation'),
            numberProperty('totalTickCount'),
            numberProperty('majorTickEvery'),
            switchProperty('postDraw'),
            switchProperty('drawTicksOnTop'),
            switchProperty('showLabels'),
            { name: 'labelTexts', type: PropertyType.String, ...specific },
            listProperty('sections', LVGLScaleSection),
            ...([...shownFor(LINE, false), ...shownFor(ARC, true), ...TICKS.map(([name]) => lookProperty(name))] as (PropertyInfo & { name: 'labelsTextFont' })[])
        ],
        defaultValue: {
            ...{ left: 0, top: 0, width: 200, height: 200, clickableFlag: true, scaleMode: 'ROUND_INNER', minValue: 0, minValueType: 'literal' },
            ...{ maxValue: 100, maxValueType: 'literal', angleRange: 270, rotation: 135, rotationType: 'literal', totalTickCount: 21, majorTickEvery: 5 },
            ...{ postDraw: false, drawTicksOnTop: false, showLabels: true, labelTexts: '' }
        } as object,
        lvgl: { parts: ['MAIN', 'INDICATOR', 'ITEMS'], defaultFlags: STANDARD_FLAGS },
        // Expressions inside sections are not properties of the widget itself, so they are listed
        // here with the section's index. Projects without flow support have none to offer.
        getAdditionalFlowProperties: scale =>
            hasFlowSupport(scale) ? scale.sections.flatMap((section, index) => getExpressionsInside(section, `sections[${index}]`)) : [],
        // Moves the bounds to their present names just as the sections do, and existing values
        // win.
        beforeLoadHook: (_scale, json) => {
            json.minValue ??= json.minorRange;
            json.maxValue ??= json.majorRange;
            delete json.minorRange;
            delete json.majorRange;
        },
        check: (scale, messages) => {
            checkWidgetTypeLvglVersion(scale, messages, '9.');
            const labels = { angleRange: 'Angle range', rotation: 'Rotation', minValue: 'Min value', maxValue: 'Max value' };
            checkIntegers(scale, { ...labels, totalTickCount: 'Total tick count', majorTickEvery: 'Major tick every' }, messages);
            // Looks at the major ticks separately, after the plain check that the numbers are
            // integers.
            checkMajorTicks(scale, 'majorTickEvery', 'Major tick every', messages);
        }
    });
}
registerClass('LVGLScaleWidget', LVGLScaleWidget);
