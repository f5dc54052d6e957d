import { drawBackground } from '../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { ShownWidget } from './shown-widget.ts';

const WIDTH = 2;
const SIDES = { top: WIDTH, right: WIDTH, bottom: WIDTH, left: WIDTH };

/** Marks the widget that the keys go to, where it has no text and ground whose colours could tell. */
export function paintFocus(surface: Surface, widget: ShownWidget): void {
    if (!widget.hasVisibleFocus) return;
    const { width, height } = surface;
    const borderColor = widget.screen.styles.getFocusColor(widget.data.style);
    const style = { ...widget.getStyle(), borderSize: SIDES, borderColor, backgroundImage: undefined, opacity: 255 };
    drawBackground(surface, 0, 0, width, height, style, true, 'transparent');
}
