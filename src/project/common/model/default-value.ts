/*
 * Works out what LVGL needs to know of a class, and the JSON from which new objects start. A class
 * record gives its LVGL part either as a plain record or as a function of object and project, and
 * both forms are resolved here.
 */
import type { Project } from '../project/project.ts';
import { getProject } from '../project/project-helpers.ts';
import type { ProjectStore } from '../store/project-store.ts';
import type { ClassInfo, JsonObject, LvglClassInfo } from './class-info.ts';
import { getClassInfo } from './object-tree.ts';
import type { QelObject } from './qel-object.ts';

const NO_LVGL: LvglClassInfo = { parts: [], defaultFlags: '', oldInitFlags: '', oldDefaultFlags: '' };

/** How LVGL sees a class. */
export function readLvglInfo(classInfo: ClassInfo | undefined, object: QelObject, project: Project): LvglClassInfo {
    const lvgl = classInfo?.lvgl;
    return typeof lvgl === 'function' ? lvgl(object, project) : (lvgl ?? NO_LVGL);
}

/** How LVGL sees the object's class. */
export const getClassInfoLvglProperties = (object: QelObject): LvglClassInfo =>
    readLvglInfo(getClassInfo(object), object, getProject(object));

export function getClassInfoLvglParts(object: QelObject): string[] {
    const { parts } = getClassInfoLvglProperties(object);
    return typeof parts === 'function' ? parts(object) : parts;
}

/** The JSON of which a new object of the class is made. */
export function getDefaultValue(store: ProjectStore | undefined, classInfo: ClassInfo): JsonObject | undefined {
    const { defaultValue, lvgl, properties } = classInfo;
    // Styles know of LVGL too, but have no flags.
    if (!defaultValue || !lvgl || !properties.some(({ name }) => name === 'widgetFlags')) return defaultValue;
    // A function needs an object, but none exists yet, so the project stands in for it. Without a
    // project the defaults stay as they are, without computed flags.
    if (typeof lvgl !== 'function') return withFlags(defaultValue, lvgl);
    return store?.project ? withFlags(defaultValue, lvgl(store.project, store.project)) : defaultValue;
}

function withFlags(defaultValue: JsonObject, { defaultFlags }: LvglClassInfo): JsonObject {
    // "HIDDEN|CLICKABLE|SNAPPABLE" becomes "HIDDEN|SNAPPABLE"; an empty string stays empty.
    const widgetFlags = defaultFlags
        .split('|')
        .filter(flag => flag !== 'CLICKABLE')
        .join('|');
    // The clone keeps nested values of the class record from being shared with the result. The
    // computed flags replace any that the defaults give.
    return { ...structuredClone(defaultValue), widgetFlags };
}
