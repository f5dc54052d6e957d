import { action, computed, makeObservable, observableRef } from 'mobx';
import { makeTurns } from '../../base/common/turns.ts';

export interface ScrapbookCommand {
    execute(): Promise<void>;
    undo(): Promise<void>;
    /** Takes over what the next command of its group has done, if both can be one. */
    absorb?(next: ScrapbookCommand): boolean;
}

type Group = readonly ScrapbookCommand[];

/** What was done to a scrapbook file, apart from the undo of projects. Everything is done in the order in which it was asked for. */
export class ScrapbookUndoManager {
    undoStack: readonly Group[] = [];
    redoStack: readonly Group[] = [];
    /** The group that still grows. */
    commands: Group = [];
    private combineCommands = false;
    readonly inTurn = makeTurns();

    constructor() {
        makeObservable(this, {
            undoStack: observableRef,
            redoStack: observableRef,
            commands: observableRef,
            canUndo: computed,
            canRedo: computed,
            clear: action,
            pushToUndoStack: action
        });
    }

    get canUndo(): boolean {
        return this.undoStack.length > 0 || this.commands.length > 0;
    }

    get canRedo(): boolean {
        return this.redoStack.length > 0;
    }

    clear(): void {
        this.setStacks([], []);
    }

    pushToUndoStack(): void {
        if (this.commands.length) this.setStacks([...this.undoStack, this.commands], this.redoStack);
    }

    /** While it is on, all commands are one step. */
    setCombineCommands(combineCommands: boolean): void {
        void this.inTurn(async () => {
            this.pushToUndoStack();
            this.combineCommands = combineCommands;
        });
    }

    executeCommand(command: ScrapbookCommand): Promise<void> {
        return this.inTurn(async () => {
            await command.execute();
            if (!this.combineCommands) this.pushToUndoStack();
            const isAbsorbed = this.commands.at(-1)?.absorb?.(command);
            this.setStacks(this.undoStack, [], isAbsorbed ? this.commands : [...this.commands, command]);
        });
    }

    undo(): Promise<void> {
        return this.inTurn(async () => {
            this.pushToUndoStack();
            const group = this.undoStack.at(-1);
            if (!group) return;
            for (const command of group.toReversed()) await command.undo();
            this.setStacks(this.undoStack.slice(0, -1), [...this.redoStack, group]);
        });
    }

    redo(): Promise<void> {
        return this.inTurn(async () => {
            const group = this.redoStack.at(-1);
            if (!group) return;
            for (const command of group) await command.execute();
            this.setStacks([...this.undoStack, group], this.redoStack.slice(0, -1));
        });
    }

    private readonly setStacks = action((undoStack: readonly Group[], redoStack: readonly Group[], commands: Group = []) => {
        Object.assign(this, { undoStack, redoStack, commands });
    });
}
