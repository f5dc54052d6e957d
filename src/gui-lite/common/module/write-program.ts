/*
 * Turns compiled looks and a compiled page into records in the module's memory, and drives the
 * drawing of that page. Nested data goes first: the groups, glyphs and pixels of a font are
 * written before the record that holds their addresses. Colours and properties are known by their
 * places in lists, so the lists filled while compiling must be the ones used here. The module's
 * `clear` frees all of it, after which looks, colours and page have to be written again. A page is
 * written, then started, then shown.
 */
import type { LiteFont } from '../program/fonts.ts';
import type { LitePage, LiteWidget } from '../program/pages.ts';
import type { LiteProperty, Properties } from '../program/properties.ts';
import { type Looks, STYLE_FLAGS } from '../program/styles.ts';
import type { LiteModule } from './lite-module.ts';
import { FONT, GLYPH, GLYPHS_GROUP, type RecordLayout, STYLE, WIDGET, WIDGETS } from './records.ts';

const CLICKABLE = 1;

/** Writes records side by side, and answers where the first one is. */
function writeRecords<Field extends string>(module: LiteModule, layout: RecordLayout<Field>, records: readonly Partial<Record<Field, number>>[]): number {
    // An empty list still takes room for one record, so there is an address to answer with. The
    // view is made after the allocation, because memory that grows leaves older views without
    // their buffer.
    const address = module.allocate(Math.max(records.length, 1) * layout.size);
    const { view } = module;
    for (const [index, record] of records.entries()) layout.write(view, address + index * layout.size, record);
    return address;
}

function writeNumbers(module: LiteModule, numbers: readonly number[]): number {
    const address = module.allocate(Math.max(numbers.length, 1) * 4);
    const { view } = module;
    for (const [index, number] of numbers.entries()) view.setUint32(address + index * 4, number, true);
    return address;
}

/** Writes styles and fonts into the module's memory, and installs them. */
export function writeLooks(module: LiteModule, { styles, fonts }: Looks): void {
    // The names of a style's flags are joined into one number by OR, so a name that occurs twice
    // changes nothing.
    const records = styles.map(({ record }) => ({ ...record, flags: record.flags.reduce((flags, name) => flags | STYLE_FLAGS[name], 0) }));
    module.functions._setStyles!(writeRecords(module, STYLE, records), styles.length);
    const addresses = fonts.map(font => writeFont(module, font));
    module.functions._setFonts!(writeNumbers(module, addresses), fonts.length);
}

/**
 * Answers where the font's record is. The block for the pixels is one byte longer than they are,
 * so a font without pixels has a block too. The empty group after the real ones takes a place in
 * the table, but no field of it is written.
 */
function writeFont(module: LiteModule, { ascent, descent, bpp, encodingStart, encodingEnd, groups, glyphs, pixels }: LiteFont): number {
    const block = module.allocate(pixels.length + 1);
    module.write(block, pixels);
    const addresses = { groups: writeRecords(module, GLYPHS_GROUP, [...groups, {}]), glyphs: writeRecords(module, GLYPH, glyphs), pixels: block };
    return writeRecords(module, FONT, [{ ascent, descent, bpp, encodingStart, encodingEnd, ...addresses }]);
}

/** The table of colours of each theme. */
export function writeColors(module: LiteModule, { colors }: Looks): number[] {
    const toNumber = (channel: number) => Math.round(channel);
    return colors.themes.map(theme => {
        // The place in this list is the colour's number, the same in the table of every theme.
        // Asking LiteColors for an unknown colour makes the list longer, so styles have to be
        // compiled before the tables are written.
        const values = colors.list.map(color => {
            const { r, g, b } = colors.getValue(color, theme);
            return module.functions._makeColor!(toNumber(r), toNumber(g), toNumber(b));
        });
        return writeNumbers(module, values);
    });
}

/** A page in the module's memory. */
export class WrittenPage {
    private constructor(
        private readonly module: LiteModule,
        private readonly page: LitePage,
        private readonly address: number,
        private readonly addresses: ReadonlyMap<LiteWidget, number>
    ) {}

    static write(module: LiteModule, page: LitePage, properties: Properties): WrittenPage {
        // Counting starts at 1 because 0 says that there is no property. The first of the list is
        // 1, and the host takes 1 away again to find it.
        const numbers = new Map(properties.list.map((property, index) => [property, index + 1]));
        const numberOf = (property: LiteProperty | undefined) => (property ? numbers.get(property)! : 0);
        const all: LiteWidget[] = [];
        const collect = (widget: LiteWidget) => {
            all.push(widget);
            widget.children.forEach(collect);
        };
        page.widgets.forEach(collect);
        // Room for all widgets side by side, a parent before its children, and two bytes more, so
        // that a page without widgets gets a block as well.
        const start = module.allocate(all.reduce((size, { kind }) => size + WIDGETS[kind].size, 2));
        const addresses = new Map<LiteWidget, number>();
        const { view } = module;
        let address = start;
        for (const widget of all) {
            const { kind, style, disabledStyle, isClickable, properties: { is_visible: visible, ...own }, place } = widget;
            WIDGET.write(view, address, { flags: isClickable ? CLICKABLE : 0, ...place, style, is_visible: numberOf(visible) });
            // The names of properties must equal the field names of the layout, as others are
            // dropped silently. That is also why disabled_style can be handed to every kind,
            // though only a button has it. The visibility was taken out before, since it belongs
            // to the common head.
            const fields = Object.fromEntries(Object.entries(own).map(([name, property]) => [name, numberOf(property)]));
            WIDGETS[kind].write(view, address, { ...fields, disabled_style: disabledStyle ?? 0 });
            addresses.set(widget, address);
            address += WIDGETS[kind].size;
        }
        return new WrittenPage(module, page, start, addresses);
    }

    findWidget(address: number): LiteWidget | undefined {
        for (const [widget, known] of this.addresses) if (known === address) return widget;
        return undefined;
    }

    /** Tells the host what the pointer does. */
    start(): void {
        this.module.functions._startPage!(this.address, this.page.style);
    }

    /** Draws what has changed. Of a select, the host chooses the child. */
    show(findSelected: (select: LiteWidget) => number): void {
        const { functions } = this.module;
        const showAll = (widgets: readonly LiteWidget[]) => {
            for (const widget of widgets) {
                // Found by identity: only the very objects that were given to `write` have an
                // address, not copies made later.
                const address = this.addresses.get(widget)!;
                const { kind, children } = widget;
                if (kind !== 'select' && kind !== 'container') {
                    functions[RENDER[kind]]!(address);
                    continue;
                }
                const name = kind === 'select' ? '_renderSelect' : '_renderContainer';
                functions[`${name}Begin`]!(address);
                // An index without a child, such as -1, selects nothing: Begin and End are still
                // called, with no child drawn between them.
                const selected = kind === 'select' ? children[findSelected(widget)] : undefined;
                showAll(kind === 'container' ? children : selected ? [selected] : []);
                functions[`${name}End`]!(address);
            }
        };
        showAll(this.page.widgets);
        functions._endPage!();
    }
}

/**
 * Kinds that are drawn with a single call. A select and a container need a pair of calls around
 * their children, so `show` handles them before it looks here.
 */
const RENDER = { text: '_renderTextWidget', button: '_renderButtonWidget', rectangle: '_renderRectangleWidget', switch: '_renderSwitchWidget' } as const;
