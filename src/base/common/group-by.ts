/** The entries by their keys, each group in the order of its entries. */
export function groupBy<Entry, Key = string>(entries: readonly Entry[], keyOf: (entry: Entry) => Key): Map<Key, Entry[]> {
    const groups = new Map<Key, Entry[]>();
    for (const entry of entries) {
        const group = groups.get(keyOf(entry));
        if (group) group.push(entry);
        else groups.set(keyOf(entry), [entry]);
    }
    return groups;
}
