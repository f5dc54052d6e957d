import { clamp } from '../../../base/common/numbers.ts';
import { ColorFormat, ColorFormatType } from '../../../assets/common/colors/color-format.ts';
import type { Project } from '../../../project/common/project/project.ts';

/** A colour of the project in C. Those of themes are looked up in a table, for the theme of this index. */
export function toColorExpression(project: Project, color: string, themeIndex: string): { text: string; isFromTheme: boolean } {
    const format = ColorFormat.parse(color, project);
    const fromTheme = (name: string) => {
        const index = project.projectWithThemes.colorToIndexMap.get(name);
        return index === undefined ? undefined : `theme_colors[${themeIndex}][${index}]`;
    };
    const { formatType, innerColor, level, levelFormat } = format;
    if (innerColor) {
        const themed = innerColor.formatType === ColorFormatType.THEME_NAME ? fromTheme(innerColor.name) : undefined;
        const amount = levelFormat === 'decimal' ? level : clamp(Math.round((255 * level) / 100), 0, 255);
        return { text: `lv_color_${formatType}(lv_color_hex(${themed ?? innerColor.getHexNumString().toLowerCase()}), ${amount})`, isFromTheme: themed !== undefined };
    }
    const themed = formatType === ColorFormatType.THEME_NAME ? fromTheme(format.name) : undefined;
    return { text: `lv_color_hex(${themed ?? format.getHexNumString().toLowerCase()})`, isFromTheme: themed !== undefined };
}
