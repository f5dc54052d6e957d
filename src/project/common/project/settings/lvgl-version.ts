/**
 * The versions of LVGL that a project can choose, oldest first. A new one is added here, and begins as a copy of the one before it: then
 * `lvgl/node/lvgl-facts.test.ts` tells what differs.
 */
export const LVGL_VERSIONS = ['8.4.0', '9.2.2', '9.3.0', '9.4.0', '9.5.0'] as const;
export type LvglVersion = (typeof LVGL_VERSIONS)[number];

/** Whether the version is `first`, or newer. */
export const isFrom = (version: LvglVersion, first: LvglVersion): boolean => LVGL_VERSIONS.indexOf(version) >= LVGL_VERSIONS.indexOf(first);

/** What stands for the version, or for the one before it that has something of its own. */
export function since<Value>(version: LvglVersion, values: { readonly '8.4.0': Value } & { readonly [Version in LvglVersion]?: Value }): Value {
    const own = LVGL_VERSIONS.slice(0, LVGL_VERSIONS.indexOf(version) + 1).findLast(each => each in values)!;
    return values[own]!;
}
