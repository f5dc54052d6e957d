import { createAtom, transaction } from 'mobx';
import { allowChanges } from '../model/guarded-changes.ts';
import type { QelObject } from '../model/qel-object.ts';

/** One reversible change of a document. */
export interface UndoCommand {
    /** Worked out when it is read. */
    readonly description: string;
    execute(): void;
    /** Reverses the change exactly. */
    undo(): void;
    /** Lets the command before it in the same group take this one in; it has been executed already. */
    mergeInto?(previous: UndoCommand): boolean;
    /** Objects that may be out of the document now, and come back. */
    readonly objects?: readonly QelObject[];
}

/** A state of a document; equal only to itself. */
export type Revision = object;

/** The store whose document the commands change. */
export interface Revisions {
    /** Makes a revision the current one and answers the one it replaces. */
    setModified(revision: Revision): Revision;
    updateLastRevisionStable(): void;
}

/** What is selected; given by the views that select. */
export interface SelectionKeeper {
    get(): unknown;
    set(selection: unknown): void;
}

/** Changes that are undone in one step. Whoever opens a group ends it, when the gesture or the view ends; others may outlast it. */
export interface UndoGroup {
    /** Does nothing when the group has ended. */
    close(): void;
    /** Ends the group and restores the document as it was when the group was opened. */
    cancel(): void;
}

interface ExecutedCommand {
    command: UndoCommand;
    revision: Revision;
    previousRevision: Revision;
}

interface UndoStep {
    commands: ExecutedCommand[];
    selectionBefore: unknown;
    selectionAfter?: unknown;
    /** What could be redone before this step began; until the step is complete it can still be cancelled. */
    redoStackBefore?: UndoStep[];
}

/** Executes every change of a document, and undoes and redoes them in steps. */
export class UndoManager {
    /** Set by the views that show the document. */
    selection?: SelectionKeeper;

    private undoStack: UndoStep[] = [];
    private redoStack: UndoStep[] = [];
    /** The newest changes. Complete when the outermost group ends or, outside groups, when the next change comes. */
    private openStep: UndoStep | undefined;
    /** From the outermost to the innermost; each knows how many commands the open step held before it. */
    private groups: { start: number }[] = [];
    private readonly changed = createAtom('UndoManager');

    constructor(private readonly revisions: Revisions) {}

    get isGroupOpen(): boolean {
        return this.groups.length > 0;
    }

    get canUndo(): boolean {
        return this.newestStep !== undefined;
    }

    get canRedo(): boolean {
        this.changed.reportObserved();
        return this.redoStack.length > 0;
    }

    /** What undoing would take back. */
    get undoDescription(): string | undefined {
        return getCommandsDescription(this.newestStep);
    }

    get redoDescription(): string | undefined {
        this.changed.reportObserved();
        return getCommandsDescription(this.redoStack.at(-1));
    }

    /** All that can be undone or redone. */
    get commands(): UndoCommand[] {
        const steps = [...this.undoStack, ...(this.openStep ? [this.openStep] : []), ...this.redoStack];
        return steps.flatMap(({ commands }) => commands.map(({ command }) => command));
    }

    executeCommand(command: UndoCommand): void {
        if (!this.isGroupOpen) this.closeStep();
        transaction(() => {
            const step = this.openStep ?? this.newStep();
            allowChanges(() => command.execute());
            const revision = {};
            step.commands.push({ command, revision, previousRevision: this.revisions.setModified(revision) });
            this.mergeLast(step.commands);
            this.openStep = step;
            this.redoStack = [];
            this.changed.reportChanged();
        });
    }

    /** Makes what was not known before a part of the newest step, whose commands have to know it by now. */
    addToNewestStep(change: () => void): void {
        const last = this.newestStep?.commands.at(-1);
        transaction(() => {
            allowChanges(change);
            const revision = {};
            if (last) last.revision = revision;
            this.revisions.setModified(revision);
        });
    }

    /** What changes until the group ends becomes one step. A group inside another adds to the outer one's step. */
    openGroup(): UndoGroup {
        if (!this.isGroupOpen) this.closeStep();
        const group = { start: this.openStep?.commands.length ?? 0 };
        this.groups.push(group);
        return {
            close: () => this.endGroup(group),
            cancel: () => {
                if (!this.groups.includes(group)) return;
                transaction(() => {
                    this.takeBack(group.start);
                    this.endGroup(group);
                });
            }
        };
    }

