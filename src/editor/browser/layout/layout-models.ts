/*
 * Holds two arrangements of panels, one for editing and one for running, and tells which applies
 * now. `tab` makes the static tab descriptions, `ROOT_EDITOR` and `ROOT_RUNTIME` compose them into
 * JSON, and `layoutFromJson` makes the models. The descriptors in `models` give the base class
 * access to them. Order matters at loading: `tab` has to be defined before the class, whose static
 * fields call it, while the two functions read those fields only when an instance is made.
 */
import type { IJsonModel, IJsonTabNode, Model } from 'flexlayout-react';
import { makeObservable, observableRef, runInAction } from 'mobx';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { AbstractLayoutModels, GLOBAL_OPTIONS, type LayoutModelDescriptor } from '../../../ui/browser/docking/abstract-layout-models.ts';
import { layoutFromJson } from '../../../ui/browser/docking/layout-json.ts';

/**
 * `component` picks the panel and `id` identifies the tab; the two can differ, as in
 * 'checksMessages' and 'CHECKS'. Without an icon the key is left out rather than set to undefined.
 */
const tab = (name: string, id: string, component: string, icon?: string): IJsonTabNode => ({
    type: 'tab',
    name,
    id,
    component,
    enableClose: false,
    ...(icon && { icon })
});

/** The arrangements of the editor's panels. Panels are named by their components: `registerPanel`. */
export class LayoutModels extends AbstractLayoutModels {
    /**
     * This id and the next belong to the tabsets that start without tabs, the first in the
     * arrangement for editing, the second in the one for running.
     */
    static readonly EDITOR_MODE_EDITORS_TABSET_ID = 'EDITORS';
    static readonly RUNTIME_MODE_EDITORS_TABSET_ID = 'RUNTIME-EDITORS';
    /**
     * These ids stand above the tabs because static fields are set from top to bottom: a tab that
     * read an id from further down would get undefined.
     */
    static readonly PROPERTIES_TAB_ID = 'PROPERTIES';
    static readonly DEBUGGER_TAB_ID = 'DEBUGGER';
    static readonly OUTPUT_TAB_ID = 'OUTPUT';

    static readonly PAGES_TAB = tab('Pages', 'PAGES', 'pages', 'svg:pages');
    static readonly WIDGETS_TAB = tab('User Widgets', 'WIDGETS', 'widgets', 'svg:user_widgets');
    static readonly ACTIONS_TAB = tab('User Actions', 'ACTIONS', 'actions', 'material:code');
    static readonly VARIABLES_TAB = tab('Variables', 'VARIABLES', 'variables', 'svg:variable');
    static readonly FLOW_STRUCTURE_TAB = tab('Structure', 'FLOW_STRUCTURE', 'flow-structure', 'material:account_tree');
    static readonly PROPERTIES_TAB = tab('Properties', LayoutModels.PROPERTIES_TAB_ID, 'propertiesPanel', 'svg:properties');
    static readonly COMPONENTS_PALETTE_TAB = tab('Components Palette', 'COMPONENTS_PALETTE', 'componentsPalette', 'svg:components');
    static readonly STYLES_TAB = tab('Styles', 'styles', 'styles', 'material:format_color_fill');
    static readonly FONTS_TAB = tab('Fonts', 'fonts', 'fonts', 'material:font_download');
    static readonly BITMAPS_TAB = tab('Bitmaps', 'bitmaps', 'bitmaps', 'material:image');
    static readonly THEMES_TAB = tab('Themes', 'themes', 'themesSideView', 'svg:palette');
    static readonly TEXTS_TAB = tab('Texts', 'texts', 'texts', 'svg:language');
    static readonly CHECKS_TAB = tab('Checks', 'CHECKS', 'checksMessages');
    static readonly OUTPUT_TAB = tab('Output', LayoutModels.OUTPUT_TAB_ID, 'outputMessages');
    static readonly SEARCH_TAB = tab('Search', 'SEARCH', 'search');
    static readonly REFERENCES_TAB = tab('References', 'REFERENCES', 'references');
    static readonly BREAKPOINTS_TAB = tab('Breakpoints', 'BREAKPOINTS_PALETTE', 'breakpointsPanel', 'svg:breakpoints_panel');
    /**
     * Its id is 'DEBUGGER', so it is found by `DEBUGGER_TAB_ID` and not by its name or component.
     */
    static readonly QUEUE_TAB = tab('Queue', LayoutModels.DEBUGGER_TAB_ID, 'queue');
    static readonly ACTIVE_FLOWS_TAB = tab('Active Flows', 'ACTIVE_FLOWS', 'active-flows');
    static readonly WATCH_TAB = tab('Watch', 'WATCH', 'watch');
    static readonly LOGS_TAB = tab('Logs', 'DEBUGGER_LOGS', 'logs');

