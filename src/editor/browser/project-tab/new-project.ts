/** What a project begins with until the user has chosen a template for it: a dashboard with one page. */
export const NEW_PROJECT = {
    settings: { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} },
    variables: { globalVariables: [], structures: [], enums: [] },
    userPages: [{ name: 'Main', left: 0, top: 0, width: 800, height: 480, components: [], connectionLines: [], localVariables: [] }],
    userWidgets: [],
    actions: [],
    styles: [],
    fonts: [],
    bitmaps: []
};
