import { parseColorString, rgbToHexString } from '../../../base/common/colors.ts';
import type { Project } from '../../../project/common/project/project.ts';

export const TRANSPARENT_COLOR_INDEX = 65535;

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

    getIndex(text: string): number {
        if (text === 'transparent') return TRANSPARENT_COLOR_INDEX;
        const themeIndex = this.themeColors.get(text);
        if (themeIndex !== undefined) return themeIndex;
        const color = parseColorString(text);
        const value = color ? rgbToHexString(color.r, color.g, color.b).toUpperCase() : text.toUpperCase();
        const position = this.customColors.includes(value) ? this.customColors.indexOf(value) : this.customColors.push(value) - 1;
        // Custom colours of an applet must not meet the colours of its master project.
        return this.isCountedDown ? TRANSPARENT_COLOR_INDEX - 1 - position : this.themeColors.size + position;
    }
}