    /**
     * Set only after the base constructor has returned, so that constructor can't use the models
     * yet.
     */
    rootEditor: Model = layoutFromJson(ROOT_EDITOR());
    /** While the project runs: the debugger's panels. */
    rootRuntime: Model = layoutFromJson(ROOT_RUNTIME());
    /**
     * Each `get` and `set` goes to the field itself, so it reaches the current model even after
     * another has replaced the first.
     */
    protected readonly models: readonly LayoutModelDescriptor[] = [
        {
            name: 'rootEditor',
            version: 1,
            json: ROOT_EDITOR(),
            get: () => this.rootEditor,
            set: model => runInAction(() => (this.rootEditor = model))
        },
        {
            name: 'rootRuntime',
            version: 1,
            json: ROOT_RUNTIME(),
            get: () => this.rootRuntime,
            set: model => runInAction(() => (this.rootRuntime = model))
        }
    ];

    constructor(readonly store: ProjectStore) {
        super();
        // The references are observed, not the insides of the models: views follow when a setter
        // puts in another model.
        makeObservable(this, { rootEditor: observableRef, rootRuntime: observableRef });
    }

    get root(): Model {
        // Starting or stopping the project swaps the whole model, and the other one stays in its
        // field as it was.
        return this.store.runtime ? this.rootRuntime : this.rootEditor;
    }

    reset(): void {
        this.load(undefined);
    }
}

/**
 * Each call builds new JSON around the shared tab descriptions. Weights are shares of their row:
 * 20, 56 and 24 make 100, so the middle tabset gets 56 percent of the width between the borders.
 * In FlexLayout a row inside a row runs the other way, so the left column is split by height, 40
 * to 60. The middle tabset starts empty and would be removed without `enableDeleteWhenEmpty:
 * false`.
 */
function ROOT_EDITOR(): IJsonModel {
    const { PAGES_TAB, WIDGETS_TAB, ACTIONS_TAB, VARIABLES_TAB, FLOW_STRUCTURE_TAB, PROPERTIES_TAB, COMPONENTS_PALETTE_TAB } = LayoutModels;
    const { STYLES_TAB, FONTS_TAB, BITMAPS_TAB, THEMES_TAB, BREAKPOINTS_TAB, CHECKS_TAB, OUTPUT_TAB, SEARCH_TAB, REFERENCES_TAB, TEXTS_TAB } = LayoutModels;
    return {
        global: GLOBAL_OPTIONS,
        borders: [
            { type: 'border', location: 'top', children: [] },
            { type: 'border', location: 'right', size: 240, children: [STYLES_TAB, FONTS_TAB, BITMAPS_TAB, THEMES_TAB, BREAKPOINTS_TAB] },
            { type: 'border', location: 'bottom', size: 156, children: [CHECKS_TAB, OUTPUT_TAB, SEARCH_TAB, REFERENCES_TAB] },
            { type: 'border', location: 'left', size: 240, children: [TEXTS_TAB] }
        ],
        layout: {
            type: 'row',
            children: [
                {
                    type: 'row',
                    weight: 20,
                    children: [
                        { type: 'tabset', weight: 40, enableClose: false, children: [PAGES_TAB, WIDGETS_TAB, ACTIONS_TAB] },
                        { type: 'tabset', weight: 60, enableClose: false, children: [VARIABLES_TAB, FLOW_STRUCTURE_TAB] }
                    ]
                },
                { type: 'tabset', id: LayoutModels.EDITOR_MODE_EDITORS_TABSET_ID, weight: 56, enableDeleteWhenEmpty: false, enableClose: false, children: [] },
                { type: 'tabset', weight: 24, enableClose: false, children: [PROPERTIES_TAB, COMPONENTS_PALETTE_TAB] }
            ]
        }
    };
}

/**
 * The columns take 18, 56 and 26 of 100, and the right one is split by height, 26 to 74.
 * `selected: 0` opens the bottom border at its first tab, the logs. Tabs such as Pages have the
 * same id in both arrangements, which works because each model is separate.
 */
function ROOT_RUNTIME(): IJsonModel {
    const { PAGES_TAB, WIDGETS_TAB, ACTIONS_TAB, ACTIVE_FLOWS_TAB, QUEUE_TAB, BREAKPOINTS_TAB, WATCH_TAB, PROPERTIES_TAB } = LayoutModels;
    const { LOGS_TAB, OUTPUT_TAB, REFERENCES_TAB } = LayoutModels;
    return {
        global: GLOBAL_OPTIONS,
        borders: [{ type: 'border', location: 'bottom', size: 172, selected: 0, children: [LOGS_TAB, OUTPUT_TAB, REFERENCES_TAB] }],
        layout: {
            type: 'row',
            children: [
                {
                    type: 'row',
                    weight: 18,
                    children: [
                        { type: 'tabset', weight: 40, enableClose: false, children: [PAGES_TAB, WIDGETS_TAB, ACTIONS_TAB] },
                        { type: 'tabset', weight: 60, enableClose: false, children: [ACTIVE_FLOWS_TAB] }
                    ]
                },
                { type: 'tabset', id: LayoutModels.RUNTIME_MODE_EDITORS_TABSET_ID, weight: 56, enableDeleteWhenEmpty: false, enableClose: false, children: [] },
                {
                    type: 'row',
                    weight: 26,
                    children: [
                        { type: 'tabset', weight: 26, enableClose: false, children: [QUEUE_TAB, BREAKPOINTS_TAB] },
                        { type: 'tabset', weight: 74, enableClose: false, children: [WATCH_TAB, PROPERTIES_TAB] }
                    ]
                }
            ]
        }
    };
}
