import '../../assets/browser/fonts/font-engines.ts';
import type { FreeType } from '../../assets/common/fonts/extraction/freetype.ts';
import { getFreeType } from '../../assets/common/fonts/extraction/freetype-extract.ts';
import type { LvglVersion } from '../../project/common/project/settings/lvgl-version.ts';
import { createModule, type LvglModule } from '../common/module/lvgl-module.ts';
import type { EventReceiver } from '../common/module/host.ts';
import type { MakeLvglEngine } from '../common/module/lvgl-engines.ts';
import { BuiltInFonts } from '../common/text/built-in-fonts.ts';
import type { Font } from '../common/text/font.ts';
import { openTypefaceFont } from '../common/text/typeface-font.ts';

/** Makes an engine; it tells `{ init: {} }` once it is ready for use. */
export type LvglModuleConstructor = (onMessage: (message: { init: object }) => void, onEvent?: EventReceiver) => LvglModule;

const constructors = new Map<LvglVersion, LvglModuleConstructor>();
let fonts: { all: BuiltInFonts; openTypeface(file: Uint8Array, size: number, style: number): Font; loaded: Promise<unknown> } | undefined;

async function load(name: string): Promise<Uint8Array> {
    const answer = await fetch(new URL(name, import.meta.url));
    if (!answer.ok) throw new Error(`LVGL's fonts could not be loaded: ${name} gave ${answer.status}.`);
    return new Uint8Array(await answer.arrayBuffer());
}

/** All engines of a page share the built-in fonts. A page that could not load them tries again with its next engine. */
function loadFonts() {
    if (fonts) return fonts;
    const all = new BuiltInFonts();
    let freeType: FreeType | undefined;
    fonts = {
        all,
        openTypeface: (file, size, style) => openTypefaceFont(freeType!, file, size, style),
        loaded: Promise.all([load('lvgl-fonts.bin').then(file => all.add(file)), getFreeType().then(started => (freeType = started))])
    };
    fonts.loaded.catch(() => (fonts = undefined));
    return fonts;
}

/** Completes when the fonts are there: an engine can be used as soon as it is made then. */
export async function loadEngines(): Promise<MakeLvglEngine> {
    const { all, openTypeface, loaded } = loadFonts();
    await loaded;
    return (version, settings) => createModule(version, { fonts: all, openTypeface, ...settings });
}

export function getLvglWasmFlowRuntimeConstructor(version: LvglVersion): LvglModuleConstructor {
    let constructor = constructors.get(version);
    if (!constructor) {
        constructor = (onMessage, onEvent) => {
            const { all, openTypeface, loaded } = loadFonts();
            void loaded.then(() => onMessage({ init: {} }));
            return createModule(version, { fonts: all, openTypeface, ...(onEvent && { onEvent }) });
        };
        constructors.set(version, constructor);
    }
    return constructor;
}
