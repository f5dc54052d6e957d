import { type GlyphBitmap, packCoverage, pixelToAlpha } from '../../../assets/common/fonts/glyph-bitmap.ts';
import type { Glyph } from '../../../assets/common/fonts/glyph.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

/* Characters as images on the clipboard: black on white. */

export async function copyGlyph(glyph: Glyph): Promise<void> {
    const { glyphBitmap: bitmap } = glyph;
    if (!bitmap?.width || !bitmap.height) return;
    const canvas = new OffscreenCanvas(bitmap.width, bitmap.height);
    const context = canvas.getContext('2d')!;
    const image = context.createImageData(bitmap.width, bitmap.height);
    for (let y = 0; y < bitmap.height; y++)
        for (let x = 0; x < bitmap.width; x++) {
            const value = 255 - pixelToAlpha(glyph.getPixel(x, y), glyph.bpp);
            image.data.set([value, value, value, 255], (y * bitmap.width + x) * 4);
        }
    context.putImageData(image, 0, 0);
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': await canvas.convertToBlob({ type: 'image/png' }) })]);
}

/** Changes nothing when the clipboard has no image. */
export async function pasteGlyph(glyph: Glyph): Promise<void> {
    for (const item of await navigator.clipboard.read()) {
        const type = item.types.find(type => type.startsWith('image/'));
        if (!type) continue;
        const glyphBitmap = toGlyphBitmap(await createImageBitmap(await item.getType(type)), glyph.bpp);
        getProjectStore(glyph).updateObject(glyph, { width: glyphBitmap.width, height: glyphBitmap.height, glyphBitmap });
        return;
    }
}

function toGlyphBitmap(image: ImageBitmap, bpp: number): GlyphBitmap {
    const { width, height } = image;
    const context = new OffscreenCanvas(width, height).getContext('2d')!;
    context.drawImage(image, 0, 0);
    const { data } = context.getImageData(0, 0, width, height);
    const coverage = Array.from({ length: width * height }, (_, pixel) => {
        const [r, g, b, a] = data.subarray(pixel * 4) as unknown as [number, number, number, number];
        return Math.round((a / 255) * (255 - (r + g + b) / 3));
    });
    return packCoverage(coverage, width, height, bpp, 127);
}
