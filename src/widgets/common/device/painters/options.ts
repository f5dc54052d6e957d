/*
 * Paints the rows of an open list that are in view at the present scroll offset, each with the
 * ground and text of its own style.
 */
import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { drawBackground, drawText, fillRect, setColor } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

interface OptionsLook {
    options: readonly string[];
    selectedIndex: number;
    /** Of one option. */
    rowHeight: number;
    /** How far the list is scrolled. */
    offset: number;
    style: DrawnStyle;
    selectedStyle: DrawnStyle;
}

/** The options of a drop-down list that is open. */
export function paintOptions(surface: Surface, { options, selectedIndex, rowHeight, offset, style, selectedStyle }: OptionsLook): void {
    const { x1, y1, x2, y2 } = drawBackground(surface, 0, 0, surface.width, surface.height, style, true);
    // Rows are placed from the corner of this part, so the border doesn't enter into their
    // coordinates.
    const inner = surface.part(x1, y1, x2 - x1 + 1, y2 - y1 + 1);
    // Starts with the row that the upper edge cuts and ends before the first one below: rows of 20
    // at an offset of 30 in a height of 50 give the indexes 1 to 3, the first with its top at -10.
    for (let index = Math.floor(offset / rowHeight); index < options.length && index * rowHeight < offset + inner.height; index++) {
        const [top, look] = [Math.round(index * rowHeight - offset), index === selectedIndex ? selectedStyle : style];
        setColor(look.backgroundColor);
        fillRect(inner, 0, top, inner.width - 1, top + rowHeight - 1);
        drawText(inner, options[index]!, 0, top, inner.width, rowHeight, look, false, undefined, true);
    }
}
