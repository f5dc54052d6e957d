/*
 * Joins the stored record of an instrument with its extension and its connection into one
 * observable object for views. Getters read the current record or the properties of the extension,
 * so they follow when either is replaced. Setters change the record at once, then write to the
 * database and roll back if that fails. Shortcut groups are the exception: they are written in the
 * transaction of the caller, and the record follows through `update`. Commands are loaded on first
 * use and kept together with the extension they belong to.
 */
import { computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { CURRENT_UNIT, TIME_UNIT } from '../../base/common/units.ts';
import type { StoreWriter } from '../../platform/common/database/database-backend.ts';
import { removeViewTexts } from '../../ui/browser/view-state.ts';
import type { ConnectionParameters, ConnectionType } from '../common/connection-parameters.ts';
import {
    getAvailableConnections,
    getDefaultConnectionParameters,
    getDefaultFileUploadInstructions,
    getSerialBaudRates,
    LIST_LIMITS
} from '../common/extension/instrument-defaults.ts';
import {
    getUnknownInstrumentExtension,
    type InstrumentExtensionDescriptor,
    ZARBO_INSTRUMENT_EXTENSION_ID
} from '../common/extension/instrument-extension.ts';
import { type InstrumentProperties, readInstrumentProperties } from '../common/extension/instrument-properties.ts';
import { keyOfInstrument } from '../common/instrument-keys.ts';
import { type CommandLineEnding, type CommandsProtocol, completeInstrumentRecord, type InstrumentRecord } from '../common/instrument-record.ts';
import { describeInstrumentState, type InstrumentStateInfo } from '../common/instrument-state.ts';
import { instrumentStore } from '../common/instrument-store.ts';
import { CommandCatalog } from '../common/scpi/command-catalog.ts';
import type { CommandValueType } from '../common/scpi/command-definition.ts';
import type { MnemonicNode } from '../common/scpi/mnemonic-tree.ts';
import { changeGroupName } from '../common/shortcut-groups.ts';
import type { UploadInstructions } from '../common/upload-instructions.ts';
import { findInstrumentExtension, loadCommandCatalog } from './instrument-extensions.ts';
import { IpcConnection, type InstrumentOfConnection } from './ipc-connection.ts';

/**
 * The id is left out because it names the row to change and must stay the same.
 */
type StoredChanges = Partial<Omit<InstrumentRecord, 'id'>>;

/**
 * One list for all instruments, called in the order of registration.
 */
const forgetters: ((instrument: InstrumentObject) => void)[] = [];

/** For what a feature keeps of instruments outside of the database: it is called when one is deleted for good. */
export const onInstrumentForgotten = (forget: (instrument: InstrumentObject) => void): void => void forgetters.push(forget);

/** A stored instrument as views use it: its record, what its extension adds, and its connection. */
export class InstrumentObject implements InstrumentOfConnection {
    record: InstrumentRecord;
    readonly connection: IpcConnection;
    /**
     * A box, because `makeObservable` can't annotate a private `#` field. It isn't deep, so the
     * catalog itself stays a plain object. The extension is kept beside the commands to tell when
     * they are outdated.
     */
    #catalog = observable.box<{ extension: InstrumentExtensionDescriptor; commands: CommandCatalog } | undefined>(undefined, { deep: false });

    constructor(row: Parameters<typeof completeInstrumentRecord>[0]) {
        // The record comes first, as the connection receives this object while it is still being
        // built.
        this.record = completeInstrumentRecord(row);
        this.connection = new IpcConnection(this);
        // Only replacing the record notifies observers; changing a field inside it would go
        // unseen. The plain getters need no annotation, since they read the record whenever they
        // are called.
        makeObservable(this, { record: observableRef, extension: computed, properties: computed });
    }

    get id(): string {
        return this.record.id;
    }

    /** The same in every database: what is kept about the instrument elsewhere names it so. */
    get uuid(): string {
        return this.record.uuid;
    }

    /** The key of what views remember of it. */
    viewStateKey(name: string): string {
        return keyOfInstrument(this.uuid, name);
    }

    get instrumentExtensionId(): string {
        return this.record.instrumentExtensionId;
    }

    get label(): string | undefined {
        return this.record.label;
    }

    get idn(): string | undefined {
        return this.record.idn;
    }

    get lastConnection(): ConnectionParameters | undefined {
        return this.record.lastConnection;
    }

    get autoConnect(): boolean {
        return this.record.autoConnect;
    }

    get recordHistory(): boolean {
        return this.record.recordHistory;
    }

    get custom(): Record<string, unknown> {
        return this.record.custom;
    }

    get commandsProtocol(): CommandsProtocol {
        return this.record.commandsProtocol;
    }

    get commandLineEnding(): CommandLineEnding {
        return this.record.commandLineEnding;
    }

    get selectedShortcutGroups(): string[] {
        return this.record.selectedShortcutGroups;
    }

    get lastFileUploadInstructions(): UploadInstructions | undefined {
        return this.record.lastFileUploadInstructions;
    }

    /** The installed extension, or one that says "Unknown instrument". */
    get extension(): InstrumentExtensionDescriptor {
        // Never undefined, so the getters that build on it need no check of their own.
        return findInstrumentExtension(this.instrumentExtensionId) ?? getUnknownInstrumentExtension(this.instrumentExtensionId);
    }

    get isUnknownExtension(): boolean {
        // Asks the lookup again, because `extension` hides a missing one behind its substitute.
        return findInstrumentExtension(this.instrumentExtensionId) === undefined;
    }

    get properties(): InstrumentProperties {
        return readInstrumentProperties(this.extension.properties.properties);
    }

    /** What lists, tabs and the search show. */
    get name(): string {
        // `||` also skips empty strings: a label that was cleared gives way to the display name,
        // and an empty display name to the plain name.
        return this.label || this.extension.displayName || this.extension.name;
    }

    get image(): string | undefined {
        return this.extension.image;
    }

    get isZarbo(): boolean {
        return this.instrumentExtensionId === ZARBO_INSTRUMENT_EXTENSION_ID;
    }

    get isConnected(): boolean {
        return this.connection.isConnected;
    }

    get connectionState(): InstrumentStateInfo {
        return describeInstrumentState(this.lastConnection !== undefined, this.connection.status);
    }

    /** As projects show the instruments in their variables. */
    get status(): { label: string; image: string | undefined; color: string; error: string | undefined } {
        const { color, error } = this.connectionState;
        // The label here is the name shown in lists, so an instrument without a label of its own
        // still has one in projects.
        return { label: this.name, image: this.image, color, error };
    }

    get availableConnections(): ConnectionType[] {
        return getAvailableConnections(this.properties);
    }

    get serialBaudRates(): number[] {
        return getSerialBaudRates(this.properties);
    }

    get defaultConnectionParameters(): ConnectionParameters {
        return getDefaultConnectionParameters(this.properties);
    }

    get defaultFileUploadInstructions(): UploadInstructions | undefined {
        return getDefaultFileUploadInstructions(this.properties);
    }

    /** What a connection form begins with: the first record that there is, with what it lacks from the defaults. */
    getConnectionParameters(candidates: (ConnectionParameters | undefined)[]): ConnectionParameters {
        const found = candidates.find(parameters => parameters !== undefined);
        // The merge is shallow. A record with just `type` and `serialParameters` keeps the default
        // `ethernetParameters`, but its `serialParameters` replace the default ones as a whole.
        // Later candidates are ignored, not merged.
        return { ...this.defaultConnectionParameters, ...found };
    }

    getConnectionProperty() {
        return this.properties.connection;
    }

    getFileDownloadProperty() {
        return this.properties.fileDownload;
    }

    get channelsProperty() {
        return this.properties.channels;
    }

    get firstChannel() {
        return this.channelsProperty?.[0];
    }

    get listsProperty() {
        return this.properties.lists;
    }

    get listsMaxPointsProperty(): number {
        return this.#getLimit('maxPoints');
    }

    get listsMinDwellProperty(): number {
        return this.#getLimit('minDwell');
    }

    get listsMaxDwellProperty(): number {
        return this.#getLimit('maxDwell');
    }

    get listsDwellDigitsProperty(): number {
        return this.#getLimit('dwellDigits');
    }

    get listsVoltageDigitsProperty(): number {
        return this.#getLimit('voltageDigits');
    }

    get listsCurrentDigitsProperty(): number {
        return this.#getLimit('currentDigits');
    }

    /** How many significant digits times, voltages and currents of this instrument have. */
    getDigits(unit: { name: string }): number {
        // Units are compared by name. Whatever is neither time nor current gets the digits of
        // voltages.
        if (unit.name === TIME_UNIT.name) return this.listsDwellDigitsProperty;
        return unit.name === CURRENT_UNIT.name ? this.listsCurrentDigitsProperty : this.listsVoltageDigitsProperty;
    }

    /** The commands for the terminal; empty until they are loaded, which begins when somebody looks. */
    get commandsTree(): MnemonicNode {
        const { extension } = this;
        // Reading the box before loading subscribes the view, which then renders again once the
        // commands arrive.
        const loaded = this.#catalog.get();
        if (loaded?.extension === extension) return loaded.commands.tree;
        // Runs on every look until the commands are there, which is cheap because the calls share
        // one promise.
        void this.loadCommands();
        return EMPTY_TREE;
    }

    async loadCommands(): Promise<CommandCatalog> {
        // Taken before the wait, since the extension may be replaced meanwhile; the commands are
        // then still filed under the one they came from.
        const { extension } = this;
        if (this.isUnknownExtension) return EMPTY_CATALOG;
        const commands = await loadCommandCatalog(extension);
        runInAction(() => {
            // Several calls may end with the same catalog. Setting it again would wrap it in a new
            // object and notify the views for nothing.
            if (this.#catalog.get()?.commands !== commands) this.#catalog.set({ extension, commands });
        });
        return commands;
    }

    async getQueryResponseType(header: string): Promise<CommandValueType | undefined> {
        // Only the first type of the response counts; undefined for an unknown header or a command
        // without a response.
        return (await this.loadCommands()).find(header)?.response?.type[0]?.type;
    }

    async isCommandSendsBackDataBlock(header: string): Promise<boolean> {
        return (await this.loadCommands()).find(header)?.sendsBackDataBlock ?? false;
    }

    setLabel(label: string): Promise<void> {
        return this.#store({ label });
    }

    setAutoConnect(autoConnect: boolean): Promise<void> {
        return this.#store({ autoConnect });
    }

    setConnectionParameters(lastConnection: ConnectionParameters): Promise<void> {
        return this.#store({ lastConnection });
    }

    setCommandLineEnding(commandLineEnding: CommandLineEnding): Promise<void> {
        return this.#store({ commandLineEnding });
    }

    /** @contract */
    setLastFileUploadInstructions({ sourceData, ...instructions }: UploadInstructions): Promise<void> {
        // `sourceData` is taken out and not stored; all other instructions are.
        return this.#store({ lastFileUploadInstructions: instructions });
    }

    setCustomProperty(name: string, value: unknown): Promise<void> {
        // The column is written as a whole, so the other entries have to be copied: { a: 1 } with
        // b set to 2 is stored as { a: 1, b: 2 }. As the record changes at once, a second call
        // right after keeps the first value.
        return this.#store({ custom: { ...this.custom, [name]: value } });
    }

    /**
     * An arrow function, so it can be handed over as a handler without losing `this`.
     */
    toggleRecordHistory = (): Promise<void> => this.#store({ recordHistory: !this.recordHistory });

    /** Call it in the transaction "Add shortcut group to instrument". */
    addShortcutGroupToInstrument(groupName: string, writer: StoreWriter): void {
        // A group that is already selected causes no write and no duplicate.
        if (this.selectedShortcutGroups.includes(groupName)) return;
        writer.update(instrumentStore, { id: this.id, selectedShortcutGroups: [...this.selectedShortcutGroups, groupName] });
    }

    /** Call it in the transaction "Remove shortcut group from instrument". */
    removeShortcutGroupFromInstrument(groupName: string, writer: StoreWriter): void {
        const selectedShortcutGroups = changeGroupName(this.selectedShortcutGroups, groupName);
        writer.update(instrumentStore, { id: this.id, selectedShortcutGroups });
    }

    /** Takes a deleted instrument out of the trash. */
    restore(): Promise<void> {
        return instrumentStore.undeleteObject({ id: this.id });
    }

    /** Removes the instrument for good, with all that belongs to it. */
    deletePermanently(): Promise<void> {
        removeViewTexts(this.viewStateKey(''));
        // The callbacks still get the complete instrument, before the deletion of its row begins.
        // One that throws keeps that deletion from starting.
        for (const forget of forgetters) forget(this);
        return instrumentStore.deleteObject({ id: this.id }, { deletePermanently: true });
    }

    /** For the collection of all instruments: the stored row has changed. */
    update(changes: Record<string, unknown>): void {
        // The id stands last, so no change can overwrite it. This is no action by itself; `#store`
        // wraps its calls in one.
        this.record = completeInstrumentRecord({ ...this.record, ...changes, id: this.id });
    }

    #getLimit(name: keyof typeof LIST_LIMITS): number {
        // A limit of 0 from the extension counts; only a missing one falls back to the general
        // limit.
        return this.listsProperty?.[name] ?? LIST_LIMITS[name];
    }

    /** Views see the change at once; if it can't be stored, they see what was there before. */
    async #store(changes: StoredChanges): Promise<void> {
        const names = Object.keys(changes) as (keyof StoredChanges)[];
        // Must be read before the update. Only the names being changed are remembered, so undoing
        // a failed label leaves alone an auto connect setting that was changed during the wait.
        const before = Object.fromEntries(names.map(name => [name, this.record[name]]));
        runInAction(() => this.update(changes));
        try {
            await instrumentStore.updateObject({ id: this.id, ...changes });
        } catch (error) {
            runInAction(() => this.update(before));
            // Thrown on, so the caller can tell the user.
            throw error;
        }
    }
}

/**
 * Shared by all instruments, so nobody may add to it. The methods above use it only when called,
 * after the module has been evaluated.
 */
const EMPTY_CATALOG = new CommandCatalog();
const EMPTY_TREE = EMPTY_CATALOG.tree;
