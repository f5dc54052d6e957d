import { newObject } from '../../../../project/common/file/create-object.ts';
import { isObjectExists } from '../../../../project/common/model/children.ts';
import type { PropertyInfo } from '../../../../project/common/model/class-info.ts';
import { getTypeClass } from '../../../../project/common/model/class-registry.ts';
import { getClassName } from '../../../../project/common/model/labels.ts';
import { getParent } from '../../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import { valueOf } from '../../../../project/common/model/visit-objects.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import { reportNotAdded } from '../../../../project/common/store/items.ts';
import { foldElements } from './element-folds.ts';

/* What the user does with the elements of a list in the property grid. Each is one undo step. */

/** Adds a new element at the end, or beside another one. Some classes ask the user what it shall be. */
export async function addElement(owner: QelObject, propertyInfo: PropertyInfo, beside?: QelObject, place: 'before' | 'after' = 'after'): Promise<void> {
    const store = getProjectStore(owner);
    const { undoManager } = store;
    const existing = valueOf(owner, propertyInfo) as QelObject[] | undefined;
    // The dialog of an element looks at the list in which it will stand.
    const group = existing ? undefined : undoManager.openGroup();
    if (!existing) store.updateObject(owner, { [propertyInfo.name]: [] });
    const list = existing ?? (valueOf(owner, propertyInfo) as QelObject[]);
    const element = await makeElement(list, propertyInfo);
    if (!element || !isObjectExists(list)) return group?.cancel();
    // Whoever adds one goes on with it.
    foldElements([element], false);
    if (!beside || !isObjectExists(beside)) store.addObject(list, element);
    else if (place === 'before') store.insertObjectBefore(beside, element);
    else store.insertObjectAfter(beside, element);
    group?.close();
}

async function makeElement(list: QelObject[], propertyInfo: PropertyInfo): Promise<QelObject | undefined> {
    const typeClass = getTypeClass(propertyInfo)!;
    const { newItem } = typeClass.classInfo;
    if (!newItem) return newObject(getProjectStore(list), typeClass);
    try {
        return await newItem(list);
    } catch (reason) {
        reportNotAdded(getClassName(list), reason);
        return undefined;
    }
}

export function moveElement(element: QelObject, to: number): void {
    const list = getParent(element) as QelObject[];
    const target = list[to];
    if (!target || target === element) return;
    const isUp = to < list.indexOf(element);
    const store = getProjectStore(element);
    store.undoManager.inGroup(() => {
        store.deleteObject(element, { dropPlace: list });
        if (isUp) store.insertObjectBefore(target, element);
        else store.insertObjectAfter(target, element);
    });
}