    /** Runs changes that belong together: views see them at once. When one of them fails, none of them remains. */
    inGroup<T>(change: () => T): T {
        return transaction(() => {
            const group = this.openGroup();
            try {
                const result = change();
                group.close();
                return result;
            } catch (error) {
                group.cancel();
                throw error;
            }
        });
    }

    undo(): void {
        this.closeStep();
        const step = this.undoStack.pop();
        if (!step) return;
        step.selectionAfter = this.selection?.get();
        transaction(() => {
            this.reverse(step.commands);
            this.redoStack.push(step);
            this.selection?.set(step.selectionBefore);
            this.changed.reportChanged();
        });
    }

    redo(): void {
        const step = this.redoStack.pop();
        if (!step) return;
        transaction(() => {
            for (const { command, revision } of step.commands) {
                allowChanges(() => command.execute());
                this.revisions.setModified(revision);
            }
            this.undoStack.push(step);
            this.selection?.set(step.selectionAfter);
            this.changed.reportChanged();
        });
    }

    /** Undoes whole steps until the document is as it was at a revision. Answers false, and does nothing, where no step begins with that. */
    undoTo(revision: Revision): boolean {
        const steps = this.openStep ? [...this.undoStack, this.openStep] : this.undoStack;
        const place = steps.findLastIndex(({ commands }) => commands[0]?.previousRevision === revision);
        if (place < 0) return false;
        for (let count = steps.length - place; count > 0; count--) this.undo();
        return true;
    }

    /** Forgets all steps, for a document that is new to the store. */
    clear(): void {
        this.closeStep();
        this.undoStack = [];
        this.redoStack = [];
        this.changed.reportChanged();
    }

    private get newestStep(): UndoStep | undefined {
        this.changed.reportObserved();
        return this.openStep ?? this.undoStack.at(-1);
    }

    private newStep(): UndoStep {
        return { commands: [], selectionBefore: this.selection?.get(), redoStackBefore: this.redoStack };
    }

    private closeStep(): void {
        const step = this.openStep;
        if (!step) return;
        delete step.redoStackBefore;
        this.undoStack.push(step);
        this.openStep = undefined;
        // Groups that are still open go on with a step of their own.
        for (const group of this.groups) group.start = 0;
    }

    /** Younger groups stay open, and the step with them. */
    private endGroup(group: { start: number }): void {
        const place = this.groups.indexOf(group);
        if (place < 0) return;
        this.groups.splice(place, 1);
        if (this.isGroupOpen) {
            // Each update in a gesture may be a group of its own, because the class adds to some of them.
            const { commands = [] } = this.openStep ?? {};
            if (place === this.groups.length && commands.length === group.start + 1) this.mergeLast(commands);
            return;
        }
        this.closeStep();
        this.revisions.updateLastRevisionStable();
        this.changed.reportChanged();
    }

    /** Joins the last command with the one before it in the innermost group, if it continues that one. */
    private mergeLast(commands: ExecutedCommand[]): void {
        const last = commands.at(-1)!;
        const previous = commands.at(-2);
        const isFirst = commands.length - 1 <= (this.groups.at(-1)?.start ?? 0);
        if (isFirst || !previous || !last.command.mergeInto?.(previous.command)) return;
        previous.revision = last.revision;
        commands.pop();
    }

    /** Reverses the newest commands of the open step until only `count` are left. */
    private takeBack(count: number): void {
        const step = this.openStep;
        if (!step || step.commands.length <= count) return;
        this.reverse(step.commands.splice(count));
        for (const group of this.groups) group.start = Math.min(group.start, count);
        if (!step.commands.length) {
            this.openStep = undefined;
            this.redoStack = step.redoStackBefore!;
            this.selection?.set(step.selectionBefore);
        }
        this.changed.reportChanged();
    }

    private reverse(commands: readonly ExecutedCommand[]): void {
        for (const { command, previousRevision } of commands.toReversed()) {
            allowChanges(() => command.undo());
            this.revisions.setModified(previousRevision);
        }
    }
}

/** A step is called by its last change. */
function getCommandsDescription(step: UndoStep | undefined): string | undefined {
    return step?.commands.at(-1)?.command.description;
}
