/*
 * Paints the readings into a raw pixel buffer and encodes it as PNG. Each output gets a column
 * with voltage above current and a bar below, all gray when it is off. Every call measures anew,
 * so the noise makes two pictures differ slightly.
 */
import { encodePng } from '../../../base/node/png.ts';
import type { BenchModel } from './bench-model.ts';

const WIDTH = 320;
const HEIGHT = 180;

type Color = [red: number, green: number, blue: number];
const BACKGROUND: Color = [16, 20, 28];
const VOLTAGE: Color = [255, 196, 0];
const CURRENT: Color = [90, 220, 255];
const OFF: Color = [90, 96, 108];

/** Which of the seven segments light up for a digit: top, upper right, lower right, bottom, lower left, upper left, middle. */
const SEGMENTS: Record<string, string> = {
    0: '1111110', 1: '0110000', 2: '1101101', 3: '1111001', 4: '0110011',
    5: '1011011', 6: '1011111', 7: '1110000', 8: '1111111', 9: '1111011', '-': '0000001'
};

/** The instrument's screen as a PNG file: voltage and current of both outputs in large digits. */
export function drawScreenshot(model: BenchModel): Buffer {
    // Every row starts with a filter byte that stays 0, hence the 1 added to the row length and to
    // each pixel's offset.
    const pixels = Buffer.alloc(HEIGHT * (1 + WIDTH * 3));
    const fill = (left: number, top: number, width: number, height: number, color: Color) => {
        for (let y = top; y < top + height; y++)
            for (let x = left; x < left + width; x++) pixels.set(color, y * (1 + WIDTH * 3) + 1 + x * 3);
    };
    fill(0, 0, WIDTH, HEIGHT, BACKGROUND);
    model.channels.forEach((channel, index) => {
        // The columns start at 12 and 168, and the bars end at 308 of 320 pixels. fill doesn't
        // clip, so anything wider would run into the next row.
        const left = 12 + index * 156;
        const { voltage, current } = model.measure(index);
        drawNumber(fill, left, 24, voltage.toFixed(2), channel.output ? VOLTAGE : OFF);
        drawNumber(fill, left, 100, current.toFixed(3), channel.output ? CURRENT : OFF);
        fill(left, 168, 140, 4, channel.output ? [60, 200, 90] : OFF);
    });
    return encodePng(WIDTH, HEIGHT, pixels);
}

function drawNumber(fill: (left: number, top: number, width: number, height: number, color: Color) => void, left: number, top: number, text: string, color: Color) {
    for (const character of text) {
        if (character === '.') {
            fill(left, top + 48, 4, 4, color);
            // A point takes 8 pixels and a digit 28, so "12.00" is 120 wide.
            left += 8;
            continue;
        }
        const places = [
            [4, 0, 14, 4], [18, 4, 4, 20], [18, 28, 4, 20], [4, 48, 14, 4], [0, 28, 4, 20], [0, 4, 4, 20], [4, 24, 14, 4]
        ];
        places.forEach(([x, y, width, height], segment) => {
            // A character without an entry in SEGMENTS draws nothing but still takes its place.
            // The minus sign is needed because noise around zero can give "-0.00".
            if (SEGMENTS[character]?.[segment] === '1') fill(left + x, top + y, width, height, color);
        });
        left += 28;
    }
}
