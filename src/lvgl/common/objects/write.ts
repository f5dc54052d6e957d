/*
 * Gathers the text styles of one part of an object into what the drawing and measuring of text
 * expect. Both take font and spacing from the same place, so a measured size fits what is later
 * drawn.
 */
import { BaseDirection, Part } from '../constants/codes.ts';
import type { Area } from '../draw/area.ts';
import type { Surface } from '../draw/surface.ts';
import { drawText, TextAlign, type TextLook } from '../draw/text.ts';
import { type Characters, measureText, type TextStyle, toCharacters } from '../text/lines.ts';
import { colorOf, opacityOf } from './box.ts';
import type { LvObject } from './object.ts';

/** How a part of an object writes. */
export function textStyleOf(object: LvObject, part: number = Part.main): TextStyle {
    return { font: object.style('text_font', part), letterSpace: object.style('text_letter_space', part), lineSpace: object.style('text_line_space', part) };
}

export function alignOf(object: LvObject, part: number = Part.main): number {
    const align = object.style('text_align', part);
    if (align !== TextAlign.auto) return align;
    return object.style('base_dir', part) === BaseDirection.rightToLeft ? TextAlign.right : TextAlign.left;
}

/**
 * Opacities run to 255: a text opacity of 128 on an otherwise opaque part stays 128, and becomes
 * about 64 when applied twice.
 */
export function textLookOf(object: LvObject, part: number = Part.main): TextLook {
    const opa = (object.style('text_opa', part) * opacityOf(object, part)) / 255;
    return {
        ...textStyleOf(object, part),
        color: colorOf(object, 'text_color', part),
        // Version 8 applies it twice.
        opa: object.engine.traits.isVersion8 ? (opa * opa) / 255 : opa,
        align: alignOf(object, part),
        decoration: object.style('text_decor', part),
        strikesMiddle: object.engine.traits.isVersion8
    };
}

/**
 * The changes come last and win over the styles. Only a text passed as characters can bring
 * colours of its own.
 */
export function write(surface: Surface, object: LvObject, part: number, area: Area, text: string | Characters, changes: Partial<TextLook> = {}): void {
    drawText(surface, area, typeof text === 'string' ? toCharacters(text) : text, { ...textLookOf(object, part), ...changes });
}

/**
 * Without a width, lines break only at line ends. An empty text still has the height of one line.
 */
export const sizeOfText = (object: LvObject, part: number, text: string, maxWidth = Infinity) =>
    measureText(toCharacters(text).codes, textStyleOf(object, part), maxWidth);
