import type { ClassInfo, PropertyInfo } from '../model/class-info.ts';
import { PropertyType } from '../model/property-type.ts';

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
    /** For the keys whose values have another form in files. */
    writers: ReadonlyMap<string, (value: unknown) => unknown>;
    /** The properties whose values are made into objects and lists. */
    holders: PropertyInfo[];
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
        const writers = new Map(properties.flatMap(({ name, toFile }) => (toFile ? [[name, toFile]] : [])));
        const holders = properties.filter(({ type, computed }) => !computed && (type === PropertyType.Array || type === PropertyType.Object));
        form = { keys: [...new Set(['objID', ...fileKeys, ...stored])], parts, computed, computedInCopies, writers, holders };
        forms.set(classInfo, form);
    }
    return form;
}
