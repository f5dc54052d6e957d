/*
 * Gathers what there is to explain about a component class and pairs it with the texts of the help
 * files. An info starts with the data of the palette; `addPartsOf` then adds properties, inputs
 * and outputs from real objects of the class. Texts for properties are looked up in the
 * component's own file and then in those of its bases, texts for inputs and outputs in its own
 * file only. The counters are stored, not derived, so `updateDocCounters` has to run after the
 * parts or texts change.
 */
import { makeObservable, observableRef } from 'mobx';
import type { Component } from '../../pages/common/components/component.ts';
import {
    type ComponentInput,
    type ComponentOutput,
    getInputDisplayName,
    getOutputDisplayName,
    isComponentInputOptional,
    isComponentOutputOptional
} from '../../pages/common/components/connectors.ts';
import { type ComponentVisualData, getComponentGroupName, getComponentVisualData, type PaletteEntry } from '../../pages/common/palette/component-palette.ts';
import { newComponent } from '../../pages/common/palette/new-component.ts';
import { Widget } from '../../pages/common/widgets/widget.ts';
import { isProperSubclassOf } from '../../project/common/model/class-registry.ts';
import { allowChanges } from '../../project/common/model/guarded-changes.ts';
import { setParent } from '../../project/common/model/object-tree.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { type Documented, type DocumentedProperty, getOwnDocumentedProperties } from './documented-class.ts';
import { type HelpEntry, type HelpFile, NO_HELP_FILE } from './help-file.ts';

/** What is said once for all components that derive from a base class. */
export class ParentComponentInfo {
    /**
     * Only the reference is observed: new texts must come as a new `HelpFile`, as a change inside
     * the old one wouldn't be noticed.
     */
    markdown: HelpFile = NO_HELP_FILE;

    constructor(
        readonly properties: DocumentedProperty[],
        readonly parent: ParentComponentInfo | undefined
    ) {
        makeObservable(this, { markdown: observableRef });
    }
}

/**
 * `drafts` and `completed` don't overlap; what `total` has beyond both is missing.
 */
export interface DocCounters {
    readonly total: number;
    readonly drafts: number;
    readonly completed: number;
}

/**
 * Takes one project type in parentheses at the very end, with the space before it. Other
 * parentheses in a name stay.
 */
const SUFFIX = / \((Dashboard|QEL-GUI|LVGL)\)$/;

/** A component as its documentation shows it: what there is to explain, and the texts about it. */
export class ComponentInfo {
    readonly id: string;
    readonly type: 'widget' | 'action';
    /** The key of its group in the palette. */
    readonly group: string;
    readonly icon: string | undefined;
    readonly titleStyle: ComponentVisualData['titleStyle'];
    /** With the type of project behind it where several components share it. */
    name: string;

    /**
     * The three don't exclude each other. They aren't observable, and neither is `name`, so views
     * don't follow a later change of them.
     */
    isDashboardComponent?: boolean;
    isQelGuiComponent?: boolean;
    isLVGLComponent?: boolean;

    /** Its own; `allProperties` has those of its bases too. */
    readonly properties: DocumentedProperty[] = [];
    /**
     * Like `properties`, filled in place by `addPartsOf`; the array itself is never replaced.
     */
    readonly inputs: Documented<ComponentInput>[] = [];
    readonly outputs: Documented<ComponentOutput>[] = [];

    /** Some of what is known of the class depends on an object of it. */
    sample: Component | undefined = undefined;
    parent: ParentComponentInfo | undefined = undefined;
    markdown: HelpFile = NO_HELP_FILE;
    docCounters: DocCounters = { total: 0, drafts: 0, completed: 0 };

    constructor(readonly componentClass: PaletteEntry) {
        const { icon, label, titleStyle } = getComponentVisualData(componentClass);
        this.id = `component_${componentClass.name}`;
        // Whatever doesn't derive from `Widget` is taken for an action.
        this.type = isProperSubclassOf(componentClass.objectClass.classInfo, Widget.classInfo) ? 'widget' : 'action';
        this.group = getComponentGroupName(componentClass);
        this.icon = icon;
        this.titleStyle = titleStyle;
        this.name = label;
        makeObservable(this, { markdown: observableRef, parent: observableRef, docCounters: observableRef });
    }

    /** A new component of the class, on the first page of the store's project. */
    static createComponentObject(store: ProjectStore, entry: PaletteEntry): Component {
        const object = newComponent(store, entry);
        // Needs an open project with at least one user page, or this throws. The cast is there to
        // reach the page's `components`.
        const { components } = store.project!.userPages[0] as unknown as { components: Component[] };
        // The parent is set first, so the object already has it when it appears in the list.
        setParent(object, components);
        allowChanges(() => components.push(object));
        return object;
    }

    /** Takes over what a component of the class has that isn't known yet. */
    addPartsOf(object: Component): void {
        // Can be called with several objects of the class, for instance from different projects.
        // Names decide what is new: an entry that is already there keeps its place and its data.
        addMissing(this.properties, getOwnDocumentedProperties(this.componentClass.objectClass.classInfo, object));
        addMissing(this.inputs, object.inputs.map(input => describeInput(object, input)));
        addMissing(this.outputs, object.outputs.map(output => describeOutput(object, output)));
        this.sample ??= object;
    }

    get nameWithoutProjectType(): string {
        return this.name.replace(SUFFIX, '');
    }

