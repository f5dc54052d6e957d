import { LVGL_VERSIONS, type LvglVersion } from './versions.ts';

/** In what the versions of LVGL draw or behave differently. */
export interface Traits {
    isVersion8: boolean;
    /** All parents' filters change a colour, not only the nearest one. */
    recolorsAddUp: boolean;
    /** Width and height have scales of their own. */
    scalesByAxis: boolean;
    /** Children outside of their parent show as far as the grandparent lets them. */
    overflowReachesFar: boolean;
}

export function traitsOf(version: LvglVersion): Traits {
    const isFrom = (first: LvglVersion) => LVGL_VERSIONS.indexOf(version) >= LVGL_VERSIONS.indexOf(first);
    return {
        isVersion8: !isFrom('9.2.2'),
        recolorsAddUp: isFrom('9.3.0'),
        scalesByAxis: isFrom('9.2.2'),
        overflowReachesFar: !isFrom('9.2.2')
    };
}
