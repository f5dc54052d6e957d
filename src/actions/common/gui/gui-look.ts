/** What the actions on the user interface have in common in the palette and on the canvas. */
export const guiLook = { componentPaletteGroupName: 'GUI', componentHeaderColor: '#DEB887' } as const;

/** Of those that only the screens of devices know. */
export const deviceLook = {
    ...guiLook,
    enabledInComponentPalette: (projectType: string) => !['lvgl', 'dashboard', 'qel-gui-lite'].includes(projectType)
};
