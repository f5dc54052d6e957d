import { Flag, State } from '../constants/codes.ts';
import type { LvObject } from '../objects/object.ts';
import type { InputDevice } from './input-device.ts';

/** Objects among which keys and encoders move the focus. */
export class Group {
    readonly objects: LvObject[] = [];
    focused: LvObject | undefined;
    /** Turning an encoder changes the focused object in place of moving on. */
    isEditing = false;
    /** Nothing moves the focus. */
    isFrozen = false;
    /** After the last object comes the first. */
    wraps = true;
    /** The device that belongs to the group, if there is one. */
    device: InputDevice | undefined;

    /** The first object has the focus at once. */
    add(object: LvObject): void {
        object.group?.remove(object);
        object.group = this;
        this.objects.push(object);
        if (this.objects.length === 1) this.refocus();
    }

    remove(object: LvObject): void {
        const index = this.objects.indexOf(object);
        if (index < 0) return;
        if (this.focused === object) {
            this.isFrozen = false;
            if (this.objects.length === 1) object.send('DEFOCUSED', this.device);
            else this.refocus();
            if (this.focused === object) this.focused = undefined;
        }
        this.objects.splice(this.objects.indexOf(object), 1);
        object.group = undefined;
    }

    clear(): void {
        this.focused?.send('DEFOCUSED', this.device);
        this.focused = undefined;
        for (const object of this.objects.splice(0)) object.group = undefined;
    }

    /** Finds another object where the focused one is lost, even beyond the end. */
    private refocus(): void {
        const { wraps } = this;
        this.wraps = true;
        this.step(-1);
        this.wraps = wraps;
    }

    focus(object: LvObject): void {
        if (this.isFrozen) return;
        this.edit(false);
        if (object !== this.focused) this.focused?.send('DEFOCUSED', this.device);
        if (!this.objects.includes(object)) return;
        this.focused = object;
        object.send('FOCUSED', this.device);
    }

    /** Gives the focus to the next object that can have it, or with -1 to the one before. */
    step(direction: 1 | -1): void {
        if (this.isFrozen) return;
        const { objects, focused } = this;
        const start = focused ? objects.indexOf(focused) : direction > 0 ? -1 : objects.length;
        for (let i = 1; i <= objects.length; i++) {
            const place = start + direction * i;
            if (!this.wraps && !objects[place]) return;
            const object = objects[(place + objects.length * 2) % objects.length]!;
            if (object === focused) return;
            if (object.hasState(State.disabled) || isHidden(object)) continue;
            focused?.send('DEFOCUSED', this.device);
            this.focused = object;
            object.send('FOCUSED', this.device);
            return;
        }
    }

    /** The focused object hears of it by getting the focus once more. */
    edit(isEditing: boolean): void {
        if (this.isEditing === isEditing) return;
        this.isEditing = isEditing;
        this.focused?.send('FOCUSED', this.device);
    }

    /** Passes a key on to the focused object. */
    sendKey(code: number): void {
        const { focused } = this;
        if (focused && !focused.hasState(State.disabled)) focused.send('KEY', code);
    }
}

function isHidden(object: LvObject): boolean {
    for (let each: LvObject | undefined = object; each; each = each.parent) if (each.has(Flag.hidden)) return true;
    return false;
}
