/*
 * Carries style values from a definition into the engine. `applyLocalStyles`, `createEngineStyles`
 * and `createOwnStyle` look each property up in the catalog and pass it to `setValue`, which
 * converts the value by its type and hands it to a `Target`; that decides whether it lands on an
 * object or in a style. `colorEngineStyles` works later on the map that `createEngineStyles` has
 * returned and touches nothing but colours. Animations and own styles are put on
 * `runtime.pointers`, the list of memory to free.
 */
import { getLvglStylePropCode } from '../../../lvgl/common/versions/lvgl-versions.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { findBitmap, findFont } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { LvglModule } from '../../../lvgl/common/module/lvgl-module.ts';
import type { LVGLPageRuntime } from '../pages/lvgl-page-runtime.ts';
import { BUILT_IN_FONTS, lvglPropertiesMap, type StylePropertyInfo, text_font_property_info } from './catalog.ts';
import { entriesOf, type StyleMap } from './lvgl-styles-definition.ts';
import { getSelectorCode } from './selectors.ts';

/** Sets values in an engine: in a style, or on an object for a part and a state. The names are those of the engine's functions. */
interface Target {
    setColor(property: number, color: number): void;
    setNumber(property: number, value: number): void;
    setAddress(property: number, address: number): void;
    setBuiltInFont(property: number, index: number): void;
}

/**
 * Finds the number of a colour and hands it to `apply`. It is an argument of `setValue` because
 * the runtime has separate methods for colours in a named style and for the others.
 */
type FollowColor = (color: string, apply: (color: number) => void) => void;

/** What an animation differs in: "delay=300, repeat_count=2". */
export function extractAnimProperties(text: string) {
    // "delay=300, repeat_count=2" is read as { delay: 300, repeat_count: 2 }, with the space
    // before the second key trimmed. The answer then has `setDelay` and `setRepeatCount` true,
    // `setRepeatDelay` false and `repeatDelay` 0. If a key comes twice, the last valid number
    // counts.
    const read: { [key: string]: number } = {};
    for (const piece of text.split(',')) {
        const [key = '', value = ''] = piece.split('=');
        const number = Number(value.trim());
        // The test for an empty value is needed because `Number('')` is 0: "delay=" would
        // otherwise count as a delay of 0. "delay=1.5" and "delay=x" are no integers and are left
        // out.
        if (value && Number.isInteger(number)) read[key.trim()] = number;
    }
    const { delay, repeat_delay: repeatDelay, repeat_count: repeatCount } = read;
    // The flags keep a 0 that was typed apart from a 0 that only fills a gap.
    return {
        ...{ setDelay: delay !== undefined, setRepeatDelay: repeatDelay !== undefined, setRepeatCount: repeatCount !== undefined },
        ...{ delay: delay ?? 0, repeatDelay: repeatDelay ?? 0, repeatCount: repeatCount ?? 0 }
    };
}

/** Sets one value. What the engine can't take, or what isn't there, is left out: the checks tell. */
function setValue(runtime: LVGLPageRuntime, owner: QelObject, info: StylePropertyInfo, value: unknown, target: Target, follow: FollowColor): void {
    const { lvglStyleProp, type } = info;
    // The code depends on the owner's project; where there is none, the value is skipped before
    // any memory is allocated.
    const property = getLvglStylePropCode(owner, lvglStyleProp.code);
    if (property === undefined) return;
    const project = getProject(owner);
    // An address of 0 isn't passed on, so the property stays as it was.
    const setAddress = (address: number) => address && target.setAddress(property, address);
    if (info === text_font_property_info) {
        // A built-in font goes before a font of the project with the same name, and is set by its
        // index in the list rather than by an address.
        const index = BUILT_IN_FONTS.indexOf(String(value));
        const font = index < 0 ? findFont(project, String(value)) : undefined;
        if (index >= 0) target.setBuiltInFont(property, index);
        else if (font) setAddress(runtime.getFontPtr(font));
        return;
    }
    switch (type) {
        case PropertyType.ThemedColor:
            return follow(String(value), color => target.setColor(property, color));
        case PropertyType.Number:
        case PropertyType.Enum:
            // `??` keeps a converted 0. Only when there is no converter, or it answers nothing, is
            // the value itself read as a number.
            return target.setNumber(property, (lvglStyleProp.valueToNum?.(value, owner) as number | undefined) ?? Number(value));
        case PropertyType.Boolean:
            return target.setNumber(property, value ? 1 : 0);
        case PropertyType.NumberArrayAsString: {
            const numbers = lvglStyleProp.valueToNum!(value, owner) as number[];
            // The property tells for this owner whether its numbers take 16 bits; otherwise they
            // are stored with 32.
            const isShort = lvglStyleProp.isInt16Array?.(owner);
            setAddress(isShort ? runtime.allocateInt16Array(numbers, true) : runtime.allocateInt32Array(numbers, true));
            return;
        }
        case PropertyType.ObjectReference: {
            const bitmap = findBitmap(project, value as string);
            if (bitmap) setAddress(runtime.getBitmapPtr(bitmap));
            return;
        }
        case PropertyType.String: {
            const { setDelay, setRepeatDelay, setRepeatCount, delay, repeatDelay, repeatCount } = extractAnimProperties(String(value ?? ''));
            // With none of the three given there is nothing to animate, so no animation is made
            // and the property isn't set.
            if (!setDelay && !setRepeatDelay && !setRepeatCount) return;
            const flags = [setDelay, setRepeatDelay, setRepeatCount].map(Number);
            const animation = runtime.wasm._lvglCreateAnim!(flags[0]!, delay, flags[1]!, repeatDelay, flags[2]!, repeatCount);
            // While `PagePieces` makes a piece, this is the list of that piece, so the animation
            // is freed after the piece's object is deleted.
            runtime.pointers.push(animation);
            setAddress(animation);
        }
    }
}

