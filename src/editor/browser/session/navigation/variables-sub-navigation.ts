/** The parts of the variables panel. The names are shown, and stand in stored files. */
export const VARIABLES = {
    ID: 'variables-tab/sub-navigation/selected-item',
    GLOBAL: 'Global',
    LOCAL: 'Local',
    STRUCTS: 'Structs',
    ENUMS: 'Enums'
} as const;
