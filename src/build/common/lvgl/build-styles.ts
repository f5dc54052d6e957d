/*
 * Writes style properties as C calls, for a widget's local styles, for a style made for one part,
 * and for the project's named styles. Each path first passes its properties through `known`, then
 * splits them: colours go to `build.buildColors` with two setters, one for the place of creation
 * and one for code elsewhere, while other values go to `writeValue`, which turns them into C text
 * and hands that to the caller's setter. A value that yields no text produces no call.
 */
import { extractAnimProperties } from '../../../lvgl-widgets/common/styles/apply-styles.ts';
import { isLvglStylePropertySupported, lvglPropertiesMap, text_font_property_info } from '../../../lvgl-widgets/common/styles/catalog.ts';
import { entriesOf, type StyleMap } from '../../../lvgl-widgets/common/styles/lvgl-styles-definition.ts';
import type { LVGLStyle } from '../../../lvgl-widgets/common/styles/lvgl-style.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import { getLvglStylePropName } from '../../../lvgl/common/versions/lvgl-versions.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { LVGLBuild } from './lvgl-build.ts';

/** "LV_PART_MAIN | LV_STATE_CHECKED | LV_STATE_PRESSED" */
export function getSelector(part: string, state: string): string {
    // `custom1` gives `LV_PART_CUSTOM_FIRST` and `custom3` gives `LV_PART_CUSTOM_FIRST + 2`. No
    // parentheses are needed, as `+` binds tighter than `|` in C.
    const [, own] = /^custom(\d+)$/i.exec(part) ?? [];
    const partName = own ? `LV_PART_CUSTOM_FIRST${own === '1' ? '' : ` + ${Number(own) - 1}`}` : `LV_PART_${part}`;
    // A blank state becomes `0`, which adds no bits to the selector.
    const states = state.trim() ? state.split('|').map(name => `LV_STATE_${name.trim()}`) : ['0'];
    return [partName, ...states].join(' | ');
}

/** A value that isn't a colour, in C; nothing for what isn't there. */
function writeValue(build: LVGLBuild, owner: QelObject, propertyName: string, value: unknown, set: (text: string) => void): void {
    // The name must be in the map, which holds because callers take their names from `known`.
    const info = lvglPropertiesMap.get(propertyName)!;
    const { type, lvglStyleProp } = info;
    const setKnown = (text: string | undefined) => text !== undefined && set(text);
    // The font is recognised by its entry and not by its type, so this test has to come before
    // those on `type`.
    if (info === text_font_property_info) return void setKnown(build.getFontAccessor(owner, String(value)));
    if (type === PropertyType.ObjectReference) return void setKnown(build.getImageAccessor(owner, String(value)));
    if (type === PropertyType.Boolean) return set(String(Boolean(value)));
    if (type === PropertyType.NumberArrayAsString)
        return build.block('{', () => {
            // LVGL keeps the pointer and doesn't copy the array, so it has to be `static` to
            // outlive the function. The surrounding block lets several arrays named `dsc` stand in
            // one function, and `set` must run inside it to see the name.
            build.line(`static ${build.code.isV9 ? 'int32_t' : 'lv_coord_t'} dsc[] = { ${lvglStyleProp.valueBuild?.(value, owner) ?? ''} };`);
            set('dsc');
        });
    // Past this line only string properties remain, and their text is read as animation settings.
    if (type !== PropertyType.String) return set(lvglStyleProp.valueBuild?.(value, owner) ?? String(value));
    const { setDelay, setRepeatDelay, setRepeatCount, delay, repeatDelay, repeatCount } = extractAnimProperties(String(value ?? ''));
    // Only settings present in the text are passed on. With a delay and a repeat count but no
    // repeat delay, the list holds `delay` and `repeat_count`; with none of the three, no
    // animation is created and nothing is set.
    const settings: [string, number][] = [
        ...(setDelay ? [['delay', delay] as [string, number]] : []),
        ...(setRepeatDelay ? [['repeat_delay', repeatDelay] as [string, number]] : []),
        ...(setRepeatCount ? [['repeat_count', repeatCount] as [string, number]] : [])
    ];
    if (settings.length > 0) set(build.createAnimation(settings));
}

/** What the project's LVGL has: widgets that come from another project may say more. */
const known = (owner: QelObject, definition: StyleMap | undefined) =>
    [...entriesOf(definition)].filter(({ propertyName }) => {
        const info = lvglPropertiesMap.get(propertyName);
        return info && isLvglStylePropertySupported(owner, info);
    });
/**
 * Safe from a missing entry only for names that `known` has let through.
 */
const isColor = (propertyName: string) => lvglPropertiesMap.get(propertyName)!.type === PropertyType.ThemedColor;

