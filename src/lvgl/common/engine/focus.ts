import { Flag, State } from '../constants/codes.ts';
import { Key } from '../constants/keys.ts';
import type { LvObject } from '../objects/object.ts';
import { scrollToView } from '../objects/scroll-to.ts';

/** Objects among which keys move the focus. */
export class Group {
    readonly objects: LvObject[] = [];
    focused: LvObject | undefined;
    /** Keys go into the object in place of moving on. */
    isEditing = false;
    /** Nothing moves the focus. */
    isFrozen = false;
    /** After the last object comes the first. */
    wraps = true;

    add(object: LvObject): void {
        this.remove(object);
        this.objects.push(object);
        this.focused ??= object;
    }

    remove(object: LvObject): void {
        const index = this.objects.indexOf(object);
        if (index < 0) return;
        this.objects.splice(index, 1);
        if (this.focused === object) this.focused = this.objects[Math.min(index, this.objects.length - 1)];
    }
}

/** Which object hears the keys and the wheel. */
export class Focus {
    private current: LvObject | undefined;
    keyboardGroup: Group | undefined;
    encoderGroup: Group | undefined;
    private isWheelDown = false;

    byPointer(object: LvObject): void {
        this.give(object, State.focused);
        for (const group of [this.keyboardGroup, this.encoderGroup]) if (group?.objects.includes(object)) group.focused = object;
    }

    private give(object: LvObject | undefined, states: number): void {
        if (this.current === object) return;
        const before = this.current;
        this.current = object;
        if (before && !before.isDeleted) {
            before.setState(State.focused | State.focusKey | State.edited, false);
            before.send('DEFOCUSED');
        }
        if (!object) return;
        object.setState(states, true);
        if (object.has(Flag.scrollOnFocus)) scrollToView(object, true);
        object.send('FOCUSED');
    }

    forget(object: LvObject): void {
        if (this.current === object) this.current = undefined;
        for (const group of [this.keyboardGroup, this.encoderGroup]) group?.remove(object);
    }

    /** Gives the focus to an object of a group. */
    focus(object: LvObject): void {
        const group = [this.keyboardGroup, this.encoderGroup].find(each => each?.objects.includes(object));
        if (group?.isFrozen) return;
        if (group) group.focused = object;
        this.give(object, State.focused | State.focusKey);
    }

    /** Moves the focus on, or back. */
    step(group: Group, steps: number): void {
        if (group.isFrozen) return;
        const able = group.objects.filter(object => !object.has(Flag.hidden) && !object.hasState(State.disabled));
        if (able.length === 0) return;
        const at = group.focused ? able.indexOf(group.focused) : -1;
        if (!group.wraps && at >= 0 && !able[at + steps]) return;
        group.focused = able[(at + steps + able.length) % able.length]!;
        this.give(group.focused, State.focused | State.focusKey);
    }

    /** A key goes to the focused object; "next" and "previous" move the focus. */
    key(code: number): void {
        const { keyboardGroup: group } = this;
        if (group && (code === Key.next || code === Key.previous)) return this.step(group, code === Key.next ? 1 : -1);
        this.press(group?.focused ?? this.current, code);
    }

    private press(object: LvObject | undefined, code: number): void {
        if (!object || object.isDeleted || object.hasState(State.disabled)) return;
        if (code === Key.enter) {
            object.send('PRESSED');
            object.send('RELEASED');
            object.send('CLICKED');
        }
        object.send('KEY', code);
    }

    /** Turning moves the focus, or the value of what is edited; pressing begins and ends editing. */
    wheel(steps: number, isDown: boolean): void {
        const { encoderGroup: group } = this;
        if (!group) return;
        const { focused } = group;
        if (steps !== 0 && group.isEditing) for (let i = 0; i < Math.abs(steps); i++) this.press(focused, steps > 0 ? Key.right : Key.left);
        else if (steps !== 0) this.step(group, Math.sign(steps));
        if (isDown && !this.isWheelDown && focused) {
            if (focused.isEditable) this.edit(group, !group.isEditing);
            else this.press(focused, Key.enter);
        }
        this.isWheelDown = isDown;
    }

    /** From now on turning changes the focused object, or moves the focus. */
    edit(group: Group, isEditing: boolean): void {
        group.isEditing = isEditing;
        group.focused?.setState(State.edited, isEditing);
    }
}
