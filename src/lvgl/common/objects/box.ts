/*
 * Reads the styles of one part of an object into a plain BoxLook, then paints shadow, background,
 * image, border and outline from it. The two steps are apart so that a caller can change the look
 * in between; drawPart does both at once. Opacity and colour filters of the object and its parents
 * are worked in while the look is read, so drawBox and the functions below it need no object.
 * extraSizeOf reckons from the same styles how far that painting reaches, and has to change
 * together with the shadow and outline geometry.
 */
import { BorderSide, Part } from '../constants/codes.ts';
import type { StyleName } from '../constants/style-properties.ts';
import { type Area, grow, heightOf, widthOf } from '../draw/area.ts';
import { fill, fillBetween, fillGradient, GradientDirection, type GradientStop } from '../draw/fill.ts';
import { drawImage, type ImageSource, plainImage } from '../draw/image.ts';
import { fittingRadius } from '../draw/rounded.ts';
import { drawShadow, type Shadow } from '../draw/shadow.ts';
import { mixColors, type Surface } from '../draw/surface.ts';
import { drawText } from '../draw/text.ts';
import type { Font } from '../text/font.ts';
import { measureText, toCharacters } from '../text/lines.ts';
import type { LvObject } from './object.ts';

/** How a rectangle looks. Widgets read it from a part's styles and may change it before they draw. */
export interface BoxLook {
    radius: number;
    /**
     * The outer opa already holds the opacity of the parents, while each stop keeps its own
     * opacity from the styles. readBox leaves "whole" unset; it is only handed on to the gradient.
     */
    background: { opa: number; color: number; gradient: { stops: GradientStop[]; direction: number; whole?: Area } | undefined };
    /**
     * A string as source is drawn as text: then recolor holds the text colour, font is used, and
     * recolorOpa and isTiled have no effect.
     */
    image: { source: ImageSource | string; opa: number; recolor: number; recolorOpa: number; isTiled: boolean; font: Font } | undefined;
    border: { width: number; color: number; opa: number; side: number };
    outline: { width: number; pad: number; color: number; opa: number; isTight: boolean };
    shadow: Shadow;
}

/** The opacity that an object has with that of its parents. */
export function opacityOf(object: LvObject, part: number): number {
    // The loop counts the main part's opacity for every object on the way up, so only another part
    // adds its own here. A part at 128 in an object at 128 gives 128 * 128 / 255, about 64.25;
    // nothing is rounded.
    let opa = part === Part.main ? 255 : object.style('opa', part);
    for (let each: LvObject | undefined = object; each; each = each.parent) opa = (opa * each.style('opa')) / 255;
    return opa;
}

/** A colour after what states such as "pressed" and "disabled" mix into it. */
export function colorOf(object: LvObject, name: StyleName, part: number): number {
    return recolor(object, part, object.style(name, part) as number);
}

export function recolor(object: LvObject, part: number, color: number): number {
    // The nearest filter is mixed in first, so that of an outer parent works on the result of the
    // inner ones.
    for (const { recolor: over, opa } of recolorsOf(object, part)) color = mixColors(over, color, opa);
    return color;
}

/** Before 9.3.0 the nearest part or parent with a filter decides; later all of them do. */
function recolorsOf(object: LvObject, part: number): { recolor: number; opa: number }[] {
    const found: { recolor: number; opa: number }[] = [];
    for (let each: LvObject | undefined = object; each; each = each.parent) {
        // The object's own part comes before its main part; of the parents only the main part
        // counts.
        for (const place of each === object && part !== Part.main ? [part, Part.main] : [Part.main]) {
            const opa = each.style('recolor_opa', place);
            // A filter without opacity is passed over and doesn't end the search, even where only
            // the nearest one decides.
            if (opa === 0) continue;
            found.push({ recolor: each.style('recolor', place), opa });
            if (!object.engine.traits.recolorsAddUp) return found;
        }
    }
    return found;
}

