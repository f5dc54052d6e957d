/*
 * Registers the editor for project settings and draws it as a tree beside the chosen item. A click
 * in the tree goes through the editors store, which opens the settings with another sub-object;
 * that sub-object decides what is shown, and an effect then brings the tree's selection in line.
 * Build files get a code editor for their template above their properties, other objects a
 * property grid, and the general settings also the project's features.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useRef } from 'react';
import { canAdd } from '../../../project/common/model/children.ts';
import { getAncestorOfType, isProperAncestor, type QelNode } from '../../../project/common/model/object-tree.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { BuildFile } from '../../../project/common/project/settings/build.ts';
import { General } from '../../../project/common/project/settings/general.ts';
import { Settings } from '../../../project/common/project/settings/settings.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { addItem, getAddItemName } from '../../../project/common/store/items.ts';
import type { UndoGroup } from '../../../project/common/undo/undo-manager.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { CodeEditor } from '../../../ui/browser/code-editor/code-editor.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import type { Editor } from '../session/editors/editor.ts';
import { registerEditorKind } from '../session/editors/editor-registry.ts';
import { PropertyGrid } from '../grid/property-grid.tsx';
import { Panel } from '../panels/panel.tsx';
import { ProjectTree } from '../trees/project-tree.tsx';
import { TreeAdapter } from '../trees/tree-adapter.ts';
import { ProjectFeatures } from './project-features.tsx';
import './settings-editor.css';

/** The settings of a project: a tree of them, and beside it the chosen one. */
const SettingsEditor = observer(function SettingsEditor({ editor }: { editor: Editor }) {
    // The cast holds because `find` below gives the settings as the object of this kind of editor.
    const settings = editor.object as Settings;
    const shown = findShown(settings, editor.subObject);
    return (
        <div className="settings-editor">
            <SettingsNavigation settings={settings} shown={shown} />
            <div className="settings-content">{shown instanceof BuildFile ? <FileContent key={shown.objID} file={shown} /> : <Content shown={shown} />}</div>
        </div>
    );
});

registerEditorKind({
    find: object => {
        // Whatever is asked for inside the settings leads to one editor for the settings as a
        // whole, and goes along as the sub-object. For an object without such an ancestor the
        // missing value is passed on.
        const settings = getAncestorOfType(object, Settings.classInfo);
        return settings && { object: settings, subObject: object };
    },
    View: SettingsEditor
});

/** What lies inside the general settings is shown with them. */
function findShown(settings: Settings, object: QelNode | undefined): QelNode {
    // No sub-object and the settings themselves also lead to the general settings, so there is
    // something to show in any case. An entry of `general.extensions` likewise gives `general`.
    const isGeneral = !object || object === settings || getAncestorOfType(object, General.classInfo);
    return isGeneral ? settings.general : object;
}

const SettingsNavigation = observer(function SettingsNavigation({ settings, shown }: { settings: Settings; shown: QelNode }) {
    const { editorsStore, navigationStore } = useEditorSession();
    // The adapter holds the selection and the expanded branches. Making it anew on each render
    // would lose both, so it lasts as long as the settings and the editors store stay the same.
    const tree = useMemo(() => {
        const made = new TreeAdapter({
            root: settings,
            collapsable: true,
            // Leaves out what lies below the general settings but keeps the general settings, in
            // line with `findShown`.
            filter: object => !isProperAncestor(object, settings.general),
            onClick: object => void editorsStore.openEditor(settings, object)
        });
        const { build } = settings;
        // Opens the build branch and its two lists, so configurations and files are visible from
        // the start.
        for (const branch of [build, build.configurations, build.files]) made.expandItem(branch);
        return made;
    }, [settings, editorsStore]);
    useEffect(() => {
        // Selects only when needed, so a selection that already includes the shown item stays as
        // it is.
        if (!tree.isSelected(shown)) tree.selectItem(shown);
    }, [tree, shown]);
    // What `mountPanel` returns serves as the effect's cleanup, so it runs when this component
    // goes or the tree is replaced.
    useEffect(() => navigationStore.mountPanel(tree), [tree, navigationStore]);
    // Compares with the settings and not with the shown item, because the editor's object stays
    // the same whichever sub-object is chosen.
    const isInFront = editorsStore.activeEditor?.object === settings;
    useEffect(() => {
        // The properties show what is selected in the editor that has come to the front.
        if (!isInFront && navigationStore.selectedPanel === tree) navigationStore.setSelectedPanel(undefined);
    }, [isInFront, tree, navigationStore]);
    const target = tree.selectedNode;
    const add = async () => {
        // The target can't be missing here, as the button is drawn only for a selected node that
        // can take items. Without an added item the selection stays where it was.
        const added = await addItem(target!);
        if (added) tree.selectItem(added);
    };
    return (
        <Panel
            title=""
            buttons={
                <>
                    {target && canAdd(target) && <IconAction icon="material:add" iconSize={16} title={`Add ${getAddItemName(target)}...`} onClick={() => void add()} />}
                    <IconAction icon="material:delete" iconSize={16} title="Delete Selected Item" enabled={tree.canDelete()} onClick={() => tree.deleteSelection()} />
                </>
            }
        >
            <ProjectTree label="Settings" tree={tree} />
        </Panel>
    );
});

const Content = observer(function Content({ shown }: { shown: QelNode }) {
    // A node of the tree that isn't a QelObject, such as a list, has no properties to edit and
    // leaves the content empty.
    if (!(shown instanceof QelObject)) return null;
    // The key gives each object a grid of its own, so nothing the grid remembers passes from one
    // object to the next.
    return (
        <>
            <PropertyGrid key={shown.objID} objects={[shown]} labelWidth={220} />
            {shown instanceof General && <ProjectFeatures project={getProjectStore(shown).project!} />}
        </>
    );
});

/** The template of a file that the build writes. All that is typed in one go is one undo step. */
const FileContent = observer(function FileContent({ file }: { file: BuildFile }) {
    const { undoManager, updateObject } = getProjectStore(file);
    // A ref and not state, because opening or closing the undo group changes nothing that is
    // drawn.
    const group = useRef<UndoGroup | undefined>(undefined);
    // Can run twice without harm: after a blur, the cleanup finds no group and does nothing.
    const end = () => {
        group.current?.close();
        group.current = undefined;
    };
    // Closes the group when the view goes without a blur. The parent gives each file its own key,
    // so changing to another file also ends here, and edits of two files don't share an undo step.
    // The first render's `end` will do, as it reads nothing but the ref.
    useEffect(() => end, []);
    return (
        <>
            <CodeEditor
                mode="c_cpp"
                label="Template"
                className="settings-template"
                value={file.template}
                onChange={template => updateObject(file, { template })}
                onFocus={() => (group.current = undoManager.openGroup())}
                onBlur={end}
            />
            <PropertyGrid objects={[file]} labelWidth={220} />
        </>
    );
});
