/*
 * Shows a toolbar above an editing area whose code is imported on demand. Until that code is
 * there, a plain textarea takes the typing, and the owner gets each change as a complete note.
 * Once the editor exists, it starts from the value before that typing and has the typed text
 * inserted at the top. From then on the user's changes go out through onChange, and a list of the
 * notes written so far tells an echo of them from a value that the owner has set himself.
 */
import 'quill/dist/quill.core.css';
import { type CSSProperties, useLayoutEffect, useRef, useState } from 'react';
import { escapeMarkup } from '../../../base/common/text.ts';
import { IconAction } from '../action/actions.tsx';
import { Button } from '../action/button.tsx';
import { classNames } from '../class-names.ts';
import { parseNote, safeLink } from './note.ts';
import type { Formats, NoteEditor } from './note-editor.ts';
import './rich-text.css';

interface Tool {
    icon: string;
    title: string;
    name: string;
    /**
     * What the format is set to, and what it must equal for the button to look pressed. Without it
     * that is true.
     */
    value?: unknown;
}

/**
 * An undefined entry draws a separator. The last one stands before the buttons for links and for
 * clearing, which are not in this list.
 */
const TOOLS: (Tool | undefined)[] = [
    { icon: 'format_bold', title: 'Bold', name: 'bold' },
    { icon: 'format_italic', title: 'Italic', name: 'italic' },
    { icon: 'format_underlined', title: 'Underline', name: 'underline' },
    { icon: 'strikethrough_s', title: 'Strikethrough', name: 'strike' },
    undefined,
    { icon: 'title', title: 'Heading', name: 'header', value: 2 },
    { icon: 'format_list_bulleted', title: 'Bulleted list', name: 'list', value: 'bullet' },
    { icon: 'format_list_numbered', title: 'Numbered list', name: 'list', value: 'ordered' },
    { icon: 'format_quote', title: 'Quote', name: 'blockquote' },
    { icon: 'code', title: 'Code', name: 'code-block' },
    undefined
];

export interface RichTextEditorProps {
    /** A note in its stored form. */
    value: string;
    /** The value is HTML. */
    isHtml?: boolean | undefined;
    autoFocus?: boolean | undefined;
    /** Gets the whole note after every change by the user. */
    onChange: (note: string) => void;
    /** What assistive technology calls the text. */
    label?: string | undefined;
    className?: string | undefined;
    style?: CSSProperties | undefined;
}

/**
 * Shared by all editors of the page. Once it is set, an editor is created before the first paint
 * and no textarea is drawn.
 */
let code: typeof import('./note-editor.ts') | undefined;

/** For who expects that an editor will be shown: it is whole at once then. */
export async function loadRichTextEditor(): Promise<void> {
    // A second call during loading imports again, but gets the same module.
    code ??= await import('./note-editor.ts');
}

/** Writes a note. The editor's code is loaded when the first one is shown; what is typed until then isn't lost. */
export function RichTextEditor(props: RichTextEditorProps) {
    const { className, style, label, autoFocus } = props;
    const { area, early, typedEarly, editor, formats } = useNoteEditor(props);
    // Undefined while the address field is closed; "" is an open field with nothing in it yet.
    const [address, setAddress] = useState<string>();
    // Compares strictly: in a heading of level 1 the button for level 2 is off, and a click on it
    // changes the level to 2 instead of removing the heading.
    const isOn = ({ name, value = true }: Tool) => formats[name] === value;
    const finishLink = () => {
        setAddress(undefined);
        const link = address && (safeLink(address) ?? safeLink(`https://${address}`));
        if (link) editor?.link(link);
        else editor?.focus();
    };
    return (
        <div className={classNames('rich-text-editor', className)} style={style}>
            <div role="toolbar" aria-label="Format" className="rich-text-toolbar">
                {TOOLS.map((tool, index) =>
                    tool ? (
                        <IconAction
                            key={tool.title}
                            icon={`material:${tool.icon}`}
                            iconSize={18}
                            title={tool.title}
                            selected={isOn(tool)}
                            onClick={() => editor?.format(tool.name, isOn(tool) ? false : (tool.value ?? true))}
                        />
                    ) : (
                        <span key={index} className="rich-text-separator" />
                    )
                )}
                <IconAction
                    icon="material:link"
                    iconSize={18}
                    title="Link"
                    selected={formats.link !== undefined}
                    onClick={() => (formats.link === undefined ? setAddress('') : editor?.format('link', false))}
                />
                <IconAction icon="material:format_clear" iconSize={18} title="Clear formatting" onClick={() => editor?.clearFormat()} />
                {address !== undefined && (
                    <span className="rich-text-link">
                        <input
                            autoFocus
                            type="text"
                            aria-label="Address"
                            placeholder="https://"
                            value={address}
                            onChange={event => setAddress(event.target.value)}
                            onKeyDown={event => {
                                if (event.key !== 'Enter' && event.key !== 'Escape') return;
                                event.preventDefault();
                                // Enter and Escape mean this field alone; handlers further out,
                                // such as those of a dialog, must not act on them too.
                                event.stopPropagation();
                                if (event.key === 'Enter') finishLink();
                                else setAddress(undefined);
                            }}
                        />
                        <Button size="small" onClick={finishLink}>
                            OK
                        </Button>
                    </span>
                )}
            </div>
            <div className="rich-text-area">
                <div ref={area} />
                {!editor && !code && <textarea ref={early} onInput={typedEarly} aria-label={label} autoFocus={autoFocus} data-first-focus={autoFocus ? '' : undefined} />}
            </div>
        </div>
    );
}