    /** One that a class has under another name than its base is there once: "X" of LVGL's widgets is the "Left" of others. */
    get allProperties(): DocumentedProperty[] {
        // The order matters: the component's own properties come first, then those of the nearest
        // base, so the first one with a given name is the most derived.
        const properties = [this.properties, ...this.parents.map(({ properties }) => properties)].flat();
        // Compares the names in `metaInfo`, not the displayed ones: an own "X" and a base's "Left"
        // that both have "left" there leave only "X". The search runs over the unfiltered list, so
        // an own property that is hidden for this type hides the base's one of the same name as
        // well.
        return properties.filter(
            ({ metaInfo }, index) =>
                metaInfo.hideInDocumentation !== this.type && properties.findIndex(other => other.metaInfo.name === metaInfo.name) === index
        );
    }

    /** From the nearest base class up. */
    private get parents(): ParentComponentInfo[] {
        const parents: ParentComponentInfo[] = [];
        // Each round takes `parent` from the current parent and ends at the base class that has
        // none. A component without a parent gives an empty list.
        for (let { parent } = this; parent; { parent } = parent) parents.push(parent);
        return parents;
    }

    getDescriptionMarkdown(): HelpEntry | undefined {
        return this.markdown.description;
    }

    getPropertyDescriptionMarkdown(name: string): HelpEntry | undefined {
        // An own entry wins even if it is marked empty, since only a missing one leads on to the
        // bases.
        return this.markdown.properties.get(name) ?? this.getParentPropertyDescriptionMarkdown(name);
    }

    getParentPropertyDescriptionMarkdown(name: string): HelpEntry | undefined {
        // The nearest base whose file has an entry for the name decides. The component's own file
        // isn't looked at.
        return this.parents.find(({ markdown }) => markdown.properties.has(name))?.markdown.properties.get(name);
    }

    getInputDescriptionMarkdown(name: string): HelpEntry | undefined {
        return this.markdown.inputs.get(name);
    }

    getOutputDescriptionMarkdown(name: string): HelpEntry | undefined {
        return this.markdown.outputs.get(name);
    }

    getExamplesMarkdown(): HelpEntry | undefined {
        return this.markdown.examples;
    }

    get isEmptyProperties(): boolean {
        return this.markdown.propertiesEmpty;
    }

    get isEmptyInputs(): boolean {
        return this.markdown.inputsEmpty;
    }

    get isEmptyOutputs(): boolean {
        return this.markdown.outputsEmpty;
    }

    get isEmptyExamples(): boolean {
        // True only for an entry that is there and marked empty; a missing one still wants a text.
        return this.markdown.examples?.empty === true;
    }

    isEmptyProperty(name: string): boolean {
        return this.#isEmpty('properties', name);
    }

    isEmptyInput(name: string): boolean {
        return this.#isEmpty('inputs', name);
    }

    isEmptyOutput(name: string): boolean {
        return this.#isEmpty('outputs', name);
    }

    /** What `Component.md` leaves out is looked up by actions only: they are two levels below it, LVGL's widgets three. */
    #isEmpty(list: 'properties' | 'inputs' | 'outputs', name: string): boolean {
        // One file that marks the name as empty is enough, even if a nearer one has a text for it.
        return [this, ...this.parents.slice(0, 2)].some(({ markdown }) => markdown[list].get(name)?.empty);
    }

    /** Everything that wants a text, with the text. */
    get items(): { readonly what: string; readonly entry: HelpEntry | undefined }[] {
        // Texts are looked up by the displayed name, not by the one in `metaInfo`.
        const named = (kind: string, items: readonly Documented<unknown>[], find: (name: string) => HelpEntry | undefined) =>
            items.map(({ name }) => ({ what: `${kind} "${name}"`, entry: find(name) }));
        // The description and the examples are always wanted. A whole list that the file marks as
        // empty adds no items, so its names don't count as missing.
        return [
            { what: 'description', entry: this.getDescriptionMarkdown() },
            ...(this.isEmptyProperties ? [] : named('property', this.allProperties, name => this.getPropertyDescriptionMarkdown(name))),
            ...(this.isEmptyInputs ? [] : named('input', this.inputs, name => this.getInputDescriptionMarkdown(name))),
            ...(this.isEmptyOutputs ? [] : named('output', this.outputs, name => this.getOutputDescriptionMarkdown(name))),
            { what: 'examples', entry: this.getExamplesMarkdown() }
        ];
    }

    updateDocCounters(): void {
        // Items without a text stay in the list as undefined, so they count in `total` and nowhere
        // else.
        const entries = this.items.map(({ entry }) => entry);
        const drafts = entries.filter(entry => entry?.draft).length;
        // A draft is an entry too and has to be taken off: 5 items with 4 entries, one of them a
        // draft, give a total of 5, 1 draft and 3 completed.
        this.docCounters = { total: entries.length, drafts, completed: entries.filter(Boolean).length - drafts };
    }
}

/**
 * The displayed name and whether the input is optional are worked out with the object it belongs
 * to, so both are settled here and kept without it.
 */
function describeInput(object: Component, input: ComponentInput): Documented<ComponentInput> {
    const { name, type, isSequenceInput } = input;
    return { name: getInputDisplayName(object, input), metaInfo: { name, type, isSequenceInput, isOptionalInput: isComponentInputOptional(object, input) } };
}

function describeOutput(object: Component, output: ComponentOutput): Documented<ComponentOutput> {
    const { name, type, isSequenceOutput } = output;
    return { name: getOutputDisplayName(object, output), metaInfo: { name, type, isSequenceOutput, isOptionalOutput: isComponentOutputOptional(object, output) } };
}

/**
 * Appends to `list` in place and keeps the order. The list is searched again for each item, so
 * doubles within `items` are dropped too: adding a, b, b to a list with a gives a, b.
 */
export function addMissing<Info>(list: Documented<Info>[], items: readonly Documented<Info>[]): void {
    for (const item of items) if (!list.some(({ name }) => name === item.name)) list.push(item);
}
