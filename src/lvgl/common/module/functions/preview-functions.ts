/*
 * Adds the functions that a preview needs beyond LVGL's own: an index table of objects, styles set
 * by property number, fonts loaded from memory, and direct access to parts of some widgets. A
 * style call first turns its number into a property name for the module's version, then reads the
 * value in a way that depends on the function's suffix, and last stores it on an object or in a
 * shared style. Objects are reached by address or, once entered in `host.objectTable`, by index.
 */
import { BUILT_IN_FONTS } from '../../constants/built-in-font-names.ts';
import { type AnimationSettings, getStyleCode, styleCodes, type StyleName, type StyleValue } from '../../constants/style-properties.ts';
import { LvObject } from '../../objects/object.ts';
import type { Style } from '../../objects/style.ts';
import { scrollTo } from '../../objects/scroll-to.ts';
import { readBinaryFont } from '../../text/binary-font.ts';
import type { Font } from '../../text/font.ts';
import { Arc } from '../../widgets/arc.ts';
import { Led } from '../../widgets/led.ts';
import { Line } from '../../widgets/line.ts';
import { MeterIndicator, MeterScale } from '../../widgets/meter.ts';
import { TextArea } from '../../widgets/text-area.ts';
import { a, define, integer, number, object, parent, part, type Reader, selector, state, text, yes } from '../calls.ts';
import type { Host } from '../host.ts';
import { readerOf } from './style-functions.ts';

// Objects

const enter = (host: Host, index: number, created: LvObject) => {
    // A later object with the same index takes the place of the earlier one in the table.
    host.objectTable.set(index, created);
    return created;
};
// Despite the name it also creates ordinary objects: with a parent it makes a child, without one a
// screen. The object enters the table once it has its position and size.
define('lvglCreateScreen', [parent, integer, integer, integer, integer, integer], (above, index, x, y, width, height, host) => {
    const created = new LvObject(host.engine, above, above ? 'obj' : 'screen');
    created.setPosition(x, y);
    created.setSize(width, height);
    return enter(host, index, created);
});
define('setObjectIndex', [object, integer], (target, index, host) => void enter(host, index, target));
define('getLvglObjectFromIndex', [integer], (index, host) => {
    // An entry can outlast its object, so a deleted one is answered as if the index were empty.
    const found = host.objectTable.get(index);
    return found?.isDeleted ? undefined : found;
});
// Drops the table entry and leaves the object itself alone. Deleting the object is the job of the
// next function.
define('lvglDeleteObjectIndex', [integer], (index, host) => void host.objectTable.delete(index));
define('lvglDeleteObject', [object], target => target.delete());
define('lvglObjInvalidate', [object], target => target.invalidate());
define('lvglEndScreenChange', [parent], (next, host) => host.engine.endScreenChange(next));
// The object decides which screen loads. The index is accepted and ignored.
define('lvglScreenLoad', [integer, object], (_index, screen, host) => host.engine.loadScreen(screen));
// Distance between the outer edges, with neither padding nor scroll taken out, unlike
// `lv_obj_get_x`. A parent at 50 and a child at 40 give -10.
define('lvglGetObjRelX', [object], target => target.area.x1 - (target.parent?.area.x1 ?? 0));
define('lvglGetObjRelY', [object], target => target.area.y1 - (target.parent?.area.y1 ?? 0));
define('lvglScrollTo', [object, integer, integer, yes], (target, x, y, isAnimated) => scrollTo(target, x, y, isAnimated));
define('lvglGetScrollX', [object], target => target.scroll.x);
define('lvglGetScrollY', [object], target => target.scroll.y);

// Styles

/** The property that a number means in the module's version. */
const property: Reader<StyleName> = (code, { version }, name) => {
    // The numbers differ between versions, so the name is searched for by its code in the running
    // version. Zero is refused even if it were some property's code. An unknown number throws
    // instead of setting the wrong property.
    const found = (Object.keys(styleCodes) as StyleName[]).find(each => getStyleCode(each, version) === code && code !== 0);
    if (!found) throw new Error(`${name}: LVGL ${version} has no style property ${code}.`);
    return found;
};
const makeStyle: Reader<Style> = (value, host) => host.styleAt(value);
/**
 * The default font is used when the lookup finds none, so a setter always gets a font.
 */
const builtInFont: Reader<Font> = (index, { fonts }) => fonts.find(BUILT_IN_FONTS[index] ?? '') ?? fonts.default;

