/*
 * Turns lists of property names into infos that say how each LVGL style property is edited, sent
 * to the engine and written in C. `makeProperty` picks the type from the `choices` table or from
 * the form of the name. The results stand by group in `lvglProperties` and by name in
 * `lvglPropertiesMap`; both hold the same objects, which other code compares by identity. This
 * happens once, when the module loads, so the tables must stand above the lists built from them.
 * What depends on the project, such as its fonts or LVGL version, is asked later through functions
 * that take an object.
 */
import { humanize } from '../../../base/common/text.ts';
import { registerSystemEnum } from '../../../flow/common/types/system-enums.ts';
import { BUILT_IN_FONTS } from '../../../lvgl/common/constants/built-in-font-names.ts';
import { inOrder, type LvglCodes } from '../../../lvgl/common/constants/object-codes.ts';
import { LVGL_STYLE_PROP_CODES, type LvglStylePropCode } from '../../../lvgl/common/constants/style-property-codes.ts';
import { getLvglCoord, getLvglStylePropCode, getLvglVersion } from '../../../lvgl/common/versions/lvgl-versions.ts';
import type { EnumItem, PropertyInfo } from '../../../project/common/model/class-info.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { isFrom } from '../../../project/common/project/settings/lvgl-version.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';

export { BUILT_IN_FONTS };

/** What LVGL and its C texts make of a value. */
interface LvglStyleProp {
    code: LvglStylePropCode;
    /**
     * Gives one number, or a list for the properties that hold grid tracks.
     */
    valueToNum?(value: any, object: QelNode): number | number[];
    valueBuild?(value: any, object: QelNode): string;
    /** The other way round than `valueToNum`. */
    valueRead?(value: number): unknown;
    /** The engine takes a list of 16 bits for each number, not 32. */
    isInt16Array?(object: QelNode): boolean;
    /** Stands before the names of an enumeration in C. */
    buildPrefix?: string;
    /** The choices of which a value can have several: "LEFT|TOP". Any other stands alone. */
    joinable?: readonly string[];
}

export type StylePropertyInfo = PropertyInfo & { lvglStyleProp: LvglStyleProp };

interface StylePropertiesGroup {
    groupName: string;
    properties: StylePropertyInfo[];
}

const flexAlign = inOrder('START END CENTER SPACE_EVENLY SPACE_AROUND SPACE_BETWEEN');
const gridAlign = inOrder('START CENTER END STRETCH SPACE_EVENLY SPACE_AROUND SPACE_BETWEEN');
/**
 * The numbers are made of bits: 1 for COLUMN, 4 for WRAP, 8 for REVERSE. COLUMN_WRAP_REVERSE is
 * therefore 1 + 4 + 8 = 13.
 */
const flexFlow = { ROW: 0, COLUMN: 1, ROW_WRAP: 4, ROW_REVERSE: 8, ROW_WRAP_REVERSE: 12, COLUMN_WRAP: 5, COLUMN_REVERSE: 9, COLUMN_WRAP_REVERSE: 13 };

/** The properties that are chosen by name: the start of the names in C, and their numbers. */
const choices: { [property: string]: [prefix: string, codes: LvglCodes] } = {
    align: ['LV_ALIGN_', inOrder('DEFAULT TOP_LEFT TOP_MID TOP_RIGHT BOTTOM_LEFT BOTTOM_MID BOTTOM_RIGHT LEFT_MID RIGHT_MID CENTER')],
    layout: ['LV_LAYOUT_', inOrder('NONE FLEX GRID')],
    flex_flow: ['LV_FLEX_FLOW_', flexFlow],
    flex_main_place: ['LV_FLEX_ALIGN_', flexAlign],
    flex_cross_place: ['LV_FLEX_ALIGN_', flexAlign],
    flex_track_place: ['LV_FLEX_ALIGN_', flexAlign],
    grid_column_align: ['LV_GRID_ALIGN_', gridAlign],
    grid_row_align: ['LV_GRID_ALIGN_', gridAlign],
    grid_cell_x_align: ['LV_GRID_ALIGN_', gridAlign],
    grid_cell_y_align: ['LV_GRID_ALIGN_', gridAlign],
    bg_grad_dir: ['LV_GRAD_DIR_', inOrder('NONE VER HOR')],
    bg_dither_mode: ['LV_DITHER_', inOrder('NONE ORDERED ERR_DIFF')],
    border_side: ['LV_BORDER_SIDE_', { NONE: 0, BOTTOM: 1, TOP: 2, LEFT: 4, RIGHT: 8, FULL: 15, INTERNAL: 16 }],
    text_decor: ['LV_TEXT_DECOR_', inOrder('NONE UNDERLINE STRIKETHROUGH')],
    text_align: ['LV_TEXT_ALIGN_', inOrder('AUTO LEFT CENTER RIGHT')],
    blend_mode: ['LV_BLEND_MODE_', inOrder('NORMAL ADDITIVE SUBTRACTIVE MULTIPLY')],
    base_dir: ['LV_BASE_DIR_', inOrder('LTR RTL AUTO')]
};
/**
 * The order here is also the order in which `toggleChoice` joins the names, whatever the order of
 * the clicks.
 */
