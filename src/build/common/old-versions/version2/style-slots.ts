import type { Style } from '../../../../pages/common/styles/style.ts';
import type { BuildMessages } from '../../assets/build-messages.ts';

const HIGHEST_ID = 0xffff;

/** The styles of a build by their numbers, which begin at 1. A style with an id has that; others take what is free. */
export class StyleSlots {
    private readonly slots: (Style | undefined)[] = [undefined];
    /** All before it are taken. */
    private free = 1;
    private readonly places = new Map<Style, number>();
    /** The first slot of each look. */
    private readonly looks = new Map<string, number>();

    constructor(private readonly messages: BuildMessages) {}

    addStyle(style: Style): number {
        const slot = this.findSlotOfId(style) ?? this.findFree();
        this.slots[slot] = style;
        this.places.set(style, slot);
        const { look } = style;
        this.looks.set(look, Math.min(this.looks.get(look) ?? slot, slot));
        return slot;
    }

    private findSlotOfId(style: Style): number | undefined {
        const { id, name } = style;
        if (id === undefined || id === null) return undefined;
        const isPossible = Number.isInteger(id) && id > 0 && id <= HIGHEST_ID;
        const other = isPossible ? this.slots[id] : undefined;
        if (isPossible && !other) return id;
        const reason = other ? `the style "${other.name}" has it` : `ids go from 1 to ${HIGHEST_ID}`;
        this.messages.reportError(style, `The style "${name}" can't have the id ${id}: ${reason}`);
        return undefined;
    }

    private findFree(): number {
        while (this.slots[this.free]) this.free++;
        return this.free;
    }

    findOrAdd(style: Style): number {
        return this.places.get(style) ?? this.addStyle(style);
    }

    findLike({ look }: Style): number | undefined {
        return this.looks.get(look);
    }

    /** Those that there are, with their numbers. */
    get filled(): readonly { style: Style; slot: number }[] {
        return this.slots.flatMap((style, slot) => (style ? { style, slot } : []));
    }

    /** A style for every number, for devices count them. Where there is none another one takes the place. */
    get all(): readonly Style[] {
        const first = this.slots.find(style => style !== undefined)!;
        return Array.from(this.slots.slice(1), style => style ?? first);
    }
}
