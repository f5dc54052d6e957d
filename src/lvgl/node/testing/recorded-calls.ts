/*
 * Replays recorded LVGL calls on a module of one version. `Caller` turns each argument into the
 * plain number that an exported function takes, writing texts, colours, lists and pictures into
 * the module's memory first and passing their addresses. Each answer is appended to `results`, and
 * later calls refer to it by its position, so the calls of a scene have to run in their recorded
 * order on one `Caller`. `forVersion` picks the variant of a value that a version needs.
 */
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import type { LvglModule } from '../../common/module/lvgl-module.ts';
import { writeBitmap8, writeBitmap9 } from '../../common/versions/bitmap-descriptors.ts';

/** An argument of a call: "$3" is what the third call has answered, "#ff0000" a colour, "@lv_font_..." a font. */
export type Argument = number | string | boolean | null | Argument[];
export type Call = [string, ...Argument[]];

/** One for all, or one for each of the versions that a name lists. */
export type ByVersion<Value> = Value | { [versions: string]: Value };

/**
 * An array is the value for all versions; an object is searched by key. With { '8.4.0 9.5.0': a }
 * both versions get a, and a version that no key lists gets undefined.
 */
export const forVersion = <Value extends unknown[]>(values: ByVersion<Value>, version: LvglVersion): Value | undefined =>
    Array.isArray(values) ? values : Object.entries(values).find(([versions]) => versions.split(' ').includes(version))?.[1];

export interface Picture {
    width: number;
    height: number;
    rgba: string;
}

/** Makes the calls of a scene, and knows by number what each has answered. */
export class Caller {
    readonly results: number[] = [];
    private readonly images = new Map<string, number>();

    constructor(
        private readonly lvgl: LvglModule,
        private readonly version: LvglVersion,
        private readonly screen: number,
        private readonly pictures: { [name: string]: Picture } = {},
        private readonly named: { [name: string]: number } = {}
    ) {}

    run([name, ...values]: Call): void {
        const { lvgl } = this;
        if (name === 'new') return void this.results.push(lvgl._malloc!(64));
        // Version 8 has no function for it: the scenes mean the style inside the span.
        const called = name === 'lv_span_get_style' && this.version === '8.4.0' ? 'lvglSpanGetStyle' : name;
        const isDates = name === 'lv_calendar_set_highlighted_dates';
        // One entry is pushed per call, whatever the function answers, or the numbers in later
        // arguments would shift. Dates are packed here because `pass` would flatten them as an
        // ordinary list.
        this.results.push(lvgl[`_${called}`]!(...values.map(value => (isDates && Array.isArray(value) ? this.dates(value as number[][]) : this.pass(value)))));
    }

    private pass(value: Argument): number {
        const { lvgl } = this;
        if (value === null) return 0;
        if (typeof value === 'number') return value;
        if (typeof value === 'boolean') return value ? 1 : 0;
        if (Array.isArray(value)) return this.list(value);
        if (value === '$parent') return this.screen;
        if (value in this.named) return this.named[value]!;
        // Numbers count from one: "$3" reads results[2].
        if (/^\$\d+$/.test(value)) return this.results[Number(value.slice(1)) - 1]!;
        // Passed by address: for "#ff0000" the word 0xffff0000 is stored, and `>>> 0` keeps it
        // from being negative.
        if (/^#[0-9a-f]{6}$/.test(value)) return this.words([(0xff000000 | parseInt(value.slice(1), 16)) >>> 0]);
        if (value.startsWith('@lv_font_')) return lvgl._lvglGetBuiltinFontPtr!(lvgl.stringToNewUTF8(value.slice('@lv_font_'.length).toUpperCase()));
        if (value.startsWith('@image:')) return this.image(value.slice('@image:'.length));
        return lvgl.stringToNewUTF8(value);
    }

    private words(values: number[]): number {
        const address = this.lvgl._malloc!(values.length * 4);
        // HEAP32 counts in four bytes, hence the shift. It is fetched after the allocation, which
        // can replace the view when memory grows.
        this.lvgl.HEAP32.set(values, address >> 2);
        return address;
    }

    private list(values: Argument[]): number {
        // The first value decides for the whole list: texts become a list of addresses. Numbers
        // lose one level of nesting and take two bytes each in 8.4.0, four otherwise.
        if (typeof values[0] === 'string') return this.words(values.map(value => this.pass(value)));
        const numbers = values.flat() as number[];
        if (this.version !== '8.4.0') return this.words(numbers);
        const address = this.lvgl._malloc!(numbers.length * 2);
        this.lvgl.HEAP16.set(numbers, address >> 1);
        return address;
    }

    /** Year in two bytes, month and day in one each. */
    private dates(dates: number[][]): number {
        // [2024, 5, 17] becomes 0x110507e8: 0x11 is the day, 0x05 the month, 0x07e8 the year.
        return this.words(dates.map(([year, month, day]) => year! | (month! << 16) | (day! << 24)));
    }

    private image(name: string): number {
        // A picture is written once per `Caller`, so naming it again passes the same address.
        let address = this.images.get(name);
        if (address !== undefined) return address;
        const picture = this.pictures[name]!;
        const pixels = Buffer.from(picture.rgba, 'base64');
        // In memory blue comes first.
        for (let at = 0; at < pixels.length; at += 4) [pixels[at], pixels[at + 2]] = [pixels[at + 2]!, pixels[at]!];
        address = (this.version === '8.4.0' ? writeBitmap8 : writeBitmap9)(this.lvgl, { ...picture, bpp: 32, pixels });
        this.images.set(name, address);
        return address;
    }
}
