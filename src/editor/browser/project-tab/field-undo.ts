import { runWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { Revision } from '../../../project/common/undo/undo-manager.ts';
import { isTextField } from '../../../ui/browser/text-field.ts';
import { isWindowFree } from '../../../ui/browser/popover/modality.ts';
import { TAKE_BACK, UNDO_AROUND, undoStepOf, type UndoStep } from '../../../ui/browser/undo-keys.ts';
import { type TextInput, TypedText } from './typed-text.ts';

const isTextInput = (target: unknown): target is TextInput =>
    (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) && isTextField(target);

/**
 * Undo in a field takes back what was typed there since it got the focus, and then the project's last step. Typing counts until the
 * project changes in another way: a name that was completed, for example, is a step of the project.
 */
export function undoInFields(getStore: () => ProjectStore | undefined): () => void {
    let typed: TypedText | undefined;
    /** How the project was before the user typed, and how that has left it. */
    let begun: Revision | undefined;
    let left: Revision | undefined;

    const getRevision = () => getStore()?.lastRevision;
    const isTyped = (field: unknown) => typed?.field === field && left === getRevision();
    const begin = (event: InputEvent) => {
        const { target } = event;
        if (!isTextInput(target)) return;
        if (event.inputType.startsWith('history')) return event.preventDefault();
        if (!isTyped(target)) {
            typed = new TypedText(target);
            begun = getRevision();
        }
        typed!.begin();
    };
    const end = ({ target, inputType }: Event & { inputType?: string }) => {
        if (target !== typed?.field) return;
        typed!.end(inputType ?? '');
        left = getRevision();
    };
    const enter = () => {
        typed = undefined;
        begun = getRevision();
    };
    /** The first of what was typed goes as a step of the project. So redoing brings all of it back, whatever else is undone before. */
    const takeBack = (): boolean => {
        const isDone = begun !== undefined && begun !== getRevision() && getStore()!.undoManager.undoTo(begun);
        if (isDone) enter();
        return isDone;
    };
    const undo = (text: TypedText): boolean => {
        if (!text.isFirstStep || begun === getRevision()) return text.step('undo');
        while (text.step('redo'));
        if (!takeBack()) while (text.step('undo'));
        return true;
    };
    /** A key that is held goes no further than the field. */
    let isHeld = false;
    const goOn = (direction: UndoStep) => {
        if (isHeld || !isWindowFree()) return;
        runWindowCommand({ window: direction });
        enter();
    };
    const press = (event: KeyboardEvent) => {
        isHeld = event.repeat;
        const direction = event.isComposing ? undefined : undoStepOf(event);
        const field = document.activeElement;
        // Editors of code and rich text have an undo of their own. All that holds no text leaves the keys to the menu, which hears none from a picker.
        const isOurs = isTextField(field) ? isTextInput(field) && !field.matches('[data-all-keys]') : field?.closest('.dropdown');
        if (!direction || !isOurs) return;
        event.preventDefault();
        const isDone = isTyped(field) && (direction === 'undo' ? undo(typed!) : typed!.step('redo'));
        if (!isDone) goOn(direction);
    };
    const listeners = new AbortController();
    const { signal } = listeners;
    addEventListener('focusin', enter, { signal });
    addEventListener('beforeinput', begin, { capture: true, signal });
    addEventListener('input', end, { signal });
    addEventListener(TAKE_BACK, event => takeBack() && event.preventDefault(), { signal });
    addEventListener(UNDO_AROUND, event => goOn((event as CustomEvent<UndoStep>).detail), { signal });
    // Dialogs, pickers and names in lists let no key out.
    addEventListener('keydown', press, { capture: true, signal });
    return () => listeners.abort();
}
