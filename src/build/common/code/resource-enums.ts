/*
 * Writes the enums that give generated code a number for each page, font, bitmap, style, theme and
 * colour. The enum builders take their names from an Identifiers object made for that one enum, so
 * equal names collide only within it. Pages, fonts and bitmaps share makeListEnum, where the
 * number is the place in the list plus one and 0 is left for NONE. Styles carry their own ids
 * instead, while themes and colours count from 0.
 */
import type { Style } from '../../../pages/common/styles/style.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Asset } from '../../../project/common/model/collections.ts';
import type { Assets } from '../assets/asset-collector.ts';
import type { ListedAssets } from '../assets/listed-assets.ts';
import { TRANSPARENT_COLOR_INDEX } from '../image/format.ts';
import { makeEnum, NamingConvention } from './code-text.ts';
import { Identifiers } from './identifiers.ts';

/*
 * The numbers by which code of a device names what the image holds.
 */

const { UnderscoreUpperCase } = NamingConvention;

/** Entries by their places in a list, counted from 1. What is missing between others with ids has its number for a name. */
export function makeListEnum(name: string, prefix: string, list: readonly (Asset | undefined)[], identifiers: Identifiers): string {
    // The whole list is named before the next step fills its gaps, so that a filler like
    // "PAGE_ID_2" can't take the identifier of an asset the user has named.
    const names = withoutRepetitions(list).map(asset => asset && identifiers.make(prefix, asset as QelObject, UnderscoreUpperCase));
    // A filler's name counts from 0 but its value from 1: a gap at the third place of the bitmaps
    // becomes BITMAP_ID_2 = 3.
    const entries = names.map((identifier, position) => `${identifier ?? identifiers.makeFree(`${prefix}${position}`)} = ${position + 1}`);
    return makeEnum(name, [`${prefix}NONE = 0`, ...entries]);
}

/** Where an asset was missing, its place was given to another one, which has a place of its own. */
export function withoutRepetitions<T extends Asset>(list: readonly (T | undefined)[]): (T | undefined)[] {
    // An asset with id 3 that stands at positions 0 and 2 is dropped at 0, since 3 is not 1, and
    // kept at 2. One that occurs only once stays, whatever its id.
    const isStandIn = (asset: T, position: number) => asset.id !== position + 1 && list.indexOf(asset) !== list.lastIndexOf(asset);
    return list.map((asset, position) => (asset && isStandIn(asset, position) ? undefined : asset));
}

const makeResourceEnum = (name: string, prefix: string, getList: (assets: ListedAssets) => readonly (Asset | undefined)[]) => (assets: ListedAssets) =>
    makeListEnum(name, prefix, getList(assets), new Identifiers(assets, [`${prefix}NONE`]));

export const buildGuiPagesEnum = makeResourceEnum('PagesEnum', 'PAGE_ID_', ({ lists }) => lists.pages);
export const buildGuiFontsEnum = makeResourceEnum('FontsEnum', 'FONT_ID_', ({ lists }) => lists.fonts);
export const buildGuiBitmapsEnum = makeResourceEnum('BitmapsEnum', 'BITMAP_ID_', ({ lists }) => lists.bitmaps);

/** Only styles with an id have a number that stays. */
export function buildGuiStylesEnum(assets: Assets): string {
    const styles = new Map<number, Style>();
    // The first style with an id wins, since two enum entries with one number couldn't be told
    // apart.
    for (const style of assets.lists.styles) if (style.id && !styles.has(style.id)) styles.set(style.id, style);
    const identifiers = new Identifiers(assets, ['STYLE_ID_NONE']);
    const entries = Array.from(styles.values(), (style, position) => {
        // The position only makes up a name for a style without one. The value is the style's id,
        // so moving a style in the list leaves its number alone.
        const identifier = identifiers.make('STYLE_ID_', style, UnderscoreUpperCase, style.name ? style : `inline${position}`);
        return `${identifier} = ${style.id}`;
    });
    return makeEnum('StylesEnum', ['STYLE_ID_NONE = 0', ...entries]);
}

export function buildGuiThemesEnum(assets: Assets): string {
    const identifiers = new Identifiers(assets);
    const themes = (assets.project.projectWithThemes.themes ?? []) as QelObject[];
    const entries = themes.map((theme, position) => `${identifiers.make('THEME_ID_', theme, UnderscoreUpperCase)} = ${position}`);
    // C has no empty enum, so a project without themes gets one placeholder entry.
    return makeEnum('ThemesEnum', entries.length > 0 ? entries : ['THEME_ID_NONE']);
}

export function buildGuiColorsEnum(assets: Assets): string {
    const { project, colors } = assets;
    const identifiers = new Identifiers(assets, ['COLOR_ID_TRANSPARENT']);
    const themeColors = project.buildColors as QelObject[];
    const named = themeColors.map((color, position) => `${identifiers.make('COLOR_ID_', color, UnderscoreUpperCase)} = ${position}`);
    // Custom colours continue the count of the theme colours: after five of them, a first custom
    // colour "#ff8800" becomes COLOR_ID_CUSTOM_FF8800 = 5. They are plain strings without an
    // object, hence makeFree, and they come after the named ones so that those keep their
    // identifiers.
    const custom = colors.customColors.map((color, position) => `${identifiers.makeFree(`COLOR_ID_CUSTOM_${color.slice(1).toUpperCase()}`)} = ${themeColors.length + position}`);
    return makeEnum('ColorsEnum', [`COLOR_ID_TRANSPARENT = ${TRANSPARENT_COLOR_INDEX}`, ...named, ...custom]);
}
