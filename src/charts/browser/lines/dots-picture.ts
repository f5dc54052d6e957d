/*
 * Paints a line as a bitmap that holds, for each pixel, how many samples fall on it. A call of
 * paint first asks the source for the wanted area, unless an answer is still awaited, and then
 * draws the picture at hand, stretched and shifted to fit. A direct answer is stored at once; a
 * promised one ends in onChange, so that the owner paints again and the area wanted by then can be
 * asked for. The coloured canvas is kept until picture or colour changes.
 */
import { getColorRGB } from '../../../base/common/colors.ts';
import type { DotArea } from '../../common/samples/sample-dots.ts';
import type { SampleSource } from '../../common/samples/sample-source.ts';
import type { Painting } from './waveform-painter.ts';

interface Picture {
    area: DotArea;
    dots: Uint8Array;
}

/** The more samples share a pixel, the less each covers it. */
const LEAST_OPACITY = 0.4;

/** Every sample of a line as a translucent dot. It takes its time: meanwhile the last picture is moved to its place. */
export class DotsPicture {
    private picture: Picture | undefined;
    private drawn: { picture: Picture; color: string; canvas: OffscreenCanvas } | undefined;
    private isAsking = false;

    constructor(
        private readonly source: SampleSource,
        /** Another picture is here now. */
        private readonly onChange: () => void
    ) {}

    paint({ context, ratio, color }: Painting, area: DotArea): void {
        if (!this.isAsking && !isSame(this.picture?.area, area)) this.ask(area);
        if (!this.picture) return;
        const { canvas } = this.draw(this.picture, color);
        const shown = this.picture.area;
        // A picture taken at 200 samples per pixel and shown at 100 gets a scaleX of 2, so each
        // old pixel covers two new ones.
        const scaleX = shown.samplesPerPixel / area.samplesPerPixel;
        const scaleY = area.pixelsPerValue / shown.pixelsPerValue;
        const left = (shown.from - area.from) / area.samplesPerPixel;
        // Values grow upwards but rows downwards, so the place is reckoned from the bottom: with
        // the same lowest value it is just the height of the area.
        const bottom = area.height - (shown.lowest - area.lowest) * area.pixelsPerValue;
        context.imageSmoothingEnabled = false;
        context.drawImage(canvas, left * ratio, (bottom - shown.height * scaleY) * ratio, shown.width * scaleX * ratio, shown.height * scaleY * ratio);
    }

    private ask(area: DotArea): void {
        const answer = this.source.dots(area);
        if (!(answer instanceof Promise)) {
            this.picture = { area, dots: answer };
            return;
        }
        this.isAsking = true;
        answer
            .then(
                dots => (this.picture = { area, dots }),
                error => console.error('Samples of a chart could not be read:', error)
            )
            .finally(() => {
                this.isAsking = false;
                this.onChange();
            });
    }

    private draw(picture: Picture, color: string): { canvas: OffscreenCanvas } {
        // Comparing the object is enough, as each answer makes a new picture.
        if (this.drawn?.picture === picture && this.drawn.color === color) return this.drawn;
        const { width, height, samplesPerPixel } = picture.area;
        const canvas = new OffscreenCanvas(width, height);
        const image = new ImageData(width, height);
        const { r, g, b } = getColorRGB(color);
        const passes = Math.max(Math.floor(samplesPerPixel), 1);
        // One sample per pixel gives 1, three give 0.6. At 0.6 one dot has the opacity byte 153
        // and two dots 214, so denser places look stronger.
        const opacity = LEAST_OPACITY + (1 - LEAST_OPACITY) / passes;
        // One number for each pixel: red is the lowest byte, opacity the highest.
        const colors = Uint32Array.from({ length: 256 }, (_, dots) => ((Math.round(255 * (1 - (1 - opacity) ** dots)) << 24) | (b << 16) | (g << 8) | r) >>> 0);
        // A view of the image's own bytes: what is written here is already in the image.
        const pixels = new Uint32Array(image.data.buffer);
        for (let pixel = 0; pixel < pixels.length; pixel++) pixels[pixel] = colors[picture.dots[pixel]!]!;
        canvas.getContext('2d')!.putImageData(image, 0, 0);
        this.drawn = { picture, color, canvas };
        return this.drawn;
    }
}

const isSame = (a: DotArea | undefined, b: DotArea): boolean => a !== undefined && Object.entries(b).every(([name, value]) => a[name as keyof DotArea] === value);
