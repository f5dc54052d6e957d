import { compareStructural, computed, type IComputedValue } from 'mobx';
import { eachMessage } from '../../../project/common/model/message.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getKey, getParentNotObservable, type QelNode } from '../../../project/common/model/object-tree.ts';
import { getProperty } from '../../../project/common/model/property-path.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { isValue } from '../../../project/common/model/value-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { NavigationStore } from '../session/navigation/navigation-store.ts';

type Marks = ReadonlyMap<QelNode, ReadonlyMap<string, readonly string[]>>;

/** Worked out once for all rows that are shown, and again when a check has ended. */
const marks = new WeakMap<ProjectStore, IComputedValue<Marks>>();

const NONE: readonly string[] = [];

/** What the checks have found wrong with the property. */
export const getPropertyErrors = (object: QelObject, { name }: Pick<PropertyInfo, 'name'>): readonly string[] => marksOf(object)?.get(name) ?? NONE;

function marksOf(object: QelObject): ReadonlyMap<string, readonly string[]> | undefined {
    const store = getProjectStore(object);
    let found = marks.get(store);
    if (!found) marks.set(store, (found = computed(() => collectMarks(store), { equals: areSame })));
    return found.get().get(object);
}

/** Most checks find what the last one has found: then no row is drawn anew. */
const areSame = (before: Marks, now: Marks): boolean =>
    before.size === now.size && [...now].every(([object, properties]) => before.has(object) && compareStructural(before.get(object), properties));

export const isPropertyInError = (object: QelObject, propertyInfo: PropertyInfo): boolean => getPropertyErrors(object, propertyInfo).length > 0;

function collectMarks(store: ProjectStore): Marks {
    const found = new Map<QelNode, Map<string, string[]>>();
    for (const { object, text } of eachMessage(store.outputSectionsStore.getSection(Section.CHECKS).messages.messages)) {
        const isProperty = object && (isValue(object) || Array.isArray(object));
        const owner = isProperty && getParentNotObservable(object);
        if (!owner) continue;
        let properties = found.get(owner);
        if (!properties) found.set(owner, (properties = new Map()));
        const key = getKey(object!)!;
        properties.set(key, [...(properties.get(key) ?? []), text]);
    }
    return found;
}

/** The value to which the user has come, as from a message or a search hit. */
export function getSelectedValue(object: QelObject): QelNode | undefined {
    const selected = (getProjectStore(object).navigation as NavigationStore | undefined)?.selectedPanel?.selectedPlace;
    return selected && isValue(selected) ? selected : undefined;
}

/** The property of the object itself to which the user has come. */
export function getHighlightedKey(object: QelObject): string | undefined {
    const selected = getSelectedValue(object);
    return selected && getParentNotObservable(selected) === object ? getKey(selected) : undefined;
}

/** The element of a list to which the user has come, or to something inside it. */
export function getHighlightedElement(list: readonly QelObject[]): QelObject | undefined {
    let node: QelNode | undefined = list.length ? getSelectedValue(list[0]!) : undefined;
    while (node && getParentNotObservable(node) !== list) node = getParentNotObservable(node);
    return node as QelObject | undefined;
}

/** Whether the user has come to this property, or to something inside it. */
export function isHighlightedProperty(object: QelObject, { name }: PropertyInfo): boolean {
    const selected = getSelectedValue(object);
    if (!selected) return false;
    let node = getParentNotObservable(selected);
    if (node === object) return getKey(selected) === name;
    const value = getProperty(object, name);
    if (!value || typeof value !== 'object') return false;
    while (node && node !== value) node = getParentNotObservable(node);
    return node !== undefined;
}
