import { importExtensionCode } from '../../common/extensions/extension-code.ts';
import { compareInstalledVersions, type ExtensionDescriptor } from '../../common/extensions/extension-descriptor.ts';
import { extensionsService, type PackageSource, type PreparedExtension } from '../../common/extensions/extensions-service.ts';
import { mainProcess } from '../messages/main-process.ts';
import { extensions } from './extensions.ts';

const service = mainProcess.client(extensionsService);

type ConfirmReplace = (newExtension: ExtensionDescriptor, installedExtension: ExtensionDescriptor) => Promise<boolean>;

/** What has to be decided before a package is unpacked. */
export interface InstallDecisions {
    /** Answers true to stop the installation. */
    checkExtensionType?: (extensionType: string) => boolean;
    /** The file holds no extension. */
    notFound(): void;
    /** A newer version than the one in the package is installed, and so on. True goes on. */
    confirmReplaceNewerVersion: ConfirmReplace;
    confirmReplaceOlderVersion: ConfirmReplace;
    confirmReplaceTheSameVersion: ConfirmReplace;
    /** For who knows which extension it must be. Another one is refused. */
    expectedId?: string | undefined;
}

/**
 * Installs a package file. Until all is decided only its description is read. A package whose code can't be loaded leaves
 * the installed version as it is. Answers nothing when there was nothing to install or the user said no.
 */
export async function installExtension(filePath: string, decisions: InstallDecisions): Promise<ExtensionDescriptor | undefined> {
    const extension = await service.readPackage(filePath);
    if (!extension) {
        decisions.notFound();
        return;
    }
    checkId(extension.id, decisions.expectedId);
    if (decisions.checkExtensionType?.(extension.extensionType)) return;
    const installed = extensions.get(extension.id);
    if (installed && !(await getQuestion(extension, installed, decisions)(extension, installed))) return;
    const { id, extensionType, version } = extension;
    return finish(await service.preparePackage(filePath, { id, extensionType, version }));
}

/** Installs a project extension through the package manager. */
export const installProjectExtension = async (source: PackageSource, expectedId?: string): Promise<ExtensionDescriptor> =>
    finish(await service.prepareProjectExtension(source), expectedId);

/** A package holds another extension than the one that was asked for. */
export class WrongPackageError extends Error {}

function checkId(id: string, expected = id): void {
    if (id !== expected) throw new WrongPackageError(`The package holds the extension "${id}" instead of "${expected}"`);
}

function getQuestion(extension: ExtensionDescriptor, installed: ExtensionDescriptor, decisions: InstallDecisions): ConfirmReplace {
    const order = compareInstalledVersions(extension.version, installed.version);
    if (order === 0) return decisions.confirmReplaceTheSameVersion;
    return order < 0 ? decisions.confirmReplaceNewerVersion : decisions.confirmReplaceOlderVersion;
}

/** The code must load here before anything is replaced. */
async function finish({ preparation, extension: { id, codeAddress } }: PreparedExtension, expectedId?: string): Promise<ExtensionDescriptor> {
    try {
        checkId(id, expectedId);
        if (codeAddress) await importExtensionCode(codeAddress);
    } catch (error) {
        await service.dismissPrepared(preparation).catch(reason => console.error('The preparation could not be taken back:', reason));
        throw error;
    }
    return service.acceptPrepared(preparation);
}
