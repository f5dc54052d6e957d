import { observable, runInAction } from 'mobx';
import { type ReadContainer, readDebuggerValue } from './read-value.ts';

type SetValue = (value: unknown) => void;

/** Where the values of one address are shown. */
interface Holder {
    places: SetValue[];
    /** The places inside the container that the address has now. */
    elements: { address: number; place: SetValue }[];
}

/** Where the values of a running flow are shown, by the addresses that the engine gives them. */
export class ValueHolders {
    private readonly holders = new Map<number, Holder>();

    constructor(private readonly sources: Parameters<typeof readDebuggerValue>[1]) {}

    /** From now on the place gets every value of the address. */
    register(address: number, place: SetValue): void {
        const holder = this.holders.get(address);
        if (holder) holder.places.push(place);
        else this.holders.set(address, { places: [place], elements: [] });
    }

    /** The place keeps the value that it has. */
    release(address: number, place: SetValue): void {
        const holder = this.holders.get(address);
        if (!holder) return;
        holder.places = holder.places.filter(other => other !== place);
        if (holder.places.length > 0) return;
        this.holders.delete(address);
        this.releaseElements(holder);
    }

    set(address: number, text: string): void {
        const holder = this.holders.get(address);
        if (!holder) return;
        const read = readDebuggerValue(text, this.sources);
        // Engines give the elements of each new container new addresses.
        this.releaseElements(holder);
        const value = 'elements' in read ? this.makeContainer(holder, read) : read.value;
        for (const place of holder.places) place(value);
    }

    clear(): void {
        this.holders.clear();
    }

    /** A container that changes as the values of its elements arrive. */
    private makeContainer(holder: Holder, { value, elements }: ReadContainer): unknown {
        const container = observable(value as Record<string | number, unknown>, { deep: false });
        for (const { address, key } of elements) {
            const place = (element: unknown) => runInAction(() => void (container[key] = element));
            this.register(address, place);
            holder.elements.push({ address, place });
        }
        return container;
    }

    private releaseElements(holder: Holder): void {
        const { elements } = holder;
        holder.elements = [];
        for (const { address, place } of elements) this.release(address, place);
    }
}
