import { existsSync, lstatSync } from 'node:fs';
import { join } from 'node:path';
import { describeReadError, describeWriteError } from '../../../base/common/file-errors.ts';
import type { ExtensionDescriptor } from '../../common/extensions/extension-descriptor.ts';
import { extensionsMirror } from '../../common/extensions/extensions-service.ts';
import type { MirrorSource } from '../messages/mirrors.ts';
import type { Pages } from '../messages/pages.ts';
import type { HttpRoutes } from '../server/routes.ts';
import { ExtensionFiles, type ServedCode } from './extension-files.ts';
import type { ExtensionFolders } from './extension-folders.ts';
import { loadExtension, type LoadedExtension } from './load-extension.ts';
import { PackageManager } from './package-manager.ts';

interface InstalledExtension {
    descriptor: ExtensionDescriptor;
    folder: string;
    pictureFile: string | undefined;
    code: ServedCode | undefined;
}

type Listener<About extends unknown[]> = (...about: About) => void | Promise<void>;
type InstallListener = Listener<[extension: ExtensionDescriptor, replaced: ExtensionDescriptor | undefined]>;
type UninstallListener = Listener<[id: string]>;

/** All installed extensions. Pages have a copy of the descriptors, and load code and pictures from here. */
export class ExtensionsRegistry {
    readonly folders: ExtensionFolders;
    readonly files: ExtensionFiles;
    readonly packages: PackageManager;
    #installed = new Map<string, InstalledExtension>();
    #mirror: MirrorSource<Record<string, ExtensionDescriptor | null>>;
    #installListeners = new Set<InstallListener>();
    #uninstallListeners = new Set<UninstallListener>();

    constructor(pages: Pages, routes: HttpRoutes, folders: ExtensionFolders) {
        this.folders = folders;
        this.packages = new PackageManager(folders.own);
        this.files = new ExtensionFiles(routes, join(folders.own, 'node_modules'), id => {
            const { folder, pictureFile } = this.#installed.get(id) ?? {};
            return folder && pictureFile ? { folder, file: pictureFile } : undefined;
        });
        this.#mirror = pages.mirror(extensionsMirror);
    }

    get(id: string): ExtensionDescriptor | undefined {
        return this.#installed.get(id)?.descriptor;
    }

    getAll(): ExtensionDescriptor[] {
        return [...this.#installed.values()].map(({ descriptor }) => descriptor);
    }

    /** Called after an extension was installed, with the version that it has replaced. */
    onExtensionInstalled(listener: InstallListener): () => void {
        this.#installListeners.add(listener);
        return () => this.#installListeners.delete(listener);
    }

    /** Called with the id of an extension that is gone. */
    onExtensionUninstalled(listener: UninstallListener): () => void {
        this.#uninstallListeners.add(listener);
        return () => this.#uninstallListeners.delete(listener);
    }

    /** Loads what is installed. What can't be read is left out, and answered in words for the user. */
    async load(): Promise<string[]> {
        const troubles: string[] = [];
        const note = (trouble: string, describe: (error: unknown) => string) => (error: unknown) => {
            console.error(trouble, error);
            troubles.push(`${trouble} ${describe(error)}`);
        };
        const noteUnread = (trouble: string, folder: string) => note(trouble, error => describeReadError(folder, error));
        await this.folders.prepare().catch(note('Your extensions are left out.', describeWriteError));
        await this.packages.recover().catch(error => console.error('An interrupted change of the project extensions could not be taken back:', error));
        const packages = await this.packages.getPackageFolders().catch(noteUnread('Project extensions are left out.', this.folders.own));
        for (const folder of [...(await this.folders.list()), ...(packages ?? [])]) await this.reload(folder).catch(noteUnread(`The extension in "${folder}" is left out.`, folder));
        return troubles;
    }

    /** Reads the extension in a folder and puts it in the place of the one with its id; nothing when there is none. */
    async reload(folder: string): Promise<ExtensionDescriptor | undefined> {
        const loaded = await loadExtension(folder);
        return loaded && this.register(loaded, folder);
    }

    /** One that can't be read any more stays as it was. */
    async reloadLinked(): Promise<void> {
        const linked = [...this.#installed.values()].filter(({ folder }) => lstatSync(folder, { throwIfNoEntry: false })?.isSymbolicLink());
        for (const { folder } of linked) await this.reload(folder).catch(error => console.error(`The extension in "${folder}" can't be read anew.`, error));
    }

    /** Pages that have loaded the extension's code already can go on with it when its address is given. */
    register({ descriptor, codeFile }: LoadedExtension, folder: string, served?: ServedCode): ExtensionDescriptor {
        const { id, image } = descriptor;
        const pictureFile = image && existsSync(join(folder, image)) ? image : undefined;
        const code = served ?? (codeFile ? this.files.serveCode(folder, codeFile) : undefined);
        const published: ExtensionDescriptor = {
            ...descriptor,
            installationFolderPath: folder,
            image: pictureFile && this.files.getPictureAddress(id),
            codeAddress: code?.address
        };
        this.#installed.get(id)?.code?.close();
        this.#installed.set(id, { folder, pictureFile, code, descriptor: published });
        this.#mirror.change({ [id]: published });
        return published;
    }

    unregister(id: string): void {
        this.#installed.get(id)?.code?.close();
        this.#installed.delete(id);
        this.#mirror.change({ [id]: null });
    }

    /** For whoever has installed an extension, in the place of an earlier version or not. */
    tellInstalled(extension: ExtensionDescriptor, replaced: ExtensionDescriptor | undefined): Promise<void> {
        return tell(this.#installListeners, extension, replaced);
    }

    tellUninstalled(id: string): Promise<void> {
        return tell(this.#uninstallListeners, id);
    }
}

async function tell<About extends unknown[]>(listeners: Set<Listener<About>>, ...about: About): Promise<void> {
    for (const listener of listeners) {
        try {
            await listener(...about);
        } catch (error) {
            console.error('An extension was changed, but not all that belongs to it:', error);
        }
    }
}
