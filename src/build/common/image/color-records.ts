import { strToColor16, strToColor32 } from '../../../base/common/device-colors.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { Assets } from '../assets/asset-collector.ts';
import type { RecordWriter } from './data-buffer.ts';

/** LVGL takes colours of 32 bits, whatever the display has. */
export const has16BitColors = ({ projectTypeTraits, settings }: Project): boolean => !projectTypeTraits.isLVGL && settings.general.colorBpp === '16';

/** Writes the offset to the values of all colours: of those that themes change for each theme, then of the others. */
export function writeColors(assets: Assets, writer: RecordWriter): void {
    const { project, colors } = assets;
    const has16Bits = has16BitColors(project);
    const writeColor = (color: string) =>
        has16Bits ? writer.writeUint16(strToColor16(color) || 0) : writer.writeUint32(strToColor32(color) || 0);
    writer.writeObjectOffset(() => {
        const owner = project.projectWithThemes;
        const themes = project.masterProject ? [] : (owner.themes ?? []);
        writer.writeArray(themes, theme => {
            writer.writeObjectOffset(() => writer.writeString(theme.name ?? ''));
            const themeId = (theme as QelObject).objID;
            // In the order of their numbers, which ids can change.
            writer.writeNumberArray(owner.buildColors, color => writeColor(owner.getThemeColor(themeId, (color as QelObject).objID)));
        });
        writer.writeNumberArray(colors.customColors, writeColor);
    });
}
