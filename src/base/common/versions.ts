/**
 * Compares dotted versions part by part, as numbers: 1.10 is higher than 1.9, and 1.2 lower than 1.2.1.
 * Release tags count like the version they name: "v1.2" equals "1.2".
 */
export function compareVersions(a: string, b: string): -1 | 0 | 1 {
    const first = partsOf(a);
    const second = partsOf(b);
    for (let index = 0; index < Math.max(first.length, second.length); index++) {
        const order = compareParts(first[index], second[index]);
        if (order !== undefined) return order;
    }
    return 0;
}

const partsOf = (version: string): string[] => String(version).trim().replace(/^v(?=\d)/i, '').split('.');

/** Nothing when the following parts decide. */
function compareParts(a = '', b = ''): -1 | 0 | 1 | undefined {
    const first = parseInt(a);
    const second = parseInt(b);
    if (isNaN(first)) return isNaN(second) ? order(a, b) : -1;
    if (isNaN(second)) return 1;
    return order(first, second) || undefined;
}

const order = <T extends string | number>(a: T, b: T): -1 | 0 | 1 => (a < b ? -1 : a > b ? 1 : 0);
