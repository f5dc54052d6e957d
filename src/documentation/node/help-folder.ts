/*
 * Says where the help texts lie and reads them and the project templates from disk. Both are
 * offered through one object of sources, so code in the common folder can use them without
 * touching the file system itself.
 */
import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { sourceRootDir } from '../../base/node/application-folder.ts';
import type { JsonObject } from '../../project/common/model/class-info.ts';
import type { DocumentationSources } from '../common/documented-components.ts';

export const APPLICATION_FOLDER = join(sourceRootDir(), '..');
export const HELP_FOLDER = join(APPLICATION_FOLDER, 'help/en-US/components');

/** The texts and templates that come with the application. */
export const shippedSources: DocumentationSources = {
    readTemplate: async path => JSON.parse(await readFile(join(APPLICATION_FOLDER, 'resources/projects', path), 'utf8')) as JsonObject,
    readHelpFiles: async () => {
        const files = (await readdir(HELP_FOLDER, { recursive: true })).filter(file => file.endsWith('.md'));
        // Keys are paths within the help folder without the ending and with forward slashes on
        // every platform: "a\b.md" becomes "a/b".
        const texts = files.map(async file => [file.slice(0, -'.md'.length).replaceAll('\\', '/'), await readFile(join(HELP_FOLDER, file), 'utf8')]);
        return Object.fromEntries(await Promise.all(texts)) as Record<string, string>;
    }
};
