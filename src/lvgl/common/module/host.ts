import { Memory } from '../../../base/common/memory.ts';
import type { Engine } from '../engine/engine.ts';
import type { ImageSource } from '../draw/image.ts';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import type { LvObject } from '../objects/object.ts';
import type { Style } from '../objects/style.ts';
import type { BuiltInFonts } from '../text/built-in-fonts.ts';
import { readDescriptor } from './image-descriptor.ts';
import { codesOf, type VersionCodes } from './version-codes.ts';

/** Takes an object, the number of an event in the module's version, and the event, both as addresses. */
export type EventReceiver = (object: number, code: number, event: number) => void;

/** What the functions of a module share: the memory, and the things that callers know by addresses. */
export class Host {
    readonly memory = new Memory();
    readonly codes: VersionCodes;
    private readonly things = new Map<number, object>();
    private readonly addresses = new Map<object, number>();
    private readonly images = new Map<number, ImageSource>();
    /** By the address of the thing that they tell of, and by their names. */
    private readonly texts = new Map<number, Map<string, number>>();
    /** What goes with a thing: the pieces of a text, the series of a chart. */
    private readonly parts = new Map<number, object[]>();
    /** Objects by the numbers that the built flows use. */
    readonly objectTable = new Map<number, LvObject>();
    private running: Engine | undefined;

    constructor(
        readonly version: LvglVersion,
        readonly fonts: BuiltInFonts,
        /** Called when something happens to an object whose events the caller asked for. */
        readonly onEvent: EventReceiver = () => {}
    ) {
        this.codes = codesOf(version);
    }

    get engine(): Engine {
        if (!this.running) throw new Error('LVGL has no display yet: call _init first.');
        return this.running;
    }

    set engine(engine: Engine) {
        this.running = engine;
    }

    /** The address by which callers know a thing. */
    addressOf(thing: object): number {
        let address = this.addresses.get(thing);
        if (address === undefined) {
            address = this.memory.allocate(8);
            this.name(thing, address);
        }
        return address;
    }

    /** The address of a part of another thing, which goes with it. */
    addressOfPart(owner: number, part: object): number {
        const isNew = !this.addresses.has(part);
        const address = this.addressOf(part);
        if (isNew && this.things.has(owner)) this.parts.set(owner, [...(this.parts.get(owner) ?? []), part]);
        return address;
    }

    /** Lets an address that the caller chose stand for a thing. */
    name(thing: object, address: number): void {
        this.addresses.set(thing, address);
        this.things.set(address, thing);
    }

    find(address: number): object | undefined {
        return this.things.get(address);
    }

    forget(thing: object): void {
        const address = this.addresses.get(thing);
        if (address === undefined) return;
        this.addresses.delete(thing);
        this.things.delete(address);
        this.memory.free(address);
        for (const text of this.texts.get(address)?.values() ?? []) this.memory.free(text);
        this.texts.delete(address);
        for (const part of this.parts.get(address) ?? []) this.forget(part);
        this.parts.delete(address);
    }

    /** The style at an address; one that the caller has only reserved memory for begins empty. */
    styleAt(address: number): Style {
        let style = this.things.get(address) as Style | undefined;
        if (!style) this.name((style = { values: {} }), address);
        return style;
    }

    /** An image source is a descriptor in memory, or a text of symbols. */
    imageAt(address: number): ImageSource | string | undefined {
        if (!address) return undefined;
        const known = this.images.get(address);
        if (known) return known;
        const found = readDescriptor(this.memory, this.version, address);
        if (!found) return this.memory.readText(address);
        this.images.set(address, found);
        return found;
    }

    /** Keeps a text in memory for a caller who only reads it: the next one of the same owner and name replaces it. */
    lendText(owner: number, name: string, text: string): number {
        let ofOwner = this.texts.get(owner);
        if (!ofOwner) this.texts.set(owner, (ofOwner = new Map()));
        const before = ofOwner.get(name);
        if (before !== undefined) {
            if (this.memory.readText(before) === text) return before;
            this.memory.free(before);
        }
        const address = this.memory.writeText(text);
        ofOwner.set(name, address);
        return address;
    }

    /** Something else may stand where freed memory was: an image, a style or an animation there is gone. */
    free(address: number): void {
        this.images.delete(address);
        const thing = this.things.get(address);
        if (thing) this.forget(thing);
        else this.memory.free(address);
    }
}
