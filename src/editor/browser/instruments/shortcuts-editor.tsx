/*
 * Shows the shortcuts object of a project in an editor, using the shared shortcut list and its
 * toolbar. `ProjectShortcutsStore` adapts the object to what those views expect. Both views get
 * the same store, which comes without the methods for adding, updating and deleting while the
 * project runs.
 */
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { Shortcuts as ProjectShortcuts } from '../../../assets/common/instruments/shortcuts.ts';
import { Shortcuts, ShortcutsToolbarButtons } from '../../../shortcuts/browser/shortcuts-list.tsx';
import { Body, ToolbarHeader, VerticalHeaderWithBody } from '../../../ui/browser/header/header.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import type { Editor } from '../session/editors/editor.ts';
import { registerEditorKind } from '../session/editors/editor-registry.ts';
import { ProjectShortcutsStore } from './project-shortcuts-store.tsx';

/** The shortcuts that come with the project's instrument extensions, in the list and the dialog of all shortcuts. */
const ShortcutsEditor = observer(function ShortcutsEditor({ editor }: { editor: Editor }) {
    const { store } = useEditorSession();
    // The adapter keeps no list of its own, so one instance serves until the editor gets another
    // object.
    const all = useMemo(() => new ProjectShortcutsStore(editor.object as ProjectShortcuts), [editor.object]);
    // A running project is only looked at.
    const shortcutsStore = store.runtime ? { shortcuts: all.shortcuts, isScpiInstrument: all.isScpiInstrument } : all;
    return (
        <VerticalHeaderWithBody>
            <ToolbarHeader className="shortcuts-header">
                <ShortcutsToolbarButtons shortcutsStore={shortcutsStore} />
            </ToolbarHeader>
            <Body tabIndex={0}>
                <Shortcuts shortcutsStore={shortcutsStore} />
            </Body>
        </VerticalHeaderWithBody>
    );
});
// Undefined for objects of other classes means that this kind of editor isn't meant for them.
registerEditorKind({ find: object => (object instanceof ProjectShortcuts ? { object } : undefined), View: ShortcutsEditor });
