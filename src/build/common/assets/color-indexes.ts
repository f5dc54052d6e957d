import { parseColorString, rgbToHexString } from '../../../base/common/colors.ts';
import { ColorFormat } from '../../../assets/common/colors/color-format.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { TRANSPARENT_COLOR_INDEX } from '../image/format.ts';

/** Also in the form that styles give it. */
export const isTransparent = (text: string | undefined): boolean => !text || text === 'transparent' || text === 'rgba(0, 0, 0, 0)';

/** The colours of a build by their numbers: first those that themes change, then every other one that is used. */
export class ColorIndexes {
    readonly customColors: string[] = [];
    private readonly themeColors: ReadonlyMap<string | undefined, number>;
    private readonly isCountedDown: boolean;

    constructor(private readonly project: Project) {
        const names = project.buildColors.map(({ name }) => name);
        this.themeColors = new Map(names.map((name, index) => [name, index]));
        this.isCountedDown = project.masterProject !== undefined;
    }

    /** For each colour of the project its place among the theme colours, where ids give them another order. */
    get projectColorIndexes(): readonly number[] | undefined {
        const indexes = (this.project.colors ?? []).map(({ name }) => this.themeColors.get(name) ?? 0);
        return indexes.some((index, position) => index !== position) ? indexes : undefined;
    }

    /** A colour that can't change with the theme, as "#" and six digits. What is made of project colours takes them from the first theme. */
    toFixedColor(text: string): string {
        return ColorFormat.parse(text, this.project, name => this.getFirstThemeColor(name)).getHexString();
    }

    private getFirstThemeColor(name: string): string {
        const { projectWithThemes: project } = this.project;
        const theme = project.themes?.[0];
        return (theme && project.getNamedColor(theme.objID, name)) ?? '#000000';
    }

    getIndex(text: string): number {
        if (isTransparent(text)) return TRANSPARENT_COLOR_INDEX;
        const themeIndex = this.themeColors.get(text);
        if (themeIndex !== undefined) return themeIndex;
        const color = parseColorString(this.toFixedColor(text));
        const value = color ? rgbToHexString(color.r, color.g, color.b).toUpperCase() : text.toUpperCase();
        const position = this.customColors.includes(value) ? this.customColors.indexOf(value) : this.customColors.push(value) - 1;
        // Custom colours of an applet must not meet the colours of its master project.
        return this.isCountedDown ? TRANSPARENT_COLOR_INDEX - 1 - position : this.themeColors.size + position;
    }
}
