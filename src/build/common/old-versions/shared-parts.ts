/*
 * Writes the fields peculiar to a type of widget where both old versions have them alike, and
 * turns orientations and list types into the numbers that stand for them. A `WritePart` gets the
 * record under construction and the widget, and appends fields through chained calls. The order of
 * these calls is the order of the fields in the data, so swapping two of them changes what a
 * device reads.
 */
import { WIDGET_TYPE_NONE } from '../../../flow/common/component-type-ids.ts';
import { getComponentName } from '../../../pages/common/components/component-names.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';
import type { SelectWidget } from '../../../widgets/common/containers/select.ts';
import type { RectangleWidget } from '../../../widgets/common/device/rectangle.ts';
import type { TextWidget } from '../../../widgets/common/device/text.ts';
import type { OldAssets } from './old-assets.ts';
import type { WritePart } from './widget-struct.ts';

/* What both old versions write of a widget in the same way. */

const ORIENTATIONS = ['left-right', 'right-left', 'top-bottom', 'bottom-top'];

/** An orientation that isn't known is that from the bottom up. */
export const getOrientationCode = (orientation: string | undefined): number => ORIENTATIONS.indexOf(orientation ?? '') + 1 || ORIENTATIONS.length;

/**
 * Whatever isn't 'vertical', a missing value too, counts as 2.
 */
export const getListTypeCode = (listType: string | undefined): number => (listType === 'vertical' ? 1 : 2);

export const writeSelect: WritePart = (part, { widgets }: SelectWidget) => part.widgets(widgets);
export const writeText: WritePart = (part, { ignoreLuminocity }: TextWidget) => part.text('text').uint8(ignoreLuminocity ? 1 : 0);
/**
 * Two flags share one byte: `invertColors` adds 1 and `ignoreLuminocity` adds 2, so both together
 * give 3.
 */
export const writeRectangle: WritePart = (part, { invertColors, ignoreLuminocity }: RectangleWidget) =>
    part.uint8((invertColors ? 1 : 0) | (ignoreLuminocity ? 2 : 0));
export const writeBitmap: WritePart = part => part.bitmap('bitmap');
export const writeButton: WritePart = part => part.text('text').data('enabled').style('disabledStyle');
export const writeToggleButton: WritePart = part => part.text('text1').text('text2');
export const writeBarGraph: WritePart = part => part.style('textStyle').data('line1Data').style('line1Style').data('line2Data').style('line2Style');
export const writeUpDown: WritePart = part => part.style('buttonsStyle').text('downButtonText', '<').text('upButtonText', '>');
export const writeListGraph: WritePart = part =>
    part.data('dwellData').data('y1Data').style('y1Style').data('y2Data').style('y2Style').data('cursorData').style('cursorStyle');

/** Devices leave it out. */
export function reportUnknownWidget(assets: OldAssets, widget: Widget): { code: number; write?: undefined } {
    // The build goes on after this error, so further ones can still be found.
    assets.reportError(widget, `Devices of version ${assets.format.version} have no widget "${getComponentName(widget.type)}": it is left out`);
    // Without a `write` there are no fields peculiar to the type, just the code for no widget.
    return { code: WIDGET_TYPE_NONE };
}
