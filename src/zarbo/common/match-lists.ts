import { getValidFileNameFromFileName } from '../../base/common/file-names.ts';

export interface ListOnInstrument {
    /** That of its file, without ".list". */
    name: string;
    /** As the instrument spells it. */
    fileName?: string | undefined;
    date: Date;
}

export interface MatchedList<List> {
    list?: List | undefined;
    onInstrument?: ListOnInstrument | undefined;
}

/** Instruments don't tell upper-case from lower-case letters in the names of files. */
export const fileKeyOf = (name: string): string => getValidFileNameFromFileName(name).toLowerCase();

/** From the surest way to the least. */
const MATCHES: ((a: string, b: string) => boolean)[] = [
    (a, b) => a === b,
    (a, b) => a.toLowerCase() === b.toLowerCase(),
    (a, b) => fileKeyOf(a) === fileKeyOf(b)
];

/** Brings the lists that are kept here together with those on the instrument: by their names, else by the names of their files. */
export function matchLists<List extends { name: string }>(lists: readonly List[], onInstrument: readonly ListOnInstrument[]): MatchedList<List>[] {
    const matched = new Map<List, ListOnInstrument>();
    const rest = new Set(onInstrument);
    for (const fits of MATCHES) {
        for (const record of rest) {
            const list = lists.find(list => !matched.has(list) && fits(list.name, record.name));
            if (!list) continue;
            matched.set(list, record);
            rest.delete(record);
        }
    }
    return [...lists.map(list => ({ list, onInstrument: matched.get(list) })), ...[...rest].map(record => ({ onInstrument: record }))];
}
