/*
 * Cuts a measured value that is written as text down to the wanted part, trims it and hands it to
 * paintText with the rest of the look.
 */
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';
import { paintText, type TextLook } from './text.ts';

/** Which part of a measured value such as "-12.345 V" is shown. Projects hold the numbers. */
export enum DisplayOption {
    All,
    Integer,
    FractionAndUnit,
    Fraction,
    Unit,
    IntegerAndFraction
}

/**
 * Both patterns may match nothing, so exec finds a match in every text. In "-12.345 V" they end at
 * 3 and 7, with ".345" between the two ends and " V" behind them.
 */
const INTEGER = /^[< \-0-9]*/;
const NUMBER = /^[< \-0-9.]*/;

export function selectPart(text: string, option: DisplayOption): string {
    const integerEnd = INTEGER.exec(text)![0].length;
    const numberEnd = NUMBER.exec(text)![0].length;
    switch (option) {
        case DisplayOption.Integer:
            return text.slice(0, integerEnd);
        case DisplayOption.FractionAndUnit:
            return text.slice(integerEnd);
        case DisplayOption.Fraction:
            // In "5 V" both patterns end at 2, so nothing lies between them and ".00" is shown.
            return text.slice(integerEnd, numberEnd) || '.00';
        case DisplayOption.Unit:
            return text.slice(numberEnd);
        case DisplayOption.IntegerAndFraction:
            return text.slice(0, numberEnd);
        default:
            return text;
    }
}

export function paintDisplayData(surface: Surface, { displayOption, text, ...look }: TextLook & { displayOption: DisplayOption }): void {
    paintText(surface, { ...look, text: selectPart(text, displayOption).trim() });
}
