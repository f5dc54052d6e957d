import { action, autorun, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { objectClone } from '../../../base/common/objects.ts';
import type { Store } from '../../../platform/common/database/store.ts';
import { transaction } from '../../../platform/common/database/transaction.ts';
import { windowSetState } from '../../../platform/browser/windows/current-window.ts';
import { askToReplace } from '../../../ui/browser/dialog/ask-to-replace.ts';
import { confirmSave } from '../../../ui/browser/dialog/message-box.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';

/** One gesture of the user. Both operations change the edited object in place, in one state change. */
export interface UndoCommand {
    execute(): void;
    undo(): void;
}

/** An edit that keeps its own undo, such as that of a code editor. */
export interface UndoModel {
    readonly modified: boolean;
    readonly canUndo: boolean;
    readonly canRedo: boolean;
    undo(): void;
    redo(): void;
    /** When this fails, the edit goes on. */
    commit(): unknown;
    rollback(): void;
}

type StoredObject = {
    readonly id: string;
    /** The record that is written, if it isn't the object itself. */
    toStored?(): { readonly id: string };
    /** What the user calls it. */
    readonly kind?: string;
};

interface ObjectEdit {
    readonly store: Store;
    readonly object: StoredObject;
    /** What was stored when the edit began, as a text. */
    before: Promise<string>;
}

/**
 * The edit of an instrument tab that lives in memory until the user saves it: of one stored object, which commands
 * change and which is then written in one transaction, or of a model with an undo of its own.
 */
export class UndoManager {
    readonly undoStack = observable<UndoCommand>([], { deep: false });
    readonly redoStack = observable<UndoCommand>([], { deep: false });
    /** The step of the database's undo that saving makes. */
    transactionLabel = '';
    #edit = observable.box<ObjectEdit | undefined>(undefined, { deep: false });
    #saving: Promise<boolean> | undefined;
    model: UndoModel | undefined = undefined;

    constructor() {
        makeObservable(this, { model: observableRef, modified: computed, canUndo: computed, canRedo: computed });
    }

    /** Whether an edit of a stored object is open. */
    get dbObject(): boolean {
        return this.#edit.get() !== undefined;
    }

    get store(): Store | undefined {
        return this.#edit.get()?.store;
    }

    get object(): StoredObject | undefined {
        return this.#edit.get()?.object;
    }

    get modified(): boolean {
        return (this.dbObject && this.undoStack.length > 0) || this.model?.modified === true;
    }

    /** Nothing while there is no edit: the menu then undoes changes of the database. */
    get canUndo(): boolean | undefined {
        return this.model ? this.model.canUndo : this.dbObject ? this.undoStack.length > 0 : undefined;
    }

    get canRedo(): boolean | undefined {
        return this.model ? this.model.canRedo : this.dbObject ? this.redoStack.length > 0 : undefined;
    }

    /** Lets the window's menu follow this edit until the returned function is called. A tab does so while it is active. */
    report(): () => void {
        const stop = autorun(() => {
            windowSetState({ modified: this.modified, undo: this.canUndo ?? null, redo: this.canRedo ?? null });
        });
        return () => {
            stop();
            windowSetState({});
        };
    }

    /** Carries the command out as the newest step of the object's edit, which the first command opens. */
    addCommand(label: string, store: Store, object: StoredObject, command: UndoCommand): void {
        if (this.model) throw new Error('try to add command while model is already set');
        this.#openEdit(store, object);
        runInAction(() => {
            this.transactionLabel = label;
            this.undoStack.push(command);
            this.redoStack.clear();
            command.execute();
        });
    }

    undo = (): void => {
        if (this.model) this.model.undo();
        else this.#step(this.undoStack, this.redoStack, 'undo');
    };

    redo = (): void => {
        if (this.model) this.model.redo();
        else this.#step(this.redoStack, this.undoStack, 'execute');
    };

    /** Saves what is edited. If that fails, the user is told why, the edit stays as it is, and the answer is false. */
    commit = (): Promise<boolean> => {
        this.#saving ??= this.#save().finally(() => (this.#saving = undefined));
        return this.#saving;
    };

    /** Brings back what was there before the edit. */
    rollback(): void {
        if (!this.dbObject) {
            this.model?.rollback();
            runInAction(() => (this.model = undefined));
            return;
        }
        runInAction(() => {
            try {
                while (this.undoStack.length > 0) this.undo();
            } finally {
                this.#close();
            }
        });
    }

    /** Asks what to do with changes that aren't saved. False: go on editing. */
    confirmSave(): Promise<boolean> {
        if (!this.modified) return Promise.resolve(true);
        return new Promise(resolve => {
            const dontSaveCallback = () => {
                this.rollback();
                resolve(true);
            };
            void confirmSave({ description: '', saveCallback: () => resolve(this.commit()), dontSaveCallback, cancelCallback: () => resolve(false) });
        });
    }

    #openEdit(store: Store, object: StoredObject): void {
        // Nothing is left of an edit that was undone completely.
        if (this.undoStack.length === 0) this.#close();
        const edit = this.#edit.get();
        if (edit && edit.store !== store) throw new Error('try to add command to undo stack for different store');
        if (edit && edit.object !== object) throw new Error('try to add command to undo stack for different object');
        if (!edit) runInAction(() => this.#edit.set({ store, object, before: readStored(store, object) }));
    }

    #step(from: UndoCommand[], to: UndoCommand[], operation: 'undo' | 'execute'): void {
        const command = from.at(-1);
        if (!command) return console.warn(from === this.undoStack ? 'Undo stack is empty' : 'Redo stack is empty');
        runInAction(() => {
            command[operation]();
            from.pop();
            to.push(command);
        });
    }

    #save(): Promise<boolean> {
        const edit = this.#edit.get();
        return tellFailure(async () => {
            if (!edit) return this.#saveModel();
            const { store, object } = edit;
            const { transactionLabel } = this;
            const saved = [...this.undoStack];
            const record = objectClone(object.toStored?.() ?? object) as StoredObject;
            await askToReplace(object.kind ?? 'record', { before: await edit.before, now: await readStored(store, object) });
            await transaction(transactionLabel, writer => writer.update(store, record));
            edit.before = readStored(store, object);
            // Whatever was changed in the meantime is not in the database yet, also what was taken back.
            const kept = saved.findIndex((command, index) => command !== this.undoStack[index]);
            const takenBack = kept < 0 ? [] : saved.slice(kept).reverse().map(reverse);
            runInAction(() => this.undoStack.splice(0, saved.length - takenBack.length, ...takenBack));
            if (this.undoStack.length === 0) this.#close();
        });
    }

    async #saveModel(): Promise<void> {
        const { model } = this;
        await model?.commit();
        if (this.model === model) runInAction(() => (this.model = undefined));
    }

    #close = action(() => {
        this.#edit.set(undefined);
        this.undoStack.clear();
        this.redoStack.clear();
    });
}

const readStored = async (store: Store, { id }: StoredObject): Promise<string> => JSON.stringify(await store.findById(id)) ?? '';

const reverse = (command: UndoCommand): UndoCommand => ({ execute: () => command.undo(), undo: () => command.execute() });
