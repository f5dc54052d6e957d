/*
 * Keeps a list of open editors in step with the tabs of a docking model. Opening and closing
 * change the model first; refresh then walks its tabs, finds or builds the editor of each, and
 * publishes the list and the active editor together. A map from tab id to editor carries the same
 * instances, with their state, from one walk to the next. A change of the project's revision looks
 * for objects that are gone, and saveState writes the editors back into their tabs.
 */
import { Actions, DockLocation, type Model, type Node, TabNode } from 'flexlayout-react';
import { makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { objectEqual } from '../../../../base/common/objects.ts';
import { isObjectExists } from '../../../../project/common/model/children.ts';
import { getObjectIcon } from '../../../../project/common/model/labels.ts';
import { getClass, getParent, type QelNode } from '../../../../project/common/model/object-tree.ts';
import { QelObject } from '../../../../project/common/model/qel-object.ts';
import { findByLastingKey } from '../../../../project/common/project/lasting-keys.ts';
import type { ProjectStore } from '../../../../project/common/store/project-store.ts';
import { Editor, type EditorConfig } from './editor.ts';
import { type EditorParams, getEditorComponent } from './editor-registry.ts';

/** The editors behind the tabs of one tab set. The layout is what is stored, so the list is read from it. */
export class EditorsStore {
    readonly editors = observable<Editor>([], { deep: false });
    activeEditor: Editor | undefined = undefined;
    readonly #byTab = new Map<string, Editor>();
    readonly #stop: () => void;

    constructor(
        private readonly store: ProjectStore,
        private readonly getModel: () => Model,
        private readonly tabSetId: string
    ) {
        makeObservable(this, { activeEditor: observableRef });
        // The reaction doesn't run on creation, so the list stays empty until refresh or
        // openEditor is called.
        this.#stop = reaction(
            () => store.lastRevision,
            () => this.#closeGone()
        );
    }

    /**
     * Asked for at each use, since the session's function can answer with another model later.
     */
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
        // The search below must see the tabs as they are now, not as they were at the last walk.
        this.refresh();
        const open = this.editors.find(editor => editor.shows(object, subObject, params));
        const editor = open ?? this.#makeEditor(object, subObject, params);
        // Has to come before #addTab, which writes the flag into the tab's config. Passing false
        // never takes the flag back.
        if (permanent) editor.keepOpen();
        // An editor without state also matches a request for another part of its object, so it is
        // moved to that part here.
        if (open) editor.show(subObject);
        else this.#addTab(editor);
        // A new tab is selected as it is added, but a tab that was open or taken over may still be
        // in the background.
        const tab = this.tabsModel.getNodeById(editor.tabId);
        if (tab instanceof TabNode && !tab.isSelected()) this.tabsModel.doAction(Actions.selectTab(editor.tabId));
        this.refresh();
        return editor;
    }

    closeEditor(editor: Editor): void {
        this.tabsModel.doAction(Actions.deleteTab(editor.tabId));
        this.refresh();
    }

    /** What a project shows that nobody has opened before. */
    openInitialEditor(): void {
        const { project } = this.store;
        const { readme, userPages, settings } = project as unknown as { readme?: QelObject; userPages?: QelObject[]; settings: QelObject };
        // The first that has an editor wins: without a readme and with an empty page list, the
        // settings open.
        const descriptor = [readme, userPages?.[0], settings].map(object => object && getEditorComponent(object)).find(found => found);
        if (descriptor) this.openEditor(descriptor.object, descriptor.subObject);
    }

    /** Follows the layout: tabs that were closed, moved or restored, and objects that are gone. */
    refresh(): void {
        const editors: Editor[] = [];
        let active: Editor | undefined;
        // The tabs are collected before the loop, so deleting one inside it doesn't disturb the
        // walk.
        for (const tab of this.#tabs()) {
            const editor = this.#editorOfTab(tab);
            if (!editor) {
                this.tabsModel.doAction(Actions.deleteTab(tab.getId()));
                continue;
            }
            editors.push(editor);
            // Each tab set has its own selected tab. The first one found counts until one in the
            // active tab set replaces it; later ones from other sets don't.
            if (tab.isSelected() && (!active || tab.getParent() === this.tabsModel.getActiveTabset())) active = editor;
        }
        runInAction(() => {
            this.editors.replace(editors);
            this.activeEditor = active;
        });
        for (const id of this.#byTab.keys()) if (!editors.some(({ tabId }) => tabId === id)) this.#byTab.delete(id);
    }

    /** Writes into the tabs what is to be found in them at the next start. */
    saveState(): void {
        for (const editor of this.editors) {
            editor.state?.saveState?.();
            const tab = this.tabsModel.getNodeById(editor.tabId);
            const attributes = { name: editor.title, config: editor.getConfig() };
            // An action on the model notifies its listeners, so a tab that is already up to date
            // is left alone.
            const isCurrent = tab instanceof TabNode && tab.getName() === attributes.name && objectEqual(tab.getConfig(), attributes.config);
            if (tab && !isCurrent) this.tabsModel.doAction(Actions.updateNodeAttributes(editor.tabId, attributes));
        }
    }

    unmount(): void {
        this.#stop();
    }

    #tabs(): TabNode[] {
        const tabs: TabNode[] = [];
        this.tabsModel.visitNodes((node: Node) => void (node instanceof TabNode && node.getComponent() === 'editor' && tabs.push(node)));
        return tabs;
    }

    /** An editor goes with its object; one that shows a part of it that is gone shows what held the part. */
    #closeGone(): void {
        for (const editor of this.editors) {
            if (!isObjectExists(editor.object)) continue;
            let part = editor.subObject;
            // Climbs to the nearest ancestor that still exists: when a widget is deleted from a
            // group that remains, the editor shows the group.
            while (part && !isObjectExists(part)) part = getParent(part);
            if (part !== editor.subObject) editor.show(part);
        }
        if (this.editors.some(({ object }) => !isObjectExists(object))) this.refresh();
    }

    #editorOfTab(tab: TabNode): Editor | undefined {
        const known = this.#byTab.get(tab.getId());
        // Comes before the config is read: an editor of a read-only object has an empty path there
        // and could not be found again by it. Answering undefined makes refresh delete the tab.
        if (known) return isObjectExists(known.object) ? known : undefined;
        const config = tab.getConfig() as EditorConfig | undefined;
        const { objectPath, subObjectPath, params, permanent = false } = typeof config === 'string' ? { objectPath: config } : (config ?? { objectPath: '' });
        const object = objectPath ? findByLastingKey(this.store.project!, objectPath) : undefined;
        // What had an editor once may have none now.
        if (!(object instanceof QelObject) || !getEditorComponent(object, params)) return undefined;
        const editor = this.#makeEditor(object, subObjectPath ? findByLastingKey(this.store.project!, subObjectPath) : undefined, params);
        if (permanent) editor.keepOpen();
        return this.#enter(tab.getId(), editor);
    }

    #makeEditor(object: QelObject, subObject?: QelNode, params?: EditorParams): Editor {
        // The state is made once per editor. A kind without createState leaves it undefined, and
        // that is what lets one tab serve every part of the object.
        return new Editor(object, subObject, params, getEditorComponent(object, params)?.kind.createState?.(object));
    }

    #enter(tabId: string, editor: Editor): Editor {
        editor.tabId = tabId;
        this.#byTab.set(tabId, editor);
        return editor;
    }

    /** A tab that the user hasn't kept open gives way to the next object of the same kind. */
    #addTab(editor: Editor): void {
        const id = crypto.randomUUID();
        const tab = { type: 'tab', name: editor.title, component: 'editor', config: editor.getConfig(), icon: getObjectIcon(editor.object) };
        // Same class and same parent: a second page from the same list takes over the tab of the
        // first, while a page from another list gets its own.
        const isAlike = ({ object, permanent }: Editor) =>
            !permanent && getClass(object) === getClass(editor.object) && getParent(object) === getParent(editor.object);
        const preview = this.editors.find(isAlike);
        if (preview) {
            this.tabsModel.doAction(Actions.updateNodeAttributes(preview.tabId, tab));
            // The map now leads from this tab to the new editor, so the old one drops out of the
            // list at the refresh that ends openEditor.
            this.#enter(preview.tabId, editor);
            return;
        }
        // The layout tells at once that it has changed.
        this.#enter(id, editor);
        // Index 0 puts the new tab in front of the others, which is why resetLayout in the session
        // reopens editors in reverse order.
        this.tabsModel.doAction(Actions.addTab({ ...tab, id }, this.tabSetId, DockLocation.CENTER, 0, true));
    }
}
