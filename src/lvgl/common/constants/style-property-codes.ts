import { earlierStyleNames, styleCodes, type StyleName } from './style-properties.ts';
import { LVGL_VERSIONS, type LvglVersion } from './versions.ts';

/** The number of a style property in each version that has it. Users compare these records by identity. */
export type LvglStylePropCode = { readonly [Version in LvglVersion]?: number };

/** Renamed in version 9 to something that its users treat as another property. */
const ONLY_IN_8: ReadonlySet<string> = new Set(['transform_zoom', 'transform_angle', 'anim_time']);

function makeCodes(): { readonly [name: string]: LvglStylePropCode } {
    const names8 = new Map(Object.entries(earlierStyleNames).map(([earlier, name]) => [name, earlier]));
    const codes: { [name: string]: LvglStylePropCode } = {};
    const add = (name: string, all: readonly number[], isOf: (index: number) => boolean) => {
        const versions = LVGL_VERSIONS.map((version, index): [LvglVersion, number] => [version, all[index]!]).filter(([, code], index) => code !== 0 && isOf(index));
        if (versions.length > 0) codes[`LV_STYLE_${name.toUpperCase()}`] = Object.fromEntries(versions);
    };
    for (const name of Object.keys(styleCodes) as StyleName[]) {
        const earlier = names8.get(name) ?? name;
        if (ONLY_IN_8.has(earlier)) {
            add(earlier, styleCodes[name], index => index === 0);
            add(name, styleCodes[name], index => index > 0);
        } else add(earlier, styleCodes[name], () => true);
    }
    return codes;
}

/** By the names of LVGL's constants, in version 8 where it has them. */
export const LVGL_STYLE_PROP_CODES = makeCodes();
