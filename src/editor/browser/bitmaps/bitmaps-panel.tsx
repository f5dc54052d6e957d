/*
 * Registers the Bitmaps tab of the editor, a docking layout with a list and a preview. The list
 * and the preview don't know each other: the list is given the name of a selection, and the
 * preview reads that selection from the navigation store of the session. As the components are
 * observers, a new choice in the list redraws the preview. Dropped image files are read in full
 * and then added to the project's bitmaps.
 */
import { observer } from 'mobx-react-lite';
// The colour formats that bitmaps can have for LVGL.
import '../../../lvgl/common/versions/lvgl-versions.ts';
import { addBitmaps } from '../../../assets/common/bitmaps/new-bitmap.ts';
import { isObjectExists } from '../../../project/common/model/children.ts';
import { DockingLayoutContainer } from '../../../ui/browser/docking/docking-layout-container.tsx';
import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import { BitmapPreview } from '../grid/editors/bitmap-preview.tsx';
import { ListNavigation } from '../lists/list-navigation.tsx';
import { registerPanel } from '../session/layout/panel-registry.ts';
import './bitmaps-panel.css';

/** The bitmaps of a project, and the chosen one as it is. */
const BitmapsTab = observer(function BitmapsTab() {
    // The layout names its parts; whatever isn't called "bitmaps" shows the preview.
    const { layoutModels } = useEditorSession();
    return <DockingLayoutContainer model={layoutModels.bitmaps} factory={node => (node.getComponent() === 'bitmaps' ? <Bitmaps /> : <Preview />)} />;
});
// Runs on import, so the module has to be loaded for the tab to exist.
registerPanel('bitmaps', BitmapsTab, { name: 'Bitmaps', icon: 'material:image', place: 'right', isWanted: project => project.bitmaps });

const Bitmaps = observer(function Bitmaps() {
    const bitmaps = useEditorSession().store.project!.bitmaps ?? [];
    /** Images that are dropped become bitmaps; other files are passed over. */
    const add = async (files: File[], paths: string[]) => {
        // Filtering happens inside flatMap, so the index still fits the paths of all dropped
        // files. An empty or absent path falls back to the file's name.
        const images = files.flatMap((file, index) => (file.type.startsWith('image/') ? [{ file, path: paths[index] || file.name }] : []));
        const read = images.map(async ({ file, path }) => ({ path, mimeType: file.type, bytes: new Uint8Array(await file.arrayBuffer()) }));
        // Waits for every file and keeps their order; if one can't be read, none is added.
        await addBitmaps(bitmaps, await Promise.all(read));
    };
    return (
        <ListNavigation
            id="bitmaps"
            label="Bitmaps"
            empty="Add a bitmap, or drop pictures here."
            navigationObject={bitmaps}
            selectedObject="selectedBitmapObject"
            onFilesDrop={add}
        />
    );
});

const Preview = observer(function Preview() {
    const bitmap = useEditorSession().navigationStore.selectedObjects.selectedBitmapObject.get();
    // The selection can still hold a bitmap that is no longer part of the project, so being set is
    // not enough.
    if (!bitmap || !isObjectExists(bitmap)) return <EmptyState text="Select a bitmap to see it." />;
    return (
        <div className="bitmap-panel-preview">
            <BitmapPreview bitmap={bitmap} />
        </div>
    );
});
