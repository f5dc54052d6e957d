import { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import { Flow } from '../../../pages/common/flows/flow.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import type { ClipboardData } from '../../../project/common/clipboard/clipboard-data.ts';
import { getClassName } from '../../../project/common/model/labels.ts';
import { getKey, getParentNotObservable, getRootObject, type QelNode, setParent } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { searchForNamedObjects } from '../../../project/common/search/reference-search.ts';
import { workInSlices } from '../../../project/common/work-in-slices.ts';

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
    Color: 'colors'
};

export const canTakeAlong = (className: string): boolean => Object.hasOwn(COLLECTIONS, className);

export const placeInOrder = (object: QelObject): number => Object.keys(COLLECTIONS).indexOf(getClassName(object));

export const collectionOf = (object: QelObject): string =>
    object instanceof Page && object.isUsedAsUserWidget ? 'userWidgets' : COLLECTIONS[getClassName(object)]!;

/** What is pasted from one project into another: the copied objects, and all that they need of their project. */
export interface TakenAlong {
    /** What the user has copied. */
    copied: readonly QelObject[];
    objects: ReadonlySet<QelObject>;
    /** Of a style that others need, only these child styles are. */
    neededStyles: ReadonlySet<QelObject>;
    localVariables: ReadonlySet<QelObject>;
}

/** Lets the copied objects stand where they stood, so that their names mean what they meant there. */
export function putBackInOrigin(store: ProjectStore, { object, objects = [], objectParentPath, objectsParentPath = [] }: ClipboardData): QelObject[] {
    const copied = object ? [object] : objects;
    const paths = object ? [objectParentPath] : objectsParentPath;
    copied.forEach((object, index) => setParent(object, (paths[index] && store.getObjectFromStringPath(paths[index])) || store.project));
    return copied;
}

/** Finds everything that the objects name, what that names, and so on. */
export function findTakenAlong(store: ProjectStore, copied: readonly QelObject[]): Promise<TakenAlong> {
    const objects = new Set(copied);
    const neededStyles = new Set<QelObject>();
    const localVariables = new Set<QelObject>();
    const take = (named: unknown) => {
        const object = ownerOf(named as QelObject);
        if (!object || getRootObject(object) !== store.project || ancestorsOf(object).some(node => objects.has(node as QelObject) && !isStyle(object))) return;
        if (isStyle(object)) {
            const styles = ancestorsOf(object).filter(node => !Array.isArray(node) && isStyle(node));
            for (const style of styles) neededStyles.add(style as QelObject);
            objects.add(styles.at(-1) as QelObject);
            return;
        }
        if (isLocal(object)) localVariables.add(object);
        objects.add(object);
    };
    function* search() {
        // What is added meanwhile has its turn too.
        for (const object of objects)
            for (const named of searchForNamedObjects(object)) {
                if (named) take(named);
                else yield;
            }
    }
    for (const object of copied) if (isLocal(object)) localVariables.add(object);
    return new Promise((resolve, reject) => {
        const work = search();
        const next = () => {
            try {
                return work.next();
            } catch (error) {
                reject(error);
                return { done: true, value: undefined } as const;
            }
        };
        workInSlices({ next }, () => resolve({ copied, objects, neededStyles, localVariables }));
    });
}

export const isStyle = (object: QelNode): boolean => !Array.isArray(object) && ['Style', 'LVGLStyle'].includes(getClassName(object));

/** A field needs its structure, a member its enumeration. Other parts of objects come with what holds them. */
function ownerOf(named: QelObject): QelObject | undefined {
    if (!(named instanceof FlowFragment) && canTakeAlong(getClassName(named))) return named;
    const owner = ancestorsOf(named)[2] as QelObject | undefined;
    return owner && !Array.isArray(owner) && ['Structure', 'Enum'].includes(getClassName(owner)) ? owner : undefined;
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