const joinable: { [property: string]: readonly string[] } = {
    border_side: ['BOTTOM', 'TOP', 'LEFT', 'RIGHT'],
    text_decor: ['UNDERLINE', 'STRIKETHROUGH']
};
// The Map keeps one entry for each prefix, so the three flex places, which share LV_FLEX_ALIGN_,
// register a single enumeration. Properties with the same prefix must have the same codes, as the
// last one wins. The slice drops the closing underscore: LV_ALIGN_ becomes LV_ALIGN.
for (const [prefix, codes] of new Map(Object.values(choices)))
    registerSystemEnum({ name: prefix.slice(0, -1), members: Object.entries(codes).map(([name, value]) => ({ name, value })), projectTypes: ['lvgl'] });

/**
 * Nothing in these names tells that they are on or off, so they are listed; otherwise
 * `makeProperty` would make numbers of them.
 */
const SWITCHES = new Set(['border_post', 'line_rounded', 'arc_rounded', 'clip_corner', 'bg_img_tiled']);

// Tracks of a grid: lengths, "FR(n)" for a share of the rest, and "CONTENT".

const splitTracks = (text: string) => text.split(text.includes(',') ? ',' : ' ').map(track => track.trim().toUpperCase());
/**
 * What isn't a whole number counts as 0: "12" gives 12, but "1.5" and "abc" give 0.
 */
const toWhole = (text: string): number => (Number.isInteger(Number(text)) ? Number(text) : 0);
/**
 * Undefined means that the track isn't a share at all, while 0 means a share of nothing or one
 * that can't be read. Callers must keep the two apart.
 */
const shareOf = (track: string): number | undefined => {
    const [, share] = /^FR\((.*)\)$/.exec(track) ?? [];
    return share === undefined ? undefined : toWhole(share);
};

/**
 * Lengths stay as they are, and the special tracks are coded as numbers just below LV_COORD_MAX,
 * which depends on the LVGL version. "100, FR(1), CONTENT" becomes 100, MAX - 99, MAX - 101 and
 * the closing MAX.
 */
export function dscArrayValueToNum(text: string, object: QelNode): number[] {
    const { LV_COORD_MAX } = getLvglCoord(object);
    const tracks = splitTracks(text.trim()).map(track => {
        const share = shareOf(track);
        // The `&&` lets a share of 0 stay 0. Without it FR(0) would become MAX - 100, which is
        // among the special numbers.
        if (share !== undefined) return share && LV_COORD_MAX - 100 + share;
        return track === 'CONTENT' ? LV_COORD_MAX - 101 : toWhole(track);
    });
    // LVGL reads tracks until it meets this number, so the list must end with it.
    return [...tracks, LV_COORD_MAX];
}

/**
 * Must stay in step with `dscArrayValueToNum`, so that the device shows what the editor shows.
 * "100, FR(1), CONTENT" becomes "100, LV_GRID_FR(1), LV_GRID_CONTENT, LV_GRID_TEMPLATE_LAST".
 */
export function dscArrayValueBuild(text: string): string {
    const tracks = splitTracks(text).map(track => {
        const share = shareOf(track);
        if (share !== undefined) return share ? `LV_GRID_FR(${share})` : '0';
        return track === 'CONTENT' ? 'LV_GRID_CONTENT' : String(toWhole(track));
    });
    return [...tracks, 'LV_GRID_TEMPLATE_LAST'].join(', ');
}

