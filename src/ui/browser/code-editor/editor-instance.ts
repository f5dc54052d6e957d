import { closeBrackets, closeBracketsKeymap } from '@codemirror/autocomplete';
import { defaultKeymap, history, historyKeymap, indentWithTab, redo, redoDepth, undo, undoDepth } from '@codemirror/commands';
import { cpp } from '@codemirror/lang-cpp';
import { css } from '@codemirror/lang-css';
import { javascript } from '@codemirror/lang-javascript';
import { json } from '@codemirror/lang-json';
import { python } from '@codemirror/lang-python';
import { bracketMatching, codeFolding, foldGutter, foldKeymap, indentOnInput, indentUnit } from '@codemirror/language';
import { highlightSelectionMatches, openSearchPanel, search, searchKeymap } from '@codemirror/search';
import { EditorState, type Extension, type Text } from '@codemirror/state';
import {
    drawSelection,
    EditorView,
    highlightActiveLine,
    highlightActiveLineGutter,
    highlightSpecialChars,
    keymap,
    lineNumbers
} from '@codemirror/view';
import type { CodeEditorMode } from './code-editor.tsx';
import { editorTheme } from './editor-theme.ts';
import { scpiLanguage } from './scpi-mode.ts';

const LANGUAGES: Record<CodeEditorMode, () => Extension> = {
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
    /** Where the cursor stands at first; both count from 1. */
    lineNumber: number;
    columnNumber: number;
    /** Of the element that takes the keys. */
    attributes: Record<string, string>;
    onChange: (text: string) => void;
    onFocus: () => void;
    onBlur: () => void;
}

const common: Extension = [
    lineNumbers(),
    codeFolding(),
    foldGutter(),
    highlightActiveLineGutter(),
    highlightActiveLine(),
    highlightSpecialChars(),
    highlightSelectionMatches(),
    history(),
    drawSelection(),
    indentUnit.of('    '),
    indentOnInput(),
    bracketMatching(),
    closeBrackets(),
    search(),
    editorTheme,
    keymap.of([...closeBracketsKeymap, ...defaultKeymap, ...searchKeymap, ...historyKeymap, ...foldKeymap, indentWithTab])
];

/** For so long after Escape, the Tab key leaves the editor instead of indenting. */
const LEAVING_TIME = 2000;

/** One editor in the page, from its creation until it is destroyed. */
export class EditorInstance {
    private readonly view: EditorView;
    private readonly original: { text: string; doc: Text };
    private isDestroyed = false;
    /** The next Escape is for what is around the editor, such as a dialog. */
    private isEscapeFree = false;

    constructor(parent: HTMLElement, options: EditorOptions) {
        const { value, mode, readOnly, onChange, onFocus, onBlur } = options;
        const state = EditorState.create({
            doc: value,
            extensions: [
                common,
                this.escapeKey(),
                LANGUAGES[mode](),
                EditorState.readOnly.of(readOnly),
                EditorView.contentAttributes.of({ 'aria-readonly': String(readOnly), ...options.attributes }),
                EditorView.updateListener.of(update => update.docChanged && onChange(this.text)),
                EditorView.domEventHandlers({ focus: onFocus, blur: () => !this.isDestroyed && onBlur() })
            ]
        });
        this.original = { text: value, doc: state.doc };
        const line = state.doc.line(Math.min(Math.max(options.lineNumber, 1), state.doc.lines));
        const cursor = Math.min(line.from + Math.max(options.columnNumber, 1) - 1, line.to);
        this.view = new EditorView({ parent, state: state.update({ selection: { anchor: cursor } }).state });
        if (cursor > 0) this.view.dispatch({ effects: EditorView.scrollIntoView(cursor, { y: 'center' }) });
    }

    /** With the line ends that the text had at first; until it is edited it is exactly that text. */
    get text(): string {
        const { original } = this;
        const { doc } = this.view.state;
        return doc.eq(original.doc) ? original.text : doc.sliceString(0, doc.length, original.text.includes('\r\n') ? '\r\n' : '\n');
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
