/*
 * Turns a meter with its scales and indicators into LVGL calls and describes those objects to the
 * editor. Generation runs top down: the meter creates the object, each scale adds itself and sets
 * its ticks and range, then hands its handle to its indicators, which add themselves and bind
 * their values. A path such as "scales[0].indicators[1]" grows along the way and names each
 * expression. The same paths are built again when the meter lists its expressions, so both sides
 * must spell them alike. Classes register under string names, which lets the indicator base find
 * subclasses declared after it.
 */
import { ColorFormat } from '../../../assets/common/colors/color-format.ts';
import { showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import type { Message } from '../../../project/common/model/message.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeClassInfo, makeDerivedClassInfo, type PropertyInfo } from '../../../project/common/model/class-info.ts';
import { findClass, registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject, type QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { hasFlowSupport, hasNotFlowSupport } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import type { LVGLCode, Value } from '../code/lvgl-code.ts';
import { getExpressionsInside, isExpression } from '../properties/lvgl-expression-property.ts';
import { getCodeIdentifier, nameInCodeProperties } from '../properties/name-in-code.ts';
import { changeInTick, integerProperty, listProperty, numberProperty } from './bound-values.ts';
import { checkMajorTicks, checkTurnedImage, checkWidgetTypeLvglVersion, isOfferedInLvgl } from './check-lvgl-widget.ts';
import { oldScrolling, STANDARD_FLAGS } from './flag-lists.ts';
import { LVGLWidget } from './lvgl-widget.ts';

/**
 * The generic keeps the name as a literal type instead of widening it to string.
 */
const colorProperty = <Name extends string>(name: Name) => ({ name, type: PropertyType.ThemedColor });
/**
 * String() makes a missing colour reach the validator as the text "undefined", so the check
 * doesn't have to handle undefined itself.
 */
const colorOf = (object: QelObject, name: string) => String((object as unknown as Record<string, unknown>)[name]);

/**
 * Adds one message for each named property whose colour is invalid, in the order of the names. The
 * project goes along because a colour is judged in the context of its project.
 */
function checkColors(object: QelObject, messages: Message[], ...names: string[]): void {
    for (const name of names) if (!ColorFormat.isValid(colorOf(object, name), getProject(object))) messages.push(propertyMessage(object, name, 'invalid color'));
}

/** Something that shows a value on a scale. */
export abstract class LVGLMeterIndicator extends QelObject {
    /**
     * `declare` emits no field, so the subclass doesn't reset a value that is already on the
     * object. The identifier may be absent; generated variables then use the name "indicator".
     */
    declare identifier?: string;
    declare type: string;

    get codeIdentifier(): string {
        return getCodeIdentifier(this);
    }

    /** `path` names the indicator among the expressions of the meter: "scales[0].indicators[1]". */
    abstract toLVGLCode(code: LVGLCode, scale: Value, path: string): void;

    /** Sets a value, and lets it follow if it is an expression. */
    protected bind(code: LVGLCode, indicator: Value, path: string, name: 'value' | 'startValue' | 'endValue'): void {
        // The first text goes into the C function names, the second into the error message.
        // 'endValue' gives "end_" and so lv_meter_set_indicator_end_value, while 'value' gives an
        // empty part and so lv_meter_set_indicator_value.
        const [part, label] = { value: ['', 'Value'], startValue: ['start_', 'Start value'], endValue: ['end_', 'End value'] }[name] as [string, string];
        const value = (this as unknown as Record<string, Value>)[name]!;
        const set = (next: Value) => code.callObjectFunction(`lv_meter_set_indicator_${part}value`, indicator, next);
        // A literal is written once, when the indicator is made, and needs no work in the tick.
        // Number() also accepts a literal kept as text: "30" becomes 30.
        if (!isExpression(this, name)) return void set(Number(value));
        // The key must equal the path that getExpressions reports for the same property, for
        // example "scales[0].indicators[1].value".
        code.addToTick(`${path}.${name}`, () => {
            const next = code.evalIntegerProperty('int32_t', 'new_val', value, `Failed to evaluate ${label} in Meter widget`);
            // The setter runs only when the new value differs from the one the indicator holds, so
            // an unchanged expression costs no redraw. There is no getter for a plain 'value'; the
            // start value is compared instead, which works because LVGL writes a single value to
            // both start and end.
            code.ifNotEqual(next, code.callFreeFunctionInline(`lvglGetIndicator_${part || 'start_'}value`, indicator), () =>
                changeInTick(code, () => set(next)));
        });
    }

    /**
     * Shared by the four kinds of indicator, whose own class info is derived from this one. `type`
     * is stored with the object but hidden in the property grid, since it decides the class and is
     * chosen when the indicator is added.
     */
    static override classInfo: ClassInfo<LVGLMeterIndicator> = makeClassInfo({
        properties: [
            ...nameInCodeProperties,
            { name: 'type', type: PropertyType.Enum, enumItems: ['NEEDLE_IMG', 'NEEDLE_LINE', 'SCALE_LINES', 'ARC'].map(id => ({ id })), enumDisallowUndefined: true, hideInPropertyGrid: true }
        ],
        // Looks the class up by name at call time, because the subclasses extend this class and
        // don't exist yet while this initializer runs. An unknown or missing type falls back to
        // the arc.
        getClass: (_store, json) => findClass(INDICATOR_CLASSES[json.type as string] ?? 'LVGLMeterIndicatorArc'),
        // Asks for the kind of indicator, then builds one from that class's defaults. The labels
        // come from calling listLabel with an empty object, so an indicator's listLabel must not
        // depend on the item's properties.
        newItem: async list => {
            const enumItems = Object.entries(INDICATOR_CLASSES).map(([id, name]) => ({ id, label: findClass(name)!.classInfo.listLabel!({}, false) }));
            const { values } = await showGenericDialog(getProjectStore(list), {
                dialogDefinition: { title: 'New Indicator', fields: [{ name: 'type', displayName: 'Indicator type', type: 'enum', enumItems }] },
                values: { type: enumItems[0]!.id },
                modal: true,
                backdrop: 'static'
            });
            // The chosen type is written after the defaults and goes in with the base class, since
            // getClass reads json.type to pick the subclass.
            const type = String(values.type);
            const { defaultValue } = findClass(INDICATOR_CLASSES[type]!)!.classInfo;
            return createObject(getProjectStore(list), { ...defaultValue, type }, LVGLMeterIndicator as unknown as QelObjectClass);
        }
    });
}

/**
 * Links the stored type to the registered class name. A new kind needs an entry here, the same id
 * in the enumItems of `type`, and a registerClass call under the same name. The order here is the
 * order in the dialog, and the first entry is preselected.
 */
const INDICATOR_CLASSES: { [type: string]: string } = {
    NEEDLE_IMG: 'LVGLMeterIndicatorNeedleImg',
    NEEDLE_LINE: 'LVGLMeterIndicatorNeedleLine',
    SCALE_LINES: 'LVGLMeterIndicatorScaleLines',
    ARC: 'LVGLMeterIndicatorArc'
};

/**
 * Starting values for an indicator with one value. This and `span` are read by static initializers
 * below, so they must stay above the classes that spread them.
 */
const single = { value: 30, valueType: 'literal' };
/**
 * Starting values for an indicator that covers a range, here 0 to 30 on the scale.
 */
const span = { startValue: 0, startValueType: 'literal', endValue: 30, endValueType: 'literal' };

class LVGLMeterIndicatorNeedleImg extends LVGLMeterIndicator {
    declare image?: string;
    declare pivotX: number;
    declare pivotY: number;
    declare value: number | string;

    /**
     * An image needle has no colour to follow, so it is added and assigned to its variable in one
     * call instead of going through a colour builder like the other kinds.
     */
    override toLVGLCode(code: LVGLCode, scale: Value, path: string): void {
        const name = this.identifier || 'indicator';
        // These become the last arguments of lv_meter_add_needle_img: the image source, then the
        // pivot the image turns around, measured from its top left corner.
        const look = [code.image(this.image), this.pivotX, this.pivotY];
        const indicator = code.callObjectFunctionWithAssignmentToStateVar(this.objID, 'lv_meter_indicator_t *', name, 'lv_meter_add_needle_img', scale, ...look);
        this.bind(code, indicator, path, 'value');
    }

    static override classInfo: ClassInfo<LVGLMeterIndicatorNeedleImg> = makeDerivedClassInfo(LVGLMeterIndicator.classInfo, {
        properties: [
            { name: 'image', type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'bitmaps' },
            numberProperty('pivotX'),
            numberProperty('pivotY'),
            ...integerProperty('value')
        ],
        defaultValue: { type: 'NEEDLE_IMG', pivotX: 0, pivotY: 0, ...single },
        listLabel: () => 'Needle image',
        check: (indicator, messages) => {
            checkObjectReference(indicator, 'image', messages);
            checkTurnedImage(indicator, 'image', messages);
        }
    });
}
registerClass('LVGLMeterIndicatorNeedleImg', LVGLMeterIndicatorNeedleImg);

class LVGLMeterIndicatorNeedleLine extends LVGLMeterIndicator {
    declare width: number;
    declare color: string;
    declare radiusModifier: number;
    declare value: number | string;

    /**
     * Creation and colour updates are left to addLine; only the binding differs from the arc, as a
     * needle points at one value.
     */
    override toLVGLCode(code: LVGLCode, scale: Value, path: string): void {
        addLine(code, this, scale, 'lv_meter_add_needle_line', 'lvglMeterIndicatorNeedleLineSetColor', indicator => this.bind(code, indicator, path, 'value'));
    }

    /**
     * LVGL adds radiusModifier to the radius of the scale, so the default of -28 ends the needle
     * 28 pixels short of it. A positive number would reach beyond the scale.
     */
    static override classInfo: ClassInfo<LVGLMeterIndicatorNeedleLine> = makeDerivedClassInfo(LVGLMeterIndicator.classInfo, {
        properties: [numberProperty('width'), colorProperty('color'), numberProperty('radiusModifier'), ...integerProperty('value')],
        defaultValue: { type: 'NEEDLE_LINE', width: 3, color: '#0000FF', radiusModifier: -28, ...single },
        listLabel: () => 'Needle line',
        check: (indicator, messages) => checkColors(indicator, messages, 'color')
    });
}
registerClass('LVGLMeterIndicatorNeedleLine', LVGLMeterIndicatorNeedleLine);

/**
 * Recolours the ticks of the scale that lie between two values, blending from one colour to the
 * other, and draws no shape of its own.
 */
class LVGLMeterIndicatorScaleLines extends LVGLMeterIndicator {
    declare colorStart: string;
    declare colorEnd: string;
    declare local: boolean;
    declare widthModifier: number;
    declare startValue: number | string;
    declare endValue: number | string;

    override toLVGLCode(code: LVGLCode, scale: Value, path: string): void {
        // Made before the colour builder runs because all three callbacks below work with the same
        // handle.
        const kept = keepIndicator(code, this);
        code.buildColor2<Value>(
            this,
            this.colorStart,
            this.colorEnd,
            () => kept ?? 0,
            (start, end) => {
                // With true the colours blend between the start and end value of the indicator;
                // with false they blend over the whole range of the scale, and the indicator shows
                // its slice. On a 0 to 100 scale with values 0 to 30, false reaches only about a
                // third of the way to the end colour.
                const isLocal = code.constant(String(Boolean(this.local)));
                const made = code.callObjectFunctionInline('lv_meter_add_scale_lines', scale, code.color(start), code.color(end), isLocal, this.widthModifier);
                // The handle is stored before the values are bound, because an expression's tick
                // code needs it long after creation. If there is no variable, the result of the
                // call itself is used.
                code.assingToStateVar(kept, made);
                const indicator = kept ?? made;
                this.bind(code, indicator, path, 'startValue');
                this.bind(code, indicator, path, 'endValue');
            },
            (start, end, indicator) => {
                // Either colour may be undefined, meaning that it has nothing to update, so each
                // is set on its own.
                if (start !== undefined) code.callFreeFunction('lvglMeterIndicatorScaleLinesSetColorStart', indicator, start);
                if (end !== undefined) code.callFreeFunction('lvglMeterIndicatorScaleLinesSetColorEnd', indicator, end);
            }
        );
    }

    static override classInfo: ClassInfo<LVGLMeterIndicatorScaleLines> = makeDerivedClassInfo(LVGLMeterIndicator.classInfo, {
        properties: [
            colorProperty('colorStart'),
            colorProperty('colorEnd'),
            { name: 'local', type: PropertyType.Boolean, checkboxStyleSwitch: true },
            numberProperty('widthModifier'),
            ...integerProperty('startValue'),
            ...integerProperty('endValue')
        ],
        defaultValue: { type: 'SCALE_LINES', colorStart: '#000000', colorEnd: '#a0a0a0', local: false, widthModifier: 0, ...span },
        listLabel: () => 'Scale lines',
        check: (indicator, messages) => checkColors(indicator, messages, 'colorStart', 'colorEnd')
    });
}
registerClass('LVGLMeterIndicatorScaleLines', LVGLMeterIndicatorScaleLines);

class LVGLMeterIndicatorArc extends LVGLMeterIndicator {
    declare width: number;
    declare color: string;
    declare radiusModifier: number;
    declare startValue: number | string;
    declare endValue: number | string;

    /**
     * An arc has two ends, each of which can be a literal or an expression independently of the
     * other.
     */
    override toLVGLCode(code: LVGLCode, scale: Value, path: string): void {
        addLine(code, this, scale, 'lv_meter_add_arc', 'lvglMeterIndicatorArcSetColor', indicator => {
            this.bind(code, indicator, path, 'startValue');
            this.bind(code, indicator, path, 'endValue');
        });
    }

    /**
     * The default radiusModifier of 0 puts the arc at the radius of the scale itself, and it
     * covers 0 to 30 with a width of 2.
     */
    static override classInfo: ClassInfo<LVGLMeterIndicatorArc> = makeDerivedClassInfo(LVGLMeterIndicator.classInfo, {
        properties: [numberProperty('width'), colorProperty('color'), numberProperty('radiusModifier'), ...integerProperty('startValue'), ...integerProperty('endValue')],
        defaultValue: { type: 'ARC', width: 2, color: '#000000', radiusModifier: 0, ...span },
        listLabel: () => 'Arc',
        check: (indicator, messages) => checkColors(indicator, messages, 'color')
    });
}
registerClass('LVGLMeterIndicatorArc', LVGLMeterIndicatorArc);

/** C has a variable for it. */
const keepIndicator = (code: LVGLCode, { objID, identifier }: LVGLMeterIndicator) => code.genStateVar(objID, 'lv_meter_indicator_t *', identifier || 'indicator');

/** A needle and an arc are made in the same way. */
function addLine(
    code: LVGLCode,
    object: LVGLMeterIndicatorNeedleLine | LVGLMeterIndicatorArc,
    scale: Value,
    add: string,
    setColor: string,
    bind: (indicator: Value) => void
): void {
    // The variable has to exist before buildColor, since the getter for later colour updates and
    // the creating callback both refer to it.
    const kept = keepIndicator(code, object);
    code.buildColor<Value>(
        object,
        object.color,
        () => kept ?? 0,
        color => {
            // Needle and arc functions in LVGL take the same arguments in the same order: scale,
            // width, colour, radius modifier. That is what allows `add` to be just a function
            // name.
            const made = code.callObjectFunctionInline(add, scale, object.width, code.color(color), object.radiusModifier);
            code.assingToStateVar(kept, made);
            // Binding happens inside the creating callback, after the assignment, so setters and
            // tick code refer to an indicator that exists.
            bind(kept ?? made);
        },
        (color, indicator) => void code.callFreeFunction(setColor, indicator, color)
    );
}

/**
 * With 41 ticks there are 40 gaps, and every 8th tick is major: ticks 0, 8, 16, 24, 32 and 40,
 * standing for 0, 20, 40, 60, 80 and 100. The scale starts at 120 degrees and runs 300 clockwise
 * to 420, which is 60, leaving a gap of 60 degrees centred at the bottom.
 */
const SCALE = {
    ...{ scaleMin: 0, scaleMax: 100, scaleAngleRange: 300, scaleRotation: 120 },
    ...{ minorTickCount: 41, minorTickLineWidth: 1, minorTickLength: 5, minorTickColor: '#a0a0a0' },
    ...{ nthMajor: 8, majorTickWidth: 3, majorTickLength: 10, majorTickColor: '#000000', labelGap: 10 }
};

/**
 * Owns its indicators and gives them the handle they are attached to, so the scale must be emitted
 * before them.
 */
export class LVGLMeterScale extends QelObject {
    declare identifier?: string;
    declare scaleMin: number;
    declare scaleMax: number;
    declare scaleAngleRange: number;
    declare scaleRotation: number;
    declare minorTickCount: number;
    declare minorTickLineWidth: number;
    declare minorTickLength: number;
    declare minorTickColor: string;
    declare nthMajor: number;
    declare majorTickWidth: number;
    declare majorTickLength: number;
    declare majorTickColor: string;
    /** An expression for the text at each major tick. */
    declare label?: string;
    declare labelGap: number;
    declare indicators: LVGLMeterIndicator[];

    get codeIdentifier(): string {
        return getCodeIdentifier(this);
    }

    /**
     * The order matters: make the scale, set ticks and range, then add indicators to it, and last
     * hook up the labels. `path` is the scale's own, such as "scales[0]".
     */
    toLVGLCode(code: LVGLCode, path: string): void {
        const kept = code.genStateVar(this.objID, 'lv_meter_scale_t *', this.identifier || 'scale');
        const made = code.callObjectFunctionInline('lv_meter_add_scale');
        code.assingToStateVar(kept, made);
        // Every later call needs the handle, from the variable where there is one and otherwise
        // from the creating call.
        const scale = kept ?? made;
        code.buildColor2<Value>(
            this,
            this.minorTickColor,
            this.majorTickColor,
            () => scale,
            (minor, major) => {
                // LVGL spreads the ticks over count - 1 gaps, so at least two are needed. A count
                // of 0 or 1 is emitted as 2, and 41 stays 41.
                const count = Math.max(this.minorTickCount, 2);
                code.callObjectFunction('lv_meter_set_scale_ticks', scale, count, this.minorTickLineWidth, this.minorTickLength, code.color(minor));
                // labelGap belongs to the major ticks because only these carry a text.
                const look = [this.majorTickWidth, this.majorTickLength, code.color(major), this.labelGap];
                code.callObjectFunction('lv_meter_set_scale_major_ticks', scale, this.nthMajor, ...look);
            },
            (minor, major, object) => {
                // Called for colour updates with the scale as `object`; a colour that is undefined
                // is left as it is.
                if (minor !== undefined) code.callFreeFunction('lvglMeterScaleSetMinorTickColor', object, minor);
                if (major !== undefined) code.callFreeFunction('lvglMeterScaleSetMajorTickColor', object, major);
            }
        );
        // The arguments are minimum, maximum, angle range and rotation, in that order. Indicator
        // values are read against this range.
        code.callObjectFunction('lv_meter_set_scale_range', scale, this.scaleMin, this.scaleMax, this.scaleAngleRange, this.scaleRotation);
        // The index becomes part of the path, so the position in the list identifies an
        // indicator's expressions, not its identifier.
        for (const [index, indicator] of this.indicators.entries()) indicator.toLVGLCode(code, scale, `${path}.indicators[${index}]`);
        // An expression can only be evaluated with flow support. Without it, or with an empty
        // label, LVGL prints the plain numbers.
        if (code.hasFlowSupport && this.label) this.labelTicks(code, path);
    }

    /**
     * Two routes lead to the same result. A build is only told the path of the label; the page
     * runtime needs the numeric indexes of the component and property and installs the event
     * handler itself.
     */
    private labelTicks(code: LVGLCode, path: string): void {
        if (code.lvglBuild) return code.lvglBuild.labelMeterTicks(`${path}.label`);
        const numbers = code.pageRuntime?.findComponent(code.pageRuntime.toLVGLCode.widget);
        // Found only if getExpressions reported the same path. Index 0 is valid, hence the
        // comparison with undefined instead of a test for truth.
        const property = numbers?.propertyIndexes[`${path}.label`];
        if (!numbers || property === undefined) return;
        // LVGL sends this event before it draws each part, which is the moment at which the text
        // of a tick can still be replaced.
        code.addEventHandler('DRAW_PART_BEGIN', event =>
            code.callFreeFunction('onMeterTickLabelEventCallback', event, code.flowState, numbers.componentIndex, property));
    }

    /**
     * The default scale copies the needle line's defaults while this class is being initialized,
     * so LVGLMeterIndicatorNeedleLine must be declared above it.
     */
    static override classInfo: ClassInfo<LVGLMeterScale> = makeClassInfo({
        properties: [
            ...nameInCodeProperties,
            ...(['scaleMin', 'scaleMax', 'scaleAngleRange', 'scaleRotation', 'minorTickCount', 'minorTickLineWidth', 'minorTickLength'] as const).map(name => numberProperty(name)),
            colorProperty('minorTickColor'),
            numberProperty('nthMajor', 'Major tick distance'),
            numberProperty('majorTickWidth', 'Major tick line width'),
            numberProperty('majorTickLength'),
            colorProperty('majorTickColor'),
            makeExpressionProperty({ name: 'label', displayName: 'Major tick label', isOptional: true, disabled: hasNotFlowSupport }, 'string'),
            numberProperty('labelGap', 'Major Tick label gap'),
            listProperty('indicators', LVGLMeterIndicator as unknown as QelObjectClass)
        ],
        defaultValue: { ...SCALE, indicators: [LVGLMeterIndicatorNeedleLine.classInfo.defaultValue!] },
        listLabel: () => 'Scale',
        check: (scale, messages) => {
            checkColors(scale, messages, 'minorTickColor', 'majorTickColor');
            checkMajorTicks(scale, 'nthMajor', 'Major tick distance', messages);
        }
    });
}
registerClass('LVGLMeterScale', LVGLMeterScale);

/** A dial with scales, needles and arcs. Version 9 has the scale in its place. */
export class LVGLMeterWidget extends LVGLWidget {
    declare scales: LVGLMeterScale[];

    /**
     * For version 9 a plain object takes the meter's place and the scales are skipped, since the
     * lv_meter functions don't exist there.
     */
    override toLVGLCode(code: LVGLCode): void {
        if (code.isV9) return code.createObject('lv_obj_create');
        code.createObject('lv_meter_create');
        for (const [index, scale] of this.scales.entries()) scale.toLVGLCode(code, `scales[${index}]`);
    }

    /**
     * The meter is offered in the palette only for version 8, and the check covers projects that
     * already contain one. The default scale is read from LVGLMeterScale during initialization, so
     * that class has to come first.
     */
    static override classInfo: ClassInfo<LVGLMeterWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Visualiser',
        enabledInComponentPalette: isOfferedInLvgl('8.'),
        icon: 'material:speed',
        properties: [listProperty('scales', LVGLMeterScale)],
        defaultValue: { left: 0, top: 0, width: 180, height: 180, clickableFlag: true, scales: [LVGLMeterScale.classInfo.defaultValue!] },
        lvgl: { parts: ['MAIN', 'TICKS', 'INDICATOR', 'ITEMS'], defaultFlags: STANDARD_FLAGS, ...oldScrolling },
        getAdditionalFlowProperties: getExpressions,
        check: (meter, messages) => checkWidgetTypeLvglVersion(meter, messages, '8.')
    });
}
registerClass('LVGLMeterWidget', LVGLMeterWidget);

/** The expressions inside, by their paths. */
function getExpressions(meter: LVGLMeterWidget): PropertyInfo[] {
    // Walks scales and indicators in the same order and with the same indexes as toLVGLCode. For
    // each scale the label comes first, then the expressions of its indicators.
    return meter.scales.flatMap((scale, index) => {
        const path = `scales[${index}]`;
        // Found by name because the copy below needs the label's type and settings; only its name
        // and `disabled` change.
        const label = LVGLMeterScale.classInfo.properties.find(({ name }) => name === 'label')!;
        // Flow support has been tested already, so `disabled` is fixed to false. The name becomes
        // the full path, for example "scales[0].label", which is what labelTicks looks up.
        const labels: PropertyInfo[] = hasFlowSupport(meter) && scale.label ? [{ ...label, name: `${path}.label`, disabled: () => false }] : [];
        return [...labels, ...scale.indicators.flatMap((indicator, position) => getExpressionsInside(indicator, `${path}.indicators[${position}]`))];
    });
}
