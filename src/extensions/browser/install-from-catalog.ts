/*
 * Installs one extension version by one of three routes: project extensions through the package
 * manager, shipped ones by restoring them, others by download. Each route tells its progress and
 * its end through a Report function, which updates a single message that the caller has already
 * opened. A failure is reported first and then passed to reject, which logs the cause and rejects
 * without a value, so callers can drop the rejection without losing anything. The download route
 * has two stages, fetching the file and installing it, and discards the file at the end.
 */
import { installExtension, installProjectExtension, WrongPackageError } from '../../platform/browser/extensions/install-extension.ts';
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import { type ExtensionDescriptor, getExtensionTitle, PROJECT_EXTENSION } from '../../platform/common/extensions/extension-descriptor.ts';
import { extensionsService } from '../../platform/common/extensions/extensions-service.ts';
import { followTransfer } from '../../ui/browser/online-catalog/transfer.ts';
import * as toast from '../../ui/browser/toast/toast.tsx';
import type { ToastId } from '../../ui/browser/toast/toasts.ts';
import { type CatalogEntry, catalogService } from '../common/catalog.ts';

/** Shows how an installation goes on; the service of toasts is one. */
export interface InstallReporter<Id = ToastId> {
    update(id: Id, message: { render: string; type: 'info' | 'success' | 'error'; autoClose?: number }): void;
}

type Report = (type: 'info' | 'success' | 'error', render: string, isLast?: boolean) => void;

/**
 * Downloading and discarding packages is asked of the main process through this client.
 */
const catalog = mainProcess.client(catalogService);

/**
 * Installs one version of an extension from the catalog. The caller has shown the toast `id`, which tells how it goes.
 * Answers nothing when the package installed nothing, and rejects without a reason after a failure: both are told by then.
 */
export function downloadAndInstallExtension(extension: ExtensionDescriptor, id: ToastId, reporter?: InstallReporter): Promise<ExtensionDescriptor | undefined>;
/**
 * With a reporter of its own the caller may use any kind of id; without one it must be the id of a
 * toast.
 */
export function downloadAndInstallExtension<Id>(extension: ExtensionDescriptor, id: Id, reporter: InstallReporter<Id>): Promise<ExtensionDescriptor | undefined>;
export function downloadAndInstallExtension(
    extension: ExtensionDescriptor,
    id: unknown,
    reporter: InstallReporter<any> = toast
): Promise<ExtensionDescriptor | undefined> {
    // Errors and successes are final unless told otherwise, an info is not. So a plain info
    // updates only text and type and leaves the message open, while an error also gets autoClose
    // 5000.
    const report: Report = (type, render, isLast = type !== 'info') =>
        reporter.update(id, { render, type, ...(isLast && { autoClose: 5000 }) });
    // Asked first, so a project extension takes this route even if its entry is marked as shipped.
    if (extension.extensionType === PROJECT_EXTENSION) return installThroughPackageManager(extension, report);
    // Only catalog entries have isShipped. For other descriptors it reads as undefined and leads
    // to the download.
    return (extension as CatalogEntry).isShipped ? installShipped(extension, report) : installDownload(extension, report);
}

/** Installs a package that was downloaded, in the place of whatever version there is. With an id it must be this extension. */
export function finishInstall(filePath: string, expectedId?: string): Promise<ExtensionDescriptor | undefined> {
    // No question is asked about replacing a newer, older or equal version.
    const yes = async () => true;
    return installExtension(filePath, {
        expectedId,
        // Silent on purpose: an undefined result is what tells the caller, and installDownload
        // turns it into an error message.
        notFound: () => {},
        confirmReplaceNewerVersion: yes,
        confirmReplaceOlderVersion: yes,
        confirmReplaceTheSameVersion: yes
    });
}

async function installThroughPackageManager(extension: ExtensionDescriptor, report: Report): Promise<ExtensionDescriptor> {
    const { id, name, version } = extension;
    const title = `${getExtensionTitle(extension)}@${version}`;
    report('info', `Installing extension ${title} ...`);
    try {
        const installed = await installProjectExtension({ name, version }, id);
        // The closing message is an info here, so it must be marked as the last one; otherwise it
        // would stay open.
        report('info', `Extension ${title} has been installed.`, true);
        return installed;
    } catch (error) {
        report('error', `Failed to install ${title} extension: ${(error as Error).message}`);
        return reject(error);
    }
}

async function installShipped(extension: ExtensionDescriptor, report: Report): Promise<ExtensionDescriptor> {
    const title = getExtensionTitle(extension);
    try {
        // Restored by id alone; the version of the descriptor is not passed on.
        const installed = await mainProcess.client(extensionsService).restoreShipped(extension.id);
        report('success', `Extension "${title}" installed.`);
        return installed;
    } catch (error) {
        report('error', `Failed to install "${title}" extension.`);
        return reject(error);
    }
}

async function installDownload(extension: ExtensionDescriptor, report: Report): Promise<ExtensionDescriptor | undefined> {
    const title = getExtensionTitle(extension);
    // Outside the try block, because downloadPackage reports its own failures. Inside it, a failed
    // download would be reported a second time, and there would be no path to discard.
    const path = await downloadPackage(extension, report);
    try {
        // The expected id ties the package to the chosen extension. A WrongPackageError gets its
        // own wording below.
        const installed = await finishInstall(path, extension.id);
        if (installed) report('success', `Extension "${getExtensionTitle(installed)}" installed.`);
        else report('error', `Failed to install "${title}" extension.`);
        return installed;
    } catch (error) {
        report('error', `Failed to install "${title}" extension${error instanceof WrongPackageError ? ' because the package holds another one' : ''}.`);
        return reject(error);
    } finally {
        // Runs after success, failure and an empty result alike. It is not awaited, so the caller
        // does not wait for the removal.
        void catalog.discardPackage(path);
    }
}

async function downloadPackage(extension: ExtensionDescriptor, report: Report): Promise<string> {
    const { download = '', sha256 = '' } = extension;
    const title = getExtensionTitle(extension);
    report('info', `Downloading "${title}" extension package ...`);
    let path: string | null;
    try {
        // When no total is known, the received amount stands in for it, so the message reads for
        // example "300 of 300".
        path = await followTransfer(
            transfer => catalog.downloadPackage(download, sha256, transfer),
            ({ received, total = received }) => report('info', `Downloading "${title}" extension package: ${received} of ${total}.`)
        );
    } catch (error) {
        report('error', `Failed to download "${title}" extension package.`);
        return reject(error);
    }
    // A missing path without an error means that the digest did not match. That must count as a
    // failure, since installDownload needs a file to go on.
    if (path) return path;
    report('error', `Failed to install "${title}" extension because package file hash doesn't match.`);
    return reject('The digest of the package is another one than the catalog says.');
}

/** The user was told; only the console needs the reason. */
function reject(reason: unknown): Promise<never> {
    console.error(reason);
    return Promise.reject();
}
