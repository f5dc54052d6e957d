/*
 * Turns the symbolic theme table into concrete style values for one version, display and
 * brightness. The constructor fixes the size class and the colours, on which the later results
 * depend. stylesOf reads a widget once through read, describe and resolve and then answers from
 * its cache, while describe can also be called directly and computes afresh. Each result pairs a
 * part and state with its values.
 */
import { CONTENT, Part, percent, State } from '../constants/codes.ts';
import type { StyleName, StyleValues } from '../constants/style-properties.ts';
import type { Font } from '../text/font.ts';
import { LVGL_VERSIONS, type LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { themeChanges, themeTable } from './theme-table.ts';

/** A value, three for small, medium and large displays, a colour by its role, a share such as "100%", or "content". */
type ThemeValue = number | string | number[];
export interface ThemeStyle {
    [name: string]: ThemeValue | { [name: string]: number };
}
/** Styles by "PART/STATE". */
export interface ThemeWidget {
    /**
     * Undefined lets a version change remove a selector that the base table has.
     */
    [selector: string]: ThemeStyle | undefined;
}
export interface ThemeTable {
    [widget: string]: ThemeWidget;
}
export type ThemeVersionChanges = { [Version in LvglVersion]?: ThemeTable };

/** A style that the theme gives to a part of an object in a state. */
export interface ThemeEntry {
    part: number;
    state: number;
    values: StyleValues;
}

const lightColors: { [role: string]: number } = {
    screen: 0xf5f5f5,
    text: 0x212121,
    card: 0xffffff,
    grey: 0xe0e0e0,
    scrollbar: 0x9e9e9e,
    disabled: 0xe0e0e0,
    placeholder: 0xbdbdbd
};
const darkColors: { [role: string]: number } = {
    screen: 0x15171a,
    text: 0xfafafa,
    card: 0x282b30,
    grey: 0x2f3237,
    scrollbar: 0x616161,
    disabled: 0x616161,
    placeholder: 0x616161
};
const accents: { [role: string]: number } = { primary: 0x2196f3, secondary: 0xf44336 };
const LARGE_FROM = 720;
const SMALL_UP_TO = 320;

const parts: { [name: string]: number } = {
    MAIN: Part.main,
    SCROLLBAR: Part.scrollbar,
    INDICATOR: Part.indicator,
    KNOB: Part.knob,
    SELECTED: Part.selected,
    ITEMS: Part.items,
    TICKS: Part.ticks,
    CURSOR: Part.cursor,
    TEXTAREA_PLACEHOLDER: Part.placeholder
};
const states: { [name: string]: number } = {
    DEFAULT: State.default,
    CHECKED: State.checked,
    FOCUSED: State.focused,
    FOCUS_KEY: State.focusKey,
    EDITED: State.edited,
    PRESSED: State.pressed,
    SCROLLED: State.scrolled,
    DISABLED: State.disabled
};

/** LVGL's default theme for one version, display and brightness. */
export class Theme {
    /**
     * Filled on first use. Callers get the cached array itself, so changing it would affect later
     * calls.
     */
    private readonly entries = new Map<string, ThemeEntry[]>();
    private readonly sizeClass: number;
    private readonly colors: { [role: string]: number };

    constructor(
        private readonly version: LvglVersion,
        private readonly isDark: boolean,
        private readonly font: Font,
        display: { width: number; height: number }
    ) {
        // A display of 240 by 400 counts as 240 and small in 8.4.0, but as 400 and medium in other
        // versions.
        const side = version === '8.4.0' ? display.width : Math.max(display.width, display.height);
        // The index into lists of three: 320 is still small, 321 to 719 are medium, and 720 is
        // already large.
        this.sizeClass = side <= SMALL_UP_TO ? 0 : side < LARGE_FROM ? 1 : 2;
        this.colors = { ...(isDark ? darkColors : lightColors), ...accents };
    }

    /** The styles of a kind of widget, such as "button" or "tabview.tab". */
    stylesOf(widget: string): ThemeEntry[] {
        let entries = this.entries.get(widget);
        if (!entries) this.entries.set(widget, (entries = this.read(widget)));
        return entries;
    }

    private read(widget: string): ThemeEntry[] {
        return this.describe(widget).map(({ selector, values }) => {
            const [part, state] = selector.split('/') as [string, string];
            // State codes are bits, so "CHECKED|PRESSED" becomes one code with both set. A name
            // that is not in the maps above would go unnoticed here.
            return { part: parts[part]!, state: state.split('|').reduce((code, name) => code | states[name]!, 0), values };
        });
    }

    /** The same with the names of parts and states, such as "MAIN/CHECKED|PRESSED". */
    describe(widget: string): { selector: string; values: StyleValues }[] {
        // The copy keeps Object.assign below from writing into the shared table.
        const table = { ...themeTable[widget] };
        const index = LVGL_VERSIONS.indexOf(this.version);
        // Goes from the end of the list back to the theme's own version, whose changes come last
        // and win. This relies on versions being listed from old to new. For 9.3.0, the changes of
        // 9.4.0 are applied first.
        for (const version of LVGL_VERSIONS.slice(index).reverse()) Object.assign(table, themeChanges[version]?.[widget]);
        return Object.entries(table).flatMap(([selector, style]) => (style ? [{ selector, values: this.resolve(style) }] : []));
    }

    private resolve({ pad_all, pad_gap, inLight, ...rest }: ThemeStyle): StyleValues {
        // From general to specific: a single side such as pad_top overrides pad_all, and plain
        // keys override those in inLight.
        const all: ThemeStyle = {
            ...(pad_all !== undefined && { pad_top: pad_all, pad_bottom: pad_all, pad_left: pad_all, pad_right: pad_all }),
            ...(pad_gap !== undefined && { pad_row: pad_gap, pad_column: pad_gap }),
            ...(!this.isDark && (inLight as ThemeStyle | undefined)),
            ...rest
        };
        return Object.fromEntries(Object.entries(all).map(([name, value]) => [name as StyleName, this.resolveValue(name, value as ThemeValue)]));
    }

    private resolveValue(name: string, value: ThemeValue): StyleValues[StyleName] {
        if (Array.isArray(value)) return value[this.sizeClass]!;
        if (typeof value === 'number') return value;
        if (name === 'text_font') return this.font;
        if (name === 'bg_image_src') return '\uf00c';
        if (value === 'content') return CONTENT;
        return value.endsWith('%') ? percent(parseInt(value)) : this.colors[value]!;
    }
}
