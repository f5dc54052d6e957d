import { action, computed, type IObservableValue, makeObservable, observable, observableRef } from 'mobx';
import { isRecord } from '../../../../base/common/is-record.ts';
import { getKey, getParent, type QelNode } from '../../../../project/common/model/object-tree.ts';
import { QelObject } from '../../../../project/common/model/qel-object.ts';
import { findPropertyByNameInObject, isValue } from '../../../../project/common/model/value-object.ts';
import { findByLastingKey, getLastingKey } from '../../../../project/common/project/lasting-keys.ts';
import { isObjectReadOnly } from '../../../../project/common/project/project-helpers.ts';
import type { ProjectNavigation } from '../../../../project/common/store/project-store.ts';
import type { EditorSession } from '../editor-session.ts';
import { type EditorParams, type EditorState, getAncestorWithEditorComponent } from '../editors/editor-registry.ts';
import { navigateTo, selectObject } from './places.ts';
import { getFlow } from '../../../../pages/common/flows/get-flow.ts';

/** What a list, tree or canvas offers while the user works in it: the menu's commands and the property grid ask it. */
export interface SelectionPanel {
    readonly selectedObject?: QelObject | undefined;
    readonly selectedObjects?: readonly QelObject[] | undefined;
    /** The very place that is shown, such as one property of the selected object. */
    readonly selectedPlace?: QelNode | undefined;
    /** The panel belongs to the editor with this state: it stops counting as soon as another one is in front. */
    readonly editorState?: EditorState;
    /** Where the user has worked in it last. */
    area?: Element | undefined;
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

/** A list behind another tab keeps its selection, but nothing changes there unseen. */
export const isSeen = ({ area }: SelectionPanel): boolean => !area?.isConnected || area.checkVisibility({ visibilityProperty: true });

/** The lists whose selected object is remembered. The names stand in stored files. */
const SELECTED_OBJECTS = [
    'selectedUserPageObject',
    'selectedUserWidgetObject',
    'selectedActionObject',
    'selectedGlobalVariableObject',
    'selectedStructureObject',
    'selectedEnumObject',
    'selectedStyleObject',
    'selectedThemeObject',
    'selectedThemeColorObject',
    'selectedFontObject',
    'selectedGlyphObject',
    'selectedBitmapObject',
    'selectedExtensionDefinitionObject',
    'selectedScpiSubsystemObject',
    'selectedScpiCommandObject',
    'selectedScpiEnumObject',
    'selectedInstrumentCommandsObject',
    'selectedTextResourceObject',
    'selectedLanguageObject',
    'selectedLvglGroupObject'
] as const;

export type SelectedObjectName = (typeof SELECTED_OBJECTS)[number] | 'selectedLocalVariable';

type SelectedObjects = Readonly<Record<SelectedObjectName, IObservableValue<QelObject | undefined>>>;

/** While an editor opens, the first panel that shows up is where the user works, or the first with a selection in a flow. In milliseconds. */
const MOUNTING_TIME = 100;

interface ShowOptions {
    openEditor?: boolean;
    /** Brings the list to the front that holds the first object. */
    navigate?: boolean;
    select?: boolean;
    params?: EditorParams;
}

/** What the user is looking at and working on. */
export class NavigationStore implements ProjectNavigation {
    readonly selectedObjects = Object.fromEntries(
        [...SELECTED_OBJECTS, 'selectedLocalVariable'].map(name => [name, observable.box<QelObject | undefined>(undefined, { deep: false })])
    ) as SelectedObjects;
    /** The chosen part of each panel that has several, by the panel's own name. */
    readonly subnavigationSelectedItems = observable.map<string, string>();

    private selectedPanelForEdit: SelectionPanel | undefined = undefined;
    private selectedPanelForRuntime: SelectionPanel | undefined = undefined;
    private firstMount: number | undefined;
    private lastShown: readonly QelObject[] = [];

    constructor(private readonly session: EditorSession) {
        makeObservable<this, 'selectedPanelForEdit' | 'selectedPanelForRuntime' | 'setPanel'>(this, {
            selectedPanelForEdit: observableRef,
            selectedPanelForRuntime: observableRef,
            setPanel: action,
            loadState: action,
            propertyGridObjects: computed
        });
    }

    /** Where the user works; a run has its own. */
    get selectedPanel(): SelectionPanel | undefined {
        return this.session.store.runtime ? this.selectedPanelForRuntime : this.selectedPanelForEdit;
    }

