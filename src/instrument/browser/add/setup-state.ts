import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { delay } from '../../../base/common/delay.ts';
import { ExtensionsManagerStore } from '../../../extensions/browser/extensions-manager-store.ts';
import { downloadAndInstallExtension } from '../../../extensions/browser/install-from-catalog.ts';
import type { ExtensionVersions } from '../../../extensions/common/extensions-versions.ts';
import { type ExtensionDescriptor, getExtensionTitle, getManufacturer } from '../../../platform/common/extensions/extension-descriptor.ts';
import { type InstrumentExtensionDescriptor, ZARBO_INSTRUMENT_EXTENSION_ID } from '../../common/extension/instrument-extension.ts';
import { createInstrument } from '../instruments.ts';

export interface ExtensionNode {
    id: string;
    extension: ExtensionDescriptor;
    selected: boolean;
}

/** How the installation of an extension goes on. */
export interface ExtensionInstalling {
    inProgress: boolean;
    infoNode?: string;
    infoType?: 'info' | 'success' | 'error';
}

/** What the dialog that adds an instrument offers, and what was chosen there last. */
export class SetupState {
    selectedManufacturer = 'QEL';
    selectedExtensionId: string | undefined = ZARBO_INSTRUMENT_EXTENSION_ID;
    readonly extensionsManagerStore = new ExtensionsManagerStore();
    /** Set while the installation is shown in place of the lists. */
    extensionInstalling: ExtensionInstalling | undefined = undefined;

    constructor() {
        makeObservable(this, {
            selectedManufacturer: observable,
            selectedExtensionId: observable,
            extensionInstalling: observableRef,
            instrumentExtensionNodes: computed,
            manufacturers: computed,
            extensionNodes: computed,
            selectManufacturer: action,
            selectExtension: action,
            reset: action
        });
    }

    get instrumentExtensionNodes(): ExtensionVersions[] {
        return this.extensionsManagerStore.all;
    }

    /** One node for each, that of its first extension. */
    get manufacturers(): ExtensionNode[] {
        const names = this.instrumentExtensionNodes.map(({ latestVersion }) => getManufacturer(latestVersion));
        return this.instrumentExtensionNodes
            .filter((_, index) => names.indexOf(names[index]!) === index)
            .map(({ latestVersion: extension }) => ({
                id: extension.id,
                extension,
                selected: getManufacturer(extension) === this.selectedManufacturer
            }));
    }

    get extensionNodes(): ExtensionNode[] {
        return this.instrumentExtensionNodes
            .map(({ latestVersion: extension }) => ({ id: extension.id, extension, selected: extension.id === this.selectedExtensionId }))
            .filter(({ extension }) => getManufacturer(extension) === this.selectedManufacturer);
    }

    selectManufacturer({ extension }: ExtensionNode): void {
        this.selectedManufacturer = getManufacturer(extension);
        this.selectedExtensionId = undefined;
    }

    selectExtension({ id }: ExtensionNode): void {
        this.selectedExtensionId = id;
    }

    reset(): void {
        this.extensionInstalling = undefined;
    }

    /** Adds an instrument of the chosen kind, whose extension is installed first. Nothing when that can't be had. */
    async onAddInstrument(callback: (instrumentId: string) => void): Promise<string | undefined> {
        const chosen = this.instrumentExtensionNodes.find(({ latestVersion }) => latestVersion.id === this.selectedExtensionId);
        if (!chosen) return;
        const extension = chosen.installedVersion ?? (await this.#install(chosen.latestVersion));
        if (!extension) return;
        const id = await createInstrument(extension as InstrumentExtensionDescriptor).catch(error => {
            // The dialog stays, and offers the lists again.
            this.reset();
            throw error;
        });
        callback(id);
        return id;
    }

    async #install(extension: ExtensionDescriptor): Promise<ExtensionDescriptor | undefined> {
        let shown: ExtensionInstalling | undefined = this.extensionInstalling;
        const show = (changes: ExtensionInstalling) =>
            runInAction(() => {
                // The dialog may have been closed, and opened again, in the meantime.
                if (this.extensionInstalling === shown) this.extensionInstalling = shown = { ...shown, ...changes };
            });
        show({ inProgress: true });
        await delay(500);
        const reporter = {
            update: (_id: undefined, message: { render: string; type: 'info' | 'success' | 'error' }) =>
                show({ inProgress: true, infoNode: message.render, infoType: message.type })
        };
        try {
            return await downloadAndInstallExtension(extension, undefined, reporter);
        } catch {
            // The last message says what failed.
            return;
        } finally {
            show({ inProgress: false });
        }
    }
}

/** Keeps the choice from one time to the next. */
export const setupState = new SetupState();

/** The name of an extension without its manufacturer. */
export function getModelName(extension: ExtensionDescriptor): string {
    const title = getExtensionTitle(extension);
    return title.trimStart().slice(getManufacturer(extension).length).trim() || title;
}
