import { createRequire } from 'node:module';
import { existsSync } from 'node:fs';
import { realpath } from 'node:fs/promises';
import { join } from 'node:path';
import { type ExtensionDescriptor, MEASUREMENT_FUNCTIONS, PROJECT_EXTENSION, withShownTexts } from '../../common/extensions/extension-descriptor.ts';
import { isExtensionId, isPackageName } from '../../common/extensions/extension-ids.ts';
import { realPathInside } from '../server/folder-files.ts';
import { type PackageFile, readPackageFile } from './package-file.ts';

/** A descriptor as it stands in a folder: `image` is the name of a file there. */
export interface LoadedExtension {
    descriptor: ExtensionDescriptor;
    /** The file with its code, if it brings any. */
    codeFile?: string;
}

/** A kind of extension that brings no code, such as the description of an instrument. */
export interface ExtensionKind {
    /** Reads a folder; nothing when it holds none of this kind. Fails when it should but can't be read. */
    load(folder: string): Promise<ExtensionDescriptor | undefined>;
    /** The files at the top of a package, beside "package.json", without which `load` can't tell what the package is. */
    isDescriptorFile?(name: string): boolean;
}

const kinds: ExtensionKind[] = [];

/** Features register the kinds of extensions that they read, before the extensions are loaded. */
export function registerExtensionKind(kind: ExtensionKind): () => void {
    kinds.push(kind);
    return () => void kinds.splice(kinds.indexOf(kind), 1);
}

/** Whether an entry of a package must be read to know what the package is. */
export const isDescriptorFile = (name: string): boolean =>
    name === 'package.json' || (!name.includes('/') && kinds.some(kind => kind.isDescriptorFile?.(name)));

/** Reads the extension in a folder without running any of it; nothing when there is none. */
export async function loadExtension(folder: string, { needsCode = true } = {}): Promise<LoadedExtension | undefined> {
    const packageFile = existsSync(join(folder, 'package.json')) ? await readPackageFile(folder) : undefined;
    const { main, 'node-module': isModule } = packageFile?.brivon ?? {};
    if (packageFile && (main || isModule)) {
        const descriptor = describe(packageFile, main ? MEASUREMENT_FUNCTIONS : PROJECT_EXTENSION);
        return needsCode ? { descriptor, codeFile: await findCode(folder, main) } : { descriptor };
    }
    for (const kind of kinds) {
        const descriptor = await kind.load(folder);
        if (!descriptor) continue;
        if (!isExtensionId(descriptor.id)) throw new Error(`The extension has no usable id: "${descriptor.id}"`);
        return { descriptor: withShownTexts(descriptor) };
    }
}

function describe({ brivon = {}, ...packageFile }: PackageFile, extensionType: string): ExtensionDescriptor {
    const { id = packageFile.name ?? '', name = '', version = '' } = packageFile;
    const isUsable = extensionType === PROJECT_EXTENSION ? isPackageName(name) && isPackageName(id) : isExtensionId(id);
    if (!isUsable) throw new Error(`The extension has no usable id: "${id}"`);
    const { moreDescription } = brivon;
    return withShownTexts({ ...packageFile, id, name, version, extensionType, ...(typeof moreDescription === 'string' && { moreDescription }) });
}

/** The real path of the module that the section names or, without a name, of the one that the package itself is. */
async function findCode(folder: string, main: unknown): Promise<string> {
    const root = await realpath(folder);
    if (typeof main === 'string') {
        const file = await realPathInside(root, main);
        if (!file) throw new Error(`The extension's code "${main}" is not in its package`);
        return file;
    }
    try {
        const file = await realPathInside(root, createRequire(join(root, 'package.json')).resolve(root).slice(root.length));
        if (file) return file;
    } catch {
        // Said below.
    }
    throw new Error("The extension's package names no code that is in it");
}
