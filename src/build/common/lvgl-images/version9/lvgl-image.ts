import { joinBytes } from '../../../../base/common/bytes.ts';
import { getFileName } from '../../../../base/common/file-names.ts';
import { projectFiles } from '../../../../project/common/store/project-files.ts';
import { inSlices } from '../../../../project/common/work-in-slices.ts';
import { toVariableName, writeSource } from './c-source.ts';
import { ColorFormat, findFormat, has_alpha, is_indexed, isRaw, ncolors } from './color-format.ts';
import { compressData, type CompressMethod } from './compress-data.ts';
import { decodeLvglImage } from './decode-image.ts';
import { encodeImage } from './encode-image.ts';
import { HeaderFlags, LVGLImageHeader } from './image-header.ts';
import { isPng, readImage, readSource, skipStrayBytes } from './read-image.ts';

/** The header has 16 bits for each size. */
const MOST = 0xffff;

/**
 * An image of LVGL 9: a palette for indexed formats, then rows of `stride` bytes, then for RGB565A8 the opacity of all pixels. In the raw
 * formats it may also be a whole image file, which the device unpacks; then it has no size.
 */
export class LVGLImage {
    stride = 0;
    premultiplied = false;
    data: Uint8Array = new Uint8Array();
    /** The file of which it was made. */
    private source: Uint8Array | undefined;

    constructor(
        public cf: number = ColorFormat.UNKNOWN,
        public w = 0,
        public h = 0,
        data?: Uint8Array
    ) {
        if (data) this.set_data(cf, w, h, data);
    }

    private get paletteSize(): number {
        return this.w * this.h > 0 ? ncolors(this.cf) * 4 : 0;
    }

    /** How many bytes its data has to have. */
    get data_len(): number {
        const alphaStride = this.cf === ColorFormat.RGB565A8 ? this.stride >> 1 : 0;
        return this.paletteSize + (this.stride + alphaStride) * this.h;
    }

    set_data(cf: number, w: number, h: number, data: Uint8Array, stride = 0): this {
        if (w > MOST || h > MOST) throw new Error(`w,h overflow: ${w}x${h}`);
        [this.cf, this.w, this.h] = [cf, w, h];
        this.stride = stride || new LVGLImageHeader(cf, w, h).stride;
        if (this.stride > MOST) throw new Error(`A row of the image takes ${this.stride} bytes, and LVGL has room for ${MOST}`);
        if (data.length !== this.data_len) throw new Error(`data length error got:${data.length}, expect:${this.data_len}`);
        this.data = data.slice();
        return this;
    }

    /**
     * Fills the image from a picture: a data URL, a path or the bytes of a file. "AUTO" takes the format that the name of the file holds
     * ("logo.RGB565.png"), else a list of colours.
     */
    async from_png(source: string | Uint8Array, cf: number | string = 'AUTO', background = 0): Promise<this> {
        const format = toFormat(cf) || (typeof source === 'string' && !source.startsWith('data:') ? findFormatInName(source) : ColorFormat.UNKNOWN);
        const bytes = await readSource(source);
        if (isRaw(format) && typeof source === 'string' && source.startsWith('data:')) {
            this.source = bytes;
            [this.cf, this.w, this.h, this.stride, this.data] = [format, 0, 0, 0, bytes];
            return this;
        }
        this.source = skipStrayBytes(bytes);
        const image = await readImage(this.source);
        const { cf: found, data, stride } = await inSlices(encodeImage(image, format, background));
        return this.set_data(found, image.width, image.height, data, stride);
    }

    /** Its pixels as a PNG file, as far as the format has kept them. */
    async to_png(fileName: string): Promise<void> {
        requireEnding(fileName, '.png');
        const { encode } = (await import('@cwasm/lodepng')).default;
        await projectFiles().write(fileName, encode(decodeLvglImage(this)));
    }

    /** Gives each row another length. */
    adjust_stride(stride = 0, align = 1): void {
        if (this.stride === 0) return console.warn('Cannot adjust stride for empty image');
        if (stride <= 0 && align < 1) throw new Error(`Invalid parameter, align:${align}, stride:${stride}`);
        const wanted = stride > 0 ? stride : new LVGLImageHeader(this.cf, this.w, this.h, 0, align).stride;
        if (wanted === this.stride) return;
        const { data, h, paletteSize, stride: old } = this;
        this.stride = data.length > 0 ? wanted : 0;
        this.data = new Uint8Array(this.data_len);
        this.data.set(data.subarray(0, paletteSize));
        const copyRows = (from: number, oldStride: number, to: number, newStride: number) => {
            for (let y = 0; y < h; y++) {
                const row = data.subarray(from + y * oldStride, from + y * oldStride + Math.min(oldStride, newStride));
                this.data.set(row, to + y * newStride);
            }
        };
        copyRows(paletteSize, old, paletteSize, wanted);
        if (this.cf === ColorFormat.RGB565A8) copyRows(old * h, old >> 1, wanted * h, wanted >> 1);
    }

