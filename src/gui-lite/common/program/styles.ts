/*
 * Gathers the styles, fonts and colors that a program uses into numbered lists. A request for a
 * style's number makes its record on first use, and this in turn asks for the numbers of its
 * colors and its font. Numbers are positions in lists that only grow, so a number once given out
 * stays valid. Styles are told apart by their look, fonts by the object itself.
 */
import type { Font } from '../../../assets/common/fonts/font.ts';
import { Style } from '../../../pages/common/styles/style.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { partsOf } from '../../../project/common/project/project-parts.ts';
import { LiteColors } from './colors.ts';
import { getLiteFont, type LiteFont, NO_FONT } from './fonts.ts';
import type { Problems } from './problems.ts';

/** The flags of the library's header. */
export const STYLE_FLAGS = {
    HORZ_ALIGN_LEFT: 0,
    HORZ_ALIGN_RIGHT: 1,
    HORZ_ALIGN_CENTER: 2,
    VERT_ALIGN_TOP: 0,
    VERT_ALIGN_BOTTOM: 4,
    VERT_ALIGN_CENTER: 8,
    BLINK: 16
} as const;

type StyleFlag = keyof typeof STYLE_FLAGS;

/** The fields of a style in the order of the library's header. */
export interface LiteStyle {
    /**
     * One horizontal and one vertical name, then BLINK where it is set. Centered both ways and
     * blinking, the values are 2, 8 and 16, together 26; left and top add nothing.
     */
    readonly flags: readonly StyleFlag[];
    /**
     * Like the other colors here, a number that LiteColors gave out, not the color itself.
     */
    readonly background_color: number;
    readonly color: number;
    readonly active_background_color: number;
    readonly active_color: number;
    readonly border_size_top: number;
    readonly border_size_right: number;
    readonly border_size_bottom: number;
    readonly border_size_left: number;
    readonly border_color: number;
    /**
     * The position in the fonts of Looks, or NO_FONT.
     */
    readonly font: number;
    readonly padding_top: number;
    readonly padding_right: number;
    readonly padding_bottom: number;
    readonly padding_left: number;
}

/** What pages look like. Everything joins its list when it is first used, and keeps its number. */
export class Looks {
    readonly colors: LiteColors;
    readonly fonts: LiteFont[] = [];
    /**
     * The position is the number of the style, so entries must not be moved or removed.
     */
    readonly styles: { style: Style; record: LiteStyle }[] = [];
    private readonly styleNumbers = new Map<string, number>();
    private readonly fontNumbers = new Map<Font, number>();

    constructor(
        private readonly project: Project,
        private readonly problems: Problems
    ) {
        // Has to be there before the loop below, whose records ask it for numbers.
        this.colors = new LiteColors(project);
        // These styles come first and get the lowest numbers, whether or not a widget uses them.
        for (const style of project.allStyles) if (style.alwaysBuild) this.getStyleNumber(style);
    }

    /** Styles that look alike share one. What has none looks like the project's first. */
    getStyleNumber(wanted: Style | undefined): number {
        const style = wanted ?? this.project.allStyles[0];
        if (!style) {
            this.problems.report(this.project, 'The project needs a style');
            // There is no record behind this 0. The problem just reported keeps the program from
            // running, so the number only lets the compiler go on and find more.
            return 0;
        }
        const { look, parentStyle } = style;
        let number = this.styleNumbers.get(look);
        if (number === undefined) {
            // The one that has a name, so that people find it in the code.
            const named = !style.name && parentStyle?.look === look ? parentStyle : style;
            // push() answers the new length, so the first style gets 0. The record is made before
            // the style joins the list.
            number = this.styles.push({ style: named, record: this.makeRecord(named) }) - 1;
            this.styleNumbers.set(look, number);
        }
        return number;
    }

    private makeRecord(style: Style): LiteStyle {
        // Whatever is neither left nor right, or neither top nor bottom, ends up centered, also
        // when nothing is set.
        const { alignHorizontal: horizontal, alignVertical: vertical } = Object.fromEntries(['alignHorizontal', 'alignVertical'].map(name => [name, style.getStyleProperty(name)]));
        // A color that isn't set becomes '#00000000', which takes a number like any other.
        const color = (name: string) => this.colors.getNumber(String(style.getStyleProperty(name, false) ?? '#00000000'));
        const { borderSizeRect: border, paddingRect: padding } = style;
        return {
            flags: [
                horizontal === 'left' ? 'HORZ_ALIGN_LEFT' : horizontal === 'right' ? 'HORZ_ALIGN_RIGHT' : 'HORZ_ALIGN_CENTER',
                vertical === 'top' ? 'VERT_ALIGN_TOP' : vertical === 'bottom' ? 'VERT_ALIGN_BOTTOM' : 'VERT_ALIGN_CENTER',
                ...(style.getStyleProperty('blink') ? (['BLINK'] as const) : [])
            ],
            background_color: color('backgroundColor'),
            color: color('color'),
            active_background_color: color('activeBackgroundColor'),
            active_color: color('activeColor'),
            border_size_top: border.top,
            border_size_right: border.right,
            border_size_bottom: border.bottom,
            border_size_left: border.left,
            border_color: color('borderColor'),
            font: this.getFontNumber(style),
            padding_top: padding.top,
            padding_right: padding.right,
            padding_bottom: padding.bottom,
            padding_left: padding.left
        };
    }

    /** A style without a font takes the project's first. */
    private getFontNumber(style: Style): number {
        const font = (style.fontObject ?? partsOf(this.project).fonts?.[0]) as Font | undefined;
        if (!font) return NO_FONT;
        let number = this.fontNumbers.get(font);
        if (number === undefined) {
            const made = getLiteFont(font);
            // Runs once for each font, as later styles find its number in the map, so its faults
            // aren't reported again for every style.
            for (const { object, text } of made.faults) this.problems.report(object, text);
            number = this.fonts.push(made) - 1;
            this.fontNumbers.set(font, number);
        }
        return number;
    }
}
