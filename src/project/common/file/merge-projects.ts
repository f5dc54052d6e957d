import { objectEqual } from '../../../base/common/objects.ts';
import { isJsonObject } from './object-loader.ts';
import type { JsonObject } from '../model/class-info.ts';

/* Git joins files line by line, and gives up where two people have added something at the same place. Projects are joined object by object. */

/** A property that both sides have changed in different ways, by its name and the id of its object. */
export interface Disputed {
    objID: string;
    property: string;
}

interface MergedProject {
    project: JsonObject;
    /** They have the values of the first side. */
    disputed: Disputed[];
}

/** Joins what two sides have made of the same project, all as their files hold them. */
export function mergeProjects(base: JsonObject, ours: JsonObject, theirs: JsonObject): MergedProject {
    const disputed: Disputed[] = [];
    const project = merge(nameThemeColors(base), nameThemeColors(ours), nameThemeColors(theirs), { objID: '', property: '' }, disputed) as JsonObject;
    listThemeColors(project);
    dropLooseLines(project);
    return { project, disputed };
}

function merge(base: unknown, ours: unknown, theirs: unknown, place: Disputed, disputed: Disputed[]): unknown {
    if (isJsonObject(ours) && isJsonObject(theirs)) {
        const before = isJsonObject(base) ? base : {};
        const merged: JsonObject = {};
        for (const key of new Set([...Object.keys(ours), ...Object.keys(theirs)])) {
            // What is in a record without an id belongs to the object around it.
            const inside = typeof ours.objID === 'string' ? { objID: ours.objID, property: key } : place;
            const value = key === 'objID' ? ours.objID : merge(before[key], ours[key], theirs[key], inside, disputed);
            if (value !== undefined) merged[key] = value;
        }
        return merged;
    }
    if (isListOfObjects(ours) && isListOfObjects(theirs)) return mergeLists(isListOfObjects(base) ? base : [], ours, theirs, place, disputed);
    if (objectEqual(base, ours)) return theirs;
    if (objectEqual(base, theirs) || objectEqual(ours, theirs)) return ours;
    // What one side has deleted stays when the other one has changed it.
    if (ours !== undefined && theirs !== undefined) disputed.push(place);
    return ours ?? theirs;
}

type Element = JsonObject & { objID: string };

const isListOfObjects = (value: unknown): value is Element[] => Array.isArray(value) && value.every(element => isJsonObject(element) && typeof element.objID === 'string');

const byId = (list: readonly Element[]) => new Map(list.map(element => [element.objID, element]));

function mergeLists(base: readonly Element[], ours: readonly Element[], theirs: readonly Element[], place: Disputed, disputed: Disputed[]): unknown[] {
    const [before, mine, others] = [byId(base), byId(ours), byId(theirs)];
    return orderIds(before, [...mine.keys()], [...others.keys()]).flatMap(id => merge(before.get(id), mine.get(id), others.get(id), place, disputed) ?? []);
}

/** The order of the side that has changed it, in which each element of the other side follows the one that it follows there. */
function orderIds(before: ReadonlyMap<string, unknown>, ours: readonly string[], theirs: readonly string[]): string[] {
    const isInOrder = (ids: readonly string[]) => {
        const there = new Set(ids);
        return objectEqual([...before.keys()].filter(id => there.has(id)), ids.filter(id => before.has(id)));
    };
    const [leading, following] = isInOrder(ours) && !isInOrder(theirs) ? [theirs, ours] : [ours, theirs];
    const order = [...leading];
    const known = new Set(leading);
    for (const [index, id] of following.entries()) if (!known.has(id)) order.splice(order.indexOf(following[index - 1]!) + 1, 0, id);
    return order;
}

/** Themes have their values in the order of the colors. While that changes, each value says whose it is. */
function nameThemeColors(project: JsonObject): JsonObject {
    const { colors, themes } = project;
    if (!isListOfObjects(colors) || !isListOfObjects(themes)) return project;
    const nameValues = (values: unknown) => colors.map(({ objID, name }, index) => ({ objID, name, value: (values as unknown[] | undefined)?.[index] }));
    return { ...project, themes: themes.map(theme => ({ ...theme, colors: nameValues(theme.colors) })) };
}

/** A theme of one side lacks the new colors of the other one: it has them from the first theme. */
function listThemeColors({ colors, themes }: JsonObject): void {
    if (!isListOfObjects(colors) || !isListOfObjects(themes)) return;
    const values = themes.map(theme => byId(theme.colors as Element[]));
    for (const [index, theme] of themes.entries()) theme.colors = colors.map(({ objID }) => [values[index]!, ...values].find(known => known.has(objID))?.get(objID)!.value);
}

/** One side has deleted a component to which the other one has drawn a line. */
function dropLooseLines(project: JsonObject): void {
    const ids = new Set<unknown>();
    const flows: JsonObject[] = [];
    const visit = (value: unknown) => {
        if (typeof value !== 'object' || value === null) return;
        if (isJsonObject(value)) {
            ids.add(value.objID);
            if (isListOfObjects(value.connectionLines)) flows.push(value);
        }
        Object.values(value).forEach(visit);
    };
    visit(project);
    for (const flow of flows) flow.connectionLines = (flow.connectionLines as Element[]).filter(({ source, target }) => ids.has(source) && ids.has(target));
}
