import type { Project } from '../project/project.ts';
import type { ProjectStore } from '../store/project-store.ts';
import type { ClassInfo, JsonObject, LvglClassInfo } from './class-info.ts';
import { getClassInfo, getRootObject } from './object-tree.ts';
import type { QelObject } from './qel-object.ts';

const NO_LVGL: LvglClassInfo = { parts: [], defaultFlags: '', oldInitFlags: '', oldDefaultFlags: '' };

/** How LVGL sees the object's class. */
export function getClassInfoLvglProperties(object: QelObject): LvglClassInfo {
    const { lvgl } = getClassInfo(object);
    return typeof lvgl === 'function' ? lvgl(object, getRootObject(object) as Project) : (lvgl ?? NO_LVGL);
}

export function getClassInfoLvglParts(object: QelObject): string[] {
    const { parts } = getClassInfoLvglProperties(object);
    return typeof parts === 'function' ? parts(object) : parts;
}

/** The JSON of which a new object of the class is made. */
export function getDefaultValue(store: ProjectStore | undefined, classInfo: ClassInfo): JsonObject | undefined {
    const { defaultValue, lvgl } = classInfo;
    if (!defaultValue || !lvgl) return defaultValue;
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
