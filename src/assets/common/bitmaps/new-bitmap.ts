import { toBase64 } from '../../../base/common/base64.ts';
import { messageOf } from '../../../base/common/error-message.ts';
import { getFileName, getFileNameExtension, getFileNameWithoutExtension } from '../../../base/common/file-names.ts';
import { validators } from '../../../base/common/validators.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { reportError, showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { getUniquePropertyValue } from '../../../project/common/undo/unique-values.ts';
import { ALL_FILES } from '../../../ui/common/file-dialog.ts';
import { Bitmap } from './bitmap.ts';
import { isImage, NO_IMAGE } from './decode-image.ts';
import { getColorFormats } from './color-formats.ts';

interface ImageFile {
    path: string;
    /** Absent: told by the ending of the file's name. */
    mimeType?: string | undefined;
    /** Absent: read from the path. */
    bytes?: Uint8Array;
    name?: string;
    bpp?: number;
}

export const mimeTypeOf = (path: string) => (/^jpe?g$/i.test(getFileNameExtension(path) ?? '') ? 'image/jpg' : 'image/png');

/** For an image that a user has chosen. Throws when the file holds none. */
export async function readImageFile(path: string): Promise<Uint8Array> {
    const content = await projectFiles().read(path);
    if (!isImage(content)) throw notAnImage(path);
    return content;
}

const notAnImage = (path: string) => new Error(`${getFileName(path)}: ${NO_IMAGE}`);

/** Makes a bitmap that isn't in the project yet. Nothing, once the user was told why, when the file can't be read. */
export async function createBitmap(store: ProjectStore, { path, mimeType, bytes, name, bpp = 32 }: ImageFile): Promise<Bitmap | undefined> {
    try {
        const { bitmaps = [], settings } = store.project!;
        const content = bytes ?? (await projectFiles().read(path));
        // Dashboards show drawings too.
        const isDrawing = mimeType?.startsWith('image/svg') && store.projectTypeTraits.isDashboard;
        if (!isDrawing && !isImage(content)) throw notAnImage(path);
        const image = settings.general.embedBitmaps
            ? `data:${mimeType || mimeTypeOf(path)};base64,${toBase64(content)}`
            : store.getFilePathRelativeToProjectPath(path);
        const freeName = name ?? getUniquePropertyValue(bitmaps, 'name', getFileNameWithoutExtension(path));
        return newObject(store, Bitmap, { name: freeName, image, bpp, alwaysBuild: false });
    } catch (reason) {
        reportError(messageOf(reason));
        return undefined;
    }
}

/** Adds what can be read of the files, in one step. */
export async function addBitmaps(list: QelObject[], files: readonly ImageFile[]): Promise<void> {
    const store = getProjectStore(list);
    const read: Bitmap[] = [];
    for (const file of files) {
        const bitmap = await createBitmap(store, file);
        if (bitmap) read.push(bitmap);
    }
    // Names that are taken, also by each other, are changed on the way into the list.
    if (read.length) store.addObjects(list, read);
}

/** Asks for images. One becomes a bitmap with the name that was given; several are added at once. */
export async function askForBitmaps(list: QelObject[]): Promise<Bitmap | undefined> {
    const { isDashboard, isLVGL } = getProject(list).projectTypeTraits;
    const { values } = await showGenericDialog(getProjectStore(list), {
        dialogDefinition: {
            title: 'New Bitmap',
            fields: [
                {
                    name: 'name',
                    type: 'string',
                    validators: [validators.required, validators.invalidCharacters('.'), validators.unique({}, list)],
                    visible: ({ imageFilePaths }) => !(imageFilePaths?.length > 1)
                },
                {
                    name: 'imageFilePaths',
                    displayName: 'Image',
                    type: 'absolute-files',
                    validators: [validators.required],
                    options: {
                        filters: [
                            { name: 'Image files', extensions: ['png', 'jpg', 'jpeg'] },
                            ALL_FILES
                        ]
                    }
                },
                {
                    name: 'bpp',
                    displayName: isLVGL ? 'Color format' : 'Bits per pixel',
                    type: 'enum',
                    enumItems: getColorFormats(list).map(({ id, label }) => ({ id: String(id), label })),
                    visible: () => !isDashboard
                }
            ]
        },
        values: { bpp: '32' },
        modal: true,
        backdrop: 'static'
    });
    const { name, bpp } = values;
    const paths: string[] = values.imageFilePaths;
    if (paths.length === 1) return createBitmap(getProjectStore(list), { path: paths[0]!, name, bpp: Number(bpp) });
    await addBitmaps(list, paths.map(path => ({ path, bpp: Number(bpp) })));
    return undefined;
}