/**
 * Makes the part of an info that all properties chosen by name have in common. The ids are the
 * bare names without the prefix, and that is also how they stand in the project.
 */
function makeChoice(code: LvglStylePropCode, [prefix, codes]: [string, LvglCodes]): Partial<PropertyInfo> & { lvglStyleProp: LvglStyleProp } {
    const parts = (value: string) => String(value).split('|');
    return {
        type: PropertyType.Enum,
        enumItems: Object.keys(codes).map((id): EnumItem => ({ id, label: id })),
        enumDisallowUndefined: true,
        lvglStyleProp: {
            code,
            buildPrefix: prefix,
            // Joins the bits of the names: "LEFT|TOP" for a border is 4 | 2 = 6. A name that the
            // table doesn't have adds nothing.
            valueToNum: (value: string) => parts(value).reduce((all, name) => all | (codes[name] ?? 0), 0),
            // Version 8 has no name for the layout that is none.
            valueBuild: (value: string, object) => (prefix === 'LV_LAYOUT_' && value === 'NONE' && !isFrom(getLvglVersion(object), '9.2.2') ? '0' : parts(value).map(name => prefix + name).join(' | ')),
            // For a border, 15 is read as FULL, and 6 as "TOP|LEFT", in the order of the table.
            valueRead: number => {
                // A whole match goes first, or 15 would come back as a list of sides and 0 would
                // find no name.
                const whole = Object.keys(codes).find(name => codes[name] === number);
                // Names with the number 0 are left out here, since their bits would be found in
                // every number.
                return whole ?? Object.keys(codes).filter(name => codes[name] && (number & codes[name]!) === codes[name]).join('|');
            }
        }
    };
}

/** The fonts of the project and its imports come first. */
const getFontItems = (object: QelNode): EnumItem[] => {
    const fonts = getProject(object)._assets.maps.name.getAllObjectsOfType('fonts');
    return [...fonts.map(({ name }) => name), ...BUILT_IN_FONTS].map(id => ({ id, label: id }));
};

function makeProperty(name: string): StylePropertyInfo {
    // A name without an entry in the code table gets an empty one, so the info can still be made
    // and later asked whether a version supports it.
    const code = LVGL_STYLE_PROP_CODES[`LV_STYLE_${name.toUpperCase()}`] ?? {};
    const choice = choices[name];
    // The table goes before the rules on names below.
    if (choice) {
        const info = { name, ...makeChoice(code, choice) } as StylePropertyInfo;
        // Those that can be joined get an editor of their own, and the list of what can be joined.
        const names = joinable[name];
        return names ? { ...info, propertyGridColumnComponent: 'lvgl-joined-choice', lvglStyleProp: { ...info.lvglStyleProp, joinable: names } } : info;
    }
    const plain = (type: PropertyType, more?: Partial<PropertyInfo>): StylePropertyInfo => ({ name, type, ...more, lvglStyleProp: { code } });
    // Matches the end of the name only: bg_img_recolor is a colour, while bg_img_recolor_opa goes
    // on and becomes a number.
    if (/color$/.test(name)) return plain(PropertyType.ThemedColor);
    if (name.endsWith('img_src')) return plain(PropertyType.ObjectReference, { referencedObjectCollectionPath: 'bitmaps' });
    if (SWITCHES.has(name)) return plain(PropertyType.Boolean);
    if (name === 'anim') return plain(PropertyType.String, { inputPlaceholder: 'delay=300, repeat_count=2' });
    // The items are a function here, not a list as in `makeChoice`, because the fonts differ from
    // project to project.
    if (name === 'text_font')
        return plain(PropertyType.Enum, { enumItems: getFontItems, referencedObjectCollectionPath: 'fonts' });
    // Whatever no rule above has caught is a number, so a new property of another kind needs a
    // rule before this line.
    if (!name.endsWith('dsc_array')) return plain(PropertyType.Number);
    // Decides by the major version of the object's project: 16 bits for 8.x, 32 for others.
    const isInt16Array = (object: QelNode) => getLvglVersion(object).startsWith('8.');
    return { name, type: PropertyType.NumberArrayAsString, inputPlaceholder: '100, FR(1), CONTENT', lvglStyleProp: { code, valueToNum: dscArrayValueToNum, valueBuild: dscArrayValueBuild, isInt16Array } };
}

