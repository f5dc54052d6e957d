import type { IJsonModel, Model } from 'flexlayout-react';
import { makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { getFeatureTabs } from '../../../../project/common/project/feature-tabs.ts';
import type { ProjectStore } from '../../../../project/common/store/project-store.ts';
import { AbstractLayoutModels, type LayoutModelDescriptor } from '../../../../ui/browser/docking/abstract-layout-models.ts';
import { layoutFromJson } from '../../../../ui/browser/docking/layout-json.ts';
import { settingsController } from '../../../../ui/browser/settings/settings-controller.ts';
import { innerLayout, listAndItem, rootDockerSimulator, rootEditor, rootEditorForZIDI, rootRuntime } from './default-layouts.ts';
import { showTab } from './show-tab.ts';
import { TABS } from './tabs.ts';

/** The default of each layout. Whoever changes one raises its version: what was stored of it counts no more. */
const LAYOUTS = {
    rootEditor: { version: 2, json: rootEditor },
    rootEditorForZIDI: { version: 1, json: rootEditorForZIDI },
    rootRuntime: { version: 2, json: rootRuntime },
    rootDockerSimulator: { version: 1, json: rootDockerSimulator },
    styles: { version: 1, json: () => innerLayout(['Styles', 'styles'], ['Preview', 'preview']) },
    lvglStyles: { version: 1, json: () => innerLayout(['Styles', 'styles'], ['Preview', 'preview']) },
    bitmaps: { version: 1, json: () => innerLayout(['Bitmaps', 'bitmaps'], ['Preview', 'preview']) },
    fonts: { version: 2, json: () => listAndItem(['Characters', 'glyphs'], ['Pixels', 'editor']) },
    themes: { version: 1, json: () => innerLayout(['Themes', 'themes'], ['Colors', 'colors']) },
    scpi: {
        version: 1,
        json: () => innerLayout(['Subsystems', 'subsystems', 'SCPI_SUBSYSTEMS'], ['Commands', 'commands', 'SCPI_COMMANDS'], ['Enums', 'enums', 'SCPI_ENUMS'])
    },
    texts: {
        version: 1,
        json: () => innerLayout(['Statistics', 'statistics', 'TEXTS_STATISTICS'], ['Texts', 'resources', 'TEXT_RESOURCES'], ['Languages', 'languages', 'LANGUAGES'])
    },
    lvglGroups: { version: 1, json: () => innerLayout(['Groups', 'groups'], ['Order', 'order']) }
} satisfies Record<string, { version: number; json: () => IJsonModel }>;

type LayoutName = keyof typeof LAYOUTS;
const layoutNames = Object.keys(LAYOUTS) as LayoutName[];

export interface LayoutModels extends Record<LayoutName, Model> {}

/** The arrangements of the editor's panels, and of those inside some features. */
export class LayoutModels extends AbstractLayoutModels {
    isDockerSimulatorMode = false;
    /** Another number after each change of any layout. */
    revision = 0;
    protected readonly models: readonly LayoutModelDescriptor[];
    private readonly stopFollowing: () => void;

    constructor(readonly store: ProjectStore) {
        super();
        this.models = layoutNames.map(name => ({
            name,
            version: LAYOUTS[name].version,
            json: LAYOUTS[name].json(),
            get: () => this[name],
            set: model => this.setLayout(name, model)
        }));
        const changeable = Object.fromEntries(layoutNames.map(name => [name, observableRef])) as Record<LayoutName, typeof observableRef>;
        for (const { name, json } of this.models) Object.assign(this, { [name]: layoutFromJson(json) });
        makeObservable(this, { ...changeable, isDockerSimulatorMode: observable, revision: observable });
        for (const name of layoutNames) this.follow(this[name]);
        // Also after undoing and redoing.
        this.stopFollowing = reaction(
            () => this.store.project && { tabs: getFeatureTabs(this.store.project), palette: settingsController.showComponentsPaletteInProjectEditor },
            () => this.enableTabs(),
            { equals: (a, b) => JSON.stringify(a) === JSON.stringify(b) }
        );
    }

    /** The project defines instruments only: it has no screens. */
    get isZIDI(): boolean {
        return this.store.project?.projectTypeTraits.isZIDI ?? false;
    }

    get root(): Model {
        if (this.isZIDI) return this.rootEditorForZIDI;
        if (this.isDockerSimulatorMode) return this.rootDockerSimulator;
        return this.store.runtime ? this.rootRuntime : this.rootEditor;
    }

    override load(saved: unknown): void {
        super.load(saved);
        this.enableTabs();
    }

    reset(): void {
        this.load(undefined);
    }

    toggleComponentsPalette(): void {
        settingsController.showComponentsPaletteInProjectEditor = !settingsController.showComponentsPaletteInProjectEditor;
    }

    unmount(): void {
        this.stopFollowing();
    }

    /** Shows the tabs of what the project has, and no others. */
    private enableTabs(): void {
        if (!this.store.project) return;
        const isPaletteWanted = settingsController.showComponentsPaletteInProjectEditor;
        showTab(this.rootEditor, TABS.COMPONENTS_PALETTE, isPaletteWanted, TABS.PROPERTIES.id);
        for (const { id, place, isWanted, isInZIDI } of getFeatureTabs(this.store.project)) {
            const tab = Object.values(TABS).find(tab => tab.id === id)!;
            showTab(this.rootEditor, tab, isWanted, place);
            if (isInZIDI) showTab(this.rootEditorForZIDI, tab, isWanted, place);
        }
    }

    private setLayout(name: LayoutName, model: Model): void {
        runInAction(() => Object.assign(this, { [name]: model, revision: this.revision + 1 }));
        this.follow(model);
    }

    private follow(model: Model): void {
        model.addChangeListener(() => runInAction(() => this.revision++));
    }
}
