/** What the actions on the user interface have in common in the palette and on the canvas. */
export const guiLook = { componentPaletteGroupName: 'GUI', componentHeaderColor: '#DEB887' } as const;
