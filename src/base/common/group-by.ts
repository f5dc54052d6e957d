/** The entries by their keys, each group in the order of its entries. */
export function groupBy<Entry>(entries: readonly Entry[], keyOf: (entry: Entry) => string): Map<string, Entry[]> {
    const groups = new Map<string, Entry[]>();
    for (const entry of entries) {
        const group = groups.get(keyOf(entry));
        if (group) group.push(entry);
        else groups.set(keyOf(entry), [entry]);
    }
    return groups;
}
