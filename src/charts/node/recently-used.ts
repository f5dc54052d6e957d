interface Entry<Value> {
    value: Value | Promise<Value>;
    size: number;
    usedAt: number;
}

/** In bytes, of all values of one kind together. */
const BUDGET = 512 << 20;

/** What was used so shortly ago, in milliseconds, is still on a screen: it stays even when it is too much. */
const STAYS = 30_000;

/** Keeps values that can be made again, and lets go of those that nobody has asked for lately. */
export class RecentlyUsed<Value> {
    /** The one used last is the last. */
    private readonly entries = new Map<string, Entry<Value>>();

    constructor(private readonly sizeOf: (value: Value) => number) {}

    /** The value at once if it is there. One that couldn't be made is tried again the next time. */
    get(key: string, make: () => Promise<Value>): Value | Promise<Value> {
        const entry = this.entries.get(key) ?? this.add(key, make);
        entry.usedAt = performance.now();
        this.entries.delete(key);
        this.entries.set(key, entry);
        return entry.value;
    }

    private add(key: string, make: () => Promise<Value>): Entry<Value> {
        const value = make();
        const entry: Entry<Value> = { value, size: 0, usedAt: 0 };
        value.then(
            made => {
                Object.assign(entry, { value: made, size: this.sizeOf(made) });
                this.drop();
            },
            () => this.entries.get(key) === entry && this.entries.delete(key)
        );
        return entry;
    }

    private drop(): void {
        let size = [...this.entries.values()].reduce((sum, entry) => sum + entry.size, 0);
        for (const [key, entry] of this.entries) {
            if (size <= BUDGET || entry.usedAt > performance.now() - STAYS) return;
            size -= entry.size;
            this.entries.delete(key);
        }
    }
}
