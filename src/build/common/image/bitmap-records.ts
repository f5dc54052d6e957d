import { delay } from '../../../base/common/delay.ts';
import { type BitmapData, TRANSPARENT_PIXEL } from '../../../assets/common/bitmaps/bitmap-pixels.ts';
import type { Bitmap } from '../../../assets/common/bitmaps/bitmap.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { isV3OrNewerProject } from '../../../project/common/project/project-types.ts';
import type { Assets } from '../assets/asset-collector.ts';
import { type BuildOption, collectProjects } from '../assets/asset-lists.ts';
import type { BuildMessages } from '../assets/build-messages.ts';
import { isTransparent } from '../assets/color-indexes.ts';
import type { RecordWriter } from './data-buffer.ts';

/** Older files don't say it. */
const USUAL_BPP = 16;

/** How long images may be decoded at a time, in milliseconds. */
const SLICE = 8;

/** LVGL has pictures of its own form; a dashboard that runs here shows the files themselves. */
const hasBitmaps = ({ projectTypeTraits: { isLVGL, isDashboard } }: Project, option: BuildOption): boolean => !isLVGL && !(isDashboard && option === 'buildAssets');

/** Reads the images that a build writes: writers of records don't wait. Everything else goes on meanwhile. */
export async function loadImages(project: Project, option: BuildOption): Promise<void> {
    if (!hasBitmaps(project, option)) return;
    // Old devices get a copy of what a project uses of its master.
    const masters = isV3OrNewerProject(project) ? [] : (project.masterProject ?? []);
    const bitmaps = collectProjects(project).concat(masters).flatMap(({ bitmaps }) => (bitmaps ?? []) as Bitmap[]);
    // What can't be read is reported when it is written.
    const load = (bitmap: Bitmap) => bitmap.loadImage().catch(() => undefined);
    const fromFiles = bitmaps.filter(({ isEmbedded }) => !isEmbedded).map(load);
    let end = performance.now() + SLICE;
    for (const bitmap of bitmaps.filter(({ isEmbedded }) => isEmbedded)) {
        await load(bitmap);
        if (performance.now() < end) continue;
        await delay(0);
        end = performance.now() + SLICE;
    }
    await Promise.all(fromFiles);
}

/** Writes the list of bitmaps with their pixels. `loadImages` comes first. */
export function writeBitmaps(assets: Assets, writer: RecordWriter): void {
    const bitmaps = hasBitmaps(assets.project, assets.option) ? (assets.lists.bitmaps as Bitmap[]) : [];
    writer.writeArray(bitmaps, bitmap => {
        // Nothing in the pixels refers to anything that needs a number.
        if (!writer.isDryRun) writeBitmap(writer, bitmap, convertBitmap(assets, bitmap));
    });
}

function writeBitmap(writer: RecordWriter, { name }: Bitmap, { width, height, bpp, pixels }: BitmapData): void {
    writer.writeInt16(width);
    writer.writeInt16(height);
    writer.writeInt16(bpp);
    writer.writeInt16(0);
    writer.writeObjectOffset(() => writer.writeString(name));
    writer.writeUint8Array(pixels);
}

/** The pixels of a bitmap as devices have them. */
export function convertBitmap(assets: BuildMessages & Pick<Assets, 'option' | 'colors'>, bitmap: Bitmap): BitmapData {
    const { project, option, colors } = assets;
    const image = bitmap.imagePixels;
    if (!image) {
        assets.reportWarning(bitmap, `The image of the bitmap "${bitmap.name}" can't be read: a transparent pixel takes its place`);
        return TRANSPARENT_PIXEL;
    }
    const widest = Math.max(image.width, image.height);
    if (widest > 32767) assets.reportError(bitmap, `The image has ${widest} pixels in a row or column. A device holds up to 32767 there`);
    const colorOrder = option === 'buildAssets' ? 'RGB' : project.settings.general.bitmapColorFormat;
    const background: string | undefined = bitmap.backgroundStyle?.getStyleProperty('backgroundColor', false);
    return bitmap.toBitmapData(image, bitmap.bpp ?? USUAL_BPP, colorOrder, isTransparent(background) ? 'transparent' : colors.toFixedColor(background!));
}
