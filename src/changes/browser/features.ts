/*
 * Registers the panel of changes and the editor that shows a Changes object; importing the module
 * is enough, as the calls run at once.
 */
import { registerEditorKind } from '../../editor/browser/session/editors/editor-registry.ts';
import { registerPanel } from '../../editor/browser/session/layout/panel-registry.ts';
import { Changes } from '../common/changes.ts';
import { ChangesEditor } from './changes-editor.tsx';
import { ChangesTab } from './changes-panel.tsx';

registerPanel('changes', ChangesTab, {
    name: 'Changes',
    icon: 'svg:changes',
    place: 'left',
    layouts: ['rootEditor', 'rootEditorForZIDI'],
    isWanted: ({ changes }) => changes
});

// Without params the key is left out altogether instead of being present as undefined.
registerEditorKind({ find: (object, params) => (object instanceof Changes ? { object, ...(params && { params }) } : undefined), View: ChangesEditor });
