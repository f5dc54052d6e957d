/** What objects hold under one name. The number 1 and the text "1" count as equal. */
export class TakenValues {
    /** How many objects hold each value. */
    private readonly counts = new Map<string, number>();
    /** From a taken value to the next one that was free: many copies would search the same stretch. */
    private readonly jumps = new Map<unknown, unknown>();

    constructor(values: Iterable<unknown> = []) {
        for (const value of values) this.add(value);
    }

    add(value: unknown): void {
        if (hasValue(value)) this.counts.set(String(value), (this.counts.get(String(value)) ?? 0) + 1);
    }

    remove(value: unknown): void {
        const count = this.counts.get(String(value)) ?? 0;
        if (count > 1) this.counts.set(String(value), count - 1);
        else if (this.counts.delete(String(value))) this.jumps.clear();
    }

    /** The value, or the next one after it that neither these nor the others hold. */
    findFree(value: unknown, others?: TakenValues): unknown {
        if (!hasValue(value)) return value;
        let free = value;
        while (this.has(free) || others?.has(free)) free = others?.has(free) ? others.next(free) : this.next(free);
        return free;
    }

    has(value: unknown): boolean {
        return this.counts.has(String(value));
    }

    /** Whether several objects hold it. */
    isShared(value: unknown): boolean {
        return (this.counts.get(String(value)) ?? 0) > 1;
    }

    /** The first value after a taken one that isn't taken. */
    private next(taken: unknown): unknown {
        const passed: unknown[] = [];
        let value = taken;
        while (this.has(value)) {
            passed.push(value);
            value = this.jumps.get(value) ?? (typeof value === 'number' ? nextNumber(value) : nextName(String(value)));
        }
        for (const step of passed) this.jumps.set(step, value);
        return value;
    }
}

const hasValue = (value: unknown) => value !== undefined && value !== null && value !== '';

/** A number too large to be counted on from is followed by 1. */
const nextNumber = (number: number) => (number + 1 > number ? number + 1 : 1);

/** "a" is followed by "a_1", "a_9" by "a_10". */
function nextName(name: string): string {
    const [, stem, digits] = /^(.+)_(\d+)$/s.exec(name) ?? [];
    return digits === undefined ? `${name}_1` : `${stem}_${BigInt(digits) + 1n}`;
}
