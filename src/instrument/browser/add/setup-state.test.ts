/*
 * Drives SetupState through picking a manufacturer, picking a model and adding an instrument. The
 * extension store, the installation, the delay and createInstrument are replaced, so each case
 * decides how those steps end. The replaced install reports through the reporter it is handed,
 * which lets a case watch extensionInstalling as messages arrive. A fresh state is made before
 * each test, so no choice carries over.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { ExtensionDescriptor } from '../../../platform/common/extensions/extension-descriptor.ts';
import { getModelName, SetupState } from './setup-state.ts';

const extension = (id: string, displayName: string) => ({ id, displayName, name: id }) as ExtensionDescriptor;
/**
 * Only 'a' has an installed version, marked 'old' to tell it from the latest one. Choosing 'b'
 * therefore goes through the installation, and choosing 'a' skips it.
 */
const all = [extension('a', 'Acme One'), extension('b', 'Zeta'), extension('c', 'Acme Two')].map(latestVersion => ({
    latestVersion,
    installedVersion: latestVersion.id === 'a' ? { ...latestVersion, version: 'old' } : undefined
}));
/**
 * The vi.mock factories are moved above the imports, so the mocks that they name have to be
 * hoisted too. The list `all` needs no hoisting, as its getter reads it only later.
 */
const createInstrument = vi.hoisted(() => vi.fn(async () => '17'));
const install = vi.hoisted(() => vi.fn());
vi.mock('../instruments.ts', () => ({ createInstrument }));
vi.mock('../../../extensions/browser/extensions-manager-store.ts', () => ({
    ExtensionsManagerStore: class {
        get all() {
            return all;
        }
    }
}));
vi.mock('../../../extensions/browser/install-from-catalog.ts', () => ({ downloadAndInstallExtension: install }));
vi.mock('../../../base/common/delay.ts', () => ({ delay: async () => {} }));

let state: SetupState;
beforeEach(() => {
    // Forgets the recorded calls but keeps the implementations, so createInstrument still answers
    // '17'.
    vi.clearAllMocks();
    state = new SetupState();
});
/**
 * The order matters: choosing a manufacturer clears the chosen extension, and extensionNodes lists
 * only that manufacturer's models.
 */
const choose = (manufacturer: number, model: number) => {
    state.selectManufacturer(state.manufacturers[manufacturer]!);
    state.selectExtension(state.extensionNodes[model]!);
};

it('lists models by manufacturer, the first word of their names', async () => {
    // 'c' shares its manufacturer with 'a', so it gets no node of its own. The manufacturer
    // selected at first matches none of these, hence no models.
    expect([state.manufacturers.map(({ id }) => id), state.extensionNodes]).toEqual([['a', 'b'], []]);
    choose(0, 1);
    expect(state.extensionNodes.map(({ id, selected }) => [id, selected])).toEqual([['a', false], ['c', true]]);
    expect(all.map(({ latestVersion }) => getModelName(latestVersion))).toEqual(['One', 'Zeta', 'Two']);
    // Changing the manufacturer drops the chosen model, so there is nothing to add.
    state.selectManufacturer(state.manufacturers[1]!);
    expect(await state.onAddInstrument(() => {})).toBeUndefined();
});

it('adds an instrument of the installed version without installing anything', async () => {
    const callback = vi.fn();
    choose(0, 0);
    expect(await state.onAddInstrument(callback)).toBe('17');
    expect(createInstrument).toHaveBeenCalledWith(expect.objectContaining({ version: 'old' }));
    expect(callback).toHaveBeenCalledWith('17');
    expect(install).not.toHaveBeenCalled();
});

it('offers its lists again when the instrument cannot be stored', async () => {
    install.mockImplementation(async (extension, id, reporter) => {
        reporter.update(id, { render: 'Installed', type: 'success' });
        return extension;
    });
    createInstrument.mockRejectedValueOnce(new Error('disk full'));
    choose(1, 0);
    await expect(state.onAddInstrument(() => {})).rejects.toThrow('disk full');
    expect(state.extensionInstalling).toBeUndefined();
});

it('adds nothing when the extension cannot be installed, and goes on showing why', async () => {
    install.mockImplementation((_extension, id, reporter) => {
        reporter.update(id, { render: 'Failed', type: 'error' });
        return Promise.reject();
    });
    choose(1, 0);
    expect(await state.onAddInstrument(() => {})).toBeUndefined();
    expect(createInstrument).not.toHaveBeenCalled();
    // The final change only sets inProgress to false; the message reported before is merged in and
    // stays.
    expect(state.extensionInstalling).toEqual({ inProgress: false, infoNode: 'Failed', infoType: 'error' });
});

it('offers the lists when it is opened again while something is installed', async () => {
    install.mockImplementation(async (extension, id, reporter) => {
        // Resetting in the middle replaces the object that the installation was showing, so its
        // later messages are dropped while the instrument is still created.
        state.reset();
        reporter.update(id, { render: 'Installed', type: 'success' });
        return extension;
    });
    choose(1, 0);
    expect(await state.onAddInstrument(() => {})).toBe('17');
    expect(state.extensionInstalling).toBeUndefined();
});
