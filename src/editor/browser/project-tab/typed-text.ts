export type TextInput = HTMLInputElement | HTMLTextAreaElement;

interface State {
    text: string;
    start: number | null;
    end: number | null;
}

const read = ({ value: text, selectionStart: start, selectionEnd: end }: TextInput): State => ({ text, start, end });

/** The steps in which the user has typed into a field. The browser counts in what a view has changed in the text, and other fields too. */
export class TypedText {
    private readonly before: State[] = [];
    private readonly after: State[] = [];
    private state: State | undefined;
    /** What the last change was, such as a letter or a deletion, and where it has left the caret. */
    private last: { kind: string; caret: number | null } | undefined;

    constructor(readonly field: TextInput) {}

    /** Before it stands the text with which the user began. */
    get isFirstStep(): boolean {
        return this.before.length === 1;
    }

    /** A change by the user may be about to come. */
    begin(): void {
        this.state = read(this.field);
    }

    /** It has come. What he types in one go is one step. */
    end(kind: string): void {
        const { field, state, last } = this;
        if (!state || state.text === field.value) return;
        // An input method selects what it is about to replace.
        const goesOn = last?.kind === kind && state.end === last.caret && (state.start === state.end || kind === 'insertCompositionText');
        if (!goesOn) this.before.push(state);
        this.after.length = 0;
        this.last = { kind, caret: field.selectionStart };
        this.state = undefined;
    }

    /** As if the user had typed the text of before. Answers false when there is none. */
    step(direction: 'undo' | 'redo'): boolean {
        const { field } = this;
        const [from, to] = direction === 'undo' ? [this.before, this.after] : [this.after, this.before];
        const state = from.pop();
        if (!state) return false;
        to.push(read(field));
        this.state = this.last = undefined;
        // Past React, which would take the text for one that it knows. Fields of numbers have no selection.
        Reflect.set(Object.getPrototypeOf(field) as TextInput, 'value', state.text, field);
        if (state.start !== null) field.setSelectionRange(state.start, state.end);
        field.dispatchEvent(new InputEvent('input', { bubbles: true, inputType: direction === 'undo' ? 'historyUndo' : 'historyRedo' }));
        return true;
    }
}
