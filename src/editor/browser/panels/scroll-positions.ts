const LIMIT = 10;

/** How far the properties of each selection were scrolled, by the ids of its objects; the newest come last. */
const positions = new Map<string, number>();

export const getScrollPosition = (selection: string): number => positions.get(selection) ?? 0;

export function setScrollPosition(selection: string, position: number): void {
    positions.delete(selection);
    positions.set(selection, position);
    if (positions.size > LIMIT) positions.delete(positions.keys().next().value!);
}
