import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { drawBackground, drawText } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

interface RollerLook {
    style: DrawnStyle;
    selectedValueStyle: DrawnStyle;
    /** Absent in the editor, which doesn't know the values. */
    values?: RolledValues;
}

interface RolledValues {
    /** Which value is in the middle; between two of them while it rolls. */
    position: number;
    /** Nothing where there is no value. */
    getText(index: number): string | undefined;
    unselectedValueStyle: DrawnStyle;
}

/** The height of a value; 0 when there is no font to write it with. */
export const getRollerBand = ({ font, borderSize, padding }: DrawnStyle): number =>
    font ? borderSize.top + padding.top + font.height + padding.bottom + borderSize.bottom : 0;

/** The band in the middle marks the selected value. */
export function paintRoller(surface: Surface, { style, selectedValueStyle, values }: RollerLook): void {
    const { width, height } = surface;
    drawBackground(surface, 0, 0, width, height, style, true);
    const band = getRollerBand(selectedValueStyle);
    if (!band) return;
    const top = (height - band) / 2;
    // Values that come into the band change their look there.
    const paintPart = (from: number, to: number, valueStyle: DrawnStyle, { backgroundColor }: DrawnStyle) => {
        if (values) paintValues(surface.part(0, from, width, to - from), top - from, band, values, { ...valueStyle, backgroundColor });
    };
    const [bandStart, bandEnd] = [Math.round(top), Math.round(top + band)];
    if (values) {
        paintPart(0, bandStart, values.unselectedValueStyle, style);
        paintPart(bandEnd, height, values.unselectedValueStyle, style);
    }
    drawBackground(surface, 0, top, width, band, selectedValueStyle, true);
    paintPart(bandStart, bandEnd, selectedValueStyle, selectedValueStyle);
}

/** Draws the values that can be seen on a part of the roller. `middle` is the top of the selected one there. */
function paintValues(surface: Surface, middle: number, band: number, { position, getText }: RolledValues, style: DrawnStyle): void {
    const { width, height } = surface;
    const last = position + (height - middle) / band;
    for (let index = Math.floor(position - middle / band); index <= last; index++) {
        const text = getText(index);
        if (text) drawText(surface, text, 0, Math.round(middle + (index - position) * band), width, band, style, false, undefined, true);
    }
}
