/*
 * Takes extensions from zip packages, folders or the public registry and puts them where the
 * registry finds them. A zip goes through two steps: `read` tells what it holds, then `prepare`
 * unpacks it and hands back a choice between `accept` and `dismiss`. Project extensions are
 * installed by the package manager first, and dismissing them undoes that. Changes to installed
 * extensions queue in one shared line of turns, load the result from disk and then register it, so
 * what is registered matches the files.
 */
import { existsSync } from 'node:fs';
import { basename, join } from 'node:path';
import { makeTurns } from '../../../base/common/turns.ts';
import { copyDir, copyFile, getTempDirPath, readFileStart, readJsObjectFromFile, removeFolder, renameFile, writeJsObjectToFile } from '../../../base/node/files.ts';
import { type ZipLimits, zipExtract } from '../../../base/node/zip-reader.ts';
import { filesOfFolder, writeZip } from '../../../base/node/zip-writer.ts';
import { type ExtensionDescriptor, PROJECT_EXTENSION } from '../../common/extensions/extension-descriptor.ts';
import { isExtensionId } from '../../common/extensions/extension-ids.ts';
import type { PackageSource } from '../../common/extensions/extensions-service.ts';
import type { ServedCode } from './extension-files.ts';
import type { ExtensionsRegistry } from './extensions-registry.ts';
import { isDescriptorFile, loadExtension, type LoadedExtension } from './load-extension.ts';
import { type PackageFile, readPackageFile } from './package-file.ts';

/** An extension whose files are there, and that was not installed yet. */
export interface Preparation {
    /**
     * Carries the address of its code, if it has any, although it is not registered yet.
     */
    extension: ExtensionDescriptor;
    accept(): Promise<ExtensionDescriptor>;
    /** Leaves everything as it was before. */
    dismiss(): Promise<void>;
}

/** The files that say what a package is are texts, and are read before the user has agreed to anything. */
const DESCRIPTION_LIMITS: ZipLimits = { file: 20 << 20, total: 50 << 20 };

/** How the files of pictures begin that an extension can have: PNG and JPEG. */
const PICTURES = ['89504e470d0a1a0a', 'ffd8ff'];

/** Installs, changes and uninstalls extensions, one after another. */
export class PackageInstaller {
    #registry: ExtensionsRegistry;
    /** Nothing changes the installed extensions while something else does. */
    readonly #inTurn = makeTurns();

    constructor(registry: ExtensionsRegistry) {
        this.#registry = registry;
    }

    /** What a package says that it is; nothing when it holds no extension. Only the files that say so are unpacked. */
    async read(zipPath: string): Promise<ExtensionDescriptor | undefined> {
        const { path, remove } = await getTempDirPath();
        try {
            // Unpacks what `isDescriptorFile` asks for, so the code of the package is not in this
            // folder afterwards.
            await zipExtract(zipPath, path, { isWanted: isDescriptorFile, limits: DESCRIPTION_LIMITS });
            // With `needsCode` on, `loadExtension` would look for the module that was left out
            // above and throw.
            return (await loadPackage(path, { needsCode: false }))?.descriptor;
        } finally {
            await remove();
        }
    }

    /** Unpacks a package beside the installed extensions. It must still be what the user agreed to. */
    async prepare(zipPath: string, agreed: Pick<ExtensionDescriptor, 'id' | 'extensionType' | 'version'>): Promise<Preparation> {
        // The folder outlives this method when it succeeds: `accept` moves it to its place,
        // `dismiss` removes it.
        const folder = this.#registry.folders.getTemporary();
        try {
            await zipExtract(zipPath, folder);
            const loaded = await loadPackage(folder);
            const { id, extensionType, version } = loaded?.descriptor ?? {};
            // The file at `zipPath` may be another one by now. If the user agreed to version 1.0.0
            // and it now says 1.0.1, this throws, and the catch below removes what was unpacked.
            if (!loaded || id !== agreed.id || extensionType !== agreed.extensionType || version !== agreed.version)
                throw new Error('The package has changed since it was read');
            // Kinds that bring no code have no `codeFile`, and so get no address.
            const code = loaded.codeFile ? this.#registry.files.serveCode(folder, loaded.codeFile) : undefined;
            return {
                extension: { ...loaded.descriptor, codeAddress: code?.address },
                // Only the acceptance waits for its turn, so an undecided user holds up no other
                // change.
                accept: () => this.#inTurn(() => this.#replace(folder, loaded, code)),
                dismiss: () => {
                    // Ends the serving before the folder that it serves from goes.
                    code?.close();
                    return removeFolder(folder);
                }
            };
        } catch (error) {
            await removeFolder(folder);
            throw error;
        }
    }

