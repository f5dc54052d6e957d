/* The records of the library's header, as the compiler lays them out: each field at a multiple of its size. */

const WIDTHS = { u8: 1, i8: 1, u16: 2, i16: 2, u32: 4 } as const;

type FieldType = keyof typeof WIDTHS;

export interface RecordLayout<Field extends string> {
    readonly size: number;
    /** Fields that are missing stay 0. */
    write(view: DataView, address: number, record: Partial<Record<Field, number>>): void;
}

/**
 * Offsets follow the order of the keys, so a field inserted here shifts those after it. Each
 * offset is rounded up to a multiple of the field's width: in GLYPH, five bytes end at 5, so
 * pixels_index lands at 8 and the size is 12. With `start`, the fields follow a common head, yet
 * `write` still takes the address of the whole record.
 */
function layOut<Field extends string>(fields: Record<Field, FieldType>, start = 0): RecordLayout<Field> {
    const places: [name: Field, type: FieldType, offset: number][] = [];
    let end = start;
    // A head is made of 16-bit numbers, so the whole stays a multiple of 2 even if no field after
    // it is that wide.
    let alignment = start > 0 ? 2 : 1;
    for (const [name, type] of Object.entries(fields) as [Field, FieldType][]) {
        const width = WIDTHS[type];
        const offset = Math.ceil(end / width) * width;
        places.push([name, type, offset]);
        end = offset + width;
        alignment = Math.max(alignment, width);
    }
    return {
        size: Math.ceil(end / alignment) * alignment,
        write(view, address, record) {
            // Goes by the fields of the layout, so a name that the layout lacks is passed over
            // without an error.
            for (const [name, type, offset] of places) {
                const value = record[name];
                if (value === undefined) continue;
                // Signed numbers have the same bits.
                if (WIDTHS[type] === 1) view.setUint8(address + offset, value);
                else if (WIDTHS[type] === 2) view.setUint16(address + offset, value, true);
                else view.setUint32(address + offset, value, true);
            }
        }
    };
}

export const GLYPH = layOut({ dx: 'i8', w: 'u8', h: 'u8', x: 'i8', y: 'i8', pixels_index: 'u32' });
export const GLYPHS_GROUP = layOut({ encoding: 'u32', glyphIndex: 'u32', length: 'u32' });
export const FONT = layOut({ ascent: 'u8', descent: 'u8', bpp: 'u8', encodingStart: 'u32', encodingEnd: 'u32', groups: 'u32', glyphs: 'u32', pixels: 'u32' });

/**
 * The fields end at 21, and the size is rounded up to 22 so that the 16-bit numbers of the next
 * style are aligned too.
 */
export const STYLE = layOut({
    flags: 'u16',
    ...({ background_color: 'u16', color: 'u16', active_background_color: 'u16', active_color: 'u16' } as const),
    ...({ border_size_top: 'u8', border_size_right: 'u8', border_size_bottom: 'u8', border_size_left: 'u8', border_color: 'u16' } as const),
    ...({ font: 'u8', padding_top: 'u8', padding_right: 'u8', padding_bottom: 'u8', padding_left: 'u8' } as const)
});

/** What all widgets begin with. */
export const WIDGET = layOut({ flags: 'u16', x: 'i16', y: 'i16', w: 'i16', h: 'i16', style: 'u16', is_visible: 'u16' });

const none = layOut({}, WIDGET.size);
/**
 * Each begins with the 14 bytes of WIDGET: a text takes 16 in all, a button 20.
 */
export const WIDGETS: Readonly<Record<'text' | 'button' | 'switch' | 'rectangle' | 'select' | 'container', RecordLayout<string>>> = {
    text: layOut({ text: 'u16' }, WIDGET.size),
    button: layOut({ text: 'u16', is_enabled: 'u16', disabled_style: 'u16' }, WIDGET.size),
    switch: layOut({ is_checked: 'u16' }, WIDGET.size),
    rectangle: none,
    select: none,
    container: none
};
