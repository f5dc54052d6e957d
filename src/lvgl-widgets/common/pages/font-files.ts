/*
 * Keeps the typeface bytes of fonts in memory, decoded from embedded text or read through the
 * project's files, for callers that can't wait. The first request starts the read and gets
 * undefined; the font's own atom then makes MobX reactions ask again. An entry lasts until the
 * font's embedded text or path changes, and a refresh replaces its bytes only when they differ.
 */
import { createAtom, type IAtom } from 'mobx';
import { fromBase64 } from '../../../base/common/base64.ts';
import { messageOf } from '../../../base/common/error-message.ts';
import type { Font } from '../../../assets/common/fonts/font.ts';
import { getWholeFilePath } from '../../../project/common/project/project-helpers.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';

interface LoadedFile {
    source: string;
    file?: Uint8Array;
    loaded: Promise<void>;
    atom: IAtom;
}
const files = new WeakMap<Font, LoadedFile>();

async function read(font: Font): Promise<Uint8Array | undefined> {
    if (font.embeddedFontFile) return fromBase64(font.embeddedFontFile);
    const path = font.source?.filePath;
    return path ? projectFiles().read(getWholeFilePath(font, path)) : undefined;
}

function load(font: Font): LoadedFile {
    const source = font.embeddedFontFile ?? font.source?.filePath ?? '';
    const known = files.get(font);
    if (known?.source === source) return known;
    const next: LoadedFile = { source, loaded: Promise.resolve(), atom: createAtom('font file') };
    // Stored before the read begins, so that later requests share it instead of starting another.
    files.set(font, next);
    next.loaded = read(font)
        .then(file => {
            if (file) next.file = file;
            next.atom.reportChanged();
        })
        .catch(error => console.error(`The file of the font "${font.name}" can not be read: ${messageOf(error)}`));
    // A failed read is logged and leaves `file` undefined, so `loaded` doesn't reject.
    return next;
}

/** The typeface file of a font, as soon as it is there: whoever asks while MobX looks on hears of it then. */
export function getFontFile(font: Font): Uint8Array | undefined {
    const loaded = load(font);
    loaded.atom.reportObserved();
    return loaded.file;
}

/** Looks whether a file that is drawn with has been replaced. */
export async function refreshFontFile(font: Font): Promise<void> {
    const known = files.get(font);
    // The first read must have ended, or its result could not be compared.
    await known?.loaded;
    if (!known || font.embeddedFontFile) return;
    const file = await read(font).catch(() => undefined);
    // Equal bytes keep the old array: EngineFonts compares by identity and would make the font
    // anew for another one.
    if (!file || isSame(file, known.file)) return;
    known.file = file;
    known.atom.reportChanged();
}

const isSame = (a: Uint8Array, b: Uint8Array | undefined) => a.length === b?.length && a.every((byte, index) => byte === b[index]);

/** Completes when the fonts can be drawn, or can't be. */
export async function preloadFonts(fonts: readonly Font[]): Promise<void> {
    await Promise.all(fonts.map(font => (font.lvglUseFreeType ? load(font).loaded.then(() => refreshFontFile(font)) : font.getLvglBinFileAsync())));
}
