/*
 * Paints a number as a half-circle dial with ticks, a threshold mark and the value in figures.
 * paintGauge first gets a usable range, then turns numbers into angles, so that the helpers work
 * with angles and one shared dial that follows from the size of the surface. Band, threshold and
 * ticks are painted in this order, each over what is already there, and the figures come last.
 */
import { clamp } from '../../../../base/common/numbers.ts';
import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { Outline } from '../../../../pages/common/device-drawing/outline.ts';
import { parsePixelColor } from '../../../../pages/common/device-drawing/pixel-color.ts';
import { drawBackground, drawText, measureStr } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';
import { getStep, getTicks } from './ticks.ts';

interface GaugeLook {
    value: unknown;
    min: unknown;
    max: unknown;
    /** Any other than a number isn't marked. */
    threshold: unknown;
    unit: string;
    style: DrawnStyle;
    barStyle: DrawnStyle;
    valueStyle: DrawnStyle;
    ticksStyle: DrawnStyle;
    thresholdStyle: DrawnStyle;
}

/** Room for the texts around the half circle. */
const MARGIN = 56;
const BOTTOM = 8;

/**
 * A half circle that is filled from the left. Angles are in degrees, 0 to the right and 180 to the left. Its lines have the colours of the
 * styles as they are, not as the display rounds them.
 */
export function paintGauge(surface: Surface, look: GaugeLook): void {
    const { width, height } = surface;
    const { unit, style } = look;
    const { value, min, max } = getRange(look);
    // In a range from 0 to 200 a value of 50 gives 180 - 45 = 135. getRange keeps min below max,
    // so the divisor can't be 0.
    const toAngle = (at: number) => 180 - (180 * (at - min)) / (max - min);
    const withUnit = (number: number) => (unit ? `${number} ${unit}` : String(number));
    drawBackground(surface, 0, 0, width, height, style, true);

    // A width of 200 gives a radius of 72. The centre lies BOTTOM above the lower edge, and the
    // height has no influence on the radius.
    const dial = { x: width / 2, y: height - BOTTOM, radius: (width - MARGIN) / 2 };
    // One beyond the range is written as it is.
    paintBand(surface, dial, toAngle(clamp(value, min, max)), look);
    // Unlike the value it isn't clamped: paintThreshold leaves out an angle beyond the half
    // circle, where a clamped one would mark an end of the scale.
    if (typeof look.threshold === 'number') paintThreshold(surface, dial, toAngle(look.threshold), look.thresholdStyle);
    for (const tick of getTicks(min, max, getStep(max - min, 6))) paintTick(surface, dial, toAngle(tick), withUnit(tick), look.ticksStyle);

    const { font } = look.valueStyle;
    // Without this font only the figures are missing, since the dial is painted by now.
    if (!font) return;
    const text = withUnit(value);
    const textWidth = measureStr(text, font);
    drawText(surface, text, dial.x - textWidth / 2, dial.y - font.height, textWidth, font.height, look.valueStyle, false);
}

/** Something is drawn whatever the values are. */
function getRange({ value, min, max }: GaugeLook): { value: number; min: number; max: number } {
    // Number.isFinite converts nothing, so the string "5" fails here just as NaN and undefined do.
    // A single unusable number replaces all three.
    const isUsable = [value, min, max].every(Number.isFinite) && (min as number) < (max as number);
    if (!isUsable) return { value: 0, min: 0, max: 1 };
    return { value: value as number, min: min as number, max: max as number };
}

interface Dial {
    x: number;
    y: number;
    radius: number;
}

const getBandWidth = ({ radius }: Dial): number => Math.round(radius / 3);

function paintBand(surface: Surface, dial: Dial, angle: number, { style, barStyle }: GaugeLook): void {
    const { x, y, radius } = dial;
    const band = getBandWidth(dial);
    // A width below MARGIN makes the radius negative, and there is no band to draw.
    if (radius < 0) return;
    new Outline()
        .arc(x, y, radius, 180, 0)
        .arc(x, y, radius - band, 0, 180)
        .close()
        .stroke(surface, 1.5, parsePixelColor(style.color));
    // At 180 the value is the minimum and nothing is filled. With a radius of 72 the band is 24
    // wide and the filling 12, centred on 60, which leaves 6 free on either side.
    if (angle < 180) new Outline().arc(x, y, radius - band / 2, 180, angle).stroke(surface, band / 2, parsePixelColor(barStyle.color));
}

function strokeRay(surface: Surface, { x, y }: Dial, angle: number, from: number, to: number, lineWidth: number, { color }: DrawnStyle): void {
    // Angles grow counterclockwise while y grows downwards, so the sine is subtracted below.
    const radians = (angle * Math.PI) / 180;
    new Outline()
        .moveTo(x + from * Math.cos(radians), y - from * Math.sin(radians))
        .lineTo(x + to * Math.cos(radians), y - to * Math.sin(radians))
        .stroke(surface, lineWidth, parsePixelColor(color));
}

function paintThreshold(surface: Surface, dial: Dial, angle: number, style: DrawnStyle): void {
    const band = getBandWidth(dial);
    const middle = dial.radius - band / 2;
    // The mark is as long as the filling is wide: from 54 to 66 with a radius of 72.
    if (angle >= 0 && angle <= 180) strokeRay(surface, dial, angle, middle - band / 4, middle + band / 4, 2, style);
}

function paintTick(surface: Surface, dial: Dial, angle: number, text: string, style: DrawnStyle): void {
    const { x, y, radius } = dial;
    strokeRay(surface, dial, angle, radius + 1, radius + 6, 1, style);
    if (!style.font) return;
    const radians = (angle * Math.PI) / 180;
    const end = { x: x + (radius + 6) * Math.cos(radians), y: y - (radius + 6) * Math.sin(radians) };
    const width = measureStr(text, style.font);
    const left = getLabelLeft(angle, end.x, width, dial);
    // The box is as high as the ascent and ends 1 above the outer end of the tick.
    drawText(surface, text, left, end.y - 1 - style.font.ascent, width, style.font.ascent, style, false);
}

/** Labels stand away from the dial: to the left of its left half, to the right of the other. */
function getLabelLeft(angle: number, end: number, width: number, { x, radius }: Dial): number {
    // At both ends of the half circle the label stands over its tick, 1 away from the dial, and
    // not beyond the tick's outer end at 6.
    if (angle === 180) return x - radius - 1 - width;
    if (angle > 90) return end - 1 - width;
    if (angle === 90) return end - width / 2;
    return angle > 0 ? end + 1 : x + radius + 1;
}
