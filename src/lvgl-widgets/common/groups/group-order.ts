const placeOf = ({ groupIndex }: { groupIndex: number }) => (groupIndex > 0 ? groupIndex : Infinity);

/** The order in which the focus goes through a group: widgets with an index come first, and the others stay as they were. */
export const byGroupIndex = (a: { groupIndex: number }, b: { groupIndex: number }): number => placeOf(a) - placeOf(b) || 0;
