/** Stored and compared exactly as they are written here. */
export const TOOLBAR_BUTTON_COLORS = [
    '#727b84',
    '#7BC3D4',
    '#4C99A6',
    '#78C36A',
    '#C1D751',
    '#F2D74A',
    '#EE8C3E',
    '#E665A0',
    '#BD5FA4'
] as const;

export const DEFAULT_TOOLBAR_BUTTON_COLOR = TOOLBAR_BUTTON_COLORS[0];
