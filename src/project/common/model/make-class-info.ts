import type { ClassInfo, PropertyInfo } from './class-info.ts';
import type { FieldOf, NewValues } from './new-values.ts';

/** A property that is a field of the class. Functions that make properties answer `PropertyInfo & { name: Name }`. */
export type PropertyOf<T> = PropertyInfo<T> & { name: FieldOf<T> };

/** A class record whose names and default values are those of the class's fields. */
export type ClassInfoOf<T> = Omit<ClassInfo<T>, 'properties' | 'transient' | 'defaultValue'> & {
    properties: PropertyOf<T>[];
    transient?: FieldOf<T>[];
    defaultValue?: NewValues<T>;
};

/** The record of a class that derives from `QelObject` itself. */
export function makeClassInfo<T>(classInfo: ClassInfoOf<NoInfer<T>>): ClassInfo<T> {
    return classInfo as ClassInfo<T>;
}

/** Hooks of which both the base's and the subclass's run, in this order. Any other hook of the subclass replaces the base's. */
const CHAINED = ['beforeLoadHook', 'check', 'updateObjectValueHook'] as const;

/** The record of a subclass: what it doesn't say itself comes from its base. */
export function makeDerivedClassInfo<T>(base: ClassInfo, own: Partial<ClassInfoOf<NoInfer<T>>>): ClassInfo<T> {
    const derived = own as Partial<ClassInfo<T>>;
    const result: ClassInfo<T> = {
        ...base,
        ...derived,
        properties: mergeProperties(base.properties, derived.properties ?? []),
        parentClassInfo: base
    };
    delete result._arrayAndObjectProperties;
    if (base.defaultValue && derived.defaultValue) result.defaultValue = { ...base.defaultValue, ...derived.defaultValue };
    if (base.transient && derived.transient) result.transient = [...base.transient, ...derived.transient];
    if (base.fileKeys && derived.fileKeys) result.fileKeys = [...new Set([...base.fileKeys, ...derived.fileKeys])];
    for (const name of CHAINED) {
        const first = base[name] as Hook | undefined;
        const second = derived[name] as Hook | undefined;
        if (first && second)
            Object.assign(result, {
                [name]: (...args: unknown[]) => {
                    first(...args);
                    second(...args);
                }
            });
    }
    const [baseFlow, derivedFlow] = [base.getAdditionalFlowProperties, derived.getAdditionalFlowProperties];
    if (baseFlow && derivedFlow) result.getAdditionalFlowProperties = object => [...baseFlow(object), ...derivedFlow(object)];
    return result;
}

type Hook = (...args: unknown[]) => void;

/** An override stays at its base's place; new properties follow. */
function mergeProperties(base: PropertyInfo[], derived: PropertyInfo[]): PropertyInfo[] {
    const overrides = new Map(derived.map(propertyInfo => [propertyInfo.name, propertyInfo]));
    const merged = base.map(propertyInfo => overrides.get(propertyInfo.name) ?? propertyInfo);
    const names = new Set(merged.map(propertyInfo => propertyInfo.name));
    return [...merged, ...derived.filter(propertyInfo => !names.has(propertyInfo.name))];
}
