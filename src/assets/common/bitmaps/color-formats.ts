import { providedFunction } from '../../../base/common/provided.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import { isLVGLProject } from '../../../project/common/project/project-types.ts';

export interface ColorFormatItem {
    id: number;
    label: string;
    /** What the device doesn't show of an image in this format. The editor shows all of it. */
    loss?: string;
}

const DEPTHS = [16, 32].map(id => ({ id, label: String(id) }));

/** LVGL's versions have formats of their own. */
export const [getLvglFormats, provideLvglColorFormats] = providedFunction<(object: QelNode) => ColorFormatItem[]>(() => DEPTHS);

/** What a bitmap's `bpp` can be: bits per pixel, and in LVGL projects the code of a colour format. */
export const getColorFormats = (object: QelNode): ColorFormatItem[] => (isLVGLProject(object) ? getLvglFormats(object) : DEPTHS);
