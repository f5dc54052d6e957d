/** What identifies a row while others come and go around it. */
export type RowKey = string | number;

/**
 * Where each of many rows stands, when only those that were drawn have a known height. All others count with the mean
 * of the known ones. While every known height is the same, which is the common case, nothing is kept per row.
 */
export class RowHeights {
    private known = new Map<RowKey, number>();
    private sum = 0;
    private tree: SumTree | undefined;
    private common: number | undefined;
    private keyAt: (index: number) => RowKey = index => index;

    /** @param guess the height that counts until a first row has been measured */
    constructor(
        private readonly guess: number,
        public count = 0
    ) {}

    /** Takes over another set of rows. Heights of rows that stay are kept, those of others forgotten. */
    setRows(count: number, keyAt: (index: number) => RowKey): void {
        this.count = count;
        this.keyAt = keyAt;
        if (this.tree) this.tree = this.buildTree();
        // While all are equal, those of rows that have left do no harm.
        else if (this.known.size > 2 * count) this.forgetOthers();
    }

    /** Notes the height of a drawn row, and tells whether that was news. */
    measure(index: number, height: number): boolean {
        const key = this.keyAt(index);
        const before = this.known.get(key);
        if (before !== undefined && Math.abs(before - height) < 0.01) return false;
        this.known.set(key, height);
        this.sum += height - (before ?? 0);
        if (this.tree) this.tree.set(index, height);
        else if (this.common === undefined || this.known.size === 1) this.common = height;
        else if (Math.abs(this.common - height) >= 0.01) this.tree = this.buildTree();
        return before !== undefined || Math.abs(height - this.guess) >= 0.01;
    }

    /** Forgets every height, for instance because the width changed and texts wrap anew. */
    clear(): void {
        this.known.clear();
        this.sum = 0;
        this.common = undefined;
        this.tree = undefined;
    }

    get total(): number {
        return this.offsetOf(this.count);
    }

    /** The distance from the top of the first row to the top of this one. */
    offsetOf(index: number): number {
        return this.tree ? this.tree.offsetOf(index, this.mean) : index * this.mean;
    }

    /** The row that covers this distance from the top, or the nearest one. */
    indexAt(offset: number): number {
        const index = this.tree ? this.tree.indexAt(offset, this.mean) : Math.floor(offset / this.mean);
        return Math.max(0, Math.min(this.count - 1, index));
    }

    private get mean(): number {
        return this.known.size === 0 ? this.guess : Math.max(1, this.sum / this.known.size);
    }

    private forgetOthers(): void {
        const known = new Map<RowKey, number>();
        for (let index = 0; index < this.count; index++) {
            const key = this.keyAt(index);
            const height = this.known.get(key);
            if (height !== undefined) known.set(key, height);
        }
        this.known = known;
        this.sum = [...known.values()].reduce((sum, height) => sum + height, 0);
    }

    private buildTree(): SumTree {
        const tree = new SumTree(this.count);
        let found = 0;
        for (let index = 0; index < this.count; index++) {
            const height = this.known.get(this.keyAt(index));
            if (height === undefined) continue;
            tree.set(index, height);
            found++;
        }
        if (found < this.known.size) this.forgetOthers();
        return tree;
    }
}

/** Running sums over the known heights (a Fenwick tree): reading and changing one of n rows takes log n steps. */
class SumTree {
    private readonly heights: Float64Array;
    private readonly sums: Float64Array;
    private readonly counts: Uint32Array;
    private readonly top: number;

    constructor(private readonly size: number) {
        this.heights = new Float64Array(size).fill(-1);
        this.sums = new Float64Array(size + 1);
        this.counts = new Uint32Array(size + 1);
        this.top = size === 0 ? 0 : 2 ** Math.floor(Math.log2(size));
    }

    set(index: number, height: number): void {
        const before = this.heights[index];
        const change = before < 0 ? height : height - before;
        this.heights[index] = height;
        for (let node = index + 1; node <= this.size; node += node & -node) {
            this.sums[node] += change;
            if (before < 0) this.counts[node]++;
        }
    }

    offsetOf(index: number, unknown: number): number {
        let sum = 0;
        let count = 0;
        for (let node = Math.min(index, this.size); node > 0; node -= node & -node) {
            sum += this.sums[node];
            count += this.counts[node];
        }
        return sum + (index - count) * unknown;
    }

    indexAt(offset: number, unknown: number): number {
        let node = 0;
        for (let step = this.top; step > 0; step >>= 1) {
            const next = node + step;
            if (next > this.size) continue;
            const length = this.sums[next] + (step - this.counts[next]) * unknown;
            if (length > offset) continue;
            node = next;
            offset -= length;
        }
        return node;
    }
}
