import type { ComponentType } from 'react';
import { getParent, type QelNode } from '../../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import type { Editor } from './editor.ts';

/** What an editor keeps while its tab is open: for a flow its view and its selection. */
export interface EditorState {
    getTitle?(editor: Editor): string;
    readonly selectedObjects?: readonly QelObject[];
    /** Where the editor can show the animation of a page. */
    readonly timeline?: { isEditorActive: boolean };
    selectObjects?(objects: readonly QelNode[]): void;
    selectObjectsAndEnsureVisible?(objects: readonly QelNode[]): void;
    /** Adds a piece of a flow where the user works, and answers its components. The text is what it was read from. */
    pasteFragment?(fragment: QelObject, text?: string): readonly QelObject[];
    saveState?(): void;
    loadState?(saved?: unknown): void;
}

export type EditorParams = Record<string, unknown>;

export interface EditorKind {
    /** What the editor's tab stands for, and the object inside it that it shows; nothing when the object is of another kind. */
    find(object: QelNode, params?: EditorParams): { object: QelObject; subObject?: QelNode; params?: EditorParams } | undefined;
    View: ComponentType<{ editor: Editor }>;
    createState?(object: QelObject): EditorState;
}

export type EditorDescriptor = NonNullable<ReturnType<EditorKind['find']>> & { kind: EditorKind };

const kinds: EditorKind[] = [];

/** Tells how objects of one kind are edited in a tab of their own. */
export function registerEditorKind(kind: EditorKind): void {
    kinds.push(kind);
}

export function getEditorComponent(object: QelNode, params?: EditorParams): EditorDescriptor | undefined {
    for (const kind of kinds) {
        const found = kind.find(object, params);
        if (found) return { ...found, kind };
    }
    return undefined;
}

/** The editor of the object or of its nearest ancestor that has one. */
export function getAncestorWithEditorComponent(object: QelNode, params?: EditorParams): EditorDescriptor | undefined {
    for (let node: QelNode | undefined = object; node; node = getParent(node)) {
        const found = getEditorComponent(node, params);
        if (found) return found;
    }
    return undefined;
}
