/*
 * Holds the file filters for properties that name a project or any file, and a check that resolves
 * such a path and adds a message to the caller's list when the store finds no file there.
 */
import { ALL_FILES } from '../../../../ui/common/file-dialog.ts';
import { type Message, MessageType } from '../../model/message.ts';
import { propertyMessage } from '../../messages/property-messages.ts';
import type { QelObject } from '../../model/qel-object.ts';
import { getProject, getWholeFilePath } from '../project-helpers.ts';

export const PROJECT_FILE_FILTERS = [
    { name: 'QEL Project', extensions: ['qel-project'] },
    ALL_FILES
];
export const ANY_FILE_FILTERS = [ALL_FILES];

/** Reports a property that names a file, relative to the project's folder, which isn't there. */
export function checkFile(object: QelObject, propertyName: string, messages: Message[], type = MessageType.ERROR): void {
    // The `!` tests nothing at run time, so callers rule out an unset property first.
    const path = (object as unknown as Record<string, string>)[propertyName]!;
    if (!getProject(object)._store!.fileExists(getWholeFilePath(object, path))) messages.push(propertyMessage(object, propertyName, "File doesn't exist", type));
}
