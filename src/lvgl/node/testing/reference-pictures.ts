import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { PNG } from 'pngjs';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { Host } from '../../common/module/host.ts';
import { createModuleOf } from '../../common/module/lvgl-module.ts';
import type { BuiltInFonts } from '../../common/text/built-in-fonts.ts';
import { type ByVersion, type Call, Caller, forVersion, type Picture } from './recorded-calls.ts';

export interface Scene {
    name: string;
    time?: number;
    theme?: 'dark';
    versions?: LvglVersion[];
    calls: ByVersion<Call[]>;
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
        const host = new Host(version, fonts);
        const lvgl = createModuleOf(host, { now: () => time });
        lvgl._init!(0, 0, 0, 0, this.width, this.height, scene.theme === 'dark' ? 1 : 0, 0, 0);
        const calls = forVersion(scene.calls, version);
        if (!calls) throw new Error(`${scene.name} has no calls for ${version}`);
        const screen = lvgl._lvglCreateScreen!(0, 0, 0, 0, this.width, this.height);
        const caller = new Caller(lvgl, version, screen, this.images);
        for (const call of calls) caller.run(call);
        lvgl._lvglScreenLoad!(-1, screen);
        lvgl._lv_obj_update_layout!(screen);
        while (time < (scene.time ?? 1000)) {
            time += STEP;
            lvgl._mainLoop!();
        }
        // LVGL lets everything make a last step before it draws at once.
        host.engine.clock.step();
        lvgl._lv_obj_invalidate!(screen);
        const frame = lvgl._getSyncedBuffer!();
        return lvgl.HEAPU8.slice(frame, frame + this.width * this.height * 4);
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
