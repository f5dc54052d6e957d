/*
 * Turns the bitmaps and fonts of a project, and of the projects collected with it, into C source
 * or binary content, and returns the path and content of each file to the caller. Conversions go
 * through one local helper, which adds to a shared list or reports the failure in the project's
 * output section. Bitmaps come before fonts, and each conversion is awaited before the next
 * begins, so the list keeps a stable order.
 */
import { fromBase64 } from '../../../base/common/base64.ts';
import { messageOf } from '../../../base/common/error-message.ts';
import { MessageType } from '../../../project/common/model/message.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import type { Font } from '../../../assets/common/fonts/font.ts';
import { refreshFontFile } from '../../../lvgl-widgets/common/pages/font-files.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { collectProjects } from '../assets/asset-lists.ts';
import { getLvglBitmapSourceFile } from '../lvgl-images/bitmap-source-file.ts';
import { FIND_LVGL } from '../lvgl-images/source-head.ts';
import type { GeneratedFile } from '../template-files.ts';
import { LvglNames } from './lvgl-names.ts';
import { getBitmaps, getFonts } from './resources.ts';

/** Makes a file for each image and each font of an LVGL project. What can't be converted is told, and has none. */
export async function makeLvglFiles(project: Project): Promise<GeneratedFile[]> {
    const { imageExportMode, fontExportMode, separateFolderForImagesAndFonts } = project.settings.build;
    const projects = collectProjects(project);
    const names = new LvglNames(project);
    const files: GeneratedFile[] = [];
    const report = (type: MessageType, object: QelNode, text: string) => getProjectStore(project).outputSectionsStore.write(Section.OUTPUT, type, text, object);
    // Takes the conversion as a function, so that whatever it throws is caught here: one bad asset
    // costs only its own file, and the loops go on.
    const add = async (folder: string, name: string, object: QelNode, what: string, make: () => Promise<GeneratedFile['content'] | undefined>) => {
        try {
            const content = await make();
            if (content === undefined) throw new Error('There is nothing to convert');
            // With separate folders an image gets a path like "images/ui_image_logo.c", otherwise
            // just "ui_image_logo.c".
            files.push({ path: (separateFolderForImagesAndFonts ? `${folder}/` : '') + name, content });
        } catch (error) {
            report(MessageType.ERROR, object, `Error ${what} file '${name}': ${messageOf(error)}`);
        }
    };
    for (const bitmap of getBitmaps(projects)) {
        const isSource = imageExportMode === 'source';
        await add('images', `${names.getImageFile(bitmap)}.${isSource ? 'c' : 'bin'}`, bitmap, 'generating bitmap', async () => {
            const content = await getLvglBitmapSourceFile(bitmap, names.getImageVariable(bitmap), !isSource);
            return typeof content === 'string' ? FIND_LVGL + content : content;
        });
    }
    // Keyed by the C name rather than the font, because the file is named after it too: two fonts
    // with one name would yield two files at the same path.
    const fonts = new Map<string, Font>();
    for (const font of getFonts(projects)) {
        const variable = names.getFontVariable(font);
        const other = fonts.get(variable);
        if (other) {
            report(MessageType.WARNING, font, `The fonts '${other.name}' and '${font.name}' are both called "${variable}" in C, where the first one stands for both`);
            continue;
        }
        // Entered before the FreeType branch, so that a FreeType font claims its name as well.
        fonts.set(variable, font);
        // The device has the typeface itself, and the canvas shall draw with the same.
        if (font.lvglUseFreeType) {
            await refreshFontFile(font);
            continue;
        }
        const isSource = fontExportMode === 'source';
        await add('fonts', `${variable}.${isSource ? 'c' : 'bin'}`, font, 'writing font', async () => {
            const content = isSource ? await font.getLvglSourceFile() : await font.getLvglBinFileAsync();
            // The reason that the font has kept is told instead of the helper's general message.
            if (content === undefined && font.lvglFailure) throw font.lvglFailure;
            return isSource || content === undefined ? content : (fromBase64(content) as Uint8Array<ArrayBuffer>);
        });
    }
    return files;
}
