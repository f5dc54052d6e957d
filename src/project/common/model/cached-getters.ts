import { _isComputingDerivation, computed, type IComputedValue } from 'mobx';
import type { QelObject } from './qel-object.ts';

interface Caching {
    _qel_computed?: Map<string, IComputedValue<unknown>>;
}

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
        const { get, set } = Object.getOwnPropertyDescriptor(objectClass.prototype, name)!;
        Object.defineProperty(objectClass.prototype, name, {
            configurable: true,
            get(this: Caching) {
                if (!isKept && !_isComputingDerivation()) return get!.call(this);
                const cache = (this._qel_computed ??= new Map());
                let value = cache.get(name);
                if (!value) cache.set(name, (value = computed(() => get!.call(this), { name, keepAlive: isKept })));
                return value.get();
            },
            set
        });
    }
}
