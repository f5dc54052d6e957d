import { closeBrackets, closeBracketsKeymap } from '@codemirror/autocomplete';
import { defaultKeymap, history, historyKeymap, indentWithTab, redo, redoDepth, undo, undoDepth } from '@codemirror/commands';
import { cpp } from '@codemirror/lang-cpp';
import { css } from '@codemirror/lang-css';
import { javascript } from '@codemirror/lang-javascript';
import { json } from '@codemirror/lang-json';
import { python } from '@codemirror/lang-python';
import { bracketMatching, codeFolding, foldGutter, foldKeymap, indentOnInput, indentUnit } from '@codemirror/language';
import { highlightSelectionMatches, openSearchPanel, search, searchKeymap } from '@codemirror/search';
import { Compartment, EditorState, type Extension, type Text } from '@codemirror/state';
import {
    drawSelection,
    EditorView,
    highlightActiveLine,
    highlightActiveLineGutter,
    highlightSpecialChars,
    type KeyBinding,
    keymap,
    lineNumbers
} from '@codemirror/view';
import { askAround, isTakenBackAround } from '../undo-keys.ts';
import type { CodeEditorMode } from './code-editor.tsx';
import { editorTheme } from './editor-theme.ts';
import { scpiLanguage } from './scpi-mode.ts';

const LANGUAGES: Record<CodeEditorMode, () => Extension> = {
    text: () => EditorView.lineWrapping,
    json,
    javascript: () => javascript(),
    css,
    python,
    c_cpp: cpp,
    scpi: () => scpiLanguage
};

export interface EditorOptions {
    value: string;
    mode: CodeEditorMode;
    readOnly: boolean;
    /** Tab leaves it instead of indenting, and its history ends when it is left. */
    isField: boolean;
    /** Where the cursor stands at first; both count from 1. Without a line, at the start, or where it was in the text before. */
    lineNumber: number | undefined;
    columnNumber: number | undefined;
    /** Of the element that takes the keys. */
    attributes: Record<string, string>;
    onChange: (text: string) => void;
    onFocus: () => void;
    onBlur: () => void;
}

const undoHere = (view: EditorView): boolean => undo(view) || askAround(view.dom, 'undo');
const redoHere = (view: EditorView): boolean => redo(view) || askAround(view.dom, 'redo');
/** The history of a field begins when it gets the focus. */
function undoInField(view: EditorView): boolean {
    if (undoDepth(view.state) !== 1) return undoHere(view);
    const count = redoDepth(view.state);
    while (redo(view));
    if (isTakenBackAround(view.dom)) return true;
    for (let step = 0; step <= count; step++) undo(view);
    return true;
}

const undoKeymap = (isField: boolean): readonly KeyBinding[] =>
    historyKeymap.map(binding => ({ ...binding, run: binding.run === undo ? (isField ? undoInField : undoHere) : binding.run === redo ? redoHere : binding.run! }));

const common: Extension = [
    highlightSpecialChars(),
    highlightSelectionMatches(),
    drawSelection(),
    indentUnit.of('    '),
    search(),
    editorTheme,
    keymap.of([...defaultKeymap, ...searchKeymap, ...foldKeymap])
];

const forCode: Extension = [
    lineNumbers(),
    codeFolding(),
    foldGutter(),
    highlightActiveLineGutter(),
    highlightActiveLine(),
    indentOnInput(),
    bracketMatching(),
    closeBrackets(),
    keymap.of(closeBracketsKeymap)
];

/** For so long after Escape, the Tab key leaves the editor instead of indenting. */
const LEAVING_TIME = 2000;

/** Answers to what was typed come one after the other; after such a pause there are no more. */
const ANSWERS_END = 1000;

/** What a dropped file is for is decided by whoever is around the editor, which would write it into its text. */
function leaveFiles(event: DragEvent): void {
    if (!event.dataTransfer!.types.includes('Files')) return;
    event.preventDefault();
    event.stopPropagation();
    (event.currentTarget as HTMLElement).parentElement!.dispatchEvent(new DragEvent('drop', event));
}

/** Both count from 1. The nearest one, where the text is shorter. */
function findPosition(text: Text, lineNumber: number, columnNumber: number): number {
    const line = text.line(Math.min(Math.max(lineNumber, 1), text.lines));
    return Math.min(line.from + Math.max(columnNumber, 1) - 1, line.to);
}

/** One editor in the page, from its creation until it is destroyed. */
export class EditorInstance {
    private readonly view: EditorView;
    private original!: { text: string; doc: Text };
    /** The text that the owner is known to have, and those reported after it, oldest first. */
    private reported: Text[] = [];
    /** Since when the owner has had the text that stands here. */
    private agreedAt: number | undefined;
    private isDestroyed = false;
    /** The next Escape is for what is around the editor, such as a dialog. */
    private isEscapeFree = false;
    private readonly history = new Compartment();

