/*
 * Checks how `UndoManager` edits, saves and rolls back, with fakes for the database, the window's
 * menu, the toast and the message boxes. The tests steer it through shared variables: `stored` is
 * what the store finds, `failure` makes a transaction throw, and `written` collects a label and a
 * record for each update. Edits come from `add`, which appends a point to `list` and pops it again
 * on undo, so the points show which steps are in effect.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { setDatabaseBackend } from '../../../platform/common/database/database-backend.ts';
import type { Store } from '../../../platform/common/database/store.ts';
import type { SaveQuestion } from '../../../ui/browser/dialog/message-box.tsx';
import { UndoManager } from './undo-manager.ts';

/**
 * Vitest moves `vi.mock` above the imports. What the factories use has to be hoisted too, or it
 * would not be initialized yet.
 */
const reported = vi.hoisted(() => vi.fn());
const told = vi.hoisted(() => vi.fn());
/**
 * Names the button that `confirmSave` presses at once. `beforeEach` leaves it alone, so a test
 * that depends on the answer sets it itself.
 */
const answer = vi.hoisted(() => ({ callback: 'saveCallback' as keyof SaveQuestion }));
vi.mock('../../../platform/browser/windows/current-window.ts', () => ({ windowSetState: reported }));
vi.mock('../../../ui/browser/toast/toast.tsx', () => ({ error: told }));
const confirmed = vi.hoisted(() => vi.fn());
vi.mock('../../../ui/browser/dialog/message-box.tsx', () => ({ confirmSave: (question: any) => question[answer.callback](), confirmPromise: confirmed }));

let stored: object;
/**
 * Ignores the id and finds whatever `stored` is at the time of the call.
 */
const store = { findById: () => Promise.resolve(stored) } as unknown as Store;
let written: unknown[];
let failure: Error | undefined;
let list: { id: string; points: number[] };
let undoManager: UndoManager;

beforeEach(() => {
    vi.clearAllMocks();
    written = [];
    failure = undefined;
    stored = { volts: 1 };
    list = { id: '1', points: [] };
    undoManager = new UndoManager();
    setDatabaseBackend({
        transaction: async (label: string, change: (writer: object) => unknown) => {
            // Thrown before `change` runs, so a failed transaction leaves `written` empty.
            if (failure) throw failure;
            // Keeps the record itself, not a copy. Later points don't show up in it because the
            // manager clones the object before it writes.
            change({ update: (_: Store, object: object) => written.push([label, object]) });
        }
    } as never);
});

/**
 * `pop` takes back the right point only because steps are undone in the reverse order of their
 * execution.
 */
const add = (point: number, object = list, label = `Add ${point}`) =>
    undoManager.addCommand(label, store, object, { execute: () => void object.points.push(point), undo: () => void object.points.pop() });

it('lets the menu follow the edit while the tab is in front, and the database otherwise', () => {
    const stop = undoManager.report();
    expect(reported).toHaveBeenLastCalledWith({ modified: false, undo: null, redo: null });
    add(1);
    expect(reported).toHaveBeenLastCalledWith({ modified: true, undo: true, redo: false });
    undoManager.undo();
    // `false`, not `null`: the edit is still open, though no step is left to undo.
    expect(reported).toHaveBeenLastCalledWith({ modified: false, undo: false, redo: true });
    stop();
    undoManager.redo();
    // The autorun has been stopped, so this redo is not reported and the empty state from `stop`
    // remains the last call.
    expect(reported).toHaveBeenLastCalledWith({});
});

it('writes all steps as one transaction, with the label of the last', async () => {
    add(1);
    add(2);
    undoManager.undo();
    // A new step clears the redo stack, so point 2 is gone for good and 1 and 3 are written.
    add(3);
    expect(undoManager.canRedo).toBe(false);
    expect(await undoManager.confirmSave()).toBe(true);
    expect(written).toEqual([['Add 3', { id: '1', points: [1, 3] }]]);
    expect([undoManager.dbObject, undoManager.modified, undoManager.canUndo]).toEqual([false, false, undefined]);
});

