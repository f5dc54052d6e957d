import type { Font } from './font.ts';
import { readBinaryFont } from './binary-font.ts';

export const DEFAULT_FONT = 'MONTSERRAT_14';
const NAME_LENGTH = 28;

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
        for (let at = 0; at < file.length;) {
            const name = new TextDecoder().decode(file.subarray(at, at + NAME_LENGTH)).replace(/\0+$/, '');
            const start = at + NAME_LENGTH + 4;
            at = start + data.getUint32(at + NAME_LENGTH, true);
            this.files.set(name, file.subarray(start, at));
        }
    }

    find(name: string): Font | undefined {
        let font = this.fonts.get(name);
        const file = this.files.get(name);
        if (!font && file) this.fonts.set(name, (font = readBinaryFont(file)));
        // It looks the same, but is another font for those who ask which one a style has.
        if (!font && name === 'MONTSERRAT_28_COMPRESSED') this.fonts.set(name, (font = { ...this.find('MONTSERRAT_28')! }));
        return font;
    }

    get default(): Font {
        const font = this.find(DEFAULT_FONT);
        if (!font) throw new Error(`The file of LVGL's built-in fonts has no font ${DEFAULT_FONT}.`);
        return font;
    }
}
