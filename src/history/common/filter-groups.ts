/** The switches by which a history is narrowed, in the order in which they are shown: their labels, and the row types of each. */
export const FILTER_GROUPS = {
    connectsAndDisconnects: {
        label: 'Connects and disconnects',
        types: ['instrument/created', 'instrument/restored', 'instrument/connected', 'instrument/connect-failed', 'instrument/disconnected']
    },
    scpi: { label: 'SCPI commands, queries and query results', types: ['instrument/request', 'instrument/answer'] },
    downloadedFiles: { label: 'Downloaded files', types: ['instrument/file-download'] },
    uploadedFiles: { label: 'Uploaded files', types: ['instrument/file-upload'] },
    attachedFiles: { label: 'Attached files', types: ['instrument/file-attachment'] },
    charts: { label: 'Charts', types: ['instrument/chart', 'instrument/plotter', 'instrument/plotly'] },
    lists: { label: 'Lists', types: ['instrument/list'] },
    notes: { label: 'Notes', types: ['activity-log/note'] },
    launchedScripts: { label: 'Launched scripts', types: ['instrument/script'] },
    tabulators: { label: 'Tabulators', types: ['instrument/tabulator'] },
    media: { label: 'Audio and video', types: ['activity-log/media'] }
} satisfies Record<string, { label: string; types: string[] }>;

export type FilterGroup = keyof typeof FILTER_GROUPS;

export const FILTER_GROUP_NAMES = Object.keys(FILTER_GROUPS) as FilterGroup[];

/** Rows of these types are shown among audio and video when they have such a note. */
export const MEDIA_NOTE_TYPES = [
    'instrument/plotly',
    'instrument/tabulator',
    'instrument/chart',
    'instrument/file-download',
    'instrument/file-upload',
    'instrument/received'
];

const groupOfType = new Map(FILTER_GROUP_NAMES.flatMap(group => FILTER_GROUPS[group].types.map(type => [type, group])));

/** The same value for every switch. */
export const forEveryGroup = <Value>(value: Value): Record<FilterGroup, Value> =>
    Object.fromEntries(FILTER_GROUP_NAMES.map(name => [name, value])) as Record<FilterGroup, Value>;

export const findFilterGroup = (type: string): FilterGroup | undefined => groupOfType.get(type);
