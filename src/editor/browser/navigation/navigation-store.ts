import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { ProjectNavigation } from '../../../project/common/store/project-store.ts';
import type { EditorSession } from '../editor-session.ts';
import { type EditorParams, getAncestorWithEditorComponent } from '../editors/editor-registry.ts';

/** What a list, tree or canvas offers while the user works in it: the menu's commands and the property grid ask it. */
export interface SelectionPanel {
    readonly selectedObject?: QelObject | undefined;
    readonly selectedObjects?: readonly QelObject[] | undefined;
    /** The property grid keeps what it showed before. */
    doNotUsePropertyGrid?(): boolean;
    canCut?(): boolean;
    canCopy?(): boolean;
    canPaste?(): boolean;
    canDelete?(): boolean;
    cutSelection?(): void;
    copySelection?(): void;
    pasteSelection?(): void;
    deleteSelection?(): void;
    selectAll?(): void;
}

/** What the user is looking at and working on. */
export class NavigationStore implements ProjectNavigation {
    selectedPanel: SelectionPanel | undefined = undefined;
    /** The selected object of each list, by the list's name, such as "selectedUserPageObject". */
    readonly selectedObjects = observable.map<string, QelObject | undefined>([], { deep: false });
    readonly subnavigationSelectedItems = observable.map<string, string>();

    constructor(private readonly session: EditorSession) {
        makeObservable(this, { selectedPanel: observableRef, setSelectedPanel: action, propertyGridObjects: computed });
    }

    setSelectedPanel(panel: SelectionPanel | undefined): void {
        this.selectedPanel = panel;
    }

    get propertyGridObjects(): readonly QelObject[] {
        const panel = this.selectedPanel;
        if (panel?.selectedObjects?.length) return panel.selectedObjects;
        if (panel?.selectedObject) return [panel.selectedObject];
        return this.session.editorsStore.activeEditor?.state?.selectedObjects ?? [];
    }

    showObjects(objects: readonly QelNode[], { openEditor = true, params }: { openEditor?: boolean; params?: EditorParams } = {}): void {
        const descriptor = openEditor && objects[0] && getAncestorWithEditorComponent(objects[0], params);
        if (!descriptor) return;
        const editor = this.session.editorsStore.openEditor(descriptor.object, descriptor.subObject, descriptor.params);
        editor?.state?.selectObjectsAndEnsureVisible?.(objects);
    }

    navigateTo(object: QelNode): void {
        this.showObjects([object]);
    }
}
