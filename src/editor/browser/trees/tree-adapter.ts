import { computed, type IComputedValue, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { canPasteInto, copyProjectEditorDataToClipboard, onAfterPaste, pasteText } from '../../../project/common/clipboard/project-clipboard.ts';
import { objectsToClipboardData, objectToClipboardData } from '../../../project/common/clipboard/clipboard-data.ts';
import { isInPlace } from '../../../project/common/model/children.ts';
import { getClassInfo, getParent, isAncestor, type QelNode } from '../../../project/common/model/object-tree.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { canDelete, deleteItems } from '../../../project/common/store/items.ts';
import type { SelectionPanel } from '../session/navigation/navigation-store.ts';
import { paste } from '../paste/paste.ts';
import { getTreeRows, type RowOptions, type TreeRow } from './tree-rows.ts';

/** What an owner decides about its tree. Values that change are getters of observable state: the rows follow them. */
export interface TreeOptions extends RowOptions {
    /** Keeps the selected object where other views see and set it. */
    readonly selectedObject?: { get(): QelObject | undefined; set(object: QelObject | undefined): void };
    /** The selection belongs to another view, such as a canvas. */
    readonly sharedSelection?: { get(): readonly QelObject[]; set(objects: readonly QelNode[]): void };
    /** False: users look, open and copy only. */
    readonly isEditable?: boolean;
    /** A click on a row, or Enter. */
    onClick?(object: QelNode): void;
    /** On a row that has nothing to open. */
    onDoubleClick?(object: QelNode): void;
    /** Remembers which branches the user has closed; all others are open. Without it all are closed at first, and nothing is remembered. */
    readonly closedBranches?: { has(object: QelNode): boolean; set(object: QelNode, isClosed: boolean): void };
    /** The property grid keeps showing what it showed before. */
    readonly doNotUsePropertyGrid?: boolean;
}

/** The model of one tree or list of project objects: its rows, what is selected and open, and what is done with the selection. */
export class TreeAdapter implements SelectionPanel {
    area: Element | undefined = undefined;
    private readonly expanded = new Set<QelNode>();
    /** Another number after each change of what is expanded. */
    private expansions = 0;
    /** The rows of open branches: opening one leaves the others as they are. */
    private branches = new Map<QelNode, { level: number; rows: IComputedValue<readonly TreeRow[]> }>();
    private branchesShow = '';
    private selected: ReadonlySet<QelNode> = new Set();

    constructor(readonly options: TreeOptions) {
        makeObservable<this, 'selected' | 'selection' | 'expansions'>(this, {
            expansions: observable,
            selected: observableRef,
            selection: computed,
            allRows: computed
        });
    }

    get allRows(): readonly TreeRow[] {
        const { options } = this;
        const shown = JSON.stringify([options.sortDirection, options.searchText]);
        if (shown !== this.branchesShow) this.branches = new Map();
        this.branchesShow = shown;
        void this.expansions;
        return getTreeRows(
            options,
            object => this.isExpanded(object),
            (object, level, make) => {
                let branch = this.branches.get(object);
                if (branch?.level !== level) this.branches.set(object, (branch = { level, rows: computed(make) }));
                return branch.rows.get();
            }
        );
    }

    // Selecting and opening

    /** An object that was selected elsewhere counts alone; one that was deleted counts no more. */
    private get selection(): ReadonlySet<QelNode> {
        const { sharedSelection } = this.options;
        if (sharedSelection) return new Set(sharedSelection.get());
        const elsewhere = this.options.selectedObject?.get();
        const all = elsewhere && !this.selected.has(elsewhere) ? [elsewhere] : [...this.selected];
        return new Set(all.filter(isInPlace));
    }

    isSelected(object: QelNode): boolean {
        return this.selection.has(object);
    }

    selectItem(object: QelNode): void {
        this.selectItems([object]);
        this.expandAround(object);
    }

    /** Opens what must be open for the object to have a row. */
    expandAround(object: QelNode): void {
        for (let node = getParent(object); node && node !== this.options.root; node = getParent(node)) this.expandItem(node);
    }

    selectItems(objects: readonly QelNode[]): void {
        const { sharedSelection } = this.options;
        if (sharedSelection) return sharedSelection.set(objects);
        runInAction(() => {
            this.selected = new Set(objects);
            const last = objects.at(-1);
            this.options.selectedObject?.set(last instanceof QelObject ? last : undefined);
        });
    }

    private isExpanded(object: QelNode): boolean {
        const { closedBranches } = this.options;
        return closedBranches ? !closedBranches.has(object) : this.expanded.has(object);
    }

    expandItem(object: QelNode): void {
        if (!this.isExpanded(object)) this.toggleExpanded(object);
    }

    toggleExpanded(object: QelNode): void {
        const { closedBranches } = this.options;
        if (closedBranches) closedBranches.set(object, !closedBranches.has(object));
        else if (!this.expanded.delete(object)) this.expanded.add(object);
        for (let node: QelNode | undefined = object; node; node = getParent(node)) this.branches.delete(node);
        runInAction(() => this.expansions++);
    }

    get selectedObjects(): readonly QelObject[] {
        return [...this.selection].filter(object => object instanceof QelObject);
    }

    /** The only selected row, also when it stands for a whole list. */
    get selectedNode(): QelNode | undefined {
        const [first, second] = this.selection;
        return second ? undefined : first;
    }

    get selectedObject(): QelObject | undefined {
        const { selectedObjects } = this;
        return selectedObjects.length === 1 ? selectedObjects[0] : undefined;
    }

    selectAll(): void {
        this.selectItems(this.allRows.map(({ object }) => object));
    }

    doNotUsePropertyGrid(): boolean {
        return this.options.doNotUsePropertyGrid ?? false;
    }

    // What is done with the selection

    get isEditable(): boolean {
        return this.options.isEditable !== false;
    }

    canCopy(): boolean {
        return this.selectedObjects.length > 0;
    }

    canDelete(): boolean {
        return this.isEditable && this.canCopy() && this.selectedObjects.every(canDelete);
    }

    canCut(): boolean {
        return this.canDelete();
    }

    canPaste(): boolean {
        return this.isEditable && canPasteInto(this.pasteTarget);
    }

    copySelection(): void {
        if (this.canCopy()) copyProjectEditorDataToClipboard(this.copiedText);
    }

    /** Whoever is asked, and keeps the objects, keeps what was copied before too. */
    cutSelection(): void {
        if (!this.canCut()) return;
        const { copiedText } = this;
        deleteItems([...this.selectedObjects], () => copyProjectEditorDataToClipboard(copiedText));
    }

    pasteSelection(): void {
        if (this.canPaste()) paste(getProjectStore(this.options.root), text => this.paste(text));
    }

    /** Leaves the clipboard as it is. */
    duplicateSelection(): void {
        if (this.canDelete()) this.paste(this.copiedText);
    }

    deleteSelection(): void {
        if (this.canDelete()) deleteItems([...this.selectedObjects]);
    }

    private paste(text: string): void {
        const { pasteTarget, options } = this;
        const store = getProjectStore(options.root);
        const pasted = pasteText(store, pasteTarget, text);
        if (!pasted.length) return;
        onAfterPaste(pasted, pasteTarget);
        if (isAncestor(pasted[0], options.root)) this.selectItems(pasted);
        // A page goes to its own list, wherever it is pasted.
        else store.navigation?.showObjects(pasted);
    }

    private get pasteTarget(): QelNode {
        return this.selectedObjects[0] ?? this.options.root;
    }

    private get copiedText(): string {
        const { selectedObjects } = this;
        const [first] = selectedObjects;
        const store = getProjectStore(first!);
        const own = getClassInfo(first!).objectsToClipboardData;
        if (own) return own([...selectedObjects]);
        return selectedObjects.length === 1 ? objectToClipboardData(store, first!) : objectsToClipboardData(store, selectedObjects);
    }
}
