import type { ClassInfo, JsonObject, LvglClassInfo } from '../model/class-info.ts';
import type { ObjectStore } from '../model/object-store.ts';

/** The JSON of which a new object of the class is made. */
export function getDefaultValue(store: ObjectStore | undefined, classInfo: ClassInfo): JsonObject | undefined {
    const { defaultValue, lvgl, properties } = classInfo;
    // Styles know of LVGL too, but have no flags.
    if (!defaultValue || !lvgl || !properties.some(({ name }) => name === 'widgetFlags')) return defaultValue;
    if (typeof lvgl !== 'function') return withFlags(defaultValue, lvgl);
    return store?.project ? withFlags(defaultValue, lvgl(store.project, store.project)) : defaultValue;
}

function withFlags(defaultValue: JsonObject, { defaultFlags }: LvglClassInfo): JsonObject {
    const widgetFlags = defaultFlags
        .split('|')
        .filter(flag => flag !== 'CLICKABLE')
        .join('|');
    return { ...structuredClone(defaultValue), widgetFlags };
}