/** How the last argument of a setter becomes a value: a colour number, a plain number, an address, or a font's place in the list. */
const kinds: { [suffix: string]: (name: StyleName, value: number, host: Host) => unknown } = {
    // Keeps the lower 24 bits, so 0xff112233 becomes 0x112233 and the getter can put the top byte
    // back.
    Color: (_name, value) => value & 0xffffff,
    // A colour can also arrive through the plain number form, so property names ending in "color"
    // are masked here too. The rest are read as their property demands.
    Num: (name, value, host) => (name.endsWith('color') ? value & 0xffffff : readerOf(name)(value, host, name)),
    Ptr: (name, value, host) => readerOf(name)(value, host, name),
    BuiltInFont: (_name, value, host) => builtInFont(value, host, '')
};
// Each of the four kinds yields three functions: one for an object's local style and two names for
// a shared style. A new kind needs just an entry in the table above.
for (const [kind, read] of Object.entries(kinds)) {
    define(`lvglObjSetLocalStyleProp${kind}`, [object, property, number, selector], (target, name, value, where, host) =>
        target.setStyle(name, read(name, value, host) as StyleValue, where)
    );
    const setInStyle = (target: Style, name: StyleName, value: number, host: Host) => {
        const next = read(name, value, host);
        // An unchanged value ends here and spares the engine the work of `styleChanged`. The
        // comparison is by identity, so a value read as a new object counts as changed.
        if (target.values[name] === next) return;
        // Stored before the engine is told, so that whatever it works out again sees the new
        // value.
        (target.values as { [name: string]: unknown })[name] = next;
        host.engine.styleChanged(name);
    };
    define(`lvglSetStyleProp${kind}`, [makeStyle, property, number], setInStyle);
    define(`lvglStyleSetProp${kind}`, [makeStyle, property, number], setInStyle);
}
define('lvglStyleCreate', [], (): Style => ({ values: {} }));
// Takes a number instead of a style, so an address that leads nowhere is passed over quietly.
define('lvglStyleDelete', [integer], (address, host) => {
    const found = host.find(address);
    if (found) host.forget(found);
});
define('lvglObjAddStyle', [object, makeStyle, selector], (target, style, where) => target.addStyle(style, where));
define('lvglObjRemoveStyle', [object, makeStyle, selector], (target, style, where) => target.removeStyle(style, where));

/**
 * Callers give part, state and property in that order, while `style` wants the name first. This
 * keeps the reordering in one place.
 */
const valueOf = (target: LvObject, where: number, states: number, name: StyleName) => target.style(name, where, states);
define('lvglObjGetStylePropColor', [object, part, state, property], (target, where, states, name) =>
    0xff000000 + (valueOf(target, where, states, name) as number));
define('lvglObjGetStylePropNum', [object, part, state, property], (target, where, states, name, host) => {
    const value = valueOf(target, where, states, name);
    // Properties without a numeric value give 0. Numbers go through `lengthOut`, which puts
    // lengths into the form that the caller's version uses.
    return typeof value === 'number' ? host.codes.lengthOut(value) : 0;
});
define('lvglObjGetStylePropBuiltInFont', [object, part, state, property], (target, where, states, name, { fonts }) => {
    const font = valueOf(target, where, states, name);
    // The reverse of `builtInFont`: the place in the list whose font is this very object. A font
    // from elsewhere gives -1.
    return BUILT_IN_FONTS.findIndex(each => fonts.find(each) === font);
});
// A font goes on when the object that shows it is gone.
define('lvglObjGetStylePropFontAddr', [object, part, state, property], (target, where, states, name, host) => {
    const font = valueOf(target, where, states, name);
    return font ? host.addressOf(font as Font) : 0;
});
/**
 * The same 16-bit pattern may arrive unsigned as 65535 or signed as -1, and both mean endless
 * repetition.
 */
const FOR_EVER = new Set([0xffff, -1]);
// Each value comes with a switch before it. When the switch is off, the key is missing from the
// result rather than present with a 0, so "not given" and "given as 0" stay apart.
define('lvglCreateAnim', [yes, integer, yes, integer, yes, integer], (hasDelay, delay, hasRepeatDelay, repeatDelay, hasRepeatCount, repeatCount): AnimationSettings => ({
    ...(hasDelay && { delay }),
    ...(hasRepeatDelay && { repeatDelay }),
    ...(hasRepeatCount && { repeatCount: FOR_EVER.has(repeatCount) ? Infinity : repeatCount })
}));

// Fonts

