import * as v from 'valibot';
import { messageOf } from '../../../../base/common/error-message.ts';
import { providedFunction } from '../../../../base/common/provided.ts';
import { makeTurns } from '../../../../base/common/turns.ts';
import { service } from '../../../../platform/common/database/service.ts';
import { type ProgressNote, showProgress } from '../../../../project/common/dialogs/project-dialogs.ts';

/** What the converter of LVGL's makers is asked for. */
const conversionSchema = v.object({
    sources: v.array(
        v.object({
            path: v.string(),
            bytes: v.custom<Uint8Array>(bytes => bytes instanceof Uint8Array),
            /** Three numbers for each range: its first and last code, and the code at which it begins in the new font. */
            ranges: v.array(v.number()),
            symbols: v.string()
        })
    ),
    /** In pixels. */
    size: v.number(),
    bpp: v.number(),
    /** The name of the font in C. */
    output: v.string(),
    include: v.string(),
    /** How the font was made, for those who read its source. */
    options: v.string(),
    fallback: v.optional(v.string())
});

export type LvglConversion = v.InferOutput<typeof conversionSchema>;

export interface LvglFont {
    ascent: number;
    /** Below 0 for what reaches below the base line. */
    descent: number;
    glyphs: { code: number; advance: number; x: number; y: number; width: number; height: number; coverage: Uint8Array }[];
    /** In LVGL's binary format, and as source in C. */
    binary: Uint8Array;
    source: string;
}

export const convertInWorker = service<LvglFont>()('pages/convert-lvgl-font', conversionSchema);

/** Provided by programs that have no workers. */
export const [convertHere, provideLvglConverter] = providedFunction<(conversion: LvglConversion) => Promise<LvglFont>>(convertInWorker);

/** A conversion that takes longer tells that it is at work. */
const QUIET_TIME = 3000;

const inTurn = makeTurns();

/** Converts one font after the other. The user is told of those that take long, and of failures. */
export const convertLvglFont = (name: string, conversion: LvglConversion): Promise<LvglFont> =>
    inTurn(() => withProgress(name ? `"${name}"` : '"font"', () => convertHere(conversion)));

async function withProgress<T>(font: string, work: () => Promise<T>): Promise<T> {
    let note: ProgressNote | undefined;
    const tell = () => (note ??= showProgress(`Extracting font ${font}...`));
    const timer = setTimeout(tell, QUIET_TIME);
    try {
        const result = await work();
        note?.succeed(`Font ${font} extracted successfully.`);
        return result;
    } catch (error) {
        tell().fail(`Font ${font} extraction failed: ${messageOf(error)}`, { stays: true });
        throw error;
    } finally {
        clearTimeout(timer);
    }
}
