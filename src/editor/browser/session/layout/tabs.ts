import type { IJsonTabNode } from 'flexlayout-react';

/** A tab that names its panel by a component: `registerPanel`. Users move it, but don't close it. */
const tab = (name: string, id: string, component: string, icon?: string): IJsonTabNode & { id: string } => ({
    type: 'tab',
    name,
    id,
    component,
    enableClose: false,
    ...(icon && { icon })
});

/** The tabs of the editor's own layouts. Ids and components stand in stored layouts. */
export const TABS = {
    PAGES: tab('Pages', 'PAGES', 'pages', 'svg:pages'),
    WIDGETS: tab('User Widgets', 'WIDGETS', 'widgets', 'svg:user_widgets'),
    ACTIONS: tab('User Actions', 'ACTIONS', 'actions', 'material:code'),
    VARIABLES: tab('Variables', 'VARIABLES', 'variables', 'svg:variable'),
    FLOW_STRUCTURE: tab('Structure', 'FLOW_STRUCTURE', 'flow-structure', 'material:account_tree'),
    PROPERTIES: tab('Properties', 'PROPERTIES', 'propertiesPanel', 'svg:properties'),
    COMPONENTS_PALETTE: tab('Components Palette', 'COMPONENTS_PALETTE', 'componentsPalette', 'svg:components'),

    STYLES: tab('Styles', 'styles', 'styles', 'material:format_color_fill'),
    FONTS: tab('Fonts', 'fonts', 'fonts', 'material:font_download'),
    BITMAPS: tab('Bitmaps', 'bitmaps', 'bitmaps', 'material:image'),
    THEMES: tab('Themes', 'themes', 'themesSideView', 'svg:palette'),
    LVGL_GROUPS: tab('Groups', 'lvgl-groups', 'lvgl-groups', 'material:view_compact'),
    BREAKPOINTS: tab('Breakpoints', 'BREAKPOINTS_PALETTE', 'breakpointsPanel', 'svg:breakpoints_panel'),

    TEXTS: tab('Texts', 'texts', 'texts', 'svg:language'),
    SCPI: tab('SCPI', 'scpi', 'scpi', 'material:navigate_next'),
    INSTRUMENT_COMMANDS: tab('Instrument Commands', 'instrument-commands', 'instrument-commands', 'material:navigate_next'),
    EXTENSION_DEFINITIONS: tab('ZIDI', 'zidi', 'extension-definitions', 'material:extension'),
    CHANGES: tab('Changes', 'changes', 'changes', 'svg:changes'),

    CHECKS: tab('Checks', 'CHECKS', 'checksMessages'),
    OUTPUT: tab('Output', 'OUTPUT', 'outputMessages'),
    SEARCH: tab('Search', 'SEARCH', 'search'),
    REFERENCES: tab('References', 'REFERENCES', 'references'),

    DEBUGGER: tab('Queue', 'DEBUGGER', 'queue'),
    ACTIVE_FLOWS: tab('Active Flows', 'ACTIVE_FLOWS', 'active-flows'),
    WATCH: tab('Watch', 'WATCH', 'watch'),
    DEBUGGER_LOGS: tab('Logs', 'DEBUGGER_LOGS', 'logs'),

    SIMULATOR_PREVIEW: tab('Preview', 'DOCKER_SIMULATOR_PREVIEW', 'dockerSimulatorPreview'),
    SIMULATOR_LOGS: tab('Build Logs', 'DOCKER_SIMULATOR_LOGS', 'dockerSimulatorLogs'),
    SIMULATOR_PREVIEW_LOGS: tab('Preview Logs', 'DOCKER_SIMULATOR_PREVIEW_LOGS', 'dockerSimulatorPreviewLogs')
};

/** The tab sets in which editors open. */
export const EDITORS = 'EDITORS';
export const RUNTIME_EDITORS = 'RUNTIME-EDITORS';
