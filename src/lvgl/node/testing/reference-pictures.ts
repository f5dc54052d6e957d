import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { PNG } from 'pngjs';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { createModule, type LvglModule } from '../../common/module/lvgl-module.ts';
import { writeBitmap8, writeBitmap9 } from '../../common/versions/bitmap-descriptors.ts';
import type { BuiltInFonts } from '../../common/text/built-in-fonts.ts';

/** An argument of a call: see the README of the pictures. */
type Argument = number | string | boolean | null | Argument[];
type Call = [string, ...Argument[]];

export interface Scene {
    name: string;
    time?: number;
    theme?: 'dark';
    versions?: LvglVersion[];
    calls: Call[] | { [versions: string]: Call[] };
}

interface Picture {
    width: number;
    height: number;
    rgba: string;
}

/** Scenes with the pictures that LVGL itself made of them, in a folder beside the project. */
export class ReferencePictures {
    readonly width: number;
    readonly height: number;
    readonly scenes: Scene[];
    private readonly images: { [name: string]: Picture };

    constructor(private readonly folder: string) {
        const { width, height, scenes, images } = JSON.parse(readFileSync(join(folder, 'scenes.json'), 'utf8'));
        Object.assign(this, { width, height });
        this.width = width;
        this.height = height;
        this.scenes = scenes;
        this.images = images;
    }

    static find(root: string): ReferencePictures | undefined {
        const folder = join(root, '../shared/data/lvgl-pictures');
        return existsSync(folder) ? new ReferencePictures(folder) : undefined;
    }

    /** The pixels that LVGL drew, or nothing where the version has no such scene. */
    expected(scene: Scene, version: LvglVersion): Uint8Array | undefined {
        const file = join(this.folder, version, `${scene.name}.png`);
        return existsSync(file) ? PNG.sync.read(readFileSync(file)).data : undefined;
    }

    /** Plays a scene on a new module, as previews do: on a screen that shows when it is complete. Answers the last frame. */
    play(scene: Scene, version: LvglVersion, fonts: BuiltInFonts): Uint8Array {
        const STEP = 10;
        let time = 0;
        const lvgl = createModule(version, { fonts, now: () => time });
        lvgl._init!(0, 0, 0, 0, this.width, this.height, scene.theme === 'dark' ? 1 : 0, 0, 0);
        const calls = Array.isArray(scene.calls) ? scene.calls : Object.entries(scene.calls).find(([versions]) => versions.split(' ').includes(version))?.[1];
        if (!calls) throw new Error(`${scene.name} has no calls for ${version}`);
        const screen = lvgl._lvglCreateScreen!(0, 0, 0, 0, this.width, this.height);
        const player = new Player(lvgl, version, screen, this.images);
        for (const call of calls) player.run(call);
        lvgl._lvglScreenLoad!(-1, screen);
        lvgl._lv_obj_update_layout!(screen);
        while (time < (scene.time ?? 1000)) {
            time += STEP;
            lvgl._mainLoop!();
        }
        lvgl._lv_obj_invalidate!(screen);
        lvgl._mainLoop!();
        const frame = lvgl._getSyncedBuffer!();
        return lvgl.HEAPU8.slice(frame, frame + this.width * this.height * 4);
    }
}

class Player {
    private readonly results: number[] = [];
    private readonly images = new Map<string, number>();

    constructor(
        private readonly lvgl: LvglModule,
        private readonly version: LvglVersion,
        private readonly screen: number,
        private readonly pictures: { [name: string]: Picture }
    ) {}

    run([name, ...values]: Call): void {
        const { lvgl } = this;
        if (name === 'new') return void this.results.push(lvgl._malloc!(64));
        // Version 8 has no function for it: the scenes mean the style inside the span.
        const called = name === 'lv_span_get_style' && this.version === '8.4.0' ? 'lvglSpanGetStyle' : name;
        const isDates = name === 'lv_calendar_set_highlighted_dates';
        this.results.push(lvgl[`_${called}`]!(...values.map(value => (isDates && Array.isArray(value) ? this.dates(value as number[][]) : this.pass(value)))));
    }

    private pass(value: Argument): number {
        const { lvgl } = this;
        if (value === null) return 0;
        if (typeof value === 'number') return value;
        if (typeof value === 'boolean') return value ? 1 : 0;
        if (Array.isArray(value)) return this.list(value);
        if (value === '$parent') return this.screen;
        if (/^\$\d+$/.test(value)) return this.results[Number(value.slice(1)) - 1]!;
        if (/^#[0-9a-f]{6}$/.test(value)) return this.words([(0xff000000 | parseInt(value.slice(1), 16)) >>> 0]);
        if (value.startsWith('@lv_font_')) return lvgl._lvglGetBuiltinFontPtr!(lvgl.stringToNewUTF8(value.slice('@lv_font_'.length).toUpperCase()));
        if (value.startsWith('@image:')) return this.image(value.slice('@image:'.length));
        return lvgl.stringToNewUTF8(value);
    }

    private words(values: number[]): number {
        const address = this.lvgl._malloc!(values.length * 4);
        this.lvgl.HEAP32.set(values, address >> 2);
        return address;
    }

    private list(values: Argument[]): number {
        if (typeof values[0] === 'string') return this.words(values.map(value => this.pass(value)));
        const numbers = values.flat() as number[];
        if (this.version !== '8.4.0') return this.words(numbers);
        const address = this.lvgl._malloc!(numbers.length * 2);
        this.lvgl.HEAP16.set(numbers, address >> 1);
        return address;
    }

    /** Year in two bytes, month and day in one each. */
    private dates(dates: number[][]): number {
        return this.words(dates.map(([year, month, day]) => year! | (month! << 16) | (day! << 24)));
    }

    private image(name: string): number {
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

/** Shares of differing pixels. */
export const GOOD = 0.005;
export const FAIR = 0.03;
/** Of 255 in a channel. */
const VISIBLE = 24;

/** How many pixels differ so much that one sees it, as a share of all. */
export function compare(expected: Uint8Array, actual: Uint8Array): { share: number; isDifferent(pixel: number): boolean } {
    const isDifferent = (pixel: number) => [0, 1, 2].some(channel => Math.abs(expected[pixel * 4 + channel]! - actual[pixel * 4 + channel]!) > VISIBLE);
    const count = expected.length / 4;
    let different = 0;
    for (let pixel = 0; pixel < count; pixel++) if (isDifferent(pixel)) different++;
    return { share: different / count, isDifferent };
}
