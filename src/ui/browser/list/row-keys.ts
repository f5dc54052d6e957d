/** The row that a key leads to from the present one (-1: none yet), or nothing when the key does not move. */
export function rowForKey(key: string, current: number, count: number, page: number): number | undefined {
    const row = {
        ArrowUp: current === -1 ? count - 1 : current - 1,
        ArrowDown: current + 1,
        PageUp: current - page,
        PageDown: current + page,
        Home: 0,
        End: count - 1
    }[key];
    return row === undefined || count === 0 ? undefined : Math.max(0, Math.min(count - 1, row));
}

const PAUSE = 800;

/** Finds rows by the letters typed in quick succession. The same letter again goes on to the next row that has it. */
export class TypeAhead {
    private typed = '';
    private last = 0;

    find(key: string, time: number, current: number, count: number, textAt: (index: number) => string): number | undefined {
        if ([...key].length !== 1 || (key === ' ' && !this.goesOn(time))) return undefined;
        this.typed = (this.goesOn(time) ? this.typed : '') + key.toLowerCase();
        this.last = time;
        const repeated = [...this.typed].every(letter => letter === this.typed[0]);
        const wanted = repeated ? this.typed[0] : this.typed;
        for (let step = repeated ? 1 : 0; step <= count && count > 0; step++) {
            const index = (Math.max(0, current) + step + (current === -1 ? count - 1 : 0)) % count;
            if (textAt(index).trimStart().toLowerCase().startsWith(wanted)) return index;
        }
        return undefined;
    }

    private goesOn(time: number): boolean {
        return this.typed !== '' && time - this.last < PAUSE;
    }
}