/** Sets the values on an object, over all that its styles say. */
export function applyLocalStyles(runtime: LVGLPageRuntime, owner: QelObject, definition: StyleMap | undefined, object: number): void {
    const { wasm } = runtime;
    for (const { part, state, propertyName, value } of entriesOf(definition)) {
        const info = lvglPropertiesMap.get(propertyName);
        if (!info) continue;
        // One selector stands for part and state together, so the target needs a new one for each
        // entry.
        const selector = getSelectorCode(owner, part, state);
        const target: Target = {
            setColor: (property, color) => wasm._lvglObjSetLocalStylePropColor!(object, property, color, selector),
            setNumber: (property, number) => wasm._lvglObjSetLocalStylePropNum!(object, property, number, selector),
            setAddress: (property, address) => wasm._lvglObjSetLocalStylePropPtr!(object, property, address, selector),
            setBuiltInFont: (property, index) => wasm._lvglObjSetLocalStylePropBuiltInFont!(object, property, index, selector)
        };
        setValue(runtime, owner, info, value, target, (color, apply) => runtime.lvglSetAndUpdateColor(color, apply));
    }
}

/** The engine's styles of a named style, by part and state. */
export type EngineStyles = Map<string, { part: string; state: string; style: number }>;

export function createEngineStyles(runtime: LVGLPageRuntime, owner: QelObject, definition: StyleMap | undefined): EngineStyles {
    const { wasm } = runtime;
    const styles: EngineStyles = new Map();
    for (const { part, state, propertyName, value } of entriesOf(definition)) {
        const info = lvglPropertiesMap.get(propertyName);
        if (!info) continue;
        // Makes a style when the first value is really set for its part and state. Two values for
        // MAIN DEFAULT and one for MAIN PRESSED give two styles; a pair whose values are all
        // skipped gets none.
        const getStyle = () => {
            const key = `${part} ${state}`;
            if (!styles.has(key)) styles.set(key, { part, state, style: wasm._lvglStyleCreate!() });
            return styles.get(key)!.style;
        };
        setValue(runtime, owner, info, value, inStyle(wasm, getStyle), (color, apply) => runtime.lvglSetAndUpdateStyleColor(color, apply));
    }
    // The styles themselves aren't on `runtime.pointers`, unlike the one from `createOwnStyle`:
    // the caller holds them through this map.
    return styles;
}

/** Whether a style value is a colour, on which no size or place depends. */
export const isColor = (propertyName: string): boolean => lvglPropertiesMap.get(propertyName)?.type === PropertyType.ThemedColor;

/** Gives the engine's styles of a named style other colours. */
export function colorEngineStyles(runtime: LVGLPageRuntime, owner: QelObject, definition: StyleMap | undefined, styles: EngineStyles): void {
    for (const { part, state, propertyName, value } of entriesOf(definition)) {
        const known = styles.get(`${part} ${state}`);
        // Only styles already in the map are coloured, none is made here. A defined `property`
        // therefore also means that `known` is there.
        const property = known && isColor(propertyName) ? getLvglStylePropCode(owner, lvglPropertiesMap.get(propertyName)!.lvglStyleProp.code) : undefined;
        if (property !== undefined) runtime.wasm._lvglStyleSetPropColor!(known!.style, property, runtime.getColorNum(String(value)));
    }
}

/**
 * `getStyle` is called only at the moment a value is set, on which the late creation in
 * `createEngineStyles` relies.
 */
const inStyle = (wasm: LvglModule, getStyle: () => number): Target => ({
    setColor: (property, color) => wasm._lvglStyleSetPropColor!(getStyle(), property, color),
    setNumber: (property, number) => wasm._lvglSetStylePropNum!(getStyle(), property, number),
    setAddress: (property, address) => wasm._lvglSetStylePropPtr!(getStyle(), property, address),
    setBuiltInFont: (property, index) => wasm._lvglSetStylePropBuiltInFont!(getStyle(), property, index)
});

/** A style for an object of the page that is being made, which goes with it. */
export function createOwnStyle(runtime: LVGLPageRuntime, owner: QelObject, values: { readonly [property: string]: unknown }): number {
    const { wasm } = runtime;
    const style = wasm._lvglStyleCreate!();
    runtime.pointers.push(style);
    for (const [name, value] of Object.entries(values)) {
        const info = lvglPropertiesMap.get(name);
        // These values have no part or state, so one style takes them all; it exists even if every
        // name is unknown and skipped.
        if (info) setValue(runtime, owner, info, value, inStyle(wasm, () => style), (color, apply) => runtime.lvglSetAndUpdateColor(color, apply));
    }
    return style;
}
