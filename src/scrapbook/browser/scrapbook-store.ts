/*
 * Holds the items of one scrapbook file in memory and changes them together with the file. A
 * change becomes a command for the undo manager; when it runs, it goes through change, which sends
 * what this window believes the item to be along with the new values. If the file says otherwise,
 * the change is refused and the file read again. Apart from text being typed, which shows at once,
 * memory is updated after the file has been written. Projects themselves aren't kept in the items,
 * just their digest and a summary of contents.
 */
import { makeObservable, observable, observableRef, runInAction } from 'mobx';
import { formatBytes } from '../../base/common/sizes.ts';
import { changeItem, type ItemValues, type KnownItem, LONGEST_ITEM, OUTDATED, type ProjectBytes, readItemProject, readScrapbook, type StoredItem } from '../common/scrapbook-services.ts';
import { type ScrapbookCommand, ScrapbookUndoManager } from './scrapbook-undo-manager.ts';

/** A part of projects, ready to be used again. Its own project stays in the file until it is needed. */
export class ScrapbookItem implements StoredItem {
    readonly id: string;
    name: string;
    description: string;
    digest: string;
    contents: StoredItem['contents'];

    constructor({ id, name, description, digest, contents }: StoredItem) {
        this.id = id;
        this.name = name;
        this.description = description;
        this.digest = digest;
        this.contents = contents;
        makeObservable(this, { name: observable, description: observable, digest: observable, contents: observableRef });
    }
}

/** The items of the open scrapbook file. What is said to be done here is on the disk. */
export class ScrapbookStore {
    filePath: string | undefined = undefined;
    /**
     * Shallow, because the items make their own fields observable and are compared by identity,
     * for instance with selectedItem.
     */
    readonly items = observable.array<ScrapbookItem>([], { deep: false });
    selectedItem: ScrapbookItem | undefined = undefined;
    readonly undoManager = new ScrapbookUndoManager();

    constructor() {
        makeObservable(this, { filePath: observable, selectedItem: observableRef });
    }

    /** A file that can't be read leaves the open one as it is. */
    load(filePath: string, mayCreate = false): Promise<void> {
        // Goes through the undo manager's inTurn, whereas change calls read directly, as it
        // already runs within a command.
        return this.undoManager.inTurn(() => this.read(filePath, mayCreate));
    }

    private async read(filePath: string, mayCreate: boolean): Promise<void> {
        // Everything that can fail happens here, before the first field is touched.
        const items = (await readScrapbook({ path: filePath, mayCreate })).map(stored => new ScrapbookItem(stored));
        runInAction(() => {
            // The selection is carried over by id, since a read makes new item objects. It holds
            // for the same file only; otherwise, or if the item is gone, the first item is
            // selected, or none in an empty file.
            const selected = filePath === this.filePath ? this.selectedItem?.id : undefined;
            // The old commands belong to the items and the file state that are being replaced.
            this.undoManager.clear();
            this.filePath = filePath;
            this.items.replace(items);
            this.selectedItem = items.find(({ id }) => id === selected) ?? items[0];
        });
    }

    findItem(id: string): ScrapbookItem | undefined {
        return this.items.find(item => item.id === id);
    }

    /**
     * For commands, which look their item up when they run: a read in the meantime may have
     * replaced the object or dropped it, and then the command fails here.
     */
    getItem(id: string): ScrapbookItem {
        const item = this.findItem(id);
        if (!item) throw new Error('Scrapbook item not found');
        return item;
    }

    select(item: ScrapbookItem | undefined): void {
        runInAction(() => (this.selectedItem = item));
    }

    /** The text of the item's project, as the file has it now. If another window has written it, all else may be new as well. */
    async readProject({ id, digest }: ScrapbookItem): Promise<{ project: ProjectBytes; digest: string }> {
        const read = await readItemProject({ path: this.filePath!, id });
        // After this load the item that was passed in is no longer the one in the list, and the
        // undo history is empty.
        if (read.digest !== digest) await this.load(this.filePath!);
        return read;
    }

    addNewItem(name: string, project: string): Promise<void> {
        // Made once, outside the command, so that redo brings the item back under the same id and
        // later commands still find it.
        const id = crypto.randomUUID();
        // A project that is too large throws here, before there is a command that could be undone.
        const values = { name, description: '', project: toProjectBytes(project) };
        let added: ScrapbookItem | undefined;
        let before: ScrapbookItem | undefined;
        return this.undoManager.executeCommand({
            execute: async () => {
                const { digest, contents } = await this.change(id, null, values);
                // Redo puts the same object back. Text commands hold on to the object itself, so a
                // new one would leave them changing an item that isn't shown.
                added ??= new ScrapbookItem({ id, name, description: '', digest: digest!, contents });
                before = this.selectedItem;
                this.putItem(added, this.items.length, true);
            },
            undo: async () => {
                // The item's present name, description and digest go along, so an item that
                // another window has changed isn't removed.
                await this.change(id, this.getItem(id), null);
                this.takeItem(id);
                // Returns to what was selected before the item was added, if that is still in the
                // list.
                this.select(before && this.findItem(before.id));
            }
        });
    }

