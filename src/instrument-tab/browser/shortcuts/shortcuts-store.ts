/*
 * Gives a tab the shortcuts that concern its instrument, as a computed selection from the shared
 * map, and writes changes back in transactions. The selection goes by group name alone, so
 * additions and edits first pass through #withGroup, which settles the group. Copies of the
 * extension's shortcuts are made by a service of the main process, which the constructor asks as
 * soon as there are definitions. onTerminate ends that wait.
 */
import { computed, type IComputedValue, makeObservable, when } from 'mobx';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import type { StoreWriter } from '../../../platform/common/database/database-backend.ts';
import { transaction } from '../../../platform/common/database/transaction.ts';
import { addShortcut, deleteShortcut, shortcuts, updateShortcut } from '../../../shortcuts/browser/shortcuts.ts';
import type { IShortcutsStore } from '../../../shortcuts/browser/stores.ts';
import { getExtensionShortcuts } from '../../../shortcuts/common/extension-shortcuts.ts';
import { extensionShortcutsService } from '../../../shortcuts/common/extension-shortcuts-service.ts';
import { getExtensionGroup, getInstrumentGroup, type IShortcut, isExtensionGroup, isInstrumentGroup, type ShortcutChanges } from '../../../shortcuts/common/shortcut.ts';

const service = mainProcess.client(extensionShortcutsService);

/** The shortcuts of the instrument of one tab: its own, those of its extension, and those of the groups that it shows. */
export class ShortcutsStore implements IShortcutsStore {
    readonly instrumentShortcuts: IComputedValue<ReadonlyMap<string, IShortcut>>;
    readonly #tab: { readonly instrument: InstrumentObject | undefined };
    readonly #stopWaiting: () => void;

    constructor(tab: { readonly instrument: InstrumentObject | undefined }) {
        this.#tab = tab;
        this.instrumentShortcuts = computed(() => this.#findShortcuts());
        // instrumentShortcuts is a computed value already and needs no annotation; it can be
        // handed on as a whole, as the registry of the toolbars does.
        makeObservable(this, { isAnyMissingShortcuts: computed });
        // The effect runs once at most. The instrument is there by then, since without one
        // #definitions is empty. A failure is only logged, and the tab goes on without the copies.
        this.#stopWaiting = when(
            () => this.#definitions.length > 0,
            () => void service.addFirst(tab.instrument!.extension.id).catch(error => console.error('The shortcuts of the extension are missing:', error))
        );
    }

    get shortcuts(): ReadonlyMap<string, IShortcut> {
        return this.instrumentShortcuts.get();
    }

    get isScpiInstrument(): boolean {
        return this.#tab.instrument?.commandsProtocol === 'SCPI';
    }

    /** The extension has shortcuts that the user has deleted, or that it didn't have when it was installed. */
    get isAnyMissingShortcuts(): boolean {
        // A copy keeps the id of its definition in originalId; shortcuts of other groups add only
        // false, which equals no id. With the definitions "Zero" and "Reset" and a copy of "Zero"
        // alone, "Reset" isn't found and the result is true.
        const stored = new Set([...this.shortcuts.values()].map(({ groupName, originalId }) => isExtensionGroup(groupName) && originalId));
        return this.#definitions.some(({ id }) => !stored.has(id));
    }

    async addMissingShortcuts(): Promise<void> {
        const { instrument } = this.#tab;
        if (instrument) await service.addMissing(instrument.extension.id);
    }

    /**
     * The shortcut and a group that the instrument newly shows go through the same writer, so one
     * undo takes back both.
     */
    addShortcut = (shortcut: IShortcut): Promise<string> =>
        transaction('Add shortcut', writer => addShortcut(writer, this.#withGroup(shortcut, writer)));

    updateShortcut = (changes: ShortcutChanges): Promise<void> =>
        transaction('Edit shortcut', writer => updateShortcut(writer, this.#withGroup(changes, writer)));

    deleteShortcut = (shortcut: IShortcut): Promise<void> => transaction('Delete shortcut', writer => deleteShortcut(writer, shortcut));

    onTerminate(): void {
        // Matters when no definitions ever came; once the effect has run, this does nothing.
        this.#stopWaiting();
    }

    get #definitions(): IShortcut[] {
        const { instrument } = this.#tab;
        return instrument ? getExtensionShortcuts(instrument.extension) : [];
    }

    #findShortcuts(): ReadonlyMap<string, IShortcut> {
        const { instrument } = this.#tab;
        if (!instrument) return new Map();
        // For an instrument with the id 7 of the extension "supply" that shows "Bench", these are
        // __instrument__7, __extension__supply and Bench. Reading them inside the computed value
        // makes it follow a change of the selected groups.
        const groups = new Set([
            getInstrumentGroup(instrument.id),
            getExtensionGroup(instrument.instrumentExtensionId),
            ...instrument.selectedShortcutGroups
        ]);
        return new Map([...shortcuts].filter(([, { groupName }]) => groups.has(groupName)));
    }

    /** Without a group a shortcut is the instrument's own; with one of the user's, the instrument shows that group from now on. */
    #withGroup<Changes extends { groupName?: string }>(changes: Changes, writer: StoreWriter): Changes {
        const { groupName } = changes;
        const { instrument } = this.#tab;
        // An absent group and an empty one differ: an edit without groupName leaves the shortcut
        // where it is, while '' moves it to the instrument's own group.
        if (groupName === undefined || !instrument) return changes;
        if (groupName === '') return { ...changes, groupName: getInstrumentGroup(instrument.id) };
        // The groups of extensions and instruments are found without the instrument's list, so
        // only a user's group is entered there.
        if (!isExtensionGroup(groupName) && !isInstrumentGroup(groupName)) instrument.addShortcutGroupToInstrument(groupName, writer);
        return changes;
    }
}
