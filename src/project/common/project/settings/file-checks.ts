import type { Message } from '../../messages/message.ts';
import { propertyMessage } from '../../messages/property-messages.ts';
import { getProjectStore } from '../../model/object-tree.ts';
import type { QelObject } from '../../model/qel-object.ts';

export const PROJECT_FILE_FILTERS = [
    { name: 'QEL Project', extensions: ['qel-project'] },
    { name: 'All Files', extensions: ['*'] }
];
export const ANY_FILE_FILTERS = [{ name: 'All Files', extensions: ['*'] }];

/** Reports a property that names a file, relative to the project's folder, which isn't there. */
export function checkFile(object: QelObject, propertyName: string, messages: Message[]): void {
    const store = getProjectStore(object);
    const path = (object as unknown as Record<string, string>)[propertyName];
    if (!store.fileExists(store.getAbsoluteFilePath(path))) messages.push(propertyMessage(object, propertyName, "File doesn't exists"));
}