    deleteItem({ id }: ScrapbookItem): Promise<void> {
        let deleted: ScrapbookItem;
        let former: Awaited<ReturnType<typeof this.change>>;
        let place: { index: number; isSelected: boolean };
        return this.undoManager.executeCommand({
            execute: async () => {
                deleted = this.getItem(id);
                // The answer carries the former project and its place in the file. It is the sole
                // copy that undo has, as the item doesn't hold its project.
                former = await this.change(id, deleted, null);
                place = this.takeItem(id);
            },
            undo: async () => {
                const { formerProject: project, formerPlace } = former;
                if (!project) throw new Error(`"${deleted.name}" is too large to be brought back.`);
                const { name, description } = deleted;
                // The key place is left out altogether when no former place is known.
                await this.change(id, null, { name, description, project, ...(formerPlace !== undefined && { place: formerPlace }) });
                this.putItem(deleted, place.index, place.isSelected);
            }
        });
    }

    setItemName(item: ScrapbookItem, name: string): Promise<void> {
        return this.setText(item, 'name', name);
    }

    setItemDescription(item: ScrapbookItem, description: string): Promise<void> {
        return this.setText(item, 'description', description);
    }

    /** Whoever types sees the new text at once. */
    private setText(item: ScrapbookItem, key: 'name' | 'description', text: string): Promise<void> {
        // Must be made before the next line, because its constructor reads the old text from the
        // item.
        const command = new TextCommand(item, key, text, (from, to) => this.change(item.id, { [key]: from }, { [key]: to }));
        runInAction(() => (item[key] = text));
        return this.undoManager.executeCommand(command);
    }

    setItemQelProject({ id }: ScrapbookItem, text: string | ProjectBytes): Promise<void> {
        let project = toProjectBytes(text);
        // Serves for both execute and undo, as it swaps the project with the one in the file. If
        // the file holds Small and project is Red, the first run writes Red and keeps Small, and
        // the next writes Small and keeps Red.
        const exchange = async () => {
            const item = this.getItem(id);
            const { formerProject, ...values } = await this.change(id, { digest: item.digest }, { project });
            project = formerProject!;
            // The new digest has to reach the item, since the next exchange sends it as the known
            // state and would be refused with the old one.
            runInAction(() => Object.assign(item, values));
        };
        return this.undoManager.executeCommand({ execute: exchange, undo: exchange });
    }

    private putItem(item: ScrapbookItem, index: number, isSelected: boolean): void {
        runInAction(() => this.items.splice(index, 0, item));
        if (isSelected) this.select(item);
    }

    /**
     * The id must be in the list, which the callers make sure of with getItem: an index of -1
     * would make splice take the last item. If the item was selected, nothing is selected
     * afterwards.
     */
    private takeItem(id: string): { index: number; isSelected: boolean } {
        const index = this.items.findIndex(item => item.id === id);
        const isSelected = this.selectedItem?.id === id;
        runInAction(() => this.items.splice(index, 1));
        if (isSelected) this.select(undefined);
        return { index, isSelected };
    }

    /** What another window has done to the file is shown before anything is changed there. */
    private async change(id: string, from: KnownItem | null, to: ItemValues | null) {
        // A null on one side tells what is done: from null to values adds an item, from an item to
        // null deletes it, and values on both sides change it. An item is reduced to plain values
        // before it is sent.
        const known = from instanceof ScrapbookItem ? { name: from.name, description: from.description, digest: from.digest } : from;
        const path = this.filePath!;
        try {
            return await changeItem({ path, id, from: known, to });
        } catch (error) {
            // Reads the same path again so that the user sees the present state. The error is
            // still thrown, so the command counts as failed and isn't repeated on the new state.
            if ((error as { code?: string }).code === OUTDATED) await this.read(path, false);
            throw error;
        }
    }
}

/**
 * Changes one text field of an item, in the file and on the screen. The text may grow by absorbing
 * later commands while former stays, so typing C, Ca and Card over A ends as one step from A to
 * Card.
 */
class TextCommand implements ScrapbookCommand {
    private readonly former: string;

    constructor(
        private readonly item: ScrapbookItem,
        private readonly key: 'name' | 'description',
        private text: string,
        private readonly write: (from: string, to: string) => Promise<unknown>
    ) {
        this.former = item[key];
    }

    /**
     * Both read text when they run, not when the command is made, so they use what has been
     * absorbed by then.
     */
    execute = () => this.replace(this.former, this.text);
    undo = () => this.replace(this.text, this.former);

    /** All that was typed into a field is one change. */
    absorb(next: ScrapbookCommand): boolean {
        // The item is compared as an object, so typing into another item or another field starts a
        // new step.
        const isSame = next instanceof TextCommand && next.item === this.item && next.key === this.key;
        if (isSame) this.text = next.text;
        return isSame;
    }

    private async replace(from: string, to: string): Promise<void> {
        const { item, key } = this;
        try {
            // On the first execute the field already shows the new text, and just the file is
            // written. On undo and redo the field follows after the write.
            await this.write(from, to);
            // More may have been typed meanwhile.
            if (item[key] === from) runInAction(() => (item[key] = to));
        } catch (error) {
            // Takes back the text that couldn't be stored, unless the field shows something newer
            // by now.
            if (item[key] === to) runInAction(() => (item[key] = from));
            throw error;
        }
    }
}

/** Refuses what is too large for an item. */
export function toProjectBytes(text: string | ProjectBytes): ProjectBytes {
    const project = typeof text === 'string' ? new TextEncoder().encode(text) : text;
    // Counts the bytes of the UTF-8 text and not its characters, so "é" counts as two. Exactly
    // LONGEST_ITEM bytes are still accepted.
    if (project.length > LONGEST_ITEM) throw new Error(`An item of the scrapbook can't be larger than ${formatBytes(LONGEST_ITEM)}.`);
    return project;
}
