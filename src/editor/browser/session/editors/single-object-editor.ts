import { type ComponentType, useEffect, useMemo } from 'react';
import type { ClassInfo } from '../../../../project/common/model/class-info.ts';
import { getAncestorOfType } from '../../../../project/common/model/object-tree.ts';
import { useEditorSession } from '../editor-session.ts';
import type { Editor } from './editor.ts';
import { registerEditorKind } from './editor-registry.ts';

/** An editor in which only one object can be selected: the one that its tab stands for. */
export function registerSingleObjectEditor(classInfo: ClassInfo, View: ComponentType<{ editor: Editor }>): void {
    registerEditorKind({
        find: object => {
            const found = getAncestorOfType(object, classInfo);
            return found && { object: found, ...(object !== found && { subObject: object }) };
        },
        View,
        createState: object => ({ selectedObjects: [object] })
    });
}

/** Answers what such an editor calls when it gets the focus, so that the property grid shows its object. */
export function useSelection({ object, state }: Editor): () => void {
    const { navigationStore } = useEditorSession();
    const panel = useMemo(() => ({ selectedObject: object, ...(state && { editorState: state }) }), [object, state]);
    useEffect(() => navigationStore.mountPanel(panel), [panel, navigationStore]);
    return () => navigationStore.setSelectedPanel(panel);
}
