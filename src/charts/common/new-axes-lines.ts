/** How the lines of new charts are drawn, with the distances that the user can choose from. */
export const newAxesLines = (steps: { x: number[]; y: number[][] } = { x: [], y: [] }) => ({
    type: 'dynamic' as const,
    steps,
    majorSubdivision: { horizontal: 24, vertical: 8 },
    minorSubdivision: { horizontal: 5, vertical: 5 },
    snapToGrid: true,
    defaultZoomMode: 'all' as const
});