    /** The package manager replaces the installed version at once, so dismissing fetches that one again. */
    prepareProjectExtension(source: PackageSource): Promise<Preparation> {
        return this.#inTurn(async () => {
            const { packages } = this.#registry;
            // A folder gives no name by itself, so its package file is asked.
            const name = 'folder' in source ? await readPackageName(source.folder) : source.name;
            // Must be read before the installation, which overwrites the entry. It is undefined
            // for a package that was not there, and `restore` then uninstalls.
            const { [name]: before } = await packages.getPackages();
            const undo = () => this.#inTurn(() => packages.restore(name, before));
            // Stands outside the try because the package manager brings its packages back itself
            // when a command fails.
            await packages.install(source);
            const folder = packages.getPackageFolder(name);
            try {
                const loaded = await loadExtension(folder);
                if (loaded?.descriptor.extensionType !== PROJECT_EXTENSION) throw new Error(`The package "${name}" is no project extension`);
                // A package marked as a node module has a code file here: `loadExtension` looks
                // for it by default, and throws when it finds none.
                const code = this.#registry.files.serveCode(folder, loaded.codeFile!);
                const accept = async () => {
                    // Looked up before `register` puts the new one under the same id.
                    const replaced = this.#registry.get(loaded.descriptor.id);
                    const extension = this.#registry.register(loaded, folder, code);
                    await this.#registry.tellInstalled(extension, replaced);
                    return extension;
                };
                return { extension: { ...loaded.descriptor, codeAddress: code.address }, accept, dismiss: undo };
            } catch (error) {
                // Calls `restore` directly, not `undo`: that would queue for a turn while this
                // turn waits for it. If restoring fails too, it is only logged, so the caller gets
                // the first error.
                await packages.restore(name, before).catch(reason => console.error(`The earlier "${name}" could not be brought back:`, reason));
                throw error;
            }
        });
    }

    /** Installs an extension in the version that comes with the application. */
    restoreShipped(id: string): Promise<ExtensionDescriptor> {
        return this.#inTurn(async () => {
            const { folders } = this.#registry;
            const folder = folders.findShipped(id);
            // Loaded before anything is changed, so a shipped extension that is absent or can't be
            // read leaves the installed one alone.
            const loaded = folder && (await loadExtension(folder));
            if (!loaded) throw new Error('This extension does not come with Brivon');
            const installed = this.#registry.get(id);
            await folders.hideShipped(id, false);
            await this.#discardOwn(installed);
            const extension = this.#registry.register(loaded, folder);
            await this.#registry.tellInstalled(extension, installed);
            return extension;
        });
    }

    uninstall(id: string): Promise<void> {
        return this.#inTurn(async () => {
            const { folders, packages } = this.#registry;
            const installed = this.#registry.get(id);
            // Uninstalling what is already gone counts as done.
            if (!installed) return;
            // Packages lie in "node_modules", where the package manager must remove them so that
            // its own list of dependencies stays right.
            const isPackage = installed.installationFolderPath === packages.getPackageFolder(installed.name);
            // An extension that comes with the application is marked as hidden instead of deleted,
            // also when another version of it is installed over it.
            if (folders.findShipped(id)) await folders.hideShipped(id, true);
            await (isPackage ? packages.uninstall(installed.name) : this.#discardOwn(installed));
            this.#registry.unregister(id);
            await this.#registry.tellUninstalled(id);
        });
    }

    async export(id: string, zipPath: string): Promise<void> {
        // The ".editable" entry is filtered out, so the exported package does not carry it.
        await writeZip(zipPath, filesOfFolder(this.#getFolder(id), name => name !== '.editable'));
    }

    /** All else in the package file stays as it is. */
    changeProperties(id: string, properties: Record<string, unknown>): Promise<void> {
        return this.#inTurn(async () => {
            if (!this.#registry.get(id)?.isEditable) throw new Error('This extension can not be changed');
            const folder = this.#getFolder(id);
            const path = join(folder, 'package.json');
            // `readPackageFile` would not do here: it returns the known keys alone, and writing
            // those back would lose others such as "dependencies".
            const packageFile = (await readJsObjectFromFile(path)) as PackageFile;
            // The properties are replaced as a whole, not merged: { a: 1, b: 2 } changed with { a:
            // 3 } leaves { a: 3 }. The other keys of the section stay.
            await writeJsObjectToFile(path, { ...packageFile, brivon: { ...packageFile.brivon, properties } });
            await this.#registry.reload(folder);
        });
    }

    changeImage(id: string, picturePath: string): Promise<void> {
        return this.#inTurn(async () => {
            // Comes first, so that a wrong file does not lead to a copy of a shipped extension.
            await checkPicture(picturePath);
            let folder = this.#getFolder(id);
            if (!this.#registry.folders.isOwn(folder)) folder = await this.#makeOwnCopy(id, folder);
            // The name is the same for both formats, and the descriptor registered below names
            // this file whatever the package file says.
            await copyFile(picturePath, join(folder, 'image.png'));
            const loaded = await loadExtension(folder);
            if (loaded) this.#registry.register({ ...loaded, descriptor: { ...loaded.descriptor, image: 'image.png', isDirty: true } }, folder);
        });
    }

    /** What comes with the application stays as it is. */
    async #makeOwnCopy(id: string, folder: string): Promise<string> {
        const { own } = this.#registry.folders;
        const temporary = this.#registry.folders.getTemporary();
        await copyDir(folder, temporary);
        // The folder gets its final name once the copying has ended, so a copy that broke off does
        // not stand under the id.
        await renameFile(temporary, join(own, id));
        return join(own, id);
    }

    async #discardOwn(installed: ExtensionDescriptor | undefined): Promise<void> {
        const folder = installed?.installationFolderPath;
        // Shipped extensions and packages of the package manager are not `isOwn` folders and are
        // passed over, as is a folder that has already gone.
        if (folder && this.#registry.folders.isOwn(folder) && existsSync(folder)) await this.#registry.folders.discard(folder);
    }

    #getFolder(id: string): string {
        const folder = this.#registry.get(id)?.installationFolderPath;
        if (folder === undefined) throw new Error('The extension is not installed any more');
        return folder;
    }

    /** Moves the new files to where the extension has its place, and proves there that it can be loaded. */
    async #replace(folder: string, { descriptor: { id } }: LoadedExtension, code: ServedCode | undefined): Promise<ExtensionDescriptor> {
        const { folders } = this.#registry;
        const place = join(folders.own, id);
        const installed = this.#registry.get(id);
        // The installed version can lie elsewhere than at `place`. If both paths are the same, the
        // set holds one; at a first installation it is empty; a shipped version is filtered out
        // and stays.
        const old = new Set([place, installed?.installationFolderPath ?? place].filter(path => folders.isOwn(path) && existsSync(path)));
        const aside: Awaited<ReturnType<typeof folders.putAside>>[] = [];
        let loaded: LoadedExtension | undefined;
        let isInPlace = false;
        try {
            // Pushed one by one, so that if the second move fails, the first is still known and
            // can be restored.
            for (const path of old) aside.push(await folders.putAside(path));
            await renameFile(folder, place);
            isInPlace = true;
            // Loaded anew because the code file found earlier is a real path inside the temporary
            // folder, which has just been renamed.
            loaded = await loadExtension(place);
            if (loaded?.descriptor.id !== id) throw new Error('Import failed');
        } catch (error) {
            // The new files must leave the place before the old ones can return to it. The flag
            // keeps this from removing an old version when the rename itself failed.
            if (isInPlace) await removeFolder(place);
            for (const kept of aside.reverse()) await kept.restore();
            throw error;
        }
        // The address given out by `prepare` stays in use, while its files are now here.
        if (code) code.folder = place;
        const extension = this.#registry.register(loaded, place, code);
        // The new version is registered by now, so a leftover is logged and does not fail the
        // installation.
        for (const kept of aside) await kept.discard().catch(error => console.error(`The old version of ${id} is still there:`, error));
        await this.#registry.tellInstalled(extension, installed);
        return extension;
    }
}

/** A package becomes a folder that is named by its id. */
async function loadPackage(folder: string, options?: { needsCode: boolean }): Promise<LoadedExtension | undefined> {
    const loaded = await loadExtension(folder, options);
    // `loadExtension` accepts a project extension by its package name alone. Here the id becomes a
    // folder name in `#replace`, so it must pass the stricter use as well.
    if (loaded && !isExtensionId(loaded.descriptor.id)) throw new Error(`The extension has no usable id: "${loaded.descriptor.id}"`);
    return loaded;
}

async function checkPicture(path: string): Promise<void> {
    // Eight bytes give 16 hex digits, as many as the longer signature has. A JPEG that begins with
    // "ffd8ffe0" matches by its first six; an empty file matches none.
    const start = (await readFileStart(path, 8)).toString('hex');
    if (!PICTURES.some(picture => start.startsWith(picture))) throw new Error(`"${basename(path)}" is no PNG or JPEG picture`);
}

async function readPackageName(folder: string): Promise<string> {
    const { name } = await readPackageFile(folder);
    // A name that is no string counts as missing too, since `readPackageFile` drops it.
    if (!name) throw new Error('The package in this folder has no name');
    return name;
}
