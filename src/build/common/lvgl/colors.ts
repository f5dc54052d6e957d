import { ColorFormat, ColorFormatType } from '../../../assets/common/colors/color-format.ts';
import type { Project } from '../../../project/common/project/project.ts';

/** A colour of the project in C. Those of themes are looked up in a table, for the theme of this index. */
export function toColorExpression(project: Project, color: string, themeIndex: string): { text: string; isFromTheme: boolean } {
    const text = write(project, ColorFormat.parse(color, project), themeIndex);
    return { text, isFromTheme: text.includes('theme_colors') };
}

function write(project: Project, format: ColorFormat, themeIndex: string): string {
    const { formatType, innerColor, levelByte, name } = format;
    if (innerColor) return `lv_color_${formatType}(${write(project, innerColor, themeIndex)}, ${levelByte})`;
    const index = formatType === ColorFormatType.THEME_NAME ? project.projectWithThemes.colorToIndexMap.get(name) : undefined;
    return `lv_color_hex(${index === undefined ? format.getHexNumString().toLowerCase() : `theme_colors[${themeIndex}][${index}]`})`;
}
