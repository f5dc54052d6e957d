import type { Engine } from '../engine/engine.ts';
import type { LvObject } from '../objects/object.ts';
import { Encoder } from './encoder.ts';
import type { Group } from './group.ts';
import { InputDevice } from './input-device.ts';
import { Keypad } from './keypad.ts';
import { Pointer } from './pointer.ts';

/** All that a user has in his hands. */
export class Inputs {
    readonly pointer: Pointer;
    readonly keypad: Keypad;
    readonly encoder: Encoder;
    /** Some displays can't be touched. */
    hasPointer = true;
    /** The device that is being read. */
    active: InputDevice | undefined;

    constructor(private readonly engine: Engine) {
        this.pointer = new Pointer(engine);
        this.keypad = new Keypad(engine);
        this.encoder = new Encoder(engine);
    }

    private get devices(): InputDevice[] {
        return [this.encoder, this.keypad, this.pointer];
    }

    read(): void {
        for (const device of this.devices) {
            if (this.engine.isChangingScreen) {
                device.skip();
                continue;
            }
            this.active = device;
            try {
                device.read();
            } finally {
                this.active = undefined;
            }
        }
    }

    /** The object whose content a finger moves, or has thrown. Keys that are pressed meanwhile scroll nothing. */
    get scrolledObject(): LvObject | undefined {
        return this.active && this.active !== this.pointer ? undefined : this.pointer.drag.object;
    }

    /** Called when an object has taken a value: an encoder that gave it moves the focus again. */
    endEditing({ group }: LvObject): void {
        if (this.active?.kind === 'encoder') group?.edit(false);
    }

    setGroup(device: InputDevice, group: Group | undefined): void {
        const before = device.group;
        device.group = group;
        for (const each of [before, group]) if (each) each.device = this.findDevice(each);
    }

    /** The one that gives the focus when the program does. Newer versions take it for a finger wherever there is one. */
    private findDevice(group: Group): InputDevice | undefined {
        if (this.hasPointer && !this.engine.traits.isVersion8) return this.pointer;
        return [this.keypad, this.encoder, this.pointer].find(device => device.group === group);
    }

    forget(object: LvObject): void {
        for (const device of this.devices) device.forget(object);
    }
}