    constructor(parent: HTMLElement, options: EditorOptions) {
        this.view = new EditorView({ parent, state: this.createState(options, 0) });
        this.view.dom.addEventListener('drop', leaveFiles, true);
        this.showCursor();
    }

    /** Shows another text, or the same in another way. It has a history of its own, and the focus stays. */
    replace(options: EditorOptions): void {
        const { head } = this.view.state.selection.main;
        this.view.setState(this.createState(options, head));
        this.showCursor();
    }

    private createState(options: EditorOptions, cursorBefore: number): EditorState {
        const { value, mode, readOnly, isField, lineNumber, columnNumber = 1, onChange, onFocus, onBlur } = options;
        const state = EditorState.create({
            doc: value,
            extensions: [
                mode === 'text' ? [] : forCode,
                common,
                this.history.of(history()),
                keymap.of(undoKeymap(isField)),
                isField || readOnly ? [] : [this.escapeKey(), keymap.of([indentWithTab])],
                LANGUAGES[mode](),
                EditorState.readOnly.of(readOnly),
                EditorView.contentAttributes.of({ 'aria-readonly': String(readOnly), ...options.attributes }),
                EditorView.updateListener.of(update => {
                    if (!update.docChanged) return;
                    this.reported.push(update.state.doc);
                    this.agreedAt = undefined;
                    onChange(this.text);
                }),
                EditorView.domEventHandlers({
                    focus: onFocus,
                    blur: () => {
                        if (this.isDestroyed) return;
                        if (isField) this.forgetHistory();
                        onBlur();
                    }
                })
            ]
        });
        this.original = { text: value, doc: state.doc };
        this.reported = [state.doc];
        this.agreedAt = undefined;
        const anchor = lineNumber === undefined ? Math.min(cursorBefore, state.doc.length) : findPosition(state.doc, lineNumber, columnNumber);
        return state.update({ selection: { anchor } }).state;
    }

    private forgetHistory(): void {
        for (const extension of [[], history()]) this.view.dispatch({ effects: this.history.reconfigure(extension) });
    }

    private showCursor(): void {
        const { head } = this.view.state.selection.main;
        if (head > 0) this.view.dispatch({ effects: EditorView.scrollIntoView(head, { y: 'center' }) });
    }

    get text(): string {
        return this.textOf(this.view.state.doc);
    }

    /** With the line ends that the text had at first; until it is edited it is exactly that text. */
    private textOf(doc: Text): string {
        const { original } = this;
        return doc.eq(original.doc) ? original.text : doc.sliceString(0, doc.length, original.text.includes('\r\n') ? '\r\n' : '\n');
    }

    /**
     * Whether the owner's text comes from here. Its answer to what was typed may come late, when more has been typed. What
     * it had before a text that it has answered comes from outside, such as by an undo.
     */
    isFromHere(text: string): boolean {
        const now = performance.now();
        if (this.agreedAt !== undefined && now - this.agreedAt > ANSWERS_END) this.reported = [this.view.state.doc];
        const at = this.reported.findIndex(doc => this.textOf(doc) === text);
        if (at === -1) return false;
        this.reported.splice(0, at);
        if (text === this.text) this.agreedAt ??= now;
        return true;
    }

    get canUndo(): boolean {
        return undoDepth(this.view.state) > 0;
    }

    get canRedo(): boolean {
        return redoDepth(this.view.state) > 0;
    }

    undo(): void {
        undo(this.view);
    }

    redo(): void {
        redo(this.view);
    }

    insertText(text: string): void {
        if (this.view.state.readOnly) return;
        this.view.dispatch(this.view.state.replaceSelection(text), { userEvent: 'input' });
    }

    openSearchbox(): void {
        openSearchPanel(this.view);
    }

    /** The user goes on there. */
    goTo(lineNumber: number, columnNumber = 1): void {
        const anchor = findPosition(this.view.state.doc, lineNumber, columnNumber);
        this.view.dispatch({ selection: { anchor }, effects: EditorView.scrollIntoView(anchor, { y: 'center' }) });
        this.focus();
    }

    /** Takes the focus without the user's doing, so one Escape is enough to leave all of it. */
    focus(): void {
        this.view.focus();
        this.isEscapeFree = true;
    }

    resize(): void {
        this.view.requestMeasure();
    }

    /** The first Escape of who works in the editor only lets Tab leave it. */
    private escapeKey(): Extension {
        const run = (view: EditorView) => {
            const isTaken = !this.isEscapeFree && !view.state.readOnly;
            this.isEscapeFree = true;
            view.setTabFocusMode(LEAVING_TIME);
            return isTaken;
        };
        const keep = () => void (this.isEscapeFree = false);
        return [
            keymap.of([{ key: 'Escape', run }]),
            EditorView.domEventObservers({ keydown: event => void (event.key !== 'Escape' && keep()), pointerdown: keep, blur: keep })
        ];
    }

    destroy(): void {
        this.isDestroyed = true;
        this.view.destroy();
    }
}