define('lvglGetBuiltinFontPtr', [text], (name, host) => host.fonts.find(name) ?? 0);
/** The path of a font in memory is "M:" and its address. Its length stands in its tables. */
define('lvglLoadFont', [text, integer, integer], (path, fallback, index, host) => {
    // For "M:4096" this gives 4096, the place of the font's first byte.
    const address = Number(path.replace(/^M:/, ''));
    const { bytes } = host.memory;
    // A fallback font given by address comes first. Otherwise an index of 0 or more picks a
    // built-in one, and a negative index means no fallback.
    const next = (host.find(fallback) as Font | undefined) ?? (index >= 0 ? builtInFont(index, host, '') : undefined);
    // `slice` copies the bytes, so the caller may change that memory once the font is loaded.
    return readBinaryFont(bytes.slice(address, address + lengthOfFont(host, address)), next);
});
// The address is given up before the font is closed, so it no longer leads to a closed font. Fonts
// without a `close` are just forgotten.
define('lvglFreeFont', [integer], (address, host) => {
    const font = host.find(address) as Font | undefined;
    if (!font) return;
    host.forget(font);
    font.close?.();
});

/**
 * Walks from table to table, each starting with its length in 4 bytes and then a 4-letter label,
 * and returns the distance covered. Tables of 48, 100, 200 and 1000 bytes give 1348.
 */
function lengthOfFont(host: Host, address: number): number {
    const TABLES = new Set(['head', 'cmap', 'loca', 'glyf', 'kern']);
    const { bytes, unsignedWords } = host.memory;
    let at = address;
    for (const seen = new Set<string>(); ;) {
        const label = String.fromCharCode(...bytes.subarray(at + 4, at + 8));
        // An unknown label marks the end. So does a repeated one, as when another font follows
        // directly in memory. It also stops the walk if a length is 0, since the same label then
        // comes up again, so there are at most five steps.
        if (!TABLES.has(label) || seen.has(label)) return at - address;
        seen.add(label);
        // Reads the length as a whole word, which needs `at` to be a multiple of 4. The start
        // address and the table lengths therefore have to be multiples of 4.
        at += unsignedWords[at >> 2]!;
    }
}

// Widgets

define('lvglArcGetRotation', [a(Arc)], target => target.rotation);
define('lvglLedGetColor', [a(Led)], target => 0xff000000 + target.color);
// The bitwise "or" gives a signed result, which is negative with the top bit set. The shift makes
// it unsigned: 0x112233 becomes 4279312947.
define('to_lvgl_color', [number], value => (value | 0xff000000) >>> 0);
define('lvglLineSetPoints', [a(Line), integer, integer], (target, list, count, host) => {
    // The list holds 4-byte floats, x and y in turn, so point 1 comes from entries 2 and 3.
    // Fractions are cut towards zero: 12.7 gives 12 and -3.6 gives -3.
    const at = (index: number) => Math.trunc(host.memory.floats[(list >> 2) + index]!);
    target.setPoints(Array.from({ length: count }, (_, index) => ({ x: at(index * 2), y: at(index * 2 + 1) })));
});
// Compares with what the text area would make of the new text, not with the raw text, so
// characters that it refuses do not count as a difference.
define('isTextShown', [a(TextArea), text], (target, next) => target.text === target.accept(next));
// Follows the habit of C comparisons: 0 means equal. The roller and the last number play no part.
define('compareRollerOptions', [object, text, text, integer], (_target, next, current) => (next === current ? 0 : 1));

const scale = a(MeterScale);
const indicator = a(MeterIndicator);
/**
 * The colours below are plain fields of a scale or an indicator, so each setter asks for the
 * redraw itself, and of everything.
 */
const redraw = (host: Host) => host.engine.invalidateAll();
define('lvglMeterScaleSetMinorTickColor', [scale, number], (target, color, host) => {
    target.ticks.color = color & 0xffffff;
    redraw(host);
});
define('lvglMeterScaleSetMajorTickColor', [scale, number], (target, color, host) => {
    target.majorTicks.color = color & 0xffffff;
    redraw(host);
});
/**
 * Shared frame for the indicator colours: it masks the colour, lets `set` store it and redraws. A
 * new setter just has to name the field.
 */
const setColor = (name: string, set: (target: MeterIndicator, color: number) => void) =>
    define(name, [indicator, number], (target, color, host) => {
        set(target, color & 0xffffff);
        redraw(host);
    });
// An indicator has a line only if its look includes one. For another look the colour is dropped,
// though the redraw still happens. The setters below test their own part likewise.
setColor('lvglMeterIndicatorNeedleLineSetColor', ({ look }, color) => look.line && (look.line.color = color));
setColor('lvglMeterIndicatorScaleLinesSetColorStart', ({ look }, color) => look.ticks && (look.ticks.colorStart = color));
setColor('lvglMeterIndicatorScaleLinesSetColorEnd', ({ look }, color) => look.ticks && (look.ticks.colorEnd = color));
setColor('lvglMeterIndicatorArcSetColor', ({ look }, color) => look.arc && (look.arc.color = color));
define('lvglGetIndicator_start_value', [indicator], target => target.start);
define('lvglGetIndicator_end_value', [indicator], target => target.end);
