import * as v from 'valibot';
import { defineEvent, defineService, method } from '../../platform/common/messages/contract.ts';
import type { JsonObject } from '../../project/common/model/class-info.ts';
import { TEMPLATES } from './templates.ts';

/** Where pages get the pictures of the help texts, by their names. */
export const HELP_PICTURES = '/documentation/pictures/';

/** The name of a file without a folder. */
const fileName = v.pipe(v.string(), v.regex(/^[^/\\\0]+$/), v.notValues(['.', '..']));
/** The name of a help file: "actions/Delay", or "Widget" for a base class. */
const helpFileName = v.pipe(v.string(), v.regex(/^((widgets|actions)\/)?[^/\\\0]+$/));

/** The texts of components, and what is made of them. Whatever writes is there for those who work on the application only. */
export const documentationService = defineService('documentation', {
    readTemplate: method<JsonObject>()(v.picklist(TEMPLATES)),
    readHelpFiles: method<Record<string, string>>()(),
    /** From now on, `helpFilesChanged` comes to the page. */
    watchHelpFiles: method()(),
    unwatchHelpFiles: method()(),
    writeHelpFile: method()(helpFileName, v.string()),
    /** What each HTML page holds beside its text: style sheets, and the script by which groups fold. */
    readPageParts: method<{ styles: string; script: string }>()(),
    writeHtmlPage: method()(fileName, v.string()),
    copyPictures: method()(),
    /** The names of all pictures. */
    listPictures: method<string[]>()(),
    /** The content and the manifest of a text document, by the name of its help file, and the pictures that it shows. */
    writeOdtDocument: method()(helpFileName, v.object({ content: v.string(), manifest: v.string(), pictures: v.array(fileName) }))
});

export const helpFilesChanged = defineEvent('documentation/help-files-changed');
