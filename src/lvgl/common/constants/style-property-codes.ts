import { earlierStyleNames, getStyleCode, styleCodes, type StyleName } from './style-properties.ts';
import { LVGL_VERSIONS, type LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';

/** The number of a style property in each version that has it. Users compare these records by identity. */
export type LvglStylePropCode = { readonly [Version in LvglVersion]?: number };

/** Renamed in version 9 to something that its users treat as another property. */
const ONLY_IN_8: ReadonlySet<string> = new Set(['transform_zoom', 'transform_angle', 'anim_time']);

function makeCodes(): { readonly [name: string]: LvglStylePropCode } {
    const names8 = new Map(Object.entries(earlierStyleNames).map(([earlier, name]) => [name, earlier]));
    const codes: { [name: string]: LvglStylePropCode } = {};
    const add = (name: string, of: StyleName, versions: readonly LvglVersion[]) => {
        const all = versions.map(version => [version, getStyleCode(of, version)] as const).filter(([, code]) => code !== 0);
        if (all.length > 0) codes[`LV_STYLE_${name.toUpperCase()}`] = Object.fromEntries(all);
    };
    const [first, ...later] = LVGL_VERSIONS;
    for (const name of Object.keys(styleCodes) as StyleName[]) {
        const earlier = names8.get(name) ?? name;
        if (ONLY_IN_8.has(earlier)) {
            add(earlier, name, [first]);
            add(name, name, later);
        } else add(earlier, name, LVGL_VERSIONS);
    }
    return codes;
}

/** By the names of LVGL's constants, in version 8 where it has them. */
export const LVGL_STYLE_PROP_CODES = makeCodes();
