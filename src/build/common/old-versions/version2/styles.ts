/*
 * Writes the style records of version 2. StyleSlots gives a style for every number up to the
 * highest, gaps included, so the position of a record agrees with its number. Making a record also
 * asks for the numbers of its font and colors and can add to those lists, so this must run before
 * fonts and colors are written.
 */
import type { Style } from '../../../../pages/common/styles/style.ts';
import { getStyleFlags } from '../../image/style-records.ts';
import { Struct } from '../struct.ts';
import type { Version2Assets } from './version2-assets.ts';

/** The list of styles; none where a master project has them. */
export function* buildStyles(assets: Version2Assets): Generator<void, Struct> {
    const styles: Struct[] = [];
    for (const style of assets.hasMaster ? [] : assets.styles.all) {
        styles.push(buildStyle(assets, style));
        yield;
    }
    return new Struct(assets.project, assets.format).list(styles, 'styles');
}

function buildStyle(assets: Version2Assets, style: Style): Struct {
    const struct = new Struct(style, assets.format);
    const writeColor = (name: string) => struct.uint16(assets.getColorIndex(style, name), 'number of the color');
    const writeSides = ({ top, right, bottom, left }: Style['borderSizeRect']) => {
        // The sides go clockwise from the top, whatever their order in the object.
        for (const width of [top, right, bottom, left]) struct.uint8(width);
    };
    struct.uint16(getStyleFlags(style));
    // Each call appends to the same record, so this order is its layout.
    for (const name of ['backgroundColor', 'color', 'activeBackgroundColor', 'activeColor', 'focusBackgroundColor', 'focusColor']) writeColor(name);
    writeSides(style.borderSizeRect);
    // Of the radii, only the horizontal one of the top left corner is written.
    struct.uint16(style.borderRadiusSpec.topLeftX);
    writeColor('borderColor');
    struct.index(assets.getFontIndexOfStyle(style), 'number of the font', 1).uint8(style.opacityProperty, 'opacity');
    writeSides(style.paddingRect);
    writeSides(style.marginRect);
    return struct;
}
