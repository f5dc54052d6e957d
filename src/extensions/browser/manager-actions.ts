/*
 * Carries out what the user asks for on the extensions page: install, update, uninstall, export,
 * change the picture and choose the catalog. An action usually reads its target from the store or
 * from a file dialog, returns quietly if there is none, does the work through the installer or a
 * service, and tells the result in a toast. After an installation or removal it selects the
 * extension by id, so the details show the new state. Updating all runs the same catalog
 * installation for one extension after another in a shared toast.
 */
import { observable, runInAction } from 'mobx';
import { delay } from '../../base/common/delay.ts';
import { getValidFileNameFromFileName } from '../../base/common/file-names.ts';
import { installExtension, installProjectExtension } from '../../platform/browser/extensions/install-extension.ts';
import { mainProcess, mirror } from '../../platform/browser/messages/main-process.ts';
import { type ExtensionDescriptor, getExtensionTitle } from '../../platform/common/extensions/extension-descriptor.ts';
import { extensionsService } from '../../platform/common/extensions/extensions-service.ts';
import { settingsMirror, settingsService } from '../../platform/common/settings/settings-service.ts';
import { confirmPromise, info as showInfo } from '../../ui/browser/dialog/message-box.tsx';
import { showOpenDialog, showSaveDialog } from '../../ui/browser/file-dialog/show-file-dialog.tsx';
import { showGenericDialog } from '../../ui/browser/generic-dialog/show-generic-dialog.tsx';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import * as toast from '../../ui/browser/toast/toast.tsx';
import type { ToastId } from '../../ui/browser/toast/toasts.ts';
import { ALL_FILES } from '../../ui/common/file-dialog.ts';
import { confirmReplace } from './confirm-replace.ts';
import { extensionsCatalog } from './extensions-catalog.ts';
import { extensionsManagerStore as store } from './extensions-manager-store.ts';
import { downloadAndInstallExtension } from './install-from-catalog.ts';

const service = mainProcess.client(extensionsService);

/**
 * Observable, so components that read it through isUpdatingAll render again when an update of all
 * starts or ends.
 */
const updating = observable.box(false);

export const isUpdatingAll = (): boolean => updating.get();

/** Installs the version that is shown, or the latest when that is installed already. */
export async function handleInstall(shown: ExtensionDescriptor | undefined): Promise<void> {
    // Read before the first wait, so a change of selection during the installation does not change
    // what is installed.
    const versions = store.selectedExtensionVersions;
    if (!versions || !shown) return;
    // Compared by reference, so shown must be the very object held in versions. With 1.2 installed
    // and 1.3 the latest, showing 1.2 installs 1.3, while showing 1.0 installs 1.0.
    const extension = shown === versions.installedVersion ? versions.latestVersion : shown;
    const id = await showUpdating();
    // The failure has already been told and logged, so it only needs to become undefined here.
    const installed = await downloadAndInstallExtension(extension, id).catch(() => undefined);
    if (installed) store.selectExtensionById(installed.id);
}

export async function handleUninstall(): Promise<void> {
    const extension = store.selectedExtensionVersions?.installedVersion;
    if (!extension || !(await confirmPromise('Are you sure?'))) return;
    const title = getExtensionTitle(extension);
    try {
        await service.uninstallExtension(extension.id);
        toast.success(`Extension "${title}" uninstalled`);
        // If the extension is still offered and listed it stays selected; otherwise the first
        // listed one takes its place.
        store.selectExtensionById(extension.id);
    } catch (error) {
        toast.error(`Failed to uninstall extension ${title}: ${(error as Error).message}`);
    }
}

export async function handleExport(): Promise<void> {
    const extension = store.selectedExtensionVersions?.installedVersion;
    if (!extension) return;
    const { filePath } = await showSaveDialog({
        filters: [{ name: 'Extension files', extensions: ['zip'] }, ALL_FILES],
        defaultPath: getValidFileNameFromFileName(`${extension.name}.zip`),
        extension: 'zip'
    });
    // Without a path there is nothing to save to, and no message is shown.
    if (!filePath) return;
    await tellFailure(async () => {
        await service.exportExtension(extension.id, filePath);
        toast.success(`Saved to "${filePath}"`);
    });
}

export async function handleChangeImage(): Promise<void> {
    const extension = store.selectedExtensionVersions?.installedVersion;
    if (!extension) return;
    const { filePaths } = await showOpenDialog({ filters: [{ name: 'Image files', extensions: ['png', 'jpg', 'jpeg'] }, ALL_FILES] });
    const [picture] = filePaths;
    // Without a chosen file picture is undefined and the image stays as it is.
    if (picture) await tellFailure(() => service.changeExtensionImage(extension.id, picture));
}

