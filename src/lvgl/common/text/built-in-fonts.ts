import { BUILT_IN_FONTS } from '../constants/built-in-font-names.ts';
import type { Font } from './font.ts';
import { readBinaryFont } from './binary-font.ts';

export const DEFAULT_FONT = 'MONTSERRAT_14';

/** LVGL's own fonts by their names in upper case, such as "MONTSERRAT_14". A font is read when it is first asked for. */
export class BuiltInFonts {
    private readonly files = new Map<string, Uint8Array>();
    private readonly fonts = new Map<string, Font>();

    constructor(file?: Uint8Array) {
        if (file) this.add(file);
    }

    /** Takes the file that the build makes. */
    add(file: Uint8Array): void {
        const data = new DataView(file.buffer, file.byteOffset, file.length);
        for (let at = 0; at < file.length; ) {
            const length = data.getUint32(at + 4, true);
            this.files.set(`MONTSERRAT_${data.getUint32(at, true)}`, file.subarray(at + 8, at + 8 + length));
            at += 8 + length;
        }
    }

    find(name: string): Font | undefined {
        let font = this.fonts.get(name);
        const file = this.files.get(name);
        if (!font && file) this.fonts.set(name, (font = readBinaryFont(file)));
        // The default font stands in for those that nobody publishes; it keeps their names apart.
        if (!font && BUILT_IN_FONTS.includes(name)) this.fonts.set(name, (font = { ...(name === 'MONTSERRAT_28_COMPRESSED' ? this.find('MONTSERRAT_28')! : this.default) }));
        return font;
    }

    get default(): Font {
        const font = this.find(DEFAULT_FONT);
        if (!font) throw new Error(`The file of LVGL's built-in fonts has no font ${DEFAULT_FONT}.`);
        return font;
    }
}
