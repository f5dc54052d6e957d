/*
 * Gives the editors their look, in two parts: the frame, gutters, selection and search panel, and
 * the colours of the syntax. Both are joined into one extension that is part of each editor's
 * state. Nearly all colours are CSS variables of the page, so a change of theme reaches open
 * editors through the style sheet alone, without a new state that would cost them their undo
 * history.
 */
import { HighlightStyle, syntaxHighlighting } from '@codemirror/language';
import type { Extension } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { tags } from '@lezer/highlight';

/**
 * Languages mark their tokens with Lezer tags, and a tag without a rule of its own takes that of
 * its parent. Some entries are here to prevent this: null is a kind of keyword and would get the
 * accent colour, and a tag name is a kind of type name. Listing a parent such as comment covers
 * line and block comments alike.
 */
const highlighting = HighlightStyle.define([
    { tag: [tags.keyword, tags.modifier, tags.operatorKeyword, tags.tagName], color: 'var(--accent)' },
    { tag: [tags.string, tags.special(tags.string), tags.regexp, tags.character], color: 'var(--success)' },
    { tag: [tags.number, tags.bool, tags.null, tags.atom, tags.unit, tags.color], color: 'var(--warning)' },
    { tag: [tags.comment, tags.meta], color: 'var(--text-muted)', fontStyle: 'italic' },
    { tag: [tags.typeName, tags.className, tags.processingInstruction, tags.escape], color: 'color-mix(in srgb, var(--accent), var(--danger))' },
    { tag: [tags.operator, tags.punctuation], color: 'var(--text-muted)' },
    { tag: tags.invalid, color: 'var(--danger)', textDecoration: 'underline' }
]);

/**
 * "&" stands for the editor's outer element. Its full height fills the parent, and the scroller's
 * overflow keeps long lines inside. Rules with cm-focused set the editor in use apart from others
 * on the page: without the focus the active line has no tint and the selection is paler. The tint
 * is mostly transparent because the selection is drawn behind the text and has to show through.
 * The long selector for the focused selection matches the one in CodeMirror's base theme; a
 * shorter one would lose to it.
 */
const look = EditorView.theme({
    '&': { height: '100%', backgroundColor: 'var(--bg)', color: 'var(--text)', fontSize: 'var(--text-s)' },
    '&.cm-focused': { outline: 'none' },
    '.cm-scroller': { fontFamily: 'var(--code-font, var(--font-mono))', fontVariantLigatures: 'none', lineHeight: 'var(--code-line)', overflow: 'auto' },
    '.cm-content': { padding: 'var(--space-2) 0', caretColor: 'var(--text)' },
    '.cm-cursor': { borderLeftColor: 'var(--text)', borderLeftWidth: '2px' },
    '.cm-gutters': { backgroundColor: 'var(--bg-subtle)', color: 'var(--text-muted)', borderRight: '1px solid var(--border)' },
    '.cm-activeLine': { backgroundColor: 'transparent' },
    '&.cm-focused .cm-activeLine': { backgroundColor: 'color-mix(in srgb, var(--accent) 7%, transparent)' },
    '.cm-activeLineGutter': { backgroundColor: 'transparent' },
    '&.cm-focused .cm-activeLineGutter': { backgroundColor: 'var(--bg-hover)', color: 'var(--text)' },
    '.cm-selectionBackground': { backgroundColor: 'var(--bg-selected-blurred)' },
    '&.cm-focused > .cm-scroller > .cm-selectionLayer .cm-selectionBackground': { backgroundColor: 'var(--bg-selected)' },
    '.cm-selectionMatch': { backgroundColor: 'var(--bg-selected-blurred)' },
    '.cm-searchMatch': { backgroundColor: 'var(--warning-bg)', outline: '1px solid var(--warning)' },
    '.cm-searchMatch-selected': { backgroundColor: 'var(--bg-selected)' },
    '&.cm-focused .cm-matchingBracket': { backgroundColor: 'var(--success-bg)', outline: '1px solid var(--success)' },
    '&.cm-focused .cm-nonmatchingBracket': { backgroundColor: 'var(--danger-bg)' },
    '.cm-foldPlaceholder': { backgroundColor: 'var(--bg-hover)', borderColor: 'var(--border)', color: 'var(--text-muted)' },
    '.cm-panels': { backgroundColor: 'var(--bg-subtle)', color: 'var(--text)', fontFamily: 'var(--font)' },
    '.cm-panels.cm-panels-bottom': { borderTop: '1px solid var(--border)' },
    '.cm-panel.cm-search': { padding: 'var(--space-2) var(--space-3)' },
    '.cm-panel.cm-search label': { display: 'inline-flex', verticalAlign: 'middle', alignItems: 'center', gap: 'var(--space-2)', fontSize: 'var(--text-s)' },
    '.cm-textfield': {
        height: '24px',
        border: '1px solid var(--field-border)',
        borderRadius: 'var(--radius-s)',
        backgroundColor: 'var(--bg)',
        fontSize: 'var(--text-s)',
        maxWidth: '100%'
    },
    '.cm-button': {
        height: '24px',
        border: '1px solid var(--border)',
        borderRadius: 'var(--radius-s)',
        background: 'var(--bg-raised)',
        fontSize: 'var(--text-s)'
    },
    '.cm-button:hover': { background: 'var(--bg-hover)' }
});

/**
 * A highlight style is only a table of rules until syntaxHighlighting makes an extension of it. In
 * text mode no language is loaded, so just the look has an effect.
 */
export const editorTheme: Extension = [look, syntaxHighlighting(highlighting)];
