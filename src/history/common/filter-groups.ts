/** The switches by which a history is narrowed, in the order in which they are shown, and the row types of each. */
export const FILTER_GROUPS = {
    connectsAndDisconnects: [
        'instrument/created',
        'instrument/restored',
        'instrument/connected',
        'instrument/connect-failed',
        'instrument/disconnected'
    ],
    scpi: ['instrument/request', 'instrument/answer'],
    downloadedFiles: ['instrument/file-download'],
    uploadedFiles: ['instrument/file-upload'],
    attachedFiles: ['instrument/file-attachment'],
    charts: ['instrument/chart', 'instrument/plotter', 'instrument/plotly'],
    lists: ['instrument/list'],
    notes: ['activity-log/note'],
    launchedScripts: ['instrument/script'],
    tabulators: ['instrument/tabulator'],
    media: ['activity-log/media']
} as const satisfies Record<string, readonly string[]>;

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

const groupOfType = new Map(FILTER_GROUP_NAMES.flatMap(group => FILTER_GROUPS[group].map(type => [type as string, group])));

/** The same value for every switch. */
export const forEveryGroup = <Value>(value: Value): Record<FilterGroup, Value> =>
    Object.fromEntries(FILTER_GROUP_NAMES.map(name => [name, value])) as Record<FilterGroup, Value>;

export const findFilterGroup = (type: string): FilterGroup | undefined => groupOfType.get(type);
