/** Others, such as compressed ones, are laid out differently. */
const PLAIN_FONTS = ['\0\x01\0\0', 'OTTO', 'true'];

const TABLE_ENTRY = 16;
/** A list of bitmaps begins with its version and its length. Each entry ends with width and height of the size, and two bytes more. */
const LIST_HEAD = 8;
const LIST_ENTRY = 48;
const HEIGHT = 45;

/** The sizes in pixels of an OpenType font that has only bitmaps; none for a font with outlines. */
export function findBitmapSizes(font: Buffer): number[] {
    if (!PLAIN_FONTS.includes(font.toString('latin1', 0, 4))) return [];
    const count = font.readUInt16BE(4);
    const tables = new Map(
        Array.from({ length: count }, (_, index) => {
            const at = 12 + index * TABLE_ENTRY;
            return [font.toString('latin1', at, at + 4), { start: font.readUInt32BE(at + 8), length: font.readUInt32BE(at + 12) }];
        })
    );
    if (['glyf', 'CFF ', 'CFF2'].some(name => tables.get(name)?.length)) return [];
    const list = tables.get('EBLC') ?? tables.get('CBLC');
    if (!list) return [];
    return Array.from({ length: font.readUInt32BE(list.start + 4) }, (_, index) => font.readUInt8(list.start + LIST_HEAD + index * LIST_ENTRY + HEIGHT));
}
