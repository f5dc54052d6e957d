import { observable, runInAction } from 'mobx';
import { type ReadContainer, readDebuggerValue } from './read-value.ts';

type SetValue = (value: unknown) => void;

/** Where the values of a running flow are shown, by the addresses that the engine gives them. */
export class ValueHolders {
    private readonly holders = new Map<number, SetValue[]>();

    constructor(private readonly sources: Parameters<typeof readDebuggerValue>[1]) {}

    /** From now on the place gets every value of the address. */
    register(address: number, set: SetValue): void {
        const holders = this.holders.get(address);
        if (holders) holders.push(set);
        else this.holders.set(address, [set]);
    }

    set(address: number, text: string): void {
        const holders = this.holders.get(address);
        if (!holders) return;
        const read = readDebuggerValue(text, this.sources);
        const value = 'elements' in read ? this.makeContainer(read) : read.value;
        for (const set of holders) set(value);
    }

    clear(): void {
        this.holders.clear();
    }

    /** A container that changes as the values of its elements arrive. */
    private makeContainer({ value, elements }: ReadContainer): unknown {
        const container = observable(value as Record<string | number, unknown>, { deep: false });
        for (const { address, key } of elements)
            this.holders.set(address, [element => runInAction(() => void (container[key] = element))]);
        return container;
    }
}
