import { parseColorString } from '../../../base/common/colors.ts';
import type { Rgb } from '../../../base/common/color-models.ts';
import { ColorFormat } from '../../../assets/common/colors/color-format.ts';
import type { Project } from '../../../project/common/project/project.ts';

/** In a style, in place of a colour. */
export const TRANSPARENT = 0xffff;

interface LiteColor {
    /** As a style names it. */
    readonly text: string;
    /** A colour of the project, which each theme has for itself. */
    readonly isThemed: boolean;
}

interface LiteTheme {
    readonly name: string;
    /** Nothing for what is no colour of the project. */
    getColor(name: string): string | undefined;
}

/** The colours of a project, and those that its styles name themselves. Each theme has a value for all of them. */
export class LiteColors {
    readonly list: LiteColor[];
    /** A project without a theme has one all the same. */
    readonly themes: readonly LiteTheme[];
    private readonly numbers = new Map<string, number>();
    private readonly project: Project;

    constructor(project: Project) {
        this.project = project.projectWithThemes;
        const { colors = [], themes = [] } = this.project;
        this.list = colors.map(({ name }) => ({ text: name, isThemed: true }));
        for (const [number, { text }] of this.list.entries()) this.numbers.set(text, number);
        const ids = new Map(colors.map(({ name, objID }) => [name, objID]));
        const made = themes.map(({ name, objID }) => ({
            name,
            getColor: (color: string) => (ids.has(color) ? this.project.getThemeColor(objID, ids.get(color)!) : undefined)
        }));
        this.themes = made.length > 0 ? made : [{ name: 'default', getColor: () => undefined }];
    }

    getNumber(text: string): number {
        const known = this.numbers.get(text);
        if (known !== undefined) return known;
        const plain = parseColorString(text);
        if (plain?.a === 0) return TRANSPARENT;
        // Written in another way, it is the same colour.
        const key = plain ? `${plain.r},${plain.g},${plain.b}` : text;
        const number = this.numbers.get(key) ?? this.list.push({ text, isThemed: false }) - 1;
        this.numbers.set(key, number);
        this.numbers.set(text, number);
        return number;
    }

    getValue({ text, isThemed }: LiteColor, theme: LiteTheme): Rgb {
        const written = isThemed ? (theme.getColor(text) ?? '#000000') : text;
        const { r, g, b } = parseColorString(written) ?? ColorFormat.parse(written, this.project, name => theme.getColor(name));
        return { r, g, b };
    }
}
