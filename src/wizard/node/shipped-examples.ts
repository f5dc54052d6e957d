/*
 * Searches a folder tree for example projects and answers a flat list of catalog entries. The
 * search goes down from the root, passing on the path so far, and stops at a folder that holds a
 * project of its own name. Paths in the entries are relative to the root and joined with slashes.
 */
import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { fileExists, readJsObjectFromFile } from '../../base/node/files.ts';
import type { ExampleEntry } from '../common/examples.ts';
import { PROJECT_EXTENSION } from '../common/sources.ts';

const PICTURE = 'picture.png';

/**
 * The examples that come with the application: FOLDER/NAME/NAME.qel-project, with a picture of it running and the rest of
 * its catalog entry in "example.json". Folders may stand in folders.
 */
export async function readShippedExamples(root: string, folder = ''): Promise<ExampleEntry[]> {
    // A folder that can't be read counts as empty.
    const entries = await readdir(join(root, folder), { withFileTypes: true }).catch(() => []);
    const found = await Promise.all(
        entries.filter(entry => entry.isDirectory()).map(async ({ name }) => {
            const path = folder ? `${folder}/${name}` : name;
            // With the path "A/B" this looks for "A/B/B.qel-project"; without it, "A/B" is
            // searched in turn.
            if (!(await fileExists(join(root, path, name + PROJECT_EXTENSION)))) return readShippedExamples(root, path);
            return [await readExample(root, folder, name)];
        })
    );
    return found.flat();
}

async function readExample(root: string, folder: string, projectName: string): Promise<ExampleEntry> {
    const path = `${folder}/${projectName}`;
    const description = await readJsObjectFromFile(join(root, path, 'example.json')).catch(error => {
        console.error('An example does not say what it is:', error);
        return {};
    });
    // The order matters: example.json may replace the project type, but not the path, folder or
    // name found on disk.
    return {
        projectType: 'dashboard',
        ...(description as Partial<ExampleEntry>),
        qelProjectPath: `${path}/${projectName}${PROJECT_EXTENSION}`,
        folder,
        projectName,
        ...((await fileExists(join(root, path, PICTURE))) && { image: `${path}/${PICTURE}` })
    };
}
