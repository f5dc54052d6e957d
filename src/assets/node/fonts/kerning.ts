import { type Font, parse } from 'lv_font_conv/node_modules/opentype.js/dist/opentype.js';
import { groupBy } from '../../../base/common/group-by.ts';

/** By the glyph that follows, in units of the font. */
type Distances = Map<number, number>;

interface Place {
    /** The code in the new font. */
    code: number;
    glyph: number;
}

/**
 * How much closer characters of a font stand to those that follow them: for each `code` in the new font, by the code of the next one. The
 * font is read by the converter's own reader, so that it is the same that the converter finds by looking at every character with every other.
 */
export function findKerning(bytes: Uint8Array, characters: readonly { code: number; source: number }[], size: number): Map<number, Record<number, number>> {
    const font = parse(bytes.slice().buffer);
    // The glyph for missing characters has no pairs.
    const places = characters.map(({ code, source }): Place => ({ code, glyph: font.charToGlyphIndex(String.fromCodePoint(source)) || NaN }));
    const codes = groupBy(places, ({ glyph }) => glyph);
    const findDistances = font.position.defaultKerningTables ? readPositions(font, [...codes.keys()]) : readPairs(font);
    const found = new Map<number, Record<number, number>>();
    for (const [glyph, lefts] of codes) {
        const kerning: Record<number, number> = {};
        for (const [next, distance] of findDistances(glyph)) for (const { code } of (distance && codes.get(next)) || []) kerning[code] = (distance * size) / font.unitsPerEm;
        for (const { code } of lefts) found.set(code, kerning);
    }
    return found;
}

/** Of the older table, which lists pairs. */
function readPairs({ kerningPairs }: Font): (glyph: number) => Distances {
    const all = new Map<number, Distances>();
    for (const [pair, distance] of Object.entries(kerningPairs)) {
        const [left, right] = pair.split(',').map(Number) as [number, number];
        all.set(left, (all.get(left) ?? new Map()).set(right, distance));
    }
    return glyph => all.get(glyph) ?? new Map();
}

/** Of the newer tables, which list pairs of glyphs and pairs of classes. The first that knows a pair counts. */
function readPositions({ position }: Font, glyphs: readonly number[]): (glyph: number) => Distances {
    const tables = position.defaultKerningTables!.flatMap(({ subtables }) => subtables);
    const classes = new Map(tables.map(table => [table, table.posFormat === 2 ? groupBy(glyphs, glyph => position.getGlyphClass(table.classDef2, glyph)) : undefined]));
    const getDistance = ({ value1 }: { value1?: { xAdvance?: number } }) => value1?.xAdvance || 0;
    return glyph => {
        const distances: Distances = new Map();
        const add = (next: number, distance: number) => distances.has(next) || distances.set(next, distance);
        for (const table of tables) {
            const place = position.getCoverageIndex(table.coverage, glyph);
            if (place < 0) continue;
            if (table.posFormat === 1) for (const pair of table.pairSets[place]!) add(pair.secondGlyph, getDistance(pair));
            else {
                const row = table.classRecords[position.getGlyphClass(table.classDef1, glyph)]!;
                for (const [number, members] of classes.get(table)!) {
                    const distance = getDistance(row[number]!);
                    if (distance) for (const next of members) add(next, distance);
                }
                // Each pair has its classes here.
                break;
            }
        }
        return distances;
    };
}