export function readBox(object: LvObject, part: number): BoxLook {
    const opa = opacityOf(object, part);
    // For opacities only: bg_opa 128 on an object at 128 gives about 64. Widths and offsets go
    // through value(), unscaled.
    const share = (name: StyleName) => ((object.style(name, part) as number) * opa) / 255;
    const color = (name: StyleName) => colorOf(object, name, part);
    const value = (name: StyleName) => object.style(name, part) as number;
    const source = object.style('bg_image_src', part);
    const isSymbol = typeof source === 'string';
    const direction = value('bg_grad_dir');
    // At zero neither the colour nor the gradient is looked up. Whoever raises the opacity of a
    // finished look has to set the colour as well, since it is 0 then.
    const backgroundOpa = share('bg_opa');
    return {
        radius: value('radius'),
        background: {
            opa: backgroundOpa,
            color: backgroundOpa > 0 ? color('bg_color') : 0,
            gradient:
                direction === GradientDirection.none || backgroundOpa === 0
                    ? undefined
                    : {
                          direction,
                          stops: [
                              { color: color('bg_color'), opa: value('bg_main_opa'), at: value('bg_main_stop') },
                              { color: color('bg_grad_color'), opa: value('bg_grad_opa'), at: value('bg_grad_stop') }
                          ]
                      }
        },
        image: source
            ? {
                  source,
                  opa: share('bg_image_opa'),
                  recolor: isSymbol ? color('text_color') : color('bg_image_recolor'),
                  recolorOpa: value('bg_image_recolor_opa'),
                  isTiled: value('bg_image_tiled') !== 0,
                  font: object.style('text_font', part)
              }
            : undefined,
        border: {
            width: value('border_width'),
            color: value('border_width') ? color('border_color') : 0,
            opa: share('border_opa'),
            side: value('border_side')
        },
        outline: {
            width: value('outline_width'),
            pad: value('outline_pad'),
            color: value('outline_width') ? color('outline_color') : 0,
            opa: share('outline_opa'),
            isTight: object.engine.traits.isVersion8
        },
        shadow: {
            width: value('shadow_width'),
            offsetX: value('shadow_offset_x'),
            offsetY: value('shadow_offset_y'),
            spread: value('shadow_spread'),
            color: value('shadow_width') ? color('shadow_color') : 0,
            opa: share('shadow_opa')
        }
    };
}

/**
 * Each step paints over the one before, so the order counts: the background has to cover the inner
 * part of the shadow. Background, border and outline check for themselves whether there is
 * anything to draw.
 */
export function drawBox(surface: Surface, area: Area, look: BoxLook): void {
    if (look.shadow.width > 0) drawShadow(surface, area, look.radius, look.shadow);
    drawBackground(surface, area, look);
    if (look.image) drawBackgroundImage(surface, area, look.image);
    drawBorder(surface, area, look);
    drawOutline(surface, area, look);
}

/** Draws a part with its own styles into an area. A border that belongs over the children is left out. */
export function drawPart(surface: Surface, object: LvObject, part: number, area: Area): void {
    const look = readBox(object, part);
    // The look was made for this call, so the styles keep their border. Without a width the
    // background also isn't drawn in at its edges, as drawBackground does that only under a
    // border.
    if (part === Part.main && object.style('border_post')) look.border.width = 0;
    drawBox(surface, transformed(object, part, area), look);
}

/** An area grown as the styles of a part say. */
export const transformed = (object: LvObject, part: number, area: Area) =>
    grow(area, object.style('transform_width', part), object.style('transform_height', part));

function drawBackground(surface: Surface, area: Area, { radius, background, border }: BoxLook): void {
    if (background.opa <= 2) return;
    // Under a border that covers, the edge of the background would shine through at the corners.
    const isCovered = border.width > 1 && border.opa >= 253 && radius !== 0;
    // Only sides that have a border move, by one pixel: with a border on the left alone, 0 to 99
    // becomes 1 to 99.
    const side = (bit: number) => (isCovered && border.side & bit ? 1 : 0);
    const inner = {
        x1: area.x1 + side(BorderSide.left),
        y1: area.y1 + side(BorderSide.top),
        x2: area.x2 - side(BorderSide.right),
        y2: area.y2 - side(BorderSide.bottom)
    };
    if (background.gradient)
        fillGradient(surface, inner, radius, background.gradient.stops, background.gradient.direction, background.opa, background.gradient.whole);
    else fill(surface, inner, radius, background.color, background.opa);
}

