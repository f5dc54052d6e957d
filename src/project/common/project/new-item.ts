import { type ImmediateValidator, validators } from '../../../base/common/validators.ts';
import { showGenericDialog } from '../dialogs/project-dialogs.ts';
import { newObject } from '../file/create-object.ts';
import { getObjectStore } from '../model/object-tree.ts';
import type { NewValues } from '../model/new-values.ts';
import type { QelObject, QelObjectClass } from '../model/qel-object.ts';
import { uniqueValue } from './unique-value.ts';

interface NewItemDialog {
    title: string;
    /** The property that the user enters, which no other object has. */
    field: string;
    /** The text is a path. */
    isFile?: boolean;
    /** Beside required and unique. */
    validators?: ImmediateValidator[];
    /** A click beside the dialog doesn't close it. */
    backdrop?: 'static';
}

/** Asks for a name and makes an object of it. */
export async function newItemWithName<T extends QelObject>(
    list: QelObject[],
    objectClass: QelObjectClass<T>,
    { title, field, isFile, validators: more = [], ...dialog }: NewItemDialog,
    json: Record<string, unknown> = {}
): Promise<T> {
    const store = getObjectStore(list);
    const propertyInfo = objectClass.classInfo.properties.find(({ name }) => name === field);
    const checks = [validators.required, ...(isFile ? [validators.filePath] : []), ...more, uniqueValue({}, list, propertyInfo)];
    const { values } = await showGenericDialog(store, {
        dialogDefinition: { title, fields: [{ name: field, type: 'string', validators: checks }] },
        values: {},
        ...dialog
    });
    return newObject(store, objectClass, { ...json, [field]: values[field] } as NewValues<T>);
}
