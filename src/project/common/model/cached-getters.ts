import { _isComputingDerivation, computed } from 'mobx';
import type { QelObject } from './qel-object.ts';

/**
 * Lets MobX cache what getters of a class answer: while somebody observes the value, or always when it is kept. As with
 * properties, an object pays for it only when it is used.
 */
export function cacheGetters<T extends QelObject>(
    objectClass: { prototype: T },
    names: (keyof T & string)[],
    { isKept = false } = {}
): void {
    for (const name of names) {
        const { get, set } = findAccessor(objectClass.prototype, name);
        // A subclass may cache a getter that asks its base's, which is cached too.
        const key = Symbol(name);
        Object.defineProperty(objectClass.prototype, name, {
            configurable: true,
            get(this: QelObject) {
                if (!isKept && !_isComputingDerivation()) return get!.call(this);
                const cache = (this._qel_computed ??= new Map());
                let value = cache.get(key);
                if (!value) cache.set(key, (value = computed(() => get!.call(this), { name, keepAlive: isKept })));
                return value.get();
            },
            set
        });
    }
}

/** For whoever lets an object be drawn as a part of a list that doesn't hold it: no change of that list tells when it stands elsewhere. */
export function forgetCachedValues(object: QelObject): void {
    object._qel_computed = undefined;
}

function findAccessor(prototype: object, name: string): PropertyDescriptor {
    for (let place: object | null = prototype; place; place = Object.getPrototypeOf(place) as object | null) {
        const descriptor = Object.getOwnPropertyDescriptor(place, name);
        if (descriptor?.get) return descriptor;
    }
    throw new Error(`There is no getter "${name}".`);
}