    setSelectedPanel(panel: SelectionPanel | undefined): void {
        // Whoever has begun to work isn't led away by panels that show up later.
        if (panel) this.firstMount = -Infinity;
        this.setPanel(panel);
    }

    private setPanel(panel: SelectionPanel | undefined): void {
        if (this.session.store.runtime) this.selectedPanelForRuntime = panel;
        else this.selectedPanelForEdit = panel;
    }

    /** To be called by each panel when it shows up. */
    mountPanel(panel: SelectionPanel): void {
        const now = performance.now();
        this.firstMount ??= now;
        if (now - this.firstMount > MOUNTING_TIME) return;
        const selected = panel.selectedObject ?? panel.selectedObjects?.[0];
        const flow = selected && getFlow(selected);
        if (!this.selectedPanel || (flow && flow !== selected)) this.setPanel(panel);
    }

    /** To be called when it goes: no key changes what can't be seen. Whoever worked there goes on in what takes its place. */
    unmountPanel(panel: SelectionPanel): void {
        if (panel !== this.selectedPanel) return;
        this.setPanel(undefined);
        this.firstMount = performance.now();
    }

    get propertyGridObjects(): readonly QelObject[] {
        const panel = this.selectedPanel;
        if (panel?.doNotUsePropertyGrid?.()) return this.lastShown;
        return (this.lastShown = this.findPropertyGridObjects(panel));
    }

    private findPropertyGridObjects(panel: SelectionPanel | undefined): readonly QelObject[] {
        if (panel?.selectedObjects?.length) return panel.selectedObjects;
        if (panel?.selectedObject) return [withVisibleOwner(panel.selectedObject)];
        return this.session.editorsStore.activeEditor?.state?.selectedObjects ?? [];
    }

    /** Brings objects into view wherever they are shown. */
    showObjects(objects: readonly QelNode[], { openEditor = true, navigate = true, select = true, params }: ShowOptions = {}): void {
        const shown = objects.map(object => (isValue(object) ? getParent(object)! : object));
        const [first] = shown;
        if (!first) return;
        // A run shows all that takes part in it, and only shows it.
        if (isObjectReadOnly(first) && !this.session.store.runtime) return this.session.showInOwnTab(first);
        const descriptor = openEditor && getAncestorWithEditorComponent(first, params);
        if (descriptor) {
            const editor = this.session.editorsStore.openEditor(descriptor.object, descriptor.subObject, descriptor.params);
            editor.state?.selectObjectsAndEnsureVisible?.(shown);
        }
        if (navigate) this.navigateTo(first);
        if (select) this.selectObject(first);
    }

    navigateTo(object: QelNode): void {
        navigateTo(this.session, object);
    }

    selectObject(object: QelNode): void {
        selectObject(this.session, object);
    }

    saveState(): Record<string, unknown> {
        const keys = SELECTED_OBJECTS.map(name => [name, this.selectedObjects[name].get()] as const)
            .filter(([, object]) => object !== undefined)
            .map(([name, object]) => [name, getLastingKey(object!)]);
        return { ...Object.fromEntries(keys), subnavigationSelectedItems: Object.fromEntries(this.subnavigationSelectedItems) };
    }

    /** Objects that are gone leave their list without a selected one. */
    loadState(saved: unknown): void {
        if (!isRecord(saved)) return;
        for (const name of SELECTED_OBJECTS) {
            const key = saved[name];
            if (typeof key !== 'string' || !key) continue;
            const object = findByLastingKey(this.session.store.project!, key);
            this.selectedObjects[name].set(object instanceof QelObject ? object : undefined);
        }
        if (isRecord(saved.subnavigationSelectedItems))
            for (const [id, name] of Object.entries(saved.subnavigationSelectedItems)) this.subnavigationSelectedItems.set(id, String(name));
    }
}

/** One property's value is shown with all that its owner has; an owner that is itself a property's value, with what is around it. */
function withVisibleOwner(object: QelObject): QelObject {
    if (!isValue(object)) return object;
    const owner = getParent(object) as QelObject;
    const around = getParent(owner);
    const property = around instanceof QelObject ? findPropertyByNameInObject(around, getKey(owner)!) : undefined;
    return property && !property.hideInPropertyGrid ? (around as QelObject) : owner;
}