it('keeps an edit that could not be saved, and what was done while it was saved', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    add(1);
    failure = new Error('The disk is full');
    expect(await undoManager.confirmSave()).toBe(false);
    expect(told).toHaveBeenCalledWith('The disk is full');
    expect([undoManager.modified, list.points]).toEqual([true, [1]]);

    failure = undefined;
    // The save covers the one step that exists now. `add(2)` comes after that snapshot, so it
    // stays on the stack and the edit stays open.
    const saved = undoManager.commit();
    add(2);
    expect(await saved).toBe(true);
    expect(undoManager.modified).toBe(true);
    undoManager.undo();
    expect([undoManager.modified, list.points]).toEqual([false, [1]]);
    undoManager.redo();
    await undoManager.commit();
    expect(written.at(-1)).toEqual(['Add 2', { id: '1', points: [1, 2] }]);
});

it('asks before it replaces what another window has saved meanwhile', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    add(1);
    await Promise.resolve();
    // Opening the edit read `volts: 1`, saving now finds `volts: 2`, and this difference brings up
    // the question. A refusal writes nothing and keeps the edit, an approval writes it.
    stored = { volts: 2 };
    confirmed.mockResolvedValueOnce(false);
    expect([await undoManager.commit(), undoManager.modified, written]).toEqual([false, true, []]);
    confirmed.mockResolvedValueOnce(true);
    expect([await undoManager.commit(), undoManager.modified, written]).toEqual([true, false, [['Add 1', { id: '1', points: [1] }]]]);
});

it('stays modified when a step is taken back while it is saved', async () => {
    add(1);
    add(2);
    // Steps 1 and 2 are being saved while 2 is undone and 3 added, which leaves 1 and 3 on the
    // stack. Afterwards the saved step 1 is dropped and the reverse of step 2 takes its place
    // below step 3. Two undos thus lead from [1, 3] over [1] to [1, 2], which is what the database
    // holds, and one redo leads to [1] again.
    const saved = undoManager.commit();
    undoManager.undo();
    add(3);
    await saved;
    expect([written.at(-1), list.points]).toEqual([['Add 2', { id: '1', points: [1, 2] }], [1, 3]]);
    expect(undoManager.modified).toBe(true);
    undoManager.undo();
    undoManager.undo();
    expect([undoManager.modified, list.points]).toEqual([false, [1, 2]]);
    undoManager.redo();
    await undoManager.commit();
    expect(written.at(-1)).toEqual(['Add 3', { id: '1', points: [1] }]);
});

it('goes back to the beginning, or on, as the user answers', async () => {
    add(1);
    add(2);
    answer.callback = 'cancelCallback';
    expect(await undoManager.confirmSave()).toBe(false);
    expect(list.points).toEqual([1, 2]);
    // Rolls back both steps and closes the edit; the answer is true because nothing unsaved is
    // left.
    answer.callback = 'dontSaveCallback';
    expect(await undoManager.confirmSave()).toBe(true);
    expect([list.points, written, undoManager.dbObject]).toEqual([[], [], false]);
});

it('edits one object at a time; one whose steps were all undone makes room', () => {
    const other = { id: '2', points: [] };
    add(1);
    expect(() => add(1, other)).toThrow('different object');
    undoManager.undo();
    // With an empty undo stack the old edit is closed first, along with its redo stack, hence
    // `canRedo` is false for the new object.
    add(1, other);
    expect([list.points, other.points, undoManager.canRedo]).toEqual([[], [1], false]);
});

it('leaves undo and saving to a model that has its own', async () => {
    const model = { modified: true, canUndo: true, canRedo: false, undo: vi.fn(), redo: vi.fn(), commit: vi.fn(), rollback: vi.fn() };
    undoManager.model = model;
    expect(() => add(1)).toThrow('model is already set');
    undoManager.undo();
    await undoManager.commit();
    expect(model.undo).toHaveBeenCalledOnce();
    expect(model.commit).toHaveBeenCalledOnce();
    // A commit that succeeds drops the model, so there is nothing to ask about, although this fake
    // still calls itself modified.
    expect([undoManager.model, await undoManager.confirmSave()]).toEqual([undefined, true]);
});
