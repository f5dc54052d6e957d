/*
 * Collects the component classes that the palettes offer, makes sample objects of them in the
 * projects that support them, and joins the result with the parsed help texts. `loadModel` drives
 * this in a fixed order: the three projects, then the components and the map of base classes, then
 * the texts. `reloadMarkdown` can run again alone, because it replaces texts and counters but
 * keeps the components. Texts reach only what the component list and `parentInfoMap` hold at that
 * moment, so both have to be filled before.
 */
import { makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { Component } from '../../pages/common/components/component.ts';
import { getAllComponentClasses, type PaletteEntry } from '../../pages/common/palette/component-palette.ts';
import type { ClassInfo, JsonObject } from '../../project/common/model/class-info.ts';
import { findClass } from '../../project/common/model/class-registry.ts';
import { initProjectEditor } from '../../project/common/project-editor.ts';
import { loadProject } from '../../project/common/store/project-text.ts';
import { ProjectStore } from '../../project/common/store/project-store.ts';
import { addMissing, ComponentInfo, type DocCounters, ParentComponentInfo } from './component-info.ts';
import { type BaseKey, getDocumentedBase, getOwnDocumentedProperties } from './documented-class.ts';
import { type Template, TEMPLATES } from './templates.ts';
import { type HelpFile, NO_HELP_FILE, parseHelpFile } from './help-file.ts';

/** Where the texts and the projects for the sample components come from. */
export interface DocumentationSources {
    readTemplate(path: Template): Promise<JsonObject>;
    /** The texts of all help files by their names: "actions/Delay". */
    readHelpFiles(): Promise<Readonly<Record<string, string>>>;
}


/** What no palette offers by its own name, and what only old projects of the bench instrument use. */
const LEFT_OUT = [
    ...['CallActionActionComponent', 'UserWidgetWidget', 'LVGLUserWidgetWidget', 'LVGLScreenWidget'],
    ...['AppViewWidget', 'YTGraphWidget', 'CanvasWidget', 'ListGraphWidget']
];

/** The name of a component's help file. */
export const helpFileOf = ({ type, name }: ComponentInfo): string => `${type}s/${name}`;

/** Every component that the palettes offer, with its texts. */
export class DocumentedComponents {
    /**
     * Undefined until `loadModel` has set it, in spite of the `!`. `#describe` would then skip
     * this project silently, just as for a component that does not belong to it.
     */
    dashboardProjectStore!: ProjectStore;
    qelguiProjectStore!: ProjectStore;
    lvglProjectStore!: ProjectStore;

    allComponentsNoSearchFilter: ComponentInfo[] = [];
    /**
     * Filled as a side effect of `#describe`, and not observable itself. A base class that has a
     * documented base of its own is added after that one.
     */
    readonly parentInfoMap = new Map<BaseKey, ParentComponentInfo>();
    actionDocCounters: DocCounters = { total: 0, drafts: 0, completed: 0 };
    widgetDocCounters: DocCounters = { total: 0, drafts: 0, completed: 0 };
    loading = true;

    constructor(protected readonly sources: DocumentationSources) {
        makeObservable(this, {
            allComponentsNoSearchFilter: observableRef,
            actionDocCounters: observableRef,
            widgetDocCounters: observableRef,
            loading: observable
        });
    }

    /**
     * If a step fails, the promise rejects and `loading` stays true. The flag falls last, so that
     * whoever waits for it finds the components with their texts.
     */
    async loadModel(): Promise<void> {
        await initProjectEditor();
        // `Promise.all` keeps the order of `TEMPLATES`, whichever project arrives first. The three
        // names on the left therefore depend on the order of that list.
        const [dashboard, qelGui, lvgl] = await Promise.all(TEMPLATES.map(path => this.createProjectStore(path)));
        this.dashboardProjectStore = dashboard!;
        this.qelguiProjectStore = qelGui!;
        this.lvglProjectStore = lvgl!;
        // This has to wait for the three stores, since the sample objects are created in them.
        const components = this.loadComponents();
        runInAction(() => (this.allComponentsNoSearchFilter = components));
        await this.reloadMarkdown();
        runInAction(() => (this.loading = false));
    }

    async createProjectStore(path: Template): Promise<ProjectStore> {
        const store = ProjectStore.create({ type: 'read-only' });
        // The store has to exist before its project, because `loadProject` takes it as an
        // argument.
        store.setProject(loadProject(store, await this.sources.readTemplate(path)), '');
        return store;
    }

    loadComponents(): ComponentInfo[] {
        const entries = ['Widget', 'ActionComponent'].flatMap(base => getAllComponentClasses(undefined, findClass(base)!));
        const components = entries.filter(({ name }) => !LEFT_OUT.includes(name)).map(entry => this.#describe(entry));
        // Names change while the loop runs. Of two widgets called "Gauge", the first becomes
        // "Gauge (Dashboard)", and the second still finds it by the beginning "Gauge (". The new
        // name also goes into the name of the help file, so this has to happen before any text is
        // read.
        for (const component of components) if (component.type === 'widget' && sharesName(component, components)) component.name += projectTypeSuffix(component);
        return components;
    }

    #describe(entry: PaletteEntry): ComponentInfo {
        const info = new ComponentInfo(entry);
        // The flags have to be set before the list of stores below, which is chosen by them.
        Object.assign(info, getFamilies(entry, info.type));
        const stores = [
            info.isDashboardComponent && this.dashboardProjectStore,
            info.isQelGuiComponent && this.qelguiProjectStore,
            info.isLVGLComponent && this.lvglProjectStore
        ];
        // One sample object is made for each family, as the parts may differ between projects.
        // `info.parent` is the same object in each round, because `#getParentInfo` keeps one for
        // each base class. A component without a family gets neither parts nor parent.
        for (const store of stores) {
            if (!store) continue;
            const object = ComponentInfo.createComponentObject(store, entry);
            info.addPartsOf(object);
            info.parent = this.#getParentInfo(entry.objectClass.classInfo, object);
        }
        return info;
    }

    /** The base class of a class, with what its properties are for this object too. */
    #getParentInfo(classInfo: ClassInfo, object: Component): ParentComponentInfo | undefined {
        const base = getDocumentedBase(classInfo);
        if (!base) return undefined;
        // This runs even if the base is known already, so that the bases further up can also gain
        // properties from this object.
        const parent = this.#getParentInfo(base.classInfo, object);
        const properties = getOwnDocumentedProperties(base.classInfo, object);
        const known = this.parentInfoMap.get(base.key);
        if (known) {
            // Which properties show, and under which names, can depend on the object. The shared
            // list therefore grows with each sample that brings something new.
            addMissing(known.properties, properties);
            return known;
        }
        const info = new ParentComponentInfo(properties, parent);
        this.parentInfoMap.set(base.key, info);
        return info;
    }

    /** Reads all texts again. */
    async reloadMarkdown(): Promise<void> {
        const texts = await this.sources.readHelpFiles();
        // A file that is absent gives the shared `NO_HELP_FILE`, which `findHelpFaults` recognizes
        // by identity. A file that exists but is empty gives an object of its own.
        const read = (name: string): HelpFile => (name in texts ? parseHelpFile(texts[name]!) : NO_HELP_FILE);
        // Texts and counters change in one action, so observers don't see new texts beside old
        // counts.
        runInAction(() => {
            for (const component of this.allComponentsNoSearchFilter) component.markdown = read(helpFileOf(component));
            for (const [key, parent] of this.parentInfoMap) parent.markdown = read(key);
            this.updateDocCounters();
        });
    }

    /**
     * The counters of the single components come first, because the sums are made from them. With
     * 5 texts, 2 drafts and 3 completed, a component counts as a draft; with 1 draft and 3
     * completed it counts as neither, since one text is missing. A component with nothing to
     * describe counts as completed, as 0 equals 0.
     */
    updateDocCounters(): void {
        for (const component of this.allComponentsNoSearchFilter) component.updateDocCounters();
        const count = (type: ComponentInfo['type']): DocCounters => {
            const counters = this.allComponentsNoSearchFilter.filter(component => component.type === type).map(({ docCounters }) => docCounters);
            return {
                total: counters.length,
                drafts: counters.filter(({ total, drafts, completed }) => drafts > 0 && drafts + completed === total).length,
                completed: counters.filter(({ total, completed }) => completed === total).length
            };
        };
        this.actionDocCounters = count('action');
        this.widgetDocCounters = count('widget');
    }
}

