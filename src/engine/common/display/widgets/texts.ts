/*
 * Connects display widgets with their painters: texts, rectangles, bitmaps, QR codes and canvases.
 * Each kind consists of a paint method that passes on the style for the widget's present look
 * along with its content. Settings from the record are read once when the kind is made, while
 * texts and values are fetched with each painting and so follow the flow. Nothing here keeps state
 * between two paintings.
 */
import {
    WIDGET_TYPE_BITMAP,
    WIDGET_TYPE_CANVAS,
    WIDGET_TYPE_DISPLAY_DATA,
    WIDGET_TYPE_MULTILINE_TEXT,
    WIDGET_TYPE_QR_CODE,
    WIDGET_TYPE_RECTANGLE,
    WIDGET_TYPE_TEXT
} from '../../../../flow/common/component-type-ids.ts';
import { paintBitmap } from '../../../../widgets/common/device/painters/bitmap.ts';
import { paintCanvas } from '../../../../widgets/common/device/painters/canvas.ts';
import { paintDisplayData } from '../../../../widgets/common/device/painters/display-data.ts';
import { paintMultilineText } from '../../../../widgets/common/device/painters/multiline-text.ts';
import { paintQRCode } from '../../../../widgets/common/device/painters/qr-code.ts';
import { paintRectangle } from '../../../../widgets/common/device/painters/rectangle.ts';
import { paintText } from '../../../../widgets/common/device/painters/text.ts';
import { fromErrorCorrectionWord } from '../../../../widgets/common/qr-symbol.ts';
import type { ShownWidget } from '../shown-widget.ts';
import { registerWidget } from '../widget-kind.ts';

/* Widgets that only show something. They can be pressed where a flow waits for that. */

const styleOf = (widget: ShownWidget) => widget.getStyle(undefined, widget.look);

registerWidget(WIDGET_TYPE_TEXT, () => ({ paint: (surface, widget) => paintText(surface, { style: styleOf(widget), text: widget.getText() }) }));

registerWidget(WIDGET_TYPE_DISPLAY_DATA, ({ specific }) => {
    const refreshRate = specific.int16(0);
    const displayOption = specific.uint8(2);
    return {
        paint(surface, widget) {
            paintDisplayData(surface, { style: styleOf(widget), text: widget.getText(), displayOption });
            // The rate is fixed in the record, but it is passed on after each painting and not
            // once at the start.
            widget.slowDown(refreshRate);
        }
    };
});

registerWidget(WIDGET_TYPE_MULTILINE_TEXT, ({ specific }) => {
    // The indents belong to the widget's design, so they are read here, outside paint; the text
    // they apply to may change from one painting to the next.
    const [firstLineIndent, hangingIndent] = [specific.int16(4), specific.int16(6)];
    return { paint: (surface, widget) => paintMultilineText(surface, { style: styleOf(widget), text: widget.getText(), firstLineIndent, hangingIndent }) };
});

registerWidget(WIDGET_TYPE_RECTANGLE, ({ specific }) => {
    // Only the lowest bit counts: 3 makes a background and 2 doesn't.
    const isBackground = (specific.uint8(0) & 1) !== 0;
    return { paint: (surface, widget) => paintRectangle(surface, { style: styleOf(widget), isBackground }) };
});

registerWidget(WIDGET_TYPE_BITMAP, ({ specific }) => {
    // A bitmap of 0 means that none is fixed, and then the widget's value says which one to get.
    // Any other number wins over the value.
    const bitmap = specific.int16(0);
    return {
        paint: (surface, widget) => paintBitmap(surface, { style: styleOf(widget), bitmap: widget.screen.getBitmap(bitmap || widget.getValue()) })
    };
});

registerWidget(WIDGET_TYPE_QR_CODE, ({ specific }) => {
    // The first word of the record is translated once, and all paintings share the result.
    const errorCorrection = fromErrorCorrectionWord(specific.words()[0]);
    // A missing value becomes an empty text and not the word "null" or "undefined", while 0 is
    // still encoded as "0".
    return { paint: (surface, widget) => paintQRCode(surface, { style: styleOf(widget), text: String(widget.getValue() ?? ''), errorCorrection }) };
});

/** The program of the device draws in it, which isn't here. */
registerWidget(WIDGET_TYPE_CANVAS, () => ({ paint: (surface, widget) => paintCanvas(surface, { style: styleOf(widget) }) }));
