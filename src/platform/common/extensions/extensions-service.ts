import * as v from 'valibot';
import { defineMirror, defineService, method } from '../messages/contract.ts';
import type { ExtensionDescriptor } from './extension-descriptor.ts';

/** Every installed extension by its id; null after it was uninstalled. */
export const extensionsMirror = defineMirror<Record<string, ExtensionDescriptor | null>>('extensions', {});

/** An extension that lies ready: its files are there, but it takes effect only when it is accepted. */
export interface PreparedExtension {
    /** Names it until it is accepted or dismissed. */
    preparation: string;
    extension: ExtensionDescriptor;
}

const identity = v.object({ id: v.string(), extensionType: v.string(), version: v.string() });

/** What the package manager shall fetch: a package by name, or the package in a folder, which stays there. */
const packageSource = v.union([
    v.strictObject({ name: v.string(), version: v.optional(v.string()) }),
    v.strictObject({ folder: v.string() })
]);

export type PackageSource = v.InferOutput<typeof packageSource>;

export const extensionsService = defineService('extensions', {
    /** What a package file says that it is; null when it holds no extension. Nothing of it is unpacked or run. */
    readPackage: method<ExtensionDescriptor | null>()(v.string()),
    /** Unpacks a package, given what it said that it is, beside the installed extensions. */
    preparePackage: method<PreparedExtension>()(v.string(), identity),
    /** Lets the package manager fetch a project extension. */
    prepareProjectExtension: method<PreparedExtension>()(packageSource),
    /** Puts a prepared extension in the place of the installed one. If that fails the old one is back. */
    acceptPrepared: method<ExtensionDescriptor>()(v.string()),
    /** Leaves everything as it was before the preparation. */
    dismissPrepared: method()(v.string()),
    /** Installs an extension that comes with the application, in its version. */
    restoreShipped: method<ExtensionDescriptor>()(v.string()),
    /** Those that somebody works on in place get new addresses, under which pages load their code as it is now. */
    reloadLinkedExtensions: method()(),
    uninstallExtension: method()(v.string()),
    /** Packs an installed extension into a file. */
    exportExtension: method()(v.string(), v.string()),
    /** Changes what an extension tells under "properties", if its user may do that. */
    changeExtensionProperties: method()(v.string(), v.record(v.string(), v.unknown())),
    /** Gives an installed extension the picture in a file. */
    changeExtensionImage: method()(v.string(), v.string())
});