export async function installExtensionFromFile(): Promise<void> {
    const { filePaths } = await showOpenDialog({ filters: [{ name: 'Extensions', extensions: ['zip'] }, ALL_FILES] });
    const [filePath] = filePaths;
    if (!filePath) return;
    await tellFailure(async () => {
        const extension = await installExtension(filePath, {
            notFound: () => void showInfo('This is not a valid extension package file.'),
            ...confirmReplace('extension')
        });
        // No extension and no error: nothing was installed, so neither a success toast nor a new
        // selection follows.
        if (!extension) return;
        toast.success(`Extension "${getExtensionTitle(extension)}" installed`);
        store.selectExtensionById(extension.id);
    });
}

export async function installExtensionFromFolder(): Promise<void> {
    const { filePaths } = await showOpenDialog({ properties: ['openDirectory'] });
    const [folder] = filePaths;
    if (!folder) return;
    const id = await showUpdating();
    toast.update(id, { render: `Installing extension from ${folder} ...`, type: 'info' });
    try {
        const extension = await installProjectExtension({ folder });
        // Stands inside the try block after the installation, so a failed installation leaves the
        // selection alone.
        store.selectExtensionById(extension.id);
        toast.update(id, { render: `Extension from ${folder} has been installed.`, type: 'info', autoClose: 5000 });
    } catch (error) {
        console.error(error);
        // The toast was opened without automatic closing, so both outcomes must set autoClose or
        // it would remain.
        toast.update(id, { render: `Failed to install extension from ${folder}: ${(error as Error).message}`, type: 'error', autoClose: 5000 });
    }
}

/** Installs the latest versions of all that is listed, and stops at the first one that fails. */
export async function updateAll(): Promise<void> {
    // Collected before the first installation, because the list shrinks as extensions become
    // current. The ids come from the builder that is asked again here, hence the assertion that
    // each is found.
    const targets = store.extensionNodes.map(({ id }) => store.getExtensionVersionsById(id)!.latestVersion);
    // Set before the first wait, so the button disappears at once and cannot start a second run.
    runInAction(() => updating.set(true));
    try {
        const id = await showUpdating();
        // One at a time, since they share a toast. If the second of three fails, the first stays
        // updated and the third is not tried.
        for (const target of targets) {
            const installed = await downloadAndInstallExtension(target, id).catch(() => undefined);
            // The toast says what failed.
            if (!installed) return;
        }
        toast.update(id, { render: 'All extensions successfully updated!', type: 'success', autoClose: 5000 });
    } finally {
        // Also reached by the early return above; without it the button would stay hidden after a
        // failure.
        runInAction(() => updating.set(false));
    }
}

export function updateCatalog(): void {
    // There is something to check only when an online catalog is set; otherwise a toast explains
    // why nothing happens.
    if (mirror(settingsMirror).catalogUrl) void extensionsCatalog.checkNewVersionOfCatalog(true);
    else toast.info('The catalog that comes with Brivon is in use. An online catalog can be chosen in the same menu.');
}

/** Asks for the online catalog that is shown beside the extensions that come with the application. */
export async function chooseCatalog(): Promise<void> {
    // The pattern accepts an empty address, or http or https in any case followed by at least one
    // character that is neither a blank nor a slash. Blanks around the address are ignored here
    // and removed again before saving.
    const field = {
        name: 'catalogUrl',
        displayName: 'Address',
        formText: 'The folder that holds "catalog-version.json" and "catalog.zip". Empty: only what comes with Brivon.',
        validators: [({ catalogUrl }: Record<string, string>) => (/^(https?:\/\/[^\s/]+.*)?$/i.test(catalogUrl.trim()) ? null : 'The address must begin with http:// or https://.')]
    };
    // A rejected dialog counts as no answer, and the setting stays unchanged.
    const answer = await showGenericDialog({
        dialogDefinition: { title: 'Online Catalog', fields: [field] },
        values: { catalogUrl: mirror(settingsMirror).catalogUrl }
    }).catch(() => undefined);
    if (!answer) return;
    await tellFailure(async () => {
        // Awaited so that the catalog is loaded only after the setting has been changed. If the
        // change fails, load is not reached.
        await mainProcess.client(settingsService).change({ catalogUrl: answer.values.catalogUrl.trim() });
        extensionsCatalog.load();
    });
}

/**
 * Keeps "Updating..." visible for at least half a second before the caller can replace it. The
 * toast does not close by itself, so the caller must end it with an update that sets autoClose.
 */
async function showUpdating(): Promise<ToastId> {
    const id = toast.info('Updating...', { autoClose: false });
    await delay(500);
    return id;
}
