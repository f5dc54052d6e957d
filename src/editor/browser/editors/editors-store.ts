/*
 * Keeps a list of Editor objects in step with the tabs of a flexlayout model. refresh() walks the
 * tabs, finds or builds an editor for each, deletes the tabs that yield none and publishes the
 * list together with the active editor. openEditor() and closeEditor() change the model first and
 * then call refresh(), so they never edit the list themselves. The private map from tab id to
 * editor lets an editor survive from one refresh to the next.
 */
import { Actions, DockLocation, type Model, type Node, TabNode } from 'flexlayout-react';
import { makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { objectEqual } from '../../../base/common/objects.ts';
import { getObjectIcon } from '../../../project/common/model/labels.ts';
import { getClass, getParent, type QelNode } from '../../../project/common/model/object-tree.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { Editor, type EditorConfig } from './editor.ts';
import { type EditorParams, getEditorComponent } from './editor-registry.ts';

/** The editors behind the tabs of one tab set. The layout is what is stored, so the list is read from it. */
export class EditorsStore {
    readonly editors = observable<Editor>([], { deep: false });
    activeEditor: Editor | undefined = undefined;
    /**
     * A new tab must be entered here before the next refresh(), which would otherwise build a
     * second editor from the tab's config.
     */
    readonly #byTab = new Map<string, Editor>();
    readonly #stop: () => void;

    constructor(
        private readonly store: ProjectStore,
        private readonly getModel: () => Model,
        private readonly tabSetId: string
    ) {
        makeObservable(this, { activeEditor: observableRef });
        // A reaction doesn't run when it is created, so the list stays empty until the first
        // revision change, openEditor() or refresh().
        this.#stop = reaction(
            () => store.lastRevision,
            () => this.refresh()
        );
    }

    get tabsModel(): Model {
        return this.getModel();
    }

    getEditorByTabId(id: string): Editor | undefined {
        return this.#byTab.get(id);
    }

    getEditorByObject(object: QelNode): Editor | undefined {
        return this.editors.find(editor => editor.object === object);
    }

    /** Opens a tab for the object, or goes to the one that is open. */
    openEditor(object: QelObject, subObject?: QelNode, params?: EditorParams, permanent = false): Editor {
        // The search below and the one in #addTab() read this.editors, so it has to match the
        // layout first.
        this.refresh();
        // The same object with other params counts as another editor. The subObject isn't
        // compared: an open editor is asked to show it instead.
        const open = this.editors.find(editor => editor.object === object && objectEqual(editor.params, params));
        const editor = open ?? this.#makeEditor(object, subObject, params);
        if (permanent) editor.keepOpen();
        if (open) editor.show(subObject);
        else this.#addTab(editor);
        // A new editor gets its tabId in #addTab(), so selecting has to come after it.
        this.tabsModel.doAction(Actions.selectTab(editor.tabId));
        this.refresh();
        return editor;
    }

    closeEditor(editor: Editor): void {
        this.tabsModel.doAction(Actions.deleteTab(editor.tabId));
        this.refresh();
    }

    /** Follows the layout: tabs that were closed, moved or restored, and objects that are gone. */
    refresh(): void {
        const editors: Editor[] = [];
        let active: Editor | undefined;
        for (const tab of this.#tabs()) {
            const editor = this.#editorOfTab(tab);
            if (!editor) {
                // Deleting inside the loop doesn't disturb it, because #tabs() has collected the
                // tabs into an array of its own.
                this.tabsModel.doAction(Actions.deleteTab(tab.getId()));
                continue;
            }
            editors.push(editor);
            // Each tab set can have a selected tab. The first one found stands until one in the
            // active tab set replaces it: with A selected in set 1 and B in set 2, B wins only if
            // set 2 is active.
            if (tab.isSelected() && (!active || tab.getParent() === this.tabsModel.getActiveTabset())) active = editor;
        }
        // One action, so that observers don't see the new list with the old active editor.
        runInAction(() => {
            this.editors.replace(editors);
            this.activeEditor = active;
        });
        for (const id of this.#byTab.keys()) if (!editors.some(({ tabId }) => tabId === id)) this.#byTab.delete(id);
    }

    unmount(): void {
        this.#stop();
    }

    #tabs(): TabNode[] {
        const tabs: TabNode[] = [];
        this.tabsModel.visitNodes((node: Node) => void (node instanceof TabNode && node.getComponent() === 'editor' && tabs.push(node)));
        return tabs;
    }

    #editorOfTab(tab: TabNode): Editor | undefined {
        const known = this.#byTab.get(tab.getId());
        // The config of a known tab isn't read again, so whoever changes it must also enter the
        // new editor. An object that has gone gives undefined, and refresh() then closes the tab.
        if (known) return this.#isInProject(known.object) ? known : undefined;
        const config = tab.getConfig() as EditorConfig | undefined;
        // The config can be a bare object path, an object or absent. Without a path no editor is
        // made.
        const { objectPath, subObjectPath, params, permanent = false } = typeof config === 'string' ? { objectPath: config } : (config ?? { objectPath: '' });
        const object = objectPath ? this.store.getObjectFromStringPath(objectPath) : undefined;
        if (!(object instanceof QelObject)) return undefined;
        const editor = this.#makeEditor(object, subObjectPath ? this.store.getObjectFromStringPath(subObjectPath) : undefined, params);
        if (permanent) editor.keepOpen();
        return this.#enter(tab.getId(), editor);
    }

    #isInProject(object: QelObject): boolean {
        // Compared by identity: another instance under the same objID doesn't count as this
        // object.
        return object === this.store.project || this.store.project?._objectsMap.get(object.objID) === object;
    }

    #makeEditor(object: QelObject, subObject?: QelNode, params?: EditorParams): Editor {
        return new Editor(object, subObject, params, getEditorComponent(object, params)?.kind.createState?.(object));
    }

    #enter(tabId: string, editor: Editor): Editor {
        editor.tabId = tabId;
        this.#byTab.set(tabId, editor);
        return editor;
    }

    /** A tab that the user hasn't kept open gives way to the next object of the same kind. */
    #addTab(editor: Editor): void {
        const tab = { type: 'tab', name: editor.title, component: 'editor', config: editor.getConfig(), icon: getObjectIcon(editor.object) };
        const isAlike = ({ object, permanent }: Editor) =>
            !permanent && getClass(object) === getClass(editor.object) && getParent(object) === getParent(editor.object);
        const preview = this.editors.find(isAlike);
        if (preview) {
            // Updating in place keeps the tab's id and position. #enter() then overwrites the
            // former editor in the map under that id.
            this.tabsModel.doAction(Actions.updateNodeAttributes(preview.tabId, tab));
            this.#enter(preview.tabId, editor);
            return;
        }
        const node = this.tabsModel.doAction(Actions.addTab(tab, this.tabSetId, DockLocation.CENTER, 0, true)) as TabNode;
        this.#enter(node.getId(), editor);
    }
}
