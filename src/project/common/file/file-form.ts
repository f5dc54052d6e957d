import type { ClassInfo } from '../model/class-info.ts';

/** How the objects of a class stand in a file; worked out once for each class record. */
export interface FileForm {
    /** The keys of the class, in the order in which they are written. */
    keys: string[];
    /** Those that hold objects, or JSON while the classes of these aren't known. */
    parts: ReadonlySet<string>;
    /** Keys that are not stored: the class computes the values. */
    computed: string[];
    /** Keys that only a whole project's file gives. */
    computedInCopies: string[];
}

const forms = new WeakMap<ClassInfo, FileForm>();

export function getFileForm(classInfo: ClassInfo): FileForm {
    let form = forms.get(classInfo);
    if (!form) {
        const { properties, fileKeys = [] } = classInfo;
        const computed = properties.filter(propertyInfo => propertyInfo.computed).map(({ name }) => name);
        const stored = properties.filter(propertyInfo => !propertyInfo.computed).map(({ name }) => name);
        const computedInCopies = properties.filter(propertyInfo => propertyInfo.computedIfNotLoadProject).map(({ name }) => name);
        const parts = new Set(properties.filter(({ typeClass }) => typeClass).map(({ name }) => name));
        form = { keys: [...new Set(['objID', ...fileKeys, ...stored])], parts, computed, computedInCopies };
        forms.set(classInfo, form);
    }
    return form;
}