function drawBackgroundImage(surface: Surface, area: Area, image: NonNullable<BoxLook['image']>): void {
    const { source, opa, recolor, recolorOpa } = image;
    if (typeof source === 'string') {
        const text = toCharacters(source);
        const style = { font: image.font, letterSpace: 0, lineSpace: 0 };
        // The room for measuring is ten times the area's width, so a symbol may be wider than the
        // area. It then sticks out on both sides: 20 wide in an area of 10 begins at 5 - 10 = -5.
        const { width, height } = measureText(text.codes, style, widthOf(area) * 10);
        const x1 = area.x1 + Math.trunc(widthOf(area) / 2) - Math.trunc(width / 2);
        const y1 = area.y1 + Math.trunc(heightOf(area) / 2) - Math.trunc(height / 2);
        drawText(surface, { x1, y1, x2: x1 + width - 1, y2: y1 + height - 1 }, text, { ...style, color: recolor, opa, align: 1, decoration: 0 });
        return;
    }
    const look = { ...plainImage, opa, recolor, recolorOpa };
    surface.within(area, () => {
        if (image.isTiled) {
            // Tiles begin in the upper left corner, and the clip cuts the last ones: 20 wide in an
            // area of 50 they start at 0, 20 and 40. The source needs a width and height above
            // zero, or the loops don't advance.
            for (let y = area.y1; y <= area.y2; y += source.height)
                for (let x = area.x1; x <= area.x2; x += source.width) drawImage(surface, x, y, source.surface, look);
        } else {
            // Both halves are cut to whole pixels on their own: 21 in an area of 50 begins at 25 -
            // 10 = 15. A larger image begins before the area and is clipped.
            const x = area.x1 + Math.trunc(widthOf(area) / 2) - Math.trunc(source.width / 2);
            const y = area.y1 + Math.trunc(heightOf(area) / 2) - Math.trunc(source.height / 2);
            drawImage(surface, x, y, source.surface, look);
        }
    });
}

export function drawBorder(surface: Surface, area: Area, { radius, border }: BoxLook): void {
    const { width, side, color, opa } = border;
    if (width <= 0 || opa <= 2 || side === 0) return;
    const outer = fittingRadius(area, radius);
    // A side without border lets the hole reach far beyond the edge.
    const inset = (bit: number) => (side & bit ? width : -(width + outer));
    // With width 2 and a corner radius of 10, a side with border moves in by 2 and one without
    // moves out by 12. That takes the hole's rounded corners outside the area too, so the border
    // runs straight to the open edge.
    const inner = {
        x1: area.x1 + inset(BorderSide.left),
        y1: area.y1 + inset(BorderSide.top),
        x2: area.x2 - inset(BorderSide.right),
        y2: area.y2 - inset(BorderSide.bottom)
    };
    // The hole's corners share their centre with the outer ones: radius 10 and width 3 leave 7. A
    // border wider than the radius gets square inner corners.
    fillBetween(surface, area, outer, inner, Math.max(0, outer - width), color, opa);
}

function drawOutline(surface: Surface, area: Area, { radius, outline }: BoxLook): void {
    const { width, color, opa } = outline;
    if (width <= 0 || opa <= 2) return;
    // In version 8 the ring lies a pixel nearer.
    const pad = outline.pad - (outline.isTight ? 1 : 0);
    const inner = grow(area, pad);
    // Square corners stay square at any distance. For radius 8, pad 3 and width 2 the ring has
    // radii 11 and 13; a tight one keeps 8 inside, if that fits, and has 10 outside.
    const innerRadius = radius === 0 ? 0 : outline.isTight ? fittingRadius(inner, radius) : fittingRadius(area, radius) + pad;
    fillBetween(surface, grow(inner, width), radius === 0 ? 0 : innerRadius + width, inner, innerRadius, color, opa);
}

/** How far a part may draw beyond its area. */
export function extraSizeOf(object: LvObject, part: number): number {
    const value = (name: StyleName) => object.style(name, part) as number;
    let size = 0;
    const shadow = value('shadow_width');
    if (shadow > 0 && value('shadow_opa') > 2) {
        // Half the blur and one pixel, the spread and the larger offset: width 10, spread 2 and
        // offsets 3 and -4 give 5 + 1 + 2 + 4 = 12. One number serves all four sides, so the sign
        // of an offset doesn't matter.
        size = (shadow >> 1) + 1 + value('shadow_spread') + Math.max(Math.abs(value('shadow_offset_x')), Math.abs(value('shadow_offset_y')));
    }
    const outline = value('outline_width');
    // Shadow and outline both start at the same edge, so the farther one decides and they aren't
    // added.
    if (outline > 0 && value('outline_opa') > 2) size = Math.max(size, value('outline_pad') + outline);
    // Both are drawn around the area that the transform styles have grown, so that growth comes on
    // top. A negative one takes nothing away.
    return size + Math.max(0, value('transform_width'), value('transform_height'));
}