/** Loads the editor, and gives it the value whenever that is not what it wrote itself. */
function useNoteEditor(props: RichTextEditorProps) {
    const area = useRef<HTMLDivElement>(null);
    const early = useRef<HTMLTextAreaElement>(null);
    /** What the value was before something was typed that the editor hasn't got yet. */
    const valueBefore = useRef<string>(undefined);
    const [editor, setEditor] = useState<NoteEditor>();
    const [formats, setFormats] = useState<Formats>({});
    /** What the editor shows comes last. Before it stands what it wrote and the owner hasn't given back yet. */
    const written = useRef<string[]>([]);
    // The editor is created once, but its callbacks live on. Through this they reach the owner's
    // current onChange rather than the one of the first render.
    const latest = useRef(props);
    latest.current = props;

    useLayoutEffect(() => {
        let isRemoved = false;
        const create = () => {
            const element = area.current;
            // The import can end after the component has gone.
            if (isRemoved || !element) return;
            const { label = 'Note', isHtml, autoFocus } = latest.current;
            // The owner's value may already contain the early text. Starting from it and inserting
            // that text below would write it twice.
            const value = valueBefore.current ?? latest.current.value;
            const onChange = (note: string) => {
                written.current.push(note);
                latest.current.onChange(note);
            };
            const created = new code!.NoteEditor(element, { label, isHtml, onChange, onFormats: setFormats });
            created.note = value;
            // Must come before the insertion, which reports a change and appends to this list. The
            // owner's present value is included so that the effect below recognises it and doesn't
            // overwrite the editor.
            written.current = [value, latest.current.value];
            setEditor(created);
            if (early.current?.value) created.insert(early.current.value);
            // A dialog that opened before gave the focus to the first button it found.
            if (autoFocus || element.closest('.rich-text-editor')!.contains(document.activeElement)) created.focus();
            // React removes the textarea only with the next render. The focus has been checked and
            // moved by now.
            if (early.current) early.current.hidden = true;
        };
        if (code) create();
        else void loadRichTextEditor().then(create);
        return () => {
            isRemoved = true;
        };
    }, []);

    /** The owner knows of it at once: he may close the editor before it is there. */
    const typedEarly = () => {
        const { value, isHtml, onChange } = latest.current;
        // Keeps the value from before the first key. If each input built on the latest value,
        // typing "ab" would put "ab" in front of an "a" that is already there.
        valueBefore.current ??= value;
        onChange(writeBefore(valueBefore.current, early.current!.value, isHtml));
    };

    const { value } = props;
    useLayoutEffect(() => {
        if (!editor) return;
        // The owner may lag behind. If v1 arrives while the list is [v0, v1, v2], the editor
        // already shows v2 and is left alone, and the list becomes [v1, v2]. A value that isn't in
        // the list comes from elsewhere and replaces the text, which also clears the undo history.
        const index = written.current.indexOf(value);
        if (index < 0) editor.note = value;
        written.current = index < 0 ? [value] : written.current.slice(index);
    }, [editor, value]);

    return { area, early, typedEarly, editor, formats };
}

function writeBefore(note: string, text: string, isHtml?: boolean): string {
    if (text === '') return note;
    // "a\nb" becomes two paragraphs in front of the note.
    if (isHtml) return `<p>${escapeMarkup(text).replaceAll('\n', '</p><p>')}</p>${note}`;
    // An empty note has no line break to end the typed text, so one is added. Otherwise the text
    // joins the first line of the note.
    return JSON.stringify([{ insert: note === '' ? `${text}\n` : text }, ...parseNote(note)]);
}
