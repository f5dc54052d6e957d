/*
 * Builds the menu entry that gives an empty expression property an input of its own. Choosing it
 * adds a custom input with the property's name to the component and makes the property read that
 * input.
 */
import type { MenuEntry } from '../../../ui/common/menu-entry.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { valueOf } from '../../../project/common/model/visit-objects.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { Component } from './component.ts';
import { getComponent } from './component-around.ts';
import { CustomInput } from './custom-connectors.ts';

/** The menu of an empty expression property: it may read its value from an input of its own. */
export function convertToInputMenu(objects: QelObject[], propertyInfo: PropertyInfo): MenuEntry[] {
    const [object] = objects;
    const component = objects.length === 1 ? getComponent(object) : undefined;
    // An existing value would be overwritten and an input of the same name would be a duplicate,
    // so neither case gets an entry.
    if (!component || valueOf(object, propertyInfo) || component.customInputs.some(({ name }) => name === propertyInfo.name)) return [];
    return [{ text: 'Convert to input', onClick: () => convertToInput(component, object, propertyInfo) }];
}

function convertToInput(component: Component, object: QelObject, { name, expressionType = 'any' }: PropertyInfo): void {
    const store = getProjectStore(component);
    // Both changes form one undo step.
    store.undoManager.inGroup(() => {
        store.addObject(component.customInputs, newObject(store, CustomInput, { name, type: expressionType }));
        // The name serves as the expression: property "value" gets the text "value", which reads
        // the input "value".
        store.updateObject(object, { [name]: name });
    });
}
