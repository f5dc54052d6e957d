import type { IAtom } from 'mobx';
import { reportChange, reportRead, type Tracked } from '../../../base/common/tracked-values.ts';
import type { ClassInfo, PropertyInfo } from './class-info.ts';
import { getClassInfo, getParentNotObservable, type QelNode } from './object-tree.ts';
import type { QelObject } from './qel-object.ts';
import { TakenValues } from './taken-values.ts';
import { isNode, valueOf, visitObjects } from './visit-objects.ts';

/**
 * The objects of a project by their `objID`, and the values that no two of them may share. It follows each change, so that an edit
 * costs what it changes and not what the project holds.
 */
export class ObjectIndex implements Tracked {
    _qel_atoms?: Map<string, IAtom> = undefined;
    private objects: Map<string, QelObject> = new Map();
    /** From the first question on. */
    private takenValues?: Map<PropertyInfo, TakenValues>;
    /** The same, and only for `indexed` properties: thousands of objects may hold nothing under the others. */
    private holders?: Map<PropertyInfo, Holders>;

    /** The loader adds each object that it reads. */
    beginLoading(objects: Map<string, QelObject>): void {
        this.objects = objects;
    }

    /** Load hooks may have looked for objects before all were there. */
    endLoading(): void {
        this.takenValues = undefined;
        this.holders = undefined;
        for (const id of this._qel_atoms?.keys() ?? []) reportChange(this, id);
    }

    /** Readers hear when this one object comes or goes. */
    get(id: string): QelObject | undefined {
        reportRead(this, id);
        return this.objects.get(id);
    }

    get size(): number {
        return this.objects.size;
    }

    has(id: string): boolean {
        return this.get(id) !== undefined;
    }

    /** Whether the object stands in the project; what was removed keeps its links, but not its place here. */
    holds(object: QelObject): boolean {
        return this.objects.get(object._qel_values.objID) === object;
    }

    /** What the objects of the project hold under a property that is unique among them. */
    getTakenValues(propertyInfo: PropertyInfo): TakenValues {
        this.takenValues ??= this.findTakenValues();
        return takenUnder(this.takenValues, propertyInfo);
    }

    /** For all properties at once: it takes a look at every object. */
    private findTakenValues(): Map<PropertyInfo, TakenValues> {
        const found = new Map<PropertyInfo, TakenValues>();
        for (const object of this.objects.values())
            for (const propertyInfo of trackedPropertiesOf(object))
                if (propertyInfo.uniqueInProject) takenUnder(found, propertyInfo).add(object._qel_values[propertyInfo.name]);
        return found;
    }

    /** The objects that hold the value under an `indexed` property. Readers hear when one of them comes or goes. */
    getHolders(propertyInfo: PropertyInfo, value: string): readonly QelObject[] {
        reportRead(this, holdersKey(propertyInfo, value));
        this.holders ??= this.findHolders();
        return this.holders.get(propertyInfo)?.get(value) ?? [];
    }

    private findHolders(): Map<PropertyInfo, Holders> {
        const found = new Map<PropertyInfo, Holders>();
        for (const object of this.objects.values())
            for (const propertyInfo of trackedPropertiesOf(object))
                if (propertyInfo.indexed) addHolder(found, propertyInfo, object._qel_values[propertyInfo.name], object);
        return found;
    }

    /** A list or a property has taken out and put in these values. */
    changed(place: QelNode, removed: readonly unknown[], added: readonly unknown[]): void {
        const owner = (Array.isArray(place) ? getParentNotObservable(place) : place) as QelObject;
        if (!this.holds(owner)) return;
        for (const node of removed) if (isNode(node)) for (const object of visitObjects(node, true)) this.remove(object);
        for (const node of added) if (isNode(node)) for (const object of visitObjects(node, true)) this.add(object);
    }

    valueChanged(object: QelObject, name: string, oldValue: unknown, value: unknown): void {
        if (!(this.takenValues || this.holders) || !this.holds(object)) return;
        for (const propertyInfo of trackedPropertiesOf(object)) {
            if (propertyInfo.name !== name) continue;
            this.forgetValue(object, propertyInfo, oldValue);
            this.noteValue(object, propertyInfo, value);
        }
    }

    private add(object: QelObject): void {
        if (this.holds(object)) return;
        this.objects.set(object.objID, object);
        for (const propertyInfo of trackedPropertiesOf(object)) this.noteValue(object, propertyInfo, valueOf(object, propertyInfo));
        reportChange(this, object.objID);
    }

    private remove(object: QelObject): void {
        if (!this.holds(object)) return;
        this.objects.delete(object.objID);
        for (const propertyInfo of trackedPropertiesOf(object)) this.forgetValue(object, propertyInfo, valueOf(object, propertyInfo));
        reportChange(this, object.objID);
    }

    private noteValue(object: QelObject, propertyInfo: PropertyInfo, value: unknown): void {
        if (this.takenValues && propertyInfo.uniqueInProject) takenUnder(this.takenValues, propertyInfo).add(value);
        if (!this.holders || !propertyInfo.indexed) return;
        addHolder(this.holders, propertyInfo, value, object);
        reportChange(this, holdersKey(propertyInfo, value));
    }

    private forgetValue(object: QelObject, propertyInfo: PropertyInfo, value: unknown): void {
        this.takenValues?.get(propertyInfo)?.remove(value);
        const holders = this.holders?.get(propertyInfo);
        const others = holders?.get(value)?.filter(other => other !== object);
        if (!others) return;
        if (others.length) holders!.set(value, others);
        else holders!.delete(value);
        reportChange(this, holdersKey(propertyInfo, value));
    }
}

function takenUnder(all: Map<PropertyInfo, TakenValues>, propertyInfo: PropertyInfo): TakenValues {
    let taken = all.get(propertyInfo);
    if (!taken) all.set(propertyInfo, (taken = new TakenValues()));
    return taken;
}

/** Objects by the value that they hold under one property. */
type Holders = Map<unknown, QelObject[]>;

const holdersKey = ({ name }: PropertyInfo, value: unknown) => `${name}=${String(value)}`;

function addHolder(found: Map<PropertyInfo, Holders>, propertyInfo: PropertyInfo, value: unknown, object: QelObject): void {
    let holders = found.get(propertyInfo);
    if (!holders) found.set(propertyInfo, (holders = new Map()));
    const ofValue = holders.get(value);
    if (ofValue) ofValue.push(object);
    else holders.set(value, [object]);
}

const trackedProperties = new WeakMap<ClassInfo, PropertyInfo[]>();

/** Those whose values the index knows. */
export function trackedPropertiesOf(object: QelObject): PropertyInfo[] {
    const classInfo = getClassInfo(object);
    let properties = trackedProperties.get(classInfo);
    if (!properties) {
        properties = classInfo.properties.filter(({ uniqueInProject, indexed }) => uniqueInProject || indexed);
        trackedProperties.set(classInfo, properties);
    }
    return properties;
}
