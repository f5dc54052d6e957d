import { join } from 'node:path';
import { messageOf } from '../../base/common/error-message.ts';
import { isWebAddress } from '../../base/common/web-address.ts';
import { fetchUrlOrReadFromCache } from '../../base/node/fetch-url.ts';
import { fileExists, readBinaryFile } from '../../base/node/files.ts';
import { realPathInside } from '../../platform/node/server/folder-files.ts';
import { downloadAddress, type ExampleEntry } from '../common/examples.ts';
import { encodePath } from '../common/sources.ts';

/** Where the files of templates and examples are read. */
export class ProjectSources {
    /** `folder` is what comes with the application: "templates" and "examples". */
    constructor(readonly folder: string) {}

    /** A file of the user's own templates, given their folder, or else of those that come with the application; or an address. */
    async loadTemplateFile(path: string, templatesFolder: string): Promise<Uint8Array> {
        if (isWebAddress(path)) return fetchUrlOrReadFromCache(path, 'bytes');
        const folder = templatesFolder || this.folder;
        if (!(await fileExists(join(folder, path)))) throw new Error(`The folder of templates "${folder}" has no file "${path}"`);
        return readBinaryFile(join(folder, path));
    }

    /** The project file of an example, or a further one, relative to the folder of that. */
    async loadExampleFile(example: ExampleEntry, relativePath?: string): Promise<Uint8Array> {
        const address = downloadAddress(example);
        const path = relativePath === undefined ? address : address.replace(/[^/]*$/, '') + (example.repository ? encodePath(relativePath) : relativePath);
        if (isWebAddress(path)) return fetchUrlOrReadFromCache(path, 'bytes');
        const file = await realPathInside(join(this.folder, 'examples'), path);
        if (!file) throw new Error(`The example has no file "${path}"`);
        return readBinaryFile(file);
    }
}

export function parseProject(data: Uint8Array): unknown {
    try {
        return JSON.parse(new TextDecoder().decode(data));
    } catch (error) {
        throw new Error(`The file of the template is damaged: ${messageOf(error)}`, { cause: error });
    }
}
