import type { Hsv } from '../../../base/common/color-models.ts';
import { ColorFormat, ColorFormatType } from '../../../assets/common/colors/color-format.ts';
import type { Project } from '../../../project/common/project/project.ts';

/** How a colour is made lighter or darker: by a level in percent, or from 0 to 255. */
export interface Adjustment {
    mode: 'none' | 'lighten' | 'darken';
    level: number;
    format: 'percent' | 'decimal';
}

export const isAdjusted = ({ formatType }: ColorFormat): boolean =>
    formatType === ColorFormatType.DARKEN || formatType === ColorFormatType.LIGHTEN;

/** The colour itself, or the one that is made lighter or darker. */
export const baseOf = (color: ColorFormat): ColorFormat => (isAdjusted(color) && color.innerColor) || color;

export function adjustmentOf(color: ColorFormat): Adjustment {
    if (!isAdjusted(color)) return { mode: 'none', level: 25, format: 'percent' };
    return { mode: color.formatType as 'darken' | 'lighten', level: color.level, format: color.levelFormat === 'percent' ? 'percent' : 'decimal' };
}

/** The colour with other channels, written as a number: names can't say it. Numbers keep their notation. */
export function withHsv(color: ColorFormat, { h, s, v }: Hsv): ColorFormat {
    const copy = color.clone();
    if (copy.formatType !== ColorFormatType.HEX_HASH && copy.formatType !== ColorFormatType.HEX_0X) copy.formatType = ColorFormatType.HEX_HASH;
    copy.setFromHsv(h, s, v);
    return copy;
}

export function adjust(base: ColorFormat, { mode, level, format }: Adjustment, project: Project): ColorFormat {
    if (mode === 'none') return base;
    return ColorFormat.parse(`${mode}(${base}, ${format === 'percent' ? `${level}%` : level})`, project);
}

/** The same level in the other form. */
export const switchFormat = ({ mode, level, format }: Adjustment): Adjustment =>
    format === 'percent'
        ? { mode, level: Math.round((level / 100) * 255), format: 'decimal' }
        : { mode, level: Math.round((level / 255) * 100), format: 'percent' };
