import type { QelNode } from '../../../project/common/model/object-tree.ts';
import { isLVGLProject } from '../../../project/common/project/project-types.ts';

export interface ColorFormatItem {
    id: number;
    label: string;
}

const DEPTHS = [16, 32].map(id => ({ id, label: String(id) }));

let getLvglFormats: (object: QelNode) => ColorFormatItem[] = () => DEPTHS;

/** LVGL's versions have formats of their own. */
export function provideLvglColorFormats(getFormats: typeof getLvglFormats): void {
    getLvglFormats = getFormats;
}

/** What a bitmap's `bpp` can be: bits per pixel, and in LVGL projects the code of a colour format. */
export const getColorFormats = (object: QelNode): ColorFormatItem[] => (isLVGLProject(object) ? getLvglFormats(object) : DEPTHS);
