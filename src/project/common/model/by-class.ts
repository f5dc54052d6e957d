import { QelObject, type QelObjectClass } from './qel-object.ts';

/**
 * What belongs to a class but can't stand in its record, such as the view that draws its objects. It is kept for the class itself:
 * classes that extensions bring have no registered name. A class without an entry of its own has its base's.
 */
export class ByClass<Value> {
    private readonly entries = new Map<object, Value>();

    set(objectClass: QelObjectClass, value: Value): void {
        this.entries.set(objectClass, value);
    }

    get(objectOrClass: QelObject | QelObjectClass): Value | undefined {
        return this.find(objectOrClass instanceof QelObject ? objectOrClass.constructor : objectOrClass);
    }

    /** What the class would have without its own entry, for a view that draws its base's too. */
    getOfBase(objectClass: QelObjectClass): Value | undefined {
        return this.find(Object.getPrototypeOf(objectClass) as object);
    }

    private find(objectClass: object): Value | undefined {
        for (let place: object | null = objectClass; place; place = Object.getPrototypeOf(place) as object | null)
            if (this.entries.has(place)) return this.entries.get(place);
        return undefined;
    }
}
