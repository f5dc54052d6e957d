import Quill from 'quill';
import type { BlockEmbed as BlockEmbedClass } from 'quill/blots/block.js';
import type EmbedClass from 'quill/blots/embed.js';
import type ClipboardClass from 'quill/modules/clipboard.js';
import type HistoryClass from 'quill/modules/history.js';
import { sanitizeHtml } from '../html/sanitize-html.ts';
import { askAround, isTakenBackAround, type UndoStep } from '../undo-keys.ts';
import { parseNote } from './note.ts';
import { preparePastedHtml } from './pasted-html.ts';

const BlockEmbed = Quill.import('blots/block/embed') as typeof BlockEmbedClass;
const Embed = Quill.import('blots/embed') as typeof EmbedClass;
const Clipboard = Quill.import('modules/clipboard') as typeof ClipboardClass;
const History = Quill.import('modules/history') as typeof HistoryClass;

const keep = (node: HTMLElement, value: unknown): HTMLElement => {
    node.dataset.value = String(value);
    node.textContent = String(value);
    return node;
};

/** Shown as its address: a note opens no foreign pages inside the application. It stays in the note unchanged. */
class KeptVideo extends BlockEmbed {
    static override blotName = 'video';
    static override tagName = 'DIV';
    static override className = 'rich-text-kept';
    static override create = (value: unknown) => keep(super.create(value) as HTMLElement, value);
    static override value = (node: HTMLElement) => node.dataset.value;
}

/** Shown as its source text. */
class KeptFormula extends Embed {
    static override blotName = 'formula';
    static override tagName = 'CODE';
    static override className = 'rich-text-kept';
    static override create = (value: unknown) => keep(super.create(value) as HTMLElement, value);
    static override value = (node: HTMLElement) => node.dataset.value;
}

class NoteClipboard extends Clipboard {
    protected override normalizeHTML(document: Document): void {
        super.normalizeHTML(document);
        preparePastedHtml(document);
    }
}

class NoteHistory extends History {
    override change(source: UndoStep, target: UndoStep): void {
        const { root } = this.quill;
        const { undo, redo } = this.stack;
        if (!this.stack[source].length) return void askAround(root, source);
        if (source === 'undo' && undo.length === 1) {
            const count = redo.length;
            while (redo.length) super.change('redo', 'undo');
            if (isTakenBackAround(root)) return;
            for (let step = 0; step < count; step++) super.change('undo', 'redo');
        }
        super.change(source, target);
    }
}

const own = { 'formats/video': KeptVideo, 'formats/formula': KeptFormula, 'modules/clipboard': NoteClipboard, 'modules/history': NoteHistory };
Quill.register(own, true);

/** Of files that are dropped or pasted; a note shows these. */
const PICTURES = ['png', 'jpeg', 'gif', 'webp', 'bmp'].map(type => `image/${type}`);

export type Formats = Record<string, unknown>;

interface NoteEditorOptions {
    label: string;
    /** The text comes and goes as HTML, in place of the stored form of notes. */
    isHtml?: boolean | undefined;
    onChange: (note: string) => void;
    /** The formats at the cursor have changed. */
    onFormats: (formats: Formats) => void;
}

/** The editing area of a note. */
export class NoteEditor {
    private readonly quill: Quill;
    private readonly isHtml: boolean;

    constructor(element: HTMLElement, { label, isHtml = false, onChange, onFormats }: NoteEditorOptions) {
        this.isHtml = isHtml;
        this.quill = new Quill(element, {
            modules: {
                toolbar: false,
                table: true,
                history: { userOnly: true },
                uploader: { mimetypes: PICTURES },
                keyboard: {
                    bindings: {
                        // Tab goes on to the next field.
                        tab: null,
                        // The key of the menu, on every system.
                        redo: { key: 'y', shortKey: true, handler: () => this.quill.history.redo() }
                    }
                }
            }
        });
        const { root } = this.quill;
        root.tabIndex = 0;
        root.setAttribute('role', 'textbox');
        root.setAttribute('aria-multiline', 'true');
        // Such as Ctrl+B, which makes text bold before it does anything else.
        root.setAttribute('data-all-keys', '');
        root.setAttribute('aria-label', label);
        this.quill.on('text-change', (_delta, _before, source) => {
            if (source === 'user') onChange(this.note);
        });
        this.quill.on('editor-change', () => onFormats(this.quill.hasFocus() ? this.quill.getFormat() : {}));
    }

    get note(): string {
        // It writes every blank as one that doesn't break.
        if (this.isHtml) return this.quill.getSemanticHTML().replaceAll('&nbsp;', ' ');
        return JSON.stringify(this.quill.getContents().ops);
    }

    set note(note: string) {
        this.quill.setContents(this.isHtml ? this.quill.clipboard.convert({ html: sanitizeHtml(note) }) : parseNote(note), 'silent');
        this.quill.history.clear();
    }

    format(name: string, value: unknown): void {
        this.quill.focus({ preventScroll: true });
        this.quill.format(name, value, 'user');
    }

    clearFormat(): void {
        const range = this.quill.getSelection(true);
        this.quill.removeFormat(range.index, range.length, 'user');
    }

    /** Makes the selected text a link, or writes the address where nothing is selected. */
    link(address: string): void {
        const range = this.quill.getSelection(true);
        if (range.length > 0) this.quill.format('link', address, 'user');
        else this.quill.insertText(range.index, address, { link: address }, 'user');
    }

    /** Writes at the beginning, and goes on behind that. */
    insert(text: string): void {
        this.quill.insertText(0, text, 'user');
        this.quill.setSelection(text.length);
    }

    focus(): void {
        this.quill.focus({ preventScroll: true });
    }
}
