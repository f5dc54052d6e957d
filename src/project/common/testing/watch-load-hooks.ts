import type { JsonObject } from '../model/class-info.ts';
import { getAllClasses, qelClassToClassNameMap } from '../model/class-registry.ts';
import { getFileForm } from '../file/file-form.ts';

/**
 * Lets the load hooks of all classes tell which old keys they have read and left: such a key is saved again, and undoes the user's
 * later changes at the next start. Answers the list to which they add them.
 */
export function watchLoadHooks(): string[] {
    const left: string[] = [];
    for (const objectClass of getAllClasses()) {
        const { classInfo } = objectClass;
        const { beforeLoadHook } = classInfo;
        if (!beforeLoadHook) continue;
        const own = new Set(getFileForm(classInfo).keys);
        classInfo.beforeLoadHook = (object, json, project) => {
            const read = new Set<string>();
            const watched = new Proxy(json, {
                get(target, key) {
                    if (typeof key === 'string' && !own.has(key)) read.add(key);
                    return Reflect.get(target, key) as unknown;
                }
            }) as JsonObject;
            beforeLoadHook(object, watched, project);
            for (const key of read) if (json[key] !== undefined) left.push(`${qelClassToClassNameMap.get(objectClass)}.${key}`);
        };
    }
    return left;
}
