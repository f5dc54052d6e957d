import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { fillRect, setColor } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';
import { type ErrorCorrection, getQrSymbol } from '../../qr-symbol.ts';

interface QrCodeLook {
    text: string;
    errorCorrection?: ErrorCorrection | undefined;
    style: DrawnStyle;
}

/** The symbol is as large as the widget lets it be, with a quiet border of one module. */
export function paintQRCode(surface: Surface, { text, errorCorrection, style }: QrCodeLook): void {
    const { width, height } = surface;
    setColor(style.backgroundColor);
    fillRect(surface, 0, 0, width - 1, height - 1);
    setColor(style.color);
    const rows = getQrSymbol(text, errorCorrection);
    const module = Math.min(width, height) / (rows.length + 2);
    const left = (width - module * rows.length) / 2;
    const top = (height - module * rows.length) / 2;
    // Neighbours meet on the same whole pixel.
    const edge = (start: number, index: number) => Math.round(start + index * module);
    for (const [y, row] of rows.entries())
        for (const [x, isDark] of row.entries())
            if (isDark) fillRect(surface, edge(left, x), edge(top, y), edge(left, x + 1) - 1, edge(top, y + 1) - 1);
}
