import { join } from 'node:path';
import { isRecord } from '../../../base/common/is-record.ts';
import { readForeignFile } from '../../../base/node/files.ts';

/** The keys of an extension's "package.json" that are read. */
export interface PackageFile<Section extends object = Record<string, unknown>> {
    id?: string;
    name?: string;
    displayName?: string;
    version?: string;
    description?: string;
    author?: string;
    download?: string;
    sha256?: string;
    image?: string;
    /** What it tells this application; a package without it is none of ours. */
    brivon?: Section;
}

const TEXTS = ['id', 'name', 'displayName', 'version', 'description', 'author', 'download', 'sha256', 'image'];

/** Reads the package file of a folder. Values that are not what they should be count as missing. */
export async function readPackageFile<Section extends object = Record<string, unknown>>(folder: string): Promise<PackageFile<Section>> {
    const read = async () => JSON.parse(withoutMark((await readForeignFile(join(folder, 'package.json'))).toString()));
    const content = await read().catch(error => {
        // The folder may be one that only the application knows.
        throw new Error(`The file "package.json" can't be read: ${(error as Error).message}`);
    });
    if (!isRecord(content)) throw new Error('The file "package.json" describes no package');
    const texts = TEXTS.map(key => [key, content[key]]).filter(([, value]) => typeof value === 'string');
    return { ...Object.fromEntries(texts), ...(isRecord(content['brivon']) && { brivon: content['brivon'] as Section }) };
}

/** Some editors on Windows begin a file with a byte order mark. */
const withoutMark = (text: string) => text.replace(/^\uFEFF/, '');
