import type { IJsonModel, Model } from 'flexlayout-react';
import { makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { objectEqual } from '../../../../base/common/objects.ts';
import type { ProjectStore } from '../../../../project/common/store/project-store.ts';
import { AbstractLayoutModels, type LayoutModelDescriptor } from '../../../../ui/browser/docking/abstract-layout-models.ts';
import { layoutFromJson, layoutToJson } from '../../../../ui/browser/docking/layout-json.ts';
import { settingsController } from '../../../../ui/browser/settings/settings-controller.ts';
import { innerLayout, isDefaultSimulatorLayout, letEmptyPlacesGo, listAndItem, rootDockerSimulator, rootEditor, rootEditorForZIDI, rootRuntime } from './default-layouts.ts';
import { getPanelTab, getPlacedPanels, type RootLayout } from './panel-registry.ts';
import { showTab } from './show-tab.ts';

/**
 * The default of each layout. One with a higher version takes the place of what users have arranged and closes their editors, so
 * that is the last resort: a new panel with a `place` comes into stored layouts by itself.
 */
const LAYOUTS = {
    rootEditor: { version: 2, json: rootEditor },
    rootEditorForZIDI: { version: 1, json: rootEditorForZIDI },
    rootRuntime: { version: 2, json: rootRuntime },
    rootDockerSimulator: { version: 1, json: () => rootDockerSimulator() },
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

const ROOT_LAYOUTS: readonly RootLayout[] = ['rootEditor', 'rootEditorForZIDI', 'rootRuntime', 'rootDockerSimulator'];

type LayoutName = keyof typeof LAYOUTS;
const layoutNames = Object.keys(LAYOUTS) as LayoutName[];

/** Far more than anybody arranges. */
const MOST = { objects: 10_000, depth: 100 };

/** What is stored beside a project comes from whom that comes: the window would stand still with more, each time the project is opened. */
function isOfUsualSize(saved: unknown): boolean {
    const rest = [{ value: saved, depth: 0 }];
    let objects = 0;
    for (let next = rest.pop(); next; next = rest.pop()) {
        const { value, depth } = next;
        if (typeof value !== 'object' || value === null) continue;
        if (++objects > MOST.objects || depth > MOST.depth) return false;
        for (const part of Object.values(value)) rest.push({ value: part, depth: depth + 1 });
    }
    return true;
}

export interface LayoutModels extends Record<LayoutName, Model> {}

/** The arrangements of the editor's panels, and of those inside some features. */
export class LayoutModels extends AbstractLayoutModels {
    /** Another number after each change of any layout. */
    revision = 0;
    protected readonly models: readonly LayoutModelDescriptor[];
    private readonly stopFollowing: () => void;

    constructor(
        readonly store: ProjectStore,
        private readonly isInFullSimulator = () => false
    ) {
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
        makeObservable(this, { ...changeable, revision: observable });
        for (const name of layoutNames) this.follow(this[name]);
        // Also after undoing and redoing.
        this.stopFollowing = reaction(
            () => this.wantedTabs(),
            () => this.enableTabs(),
            { equals: objectEqual }
        );
    }

    /** The project defines instruments only: it has no screens. */
    get isZIDI(): boolean {
        return this.store.project?.projectTypeTraits.isZIDI ?? false;
    }

    /** Observed. */
    get isDockerSimulatorMode(): boolean {
        return this.isInFullSimulator();
    }

    get root(): Model {
        if (this.isZIDI) return this.rootEditorForZIDI;
        if (this.isDockerSimulatorMode) return this.rootDockerSimulator;
        return this.store.runtime ? this.rootRuntime : this.rootEditor;
    }

    override load(saved: unknown): void {
        super.load(isOfUsualSize(saved) ? letEmptyPlacesGo(saved) : undefined);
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

    /** The window may have another width than when the project was opened. */
    fitSimulatorLayout(): void {
        if (isDefaultSimulatorLayout(layoutToJson(this.rootDockerSimulator))) this.setLayout('rootDockerSimulator', layoutFromJson(rootDockerSimulator()));
    }

    /** The tabs that come and go, in each layout. */
    private wantedTabs() {
        const { project } = this.store;
        if (!project) return [];
        return ROOT_LAYOUTS.flatMap(layout =>
            getPlacedPanels(layout).map(({ id, place = '', isWanted }) => ({ layout, id, place, isWanted: !isWanted || Boolean(isWanted(project)) }))
        );
    }

    /** Shows the tabs of what the project has, and no others. */
    private enableTabs(): void {
        for (const { layout, id, place, isWanted } of this.wantedTabs()) showTab(this[layout], getPanelTab(id)!, isWanted, place);
    }

    private setLayout(name: LayoutName, model: Model): void {
        runInAction(() => Object.assign(this, { [name]: model, revision: this.revision + 1 }));
        this.follow(model);
    }

    private follow(model: Model): void {
        model.addChangeListener(this.tellChange);
    }

    /** For views that show a copy of a layout. */
    readonly tellChange = (): void => runInAction(() => void this.revision++);
}
