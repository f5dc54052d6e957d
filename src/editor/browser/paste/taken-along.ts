import { Component } from '../../../pages/common/components/component.ts';
import { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import { Flow } from '../../../pages/common/flows/flow.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import { type ClipboardData, objectsOf } from '../../../project/common/clipboard/clipboard-data.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import type { ClassInfo } from '../../../project/common/model/class-info.ts';
import { isSubclassOf } from '../../../project/common/model/class-registry.ts';
import { getClassName } from '../../../project/common/model/labels.ts';
import { getClass, getKey, getParentNotObservable, getRootObject, type QelNode, setParent } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Asset } from '../../../project/common/model/collections.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { searchForNamedObjects } from '../../../project/common/search/reference-search.ts';
import { inSlices } from '../../../project/common/work-in-slices.ts';

/** The classes of what is pasted with all that it needs, in the order in which it is pasted, and where it stands in each project. */
const COLLECTIONS: Record<string, string> = {
    FlowFragment: '',
    Variable: 'variables/globalVariables',
    Structure: 'variables/structures',
    Enum: 'variables/enums',
    Action: 'actions',
    Page: 'userPages',
    Style: 'styles',
    LVGLStyle: 'lvglStyles/styles',
    Bitmap: 'bitmaps',
    Font: 'fonts',
    Color: 'colors',
    LVGLGroup: 'lvglGroups/groups'
};

const isOfKind = (className: string): boolean => Object.hasOwn(COLLECTIONS, className);

/** Components travel in a piece of a flow, also where a tree has copied them one by one. */
export const canTakeAlong = (className: string, classInfo: ClassInfo): boolean => isOfKind(className) || isSubclassOf(classInfo, Component.classInfo);

export const placeInOrder = (object: QelObject): number => Object.keys(COLLECTIONS).indexOf(getClassName(object));

export const collectionOf = (object: QelObject): string =>
    object instanceof Page && object.isUsedAsUserWidget ? 'userWidgets' : COLLECTIONS[getClassName(object)]!;

/** What is pasted from one project into another: the copied objects, and all that they need of their project. */
export interface TakenAlong {
    /** What the user has copied. */
    copied: readonly QelObject[];
    /** Each style counts by itself, without its child styles, and comes behind the one around it. */
    objects: ReadonlySet<QelObject>;
    localVariables: ReadonlySet<QelObject>;
}

/** Lets the copied objects stand where they stood, so that their names mean what they meant there. */
export function putBackInOrigin(store: ProjectStore, data: ClipboardData): readonly QelObject[] {
    const copied = objectsOf(data);
    const paths = data.object ? [data.objectParentPath] : (data.objectsParentPath ?? []);
    copied.forEach((object, index) => setParent(object, (paths[index] && store.getObjectFromStringPath(paths[index])) || store.project));
    const fragment = FlowFragment.from(store, copied);
    if (!fragment || fragment === copied[0]) return copied;
    setParent(fragment, getFlow(copied[0]!) ?? store.project);
    return [fragment];
}

/** Finds everything that the objects name, what that names, and so on. */
export async function findTakenAlong(store: ProjectStore, copied: readonly QelObject[]): Promise<TakenAlong> {
    const objects = new Set(copied.flatMap(object => (isStyle(object) ? stylesInside(object) : [object])));
    // A copy stands for what it was made of: names lead to that.
    const copies = new Set(Array.from(objects, identityOf));
    const take = (named: unknown) => {
        const object = findOwn(store.project!, ownerOf(named as QelObject));
        if (!object || copies.has(identityOf(object))) return;
        if (isStyle(object)) for (const style of stylesAround(object)) if (!copies.has(identityOf(style))) objects.add(style);
        if (isStyle(object) || !ancestorsOf(object).some(node => objects.has(node as QelObject))) objects.add(object);
    };
    await inSlices(
        (function* () {
            // What is added meanwhile has its turn too.
            for (const object of objects)
                for (const named of searchForNamedObjects(isStyle(object) ? withoutChildStyles(store, object) : object)) {
                    if (named) take(named);
                    else yield;
                }
        })()
    );
    return { copied, objects, localVariables: new Set([...objects].filter(isLocal)) };
}

export const isStyle = (object: QelNode): boolean => !Array.isArray(object) && ['Style', 'LVGLStyle'].includes(getClassName(object));

/** The style in which this one stands. */
export const parentStyleOf = (style: QelObject): QelObject | undefined => stylesAround(style).at(-1);

/** Names lead to objects, so two of one kind with one name are the same. */
function identityOf(object: QelObject): QelObject | string {
    const { name } = object as QelObject & { name?: string };
    return name ? `${isLocal(object) ? 'local' : getClassName(object)} ${name}` : object;
}

/** The style itself comes first, and each before those that it holds. */
const stylesInside = (style: QelObject): QelObject[] => [style, ...(style as QelObject & { childStyles: QelObject[] }).childStyles.flatMap(stylesInside)];

/** The outermost comes first. */
const stylesAround = (style: QelObject): QelObject[] =>
    ancestorsOf(style)
        .slice(1)
        .filter(node => !Array.isArray(node) && isStyle(node))
        .reverse() as QelObject[];

function withoutChildStyles(store: ProjectStore, style: QelObject): QelObject {
    const copy = createObject(store, { ...objectToJS(style), childStyles: [] }, getClass(style), undefined, false);
    setParent(copy, getParentNotObservable(style));
    return copy;
}

/** A field needs its structure, a member its enumeration. Other parts of objects come with what holds them. */
function ownerOf(named: QelObject): QelObject | undefined {
    if (!(named instanceof FlowFragment) && isOfKind(getClassName(named))) return named;
    const owner = ancestorsOf(named)[2] as QelObject | undefined;
    return owner && !Array.isArray(owner) && ['Structure', 'Enum'].includes(getClassName(owner)) ? owner : undefined;
}

/** Imported things stay where they are. One without a prefix hides what has its name in the project itself: that comes along. */
function findOwn(project: Project, object: QelObject | undefined): QelObject | undefined {
    if (!object || getRootObject(object) === project) return object;
    const { importDirective, _assets: assets } = getProject(object);
    const asset = object as Asset & QelObject;
    const collection = importDirective && !importDirective.importAs ? assets.findSharedCollection(asset) : undefined;
    return collection ? (project._assets.maps.name.own(collection).get(String(asset.name))?.[0] as QelObject | undefined) : undefined;
}

function isLocal(object: QelObject): boolean {
    const list = getParentNotObservable(object);
    return list !== undefined && getKey(list) === 'localVariables' && getParentNotObservable(list) instanceof Flow;
}

/** The object itself comes first. */
function ancestorsOf(object: QelNode): QelNode[] {
    const nodes: QelNode[] = [];
    for (let node: QelNode | undefined = object; node; node = getParentNotObservable(node)) nodes.push(node);
    return nodes;
}
