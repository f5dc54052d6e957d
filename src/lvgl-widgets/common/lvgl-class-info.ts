/*
 * Reads what a class declares for LVGL, such as its parts and default flags. Both helpers for
 * objects go through `readLvglInfo`, which accepts a fixed value as well as a function of the
 * object and its project.
 */
import type { ClassInfo, LvglClassInfo } from '../../project/common/model/class-info.ts';
import { getClassInfo } from '../../project/common/model/object-tree.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';
import { getProject } from '../../project/common/project/project-helpers.ts';
import type { Project } from '../../project/common/project/project.ts';

/**
 * One shared object stands in for every class without LVGL info, so changing it would affect them
 * all.
 */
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
    // Parts can depend on the object as well, hence this second call.
    return typeof parts === 'function' ? parts(object) : parts;
}
