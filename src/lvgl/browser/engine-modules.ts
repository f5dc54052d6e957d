import type { LvglVersion } from '../common/constants/versions.ts';
import { createModule, type LvglModule } from '../common/module/lvgl-module.ts';
import type { EventReceiver } from '../common/module/host.ts';
import { BuiltInFonts } from '../common/text/built-in-fonts.ts';

/** Makes an engine; it tells `{ init: {} }` once it is ready for use. */
export type LvglModuleConstructor = (onMessage: (message: { init: object }) => void, onEvent?: EventReceiver) => LvglModule;

const constructors = new Map<LvglVersion, LvglModuleConstructor>();
let fonts: { all: BuiltInFonts; loaded: Promise<void> } | undefined;

/** All engines of a page share the built-in fonts. A page that could not load them tries again with its next engine. */
function loadFonts() {
    if (fonts) return fonts;
    const all = new BuiltInFonts();
    const load = async () => {
        const answer = await fetch(new URL('lvgl-fonts.bin', import.meta.url));
        if (!answer.ok) throw new Error(`LVGL's built-in fonts could not be loaded: ${answer.status}.`);
        all.add(new Uint8Array(await answer.arrayBuffer()));
    };
    fonts = { all, loaded: load() };
    fonts.loaded.catch(() => (fonts = undefined));
    return fonts;
}

export function getLvglWasmFlowRuntimeConstructor(version: LvglVersion): LvglModuleConstructor {
    let constructor = constructors.get(version);
    if (!constructor) {
        constructor = (onMessage, onEvent) => {
            const { all, loaded } = loadFonts();
            void loaded.then(() => onMessage({ init: {} }));
            return createModule(version, { fonts: all, ...(onEvent && { onEvent }) });
        };
        constructors.set(version, constructor);
    }
    return constructor;
}
