/** The panels that others bring to the front. Like all ids of tabs, these stand in stored layouts. */
export const TABS = { PROPERTIES: 'PROPERTIES', OUTPUT: 'OUTPUT', SEARCH: 'SEARCH', REFERENCES: 'REFERENCES', DEBUGGER: 'DEBUGGER' } as const;

/** The tab sets in which editors open. */
export const EDITORS = 'EDITORS';
export const RUNTIME_EDITORS = 'RUNTIME-EDITORS';
