/*
 * Divides the area of a button group among its labels and writes each label into its place, the
 * selected one in a style of its own. getButtonPlaces does the arithmetic without a surface;
 * paintButtonGroup asks it for the places at each painting.
 */
import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { drawText } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

interface ButtonGroupLook {
    labels: readonly string[];
    selectedIndex: number;
    style: DrawnStyle;
    selectedStyle: DrawnStyle;
}

interface ButtonPlace {
    x: number;
    y: number;
    width: number;
    height: number;
}

/** The buttons fill a row; in a group that isn't wider than high they stand in a column, none higher than wide. */
export function getButtonPlaces(width: number, height: number, count: number): ButtonPlace[] {
    if (width > height) {
        // Whole pixels only: a width of 100 for 3 buttons gives 33 each, and the last one starts
        // at 66 and takes the remaining 34.
        const each = Math.floor(width / count);
        return Array.from({ length: count }, (_, index) => {
            const x = index * each;
            return { x, y: 0, width: index === count - 1 ? width - x : each, height };
        });
    }
    const slot = Math.floor(height / count);
    const each = Math.min(width, slot);
    // Both leftovers are halved. In 40 by 200 with 3 buttons a slot is 66 and a button 40 high, so
    // the first starts at 1 + 13 = 14 and the next at 80.
    const top = Math.floor((height - slot * count) / 2) + Math.floor((slot - each) / 2);
    return Array.from({ length: count }, (_, index) => ({ x: 0, y: top + index * slot, width, height: each }));
}

export function paintButtonGroup(surface: Surface, { labels, selectedIndex, style, selectedStyle }: ButtonGroupLook): void {
    for (const [index, place] of getButtonPlaces(surface.width, surface.height, labels.length).entries())
        drawText(surface, labels[index]!, place.x, place.y, place.width, place.height, index === selectedIndex ? selectedStyle : style, false);
}