    /** Multiplies the colours by their opacity, which saves the device the work. */
    premultiply(): void {
        const { cf, data, w, h, stride } = this;
        if (this.premultiplied) throw new Error('Image already pre-multiplied');
        if (!has_alpha(cf)) throw new Error(`Image has no alpha channel: ${cf}`);
        if (!is_indexed(cf) && cf !== ColorFormat.ARGB8888) throw new Error(`premultiply not implemented for ${cf}`);
        const multiply = (from: number, count: number) => {
            for (let at = from; at < from + count * 4; at += 4)
                for (let channel = at; channel < at + 3; channel++) data[channel] = (data[channel]! * data[at + 3]!) >> 8;
        };
        if (is_indexed(cf)) multiply(0, this.paletteSize / 4);
        else for (let y = 0; y < h; y++) multiply(y * stride, w);
        this.premultiplied = true;
    }

    /** The content of an image file. */
    async to_bin_as_buffer(compress: CompressMethod = 'NONE'): Promise<Uint8Array<ArrayBuffer>> {
        const data = await inSlices(compressData(this.cf, compress, this.data));
        const flags = (compress === 'NONE' ? 0 : HeaderFlags.COMPRESSED) | (this.premultiplied ? HeaderFlags.PREMULTIPLIED : 0);
        return joinBytes([new LVGLImageHeader(this.cf, this.w, this.h, this.stride, 1, flags).binary, data]);
    }

    async to_bin(fileName: string, compress: CompressMethod = 'NONE'): Promise<this> {
        requireEnding(fileName, '.bin');
        await projectFiles().write(fileName, await this.to_bin_as_buffer(compress));
        return this;
    }

    /** A constant of C, with the name that is given or that of the file. */
    to_c_array_as_string(fileName = 'image', outputName?: string, compress: CompressMethod = 'NONE'): Promise<string> {
        return inSlices(this.writeSource(outputName ?? toVariableName(fileName), compress));
    }

    async to_c_array(fileName: string, outputName?: string, compress: CompressMethod = 'NONE'): Promise<void> {
        requireEnding(fileName, '.c');
        await projectFiles().write(fileName, await this.to_c_array_as_string(fileName, outputName, compress));
    }

    private *writeSource(name: string, compress: CompressMethod): Generator<void, string> {
        const { cf, data, paletteSize, premultiplied, stride } = this;
        const flags = [...(compress === 'NONE' ? [] : ['LV_IMAGE_FLAGS_COMPRESSED']), ...(premultiplied ? ['LV_IMAGE_FLAGS_PREMULTIPLIED'] : [])];
        const file = isRaw(cf) && compress === 'NONE' ? [data, this.source].find(bytes => bytes && isPng(bytes)) : undefined;
        // Its source ends with an empty line.
        if (file) return `${yield* writeSource({ name, cf, flags, w: 0, h: 0, stride: 0, blocks: [{ data: file, bytesInLine: 16 }] })}\n`;
        const blocks = [
            { data: data.subarray(0, paletteSize), bytesInLine: 16 },
            { data: data.subarray(paletteSize), bytesInLine: stride || 16 }
        ];
        const packed = compress === 'NONE' ? undefined : { data: yield* compressData(cf, compress, data), bytesInLine: 16 };
        return yield* writeSource({ name, cf, flags, w: this.w, h: this.h, stride, blocks: packed ? [packed] : blocks.filter(block => block.data.length > 0) });
    }
}

function requireEnding(fileName: string, ending: string): void {
    if (!fileName.endsWith(ending)) throw new Error(`filename not ended with '${ending}'`);
}

/** A format by its number or name; none for "AUTO". */
function toFormat(cf: number | string): number {
    if (typeof cf === 'number') return cf;
    const name = cf.toUpperCase();
    const number = name === 'AUTO' ? ColorFormat.UNKNOWN : (findFormat(name) ?? (name.trim() ? Number(name) : NaN));
    if (Number.isNaN(number)) throw new Error(`Unknown color format: ${cf}`);
    return number;
}

const findFormatInName = (path: string): number =>
    getFileName(path)
        .split('.')
        .slice(1, -1)
        .map(findFormat)
        .find(format => format !== undefined) ?? ColorFormat.UNKNOWN;
