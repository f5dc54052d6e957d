/*
 * Registers the calls with which callers set, clear, add and remove styles. Tables of property
 * names drive most of it: readerOf picks how a value is read, and defineSetters turns each suffix
 * into one setter for an object with a selector and one for a style on its own. Of these two, only
 * the second announces the change through host.engine.
 */
import { earlierStyleNames, styleCodes, type StyleName, type StyleValue } from '../../constants/style-properties.ts';
import type { Style } from '../../objects/style.ts';
import { color, define, font, image, integer, length, number, object, type Reader, selector, style, tracks } from '../calls.ts';

const lengths: ReadonlySet<string> = new Set<StyleName>([
    'width', 'height', 'min_width', 'max_width', 'min_height', 'max_height', 'x', 'y', 'translate_x', 'translate_y', 'transform_pivot_x', 'transform_pivot_y'
]);

/** How the value of a property is passed. */
export function readerOf(name: StyleName): Reader<unknown> {
    // The first match wins: bg_color is read as a color, bg_image_src as an image, width as a
    // length, and pad_left falls through to integer.
    if (name.endsWith('color') && name !== 'image_colorkey') return color;
    if (name === 'text_font') return font;
    if (name.endsWith('image_src') || name === 'bitmap_mask_src') return image;
    if (name.endsWith('dsc_array')) return tracks;
    if (name === 'anim') return (address, host) => host.find(address);
    return lengths.has(name) ? length : integer;
}

/** Setters for several properties at once. */
const groups: { [name: string]: StyleName[] } = {
    pad_all: ['pad_left', 'pad_right', 'pad_top', 'pad_bottom'],
    pad_hor: ['pad_left', 'pad_right'],
    pad_ver: ['pad_top', 'pad_bottom'],
    pad_gap: ['pad_row', 'pad_column'],
    margin_all: ['margin_left', 'margin_right', 'margin_top', 'margin_bottom'],
    margin_hor: ['margin_left', 'margin_right'],
    margin_ver: ['margin_top', 'margin_bottom'],
    transform_scale: ['transform_scale_x', 'transform_scale_y'],
    transform_zoom: ['transform_scale_x', 'transform_scale_y']
};

const setIn = ({ values }: Style, name: StyleName, value: unknown) => void ((values as { [name: string]: unknown })[name] = value);

function defineSetters(suffix: string, names: StyleName[]): void {
    // One reader, chosen by the first name, serves the whole list, so the names of a group must
    // all be read the same way. pad_hor with 8 reads one integer and writes 8 to pad_left and
    // pad_right.
    const reader = readerOf(names[0]!);
    define(`lv_obj_set_style_${suffix}`, [object, reader, selector], (target, value, where) => {
        for (const name of names) target.setStyle(name, value as StyleValue, where);
    });
    define(`lv_style_set_${suffix}`, [style, reader], (target, value, host) => {
        for (const name of names) setIn(target, name, value);
        // Told once, after all names are written. host.engine throws while no engine is set, so
        // these setters need one.
        host.engine.styleChanged();
    });
}

for (const name of Object.keys(styleCodes) as StyleName[]) defineSetters(name, [name]);
for (const [suffix, names] of Object.entries(groups)) defineSetters(suffix, names);
// An earlier name that is also a group keeps the group's setters, which reach all of its
// properties instead of one.
for (const [suffix, name] of Object.entries(earlierStyleNames)) if (!(suffix in groups)) defineSetters(suffix, [name]);

// Version 8 takes one length for both sides.
define('lv_obj_set_style_size', [object, length, number, selector], (target, width, next, where, host) =>
    host.engine.traits.isVersion8 ? target.setStyles({ width, height: width }, selector(next, host, '')) : target.setStyles({ width, height: host.codes.length(next) }, where)
);
// Given 40 and 20, this stores 40 by 40 in version 8 and 40 by 20 otherwise.
define('lv_style_set_size', [style, length, length], (target, width, height, host) => Object.assign(target.values, { width, height: host.engine.traits.isVersion8 ? width : height }));
define('lv_style_init', [style], target => void (target.values = {}));
define('lv_style_reset', [style], target => void (target.values = {}));
define('lv_obj_add_style', [object, style, selector], (target, added, where) => target.addStyle(added, where));
// Zero becomes undefined before any lookup, because styleAt would register a new empty style under
// address 0.
define('lv_obj_remove_style', [object, (value, host) => (value ? host.styleAt(value) : undefined), selector], (target, removed, where) => target.removeStyle(removed, where));
define('lv_obj_remove_style_all', [object], target => target.removeStyle(undefined, 0xfffff));
// The address is read as a plain integer and ignored: the engine is told that styles changed, not
// which one.
define('lv_obj_report_style_change', [integer], (_style, host) => host.engine.styleChanged());

