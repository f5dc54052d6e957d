import { type CSSProperties, type KeyboardEvent, type Ref, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { classNames } from '../class-names.ts';
import { enqueueCreation } from './creation-queue.ts';
import type { EditorInstance, EditorOptions } from './editor-instance.ts';
import './code-editor.css';

/** "c_cpp" is C and C++, "text" anything that is no code. */
export type CodeEditorMode = 'text' | 'json' | 'javascript' | 'css' | 'python' | 'c_cpp' | 'scpi';

export interface CodeEditorProps {
    ref?: Ref<CodeEditorHandle> | undefined;
    value: string | undefined;
    /** Gets the whole text after every change. */
    onChange: (text: string) => void;
    onFocus?: (() => void) | undefined;
    onBlur?: (() => void) | undefined;
    mode: CodeEditorMode;
    readOnly?: boolean | undefined;
    /** Where the cursor stands in a new editor; both count from 1. With a line, the editor takes the focus when it appears. */
    lineNumber?: number | undefined;
    columnNumber?: number | undefined;
    /** Between these the height follows the text. Without them the editor fills its element. */
    minLines?: number | undefined;
    maxLines?: number | undefined;
    className?: string | undefined;
    style?: CSSProperties | undefined;
    tabIndex?: number | undefined;
    /** One field among others: Tab leaves it, and nothing that was typed before can then be taken back in it. Otherwise Tab indents, and leaves after Escape. */
    isField?: boolean | undefined;
    /** Id and name of the element that takes the keys. */
    id?: string | undefined;
    label?: string | undefined;
}

/** What the owner of an editor can ask of it. While there is no editor yet, nothing happens. */
export type CodeEditorHandle = Pick<
    EditorInstance,
    'resize' | 'insertText' | 'canUndo' | 'canRedo' | 'undo' | 'redo' | 'openSearchbox' | 'goTo'
>;

/** Keeps the editor of a view in step with the properties of the view. */
class EditorHolder implements CodeEditorHandle {
    props!: CodeEditorProps;
    element: HTMLElement | null = null;
    private instance: EditorInstance | undefined;
    private made: { mode: CodeEditorMode; readOnly: boolean } | undefined;
    private isRequested = false;

    /** An editor keeps its history while its text comes from itself; a text from outside begins a new one. */
    update(): void {
        const { value = '', mode, readOnly = false } = this.props;
        if (this.instance) {
            const isOwn = this.instance.isFromHere(value);
            if (isOwn && mode === this.made!.mode && readOnly === this.made!.readOnly) return;
            this.instance.replace(this.options(isOwn ? this.instance.text : value));
        } else if (!this.isRequested) {
            this.isRequested = true;
            void import('./editor-instance.ts').then(module => enqueueCreation(() => this.create(module)));
        }
    }

    destroy(): void {
        this.instance?.destroy();
        this.instance = undefined;
    }

    private create({ EditorInstance }: typeof import('./editor-instance.ts')): void {
        this.isRequested = false;
        if (!this.element?.isConnected) {
            console.log('code editor element is detached');
            return;
        }
        const isFirst = !this.made;
        this.instance = new EditorInstance(this.element, this.options(this.props.value ?? ''));
        if (isFirst && this.props.lineNumber !== undefined) this.instance.focus();
    }

    private options(value: string): EditorOptions {
        const { mode, readOnly = false, lineNumber, columnNumber, id, label = 'Code', tabIndex = 0, isField = false } = this.props;
        this.made = { mode, readOnly };
        return {
            value,
            mode,
            readOnly,
            isField,
            lineNumber,
            columnNumber,
            attributes: { 'aria-label': label, tabindex: String(tabIndex), ...(id && { id }) },
            onChange: text => this.props.onChange(text),
            onFocus: () => this.props.onFocus?.(),
            onBlur: () => this.props.onBlur?.()
        };
    }

    get canUndo(): boolean {
        return this.instance?.canUndo ?? false;
    }

    get canRedo(): boolean {
        return this.instance?.canRedo ?? false;
    }

    undo(): void {
        this.instance?.undo();
    }

    redo(): void {
        this.instance?.redo();
    }

    insertText(text: string): void {
        this.instance?.insertText(text);
    }

    openSearchbox(): void {
        this.instance?.openSearchbox();
    }

    goTo(lineNumber: number, columnNumber?: number): void {
        this.instance?.goTo(lineNumber, columnNumber);
    }

    resize(): void {
        this.instance?.resize();
    }
}

/** A text editor with syntax colouring. Its code is loaded when the first one is shown. */
export function CodeEditor(props: CodeEditorProps) {
    const { ref, readOnly, isField, minLines, maxLines, className, style } = props;
    const [holder] = useState(() => new EditorHolder());
    const element = useRef<HTMLDivElement>(null);
    holder.props = props;
    useImperativeHandle(ref, () => holder, [holder]);
    // Before the page loses the element, so that the editor's end is not taken for the user's leaving it.
    useLayoutEffect(() => {
        holder.element = element.current;
        return () => holder.destroy();
    }, [holder]);
    useLayoutEffect(() => holder.update(), [holder, props]);
    const [isHintShown, showHint] = useState(false);
    const hide = () => showHint(false);
    // Whoever comes by the Tab key releases it here.
    const hint = !isField && !readOnly && { onKeyUp: ({ key }: KeyboardEvent) => showHint(key === 'Tab'), onPointerDown: hide, onBlur: hide };
    const lines = { '--min-lines': minLines, '--max-lines': maxLines } as CSSProperties;
    return (
        <div
            ref={element}
            className={classNames(
                'code-editor',
                readOnly && 'code-editor-read-only',
                (minLines ?? maxLines) !== undefined && 'code-editor-lines',
                className
            )}
            style={{ ...lines, ...style }}
            {...hint}
        >
            {isHintShown && <div role="status" className="code-editor-hint">Tab indents. To leave, press Escape first.</div>}
        </div>
    );
}