/** The types of projects that offer a class. */
function getFamilies({ objectClass: { classInfo } }: PaletteEntry, type: ComponentInfo['type']) {
    const isEnabled = classInfo.enabledInComponentPalette;
    const runsOnDevices = classInfo.flowComponentId !== undefined;
    const isLvgl = getDocumentedBase(classInfo)?.key === 'LVGLWidget';
    // Without a rule in the class this stays undefined, and the `??` below falls back to a guess.
    // A rule that answers false is kept, because `??` replaces only null and undefined.
    const isOffered = isEnabled
        ? (...types: string[]) => types.some(projectType => isEnabled(projectType))
        : undefined;
    // By the fallback, an action with a `flowComponentId` belongs to all three families, and one
    // without it only to the dashboard. A widget with the id that is not based on `LVGLWidget`
    // belongs to QEL-GUI alone.
    return {
        isDashboardComponent: isOffered?.('dashboard') ?? (type === 'action' || (!runsOnDevices && !isLvgl)),
        isQelGuiComponent: isOffered?.('firmware', 'firmware-module', 'resource', 'applet') ?? runsOnDevices,
        isLVGLComponent: isOffered?.('lvgl') ?? (runsOnDevices && (type === 'action' || isLvgl))
    };
}

/**
 * All components are compared, so an action of the same name also makes a widget take a suffix.
 */
const sharesName = (component: ComponentInfo, components: readonly ComponentInfo[]) =>
    components.some(other => other !== component && (other.name === component.name || other.name.startsWith(`${component.name} (`)));

/**
 * The first family that fits decides: a widget for both dashboard and QEL-GUI gets " (Dashboard)".
 */
const projectTypeSuffix = ({ isDashboardComponent, isQelGuiComponent }: ComponentInfo) =>
    isDashboardComponent ? ' (Dashboard)' : isQelGuiComponent ? ' (QEL-GUI)' : ' (LVGL)';
