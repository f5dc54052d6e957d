import type { IJsonModel, IJsonTabNode, Model } from 'flexlayout-react';
import { makeObservable, observableRef, runInAction } from 'mobx';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { AbstractLayoutModels, GLOBAL_OPTIONS, type LayoutModelDescriptor } from '../../../ui/browser/docking/abstract-layout-models.ts';
import { layoutFromJson } from '../../../ui/browser/docking/layout-json.ts';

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
    static readonly EDITOR_MODE_EDITORS_TABSET_ID = 'EDITORS';

    static readonly PAGES_TAB = tab('Pages', 'PAGES', 'pages', 'svg:pages');
    static readonly WIDGETS_TAB = tab('User Widgets', 'WIDGETS', 'widgets', 'svg:user_widgets');
    static readonly ACTIONS_TAB = tab('User Actions', 'ACTIONS', 'actions', 'material:code');
    static readonly VARIABLES_TAB = tab('Variables', 'VARIABLES', 'variables', 'svg:variable');
    static readonly FLOW_STRUCTURE_TAB = tab('Structure', 'FLOW_STRUCTURE', 'flow-structure', 'material:account_tree');
    static readonly PROPERTIES_TAB = tab('Properties', 'PROPERTIES', 'propertiesPanel', 'svg:properties');
    static readonly COMPONENTS_PALETTE_TAB = tab('Components Palette', 'COMPONENTS_PALETTE', 'componentsPalette', 'svg:components');
    static readonly STYLES_TAB = tab('Styles', 'styles', 'styles', 'material:format_color_fill');
    static readonly FONTS_TAB = tab('Fonts', 'fonts', 'fonts', 'material:font_download');
    static readonly BITMAPS_TAB = tab('Bitmaps', 'bitmaps', 'bitmaps', 'material:image');
    static readonly THEMES_TAB = tab('Themes', 'themes', 'themesSideView', 'svg:palette');
    static readonly TEXTS_TAB = tab('Texts', 'texts', 'texts', 'svg:language');
    static readonly CHECKS_TAB = tab('Checks', 'CHECKS', 'checksMessages');
    static readonly OUTPUT_TAB = tab('Output', 'OUTPUT', 'outputMessages');
    static readonly SEARCH_TAB = tab('Search', 'SEARCH', 'search');
    static readonly REFERENCES_TAB = tab('References', 'REFERENCES', 'references');

    rootEditor: Model = layoutFromJson(ROOT_EDITOR());
    protected readonly models: readonly LayoutModelDescriptor[] = [
        {
            name: 'rootEditor',
            version: 1,
            json: ROOT_EDITOR(),
            get: () => this.rootEditor,
            set: model => runInAction(() => (this.rootEditor = model))
        }
    ];

    constructor(readonly store: ProjectStore) {
        super();
        makeObservable(this, { rootEditor: observableRef });
    }

    get root(): Model {
        return this.rootEditor;
    }

    reset(): void {
        this.load(undefined);
    }
}

function ROOT_EDITOR(): IJsonModel {
    const { PAGES_TAB, WIDGETS_TAB, ACTIONS_TAB, VARIABLES_TAB, FLOW_STRUCTURE_TAB, PROPERTIES_TAB, COMPONENTS_PALETTE_TAB } = LayoutModels;
    const { STYLES_TAB, FONTS_TAB, BITMAPS_TAB, THEMES_TAB, CHECKS_TAB, OUTPUT_TAB, SEARCH_TAB, REFERENCES_TAB, TEXTS_TAB } = LayoutModels;
    return {
        global: GLOBAL_OPTIONS,
        borders: [
            { type: 'border', location: 'top', children: [] },
            { type: 'border', location: 'right', size: 240, children: [STYLES_TAB, FONTS_TAB, BITMAPS_TAB, THEMES_TAB] },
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