/**
 * The names are split at single spaces, so where a list goes on in a second string the first must
 * end with a space. Upper-cased and put after LV_STYLE_, each name is the key into the code table.
 */
const groups: [groupName: string, names: string][] = [
    [
        'POSITION AND SIZE',
        'align width height length min_width max_width min_height max_height x y transform_width transform_height translate_x translate_y transform_zoom ' +
            'transform_scale_x transform_scale_y transform_angle transform_rotation transform_pivot_x transform_pivot_y transform_skew_x transform_skew_y'
    ],
    [
        'LAYOUT',
        'layout flex_flow flex_main_place flex_cross_place flex_track_place flex_grow grid_column_align grid_row_align grid_row_dsc_array grid_column_dsc_array ' +
            'grid_cell_column_pos grid_cell_column_span grid_cell_x_align grid_cell_row_pos grid_cell_row_span grid_cell_y_align'
    ],
    ['PADDING', 'pad_top pad_bottom pad_left pad_right pad_radial pad_row pad_column'],
    ['MARGIN', 'margin_top margin_bottom margin_left margin_right'],
    [
        'BACKGROUND',
        'bg_color bg_opa bg_grad_dir bg_grad_color bg_grad_stop bg_main_stop bg_main_opa bg_grad_opa bg_dither_mode bg_img_src bg_img_opa bg_img_recolor ' +
            'bg_img_recolor_opa bg_img_tiled'
    ],
    ['BORDER', 'border_color border_opa border_width border_side border_post'],
    ['OUTLINE', 'outline_width outline_color outline_opa outline_pad'],
    ['SHADOW', 'shadow_width shadow_ofs_x shadow_ofs_y shadow_spread shadow_color shadow_opa'],
    ['IMAGE', 'img_opa img_recolor img_recolor_opa'],
    ['LINE', 'line_width line_dash_width line_dash_gap line_rounded line_color line_opa'],
    ['ARC', 'arc_width arc_rounded arc_color arc_opa arc_img_src'],
    ['TEXT', 'text_color text_opa text_font text_letter_space text_line_space text_decor text_align'],
    ['MISCELLANEOUS', 'radius radial_offset clip_corner opa blend_mode base_dir anim anim_time anim_duration anim_speed']
];

/** All style properties, as the style editor shows them. */
export const lvglProperties: readonly StylePropertiesGroup[] = groups.map(([groupName, names]) => ({ groupName, properties: names.split(' ').map(makeProperty) }));
/**
 * Names must be unique over all groups: of two with the same name, the map would keep the later
 * one.
 */
export const lvglPropertiesMap: ReadonlyMap<string, StylePropertyInfo> = new Map(
    lvglProperties.flatMap(({ properties }) => properties.map(property => [property.name, property] as const))
);
export const text_font_property_info = lvglPropertiesMap.get('text_font')!;

/** What the value is after one of its choices was turned on or off. Those that can't be joined take the place of all others. */
export function toggleChoice({ lvglStyleProp: { joinable = [] } }: StylePropertyInfo, chosen: readonly string[], name: string): string {
    // Without a `joinable` list every choice ends here and simply replaces the old value.
    if (!joinable.includes(name)) return name;
    // Keeps a name if it was chosen or is the one clicked, but not both, so a click flips just
    // that one. Old choices that can't be joined fall away: FULL and a click on TOP give TOP. When
    // nothing is left, the value is NONE, which a property with joinable names must therefore
    // have.
    return joinable.filter(other => chosen.includes(other) !== (other === name)).join('|') || 'NONE';
}

export const getStylePropertyName = ({ name, displayName }: StylePropertyInfo): string => (typeof displayName === 'string' ? displayName : humanize(name));
/**
 * Looks for the very object from the catalog. A copy of an info is in no group, and the access to
 * `groupName` would throw.
 */
export const findGroupName = (info: StylePropertyInfo): string => lvglProperties.find(({ properties }) => properties.includes(info))!.groupName;

/** Whether the LVGL of the object's project has the property. */
export const isLvglStylePropertySupported = (object: QelNode, { lvglStyleProp }: StylePropertyInfo): boolean =>
    getLvglStylePropCode(object, lvglStyleProp.code) !== undefined;
