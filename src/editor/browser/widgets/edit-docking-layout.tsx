/*
 * Adds a property grid button that opens a dialog in which the tabs of a docking container can be
 * dragged into place. The container's layout is turned from JSON into a model, the dialog draws
 * the container's children with that model, and saving turns the same model back into JSON. Until
 * then the project stays as it was.
 */
import type { IJsonModel } from 'flexlayout-react';
import { Button } from '../../../ui/browser/action/button.tsx';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { layoutFromJson, layoutToJson } from '../../../ui/browser/docking/layout-json.ts';
import { DockedChildrenLayout } from '../../../widgets/browser/containers/docked-children.tsx';
import type { ContainerWidget } from '../../../widgets/common/containers/container.ts';
import type { DockingLayout } from '../../../widgets/common/containers/docking-layout.ts';
import { EditorFlowContext } from '../canvas/editor-flow-context.ts';
import { FlowTabState } from '../canvas/flow-tab-state.ts';
import { registerNamedPropertyEditor } from '../grid/property-editors.ts';
import './edit-docking-layout.css';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

/** Lets the user arrange the tabs as every run of the project will begin with them. */
function editLayout(container: ContainerWidget): void {
    const store = getProjectStore(container);
    const page = getFlow(container)!;
    // Inside its own page nothing is measured: what is drawn here has another size than on the canvas.
    const context = new EditorFlowContext(store, new FlowTabState(page)).enterPage(page);
    // One model serves both the drawn layout and save, so what the user rearranges is what gets
    // written. A second conversion in save would lose the changes.
    const model = layoutFromJson(container.getDockingLayout(context) as unknown as IJsonModel);
    const save = () => {
        // Goes through the store rather than assigning to the container, so the change is made as
        // an update of the project's object.
        store.updateObject<ContainerWidget>(container, { dockingLayout: layoutToJson(model) as unknown as DockingLayout });
        // Layouts remembered from earlier runs are dropped after the new one is stored, so that
        // they don't take its place in the next run. Without runtime settings there is nothing to
        // drop.
        store.runtimeSettings?.forgetDockingManagerContainerLayouts(container);
        return true;
    };
    // The editing area gets the page's own size, so the tabs have the proportions of the page and
    // not of the dialog.
    const { width, height } = page.rect;
    showDialog(
        <Dialog title="Edit Layout" size="large" okButtonText="Save" onOk={save}>
            <div className="docking-layout-editor" style={{ width, height }}>
                <DockedChildrenLayout container={container} flowContext={context} model={model} />
            </div>
        </Dialog>
    );
}

// The dialog edits the layout of one container, so nothing is shown for several selected objects.
registerNamedPropertyEditor('edit-docking-layout', ({ objects, readOnly }) =>
    objects.length === 1 ? (
        <Button size="small" disabled={readOnly} onClick={() => editLayout(objects[0] as ContainerWidget)}>
            Edit Layout
        </Button>
    ) : null
);
