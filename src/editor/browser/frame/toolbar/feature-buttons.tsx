/*
 * Draws a button for each part of the project that has both an icon and a registered editor. The
 * parts come from the project's own properties, so a new kind of part appears once it has these
 * two. A click opens the editor and, if need be, leaves the full simulator first shown.
 */
import { observer } from 'mobx-react-lite';
import { getObjectIcon, objectToString } from '../../../../project/common/model/labels.ts';
import { QelObject } from '../../../../project/common/model/qel-object.ts';
import { getArrayAndObjectProperties, valueOf } from '../../../../project/common/model/visit-objects.ts';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { useEditorSession } from '../../session/editor-session.ts';
import { getEditorComponent } from '../../session/editors/editor-registry.ts';

/** The parts of a project that have an editor and no panel of their own: the readme, the settings and the like. */
export const FeatureButtons = observer(function FeatureButtons() {
    const { store, editorsStore, runModes } = useEditorSession();
    const project = store.project!;
    // Lists and missing parts fall out at the instanceof test. The settings are taken out and
    // added again, so that their button comes last and just once.
    const parts = getArrayAndObjectProperties(project)
        // Their editors show what is chosen in their panels.
        .filter(({ name }) => name !== 'scpi' && name !== 'changes')
        .map(property => valueOf(project, property))
        .filter(part => part instanceof QelObject)
        .filter(part => part !== project.settings)
        .concat(project.settings);
    const isInFullSimulator = runModes.mode === 'full-simulator';
    // In the full simulator no part counts as active, so the button of the open editor stays
    // enabled and can lead back to it.
    const active = isInFullSimulator ? undefined : editorsStore.activeEditor?.object;
    return (
        <div className="project-toolbar-group">
            {parts.map(part => {
                const icon = getObjectIcon(part);
                // A part without an icon isn't looked up at all.
                const descriptor = icon && getEditorComponent(part);
                if (!descriptor) return null;
                const open = () => {
                    editorsStore.openEditor(descriptor.object, descriptor.subObject);
                    // Editors aren't in view there.
                    if (isInFullSimulator) runModes.onSetEditorMode();
                };
                return <IconAction key={part.objID} icon={icon} iconSize={18} title={objectToString(part)} enabled={descriptor.object !== active} onClick={open} />;
            })}
        </div>
    );
});