/** What the widget itself sets, over its named style. */
export function writeLocalStyles(build: LVGLBuild, widget: LVGLWidget): void {
    for (const { part, state, propertyName, value } of known(widget, widget.localStyles.definition)) {
        const name = getLvglStylePropName(widget, propertyName);
        const set = (object: string, text: string) => `lv_obj_set_style_${name}(${object}, ${text}, ${getSelector(part, state)});`;
        if (!isColor(propertyName)) {
            writeValue(build, widget, propertyName, value, text => build.line(set('obj', text)));
            continue;
        }
        // The first setter writes to the local `obj` while the widget is being created. The second
        // gets an expression for the object, since that local isn't in scope elsewhere.
        build.buildColors(
            widget,
            [String(value)],
            () => build.getLvglObjectAccessor(widget),
            ([color]) => build.line(set('obj', color!)),
            ([color], object) => build.line(set(object, color!))
        );
    }
}

/** An object in a grid takes one cell unless it says more. Before 9.4.0 it isn't placed until it says so. */
export function writeCellSpans(build: LVGLBuild, widget: LVGLWidget): void {
    if (build.code.isFrom('9.4.0') || widget.parentWidget?.getMainStyle('layout') !== 'GRID') return;
    // Only a span with no main style value gets 1, because this local setting would otherwise
    // replace it. With a column span of 2 and no row span, the only line written is
    // `lv_obj_set_style_grid_cell_row_span(obj, 1, LV_PART_MAIN | LV_STATE_DEFAULT);`.
    for (const name of ['grid_cell_column_span', 'grid_cell_row_span'])
        if (widget.getMainStyle(name) === undefined) build.line(`lv_obj_set_style_${name}(obj, 1, ${getSelector('MAIN', 'DEFAULT')});`);
}

/** The parts and states for which the style or one around it sets something. */
export const getStylePlaces = ({ fullDefinition }: LVGLStyle): { part: string; state: string }[] =>
    Object.entries(fullDefinition ?? {}).flatMap(([part, states]) => Object.keys(states).map(state => ({ part, state })));

/** What a widget's part has in a style of its own. */
export function writeStyleValues(build: LVGLBuild, owner: QelObject, style: string, values: { readonly [property: string]: unknown }): void {
    // `MAIN` and `DEFAULT` are just a wrapper that gives `known` the shape it expects. They don't
    // reach the C text, since `lv_style_set_` calls take no selector.
    for (const { propertyName, value } of known(owner, { MAIN: { DEFAULT: values } })) {
        const set = (text: string) => build.line(`lv_style_set_${getLvglStylePropName(owner, propertyName)}(${style}, ${text});`);
        // Both setters write to the same `style` expression, so it has to be valid in the creating
        // code and wherever colours are set later.
        if (isColor(propertyName)) build.buildColors(owner, [String(value)], () => undefined, ([color]) => set(color!), ([color]) => set(color!));
        else writeValue(build, owner, propertyName, value, set);
    }
}

/**
 * Writes what the style itself defines for one part and state, leaving out what it gets from the
 * styles around it. The creating code must have a pointer named `style` in scope.
 */
export function writeOwnStyle(build: LVGLBuild, style: LVGLStyle, part: string, state: string): void {
    const own = style.definition.definition?.[part]?.[state];
    for (const { propertyName, value } of known(style, own && { [part]: { [state]: own } })) {
        const name = getLvglStylePropName(style, propertyName);
        const set = (target: string, text: string) => `lv_style_set_${name}(${target}, ${text});`;
        if (!isColor(propertyName)) {
            writeValue(build, style, propertyName, value, text => build.line(set('style', text)));
            continue;
        }
        build.buildColors(
            style,
            [String(value)],
            () => undefined,
            ([color]) => build.line(set('style', color!)),
            ([color]) => {
                // A colour set later has to reach the styles that took it over too, as each is a
                // separate C object with its own value. They are fetched through their getter
                // functions because the local `style` isn't in scope there.
                for (const each of [style, ...findFollowers(style, part, state, propertyName)]) build.line(set(`${build.names.getGetStyle(each, part, state)}()`, color!));
            }
        );
    }
}

/** The styles inside that take the value over. */
function findFollowers({ childStyles }: LVGLStyle, part: string, state: string, propertyName: string): LVGLStyle[] {
    // A child that defines the property itself is dropped along with everything inside it. If A
    // holds B and D, B holds C, and only D sets the property again, a change in A reaches B and C
    // but neither D nor the styles in D.
    const followers = childStyles.filter(({ definition: { definition } }) => definition?.[part]?.[state]?.[propertyName] === undefined);
    return followers.flatMap(style => [style, ...findFollowers(style, part, state, propertyName)]);
}
