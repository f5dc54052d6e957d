import { Flag, State } from '../constants/codes.ts';
import { Key } from '../constants/keys.ts';
import type { LvObject } from '../objects/object.ts';
import { InputDevice } from './input-device.ts';

interface EncoderState {
    steps: number;
    isDown: boolean;
}

/**
 * A knob to turn and to press. Turning moves the focus; what has a value of its own or can be scrolled is pressed once
 * to be edited by turning.
 */
export class Encoder extends InputDevice<EncoderState> {
    readonly kind = 'encoder';
    private isDown = false;

    set(steps: number, isDown: boolean): void {
        const isSame = (before: EncoderState) => before.isDown === isDown;
        this.put(before => ({ steps: steps + (before && isSame(before) ? before.steps : 0), isDown }), isSame);
    }

    get isHeld() {
        return this.isDown;
    }

    protected override process({ steps, isDown }: EncoderState = { steps: 0, isDown: this.isDown }): void {
        const wasDown = this.isDown;
        this.isDown = isDown;
        const object = this.group?.focused;
        if (this.stillWaits(isDown) || !object) return;
        if (isDown && !wasDown) this.press(object);
        else if (isDown) this.hold(object);
        else if (wasDown) this.release(object);
        if (!isDown && this.canGoOn) this.turn(steps);
    }

    private canBeEdited(object: LvObject): boolean {
        return object.isEditable || object.has(Flag.scrollable);
    }

    private press(object: LvObject): void {
        this.beginPress();
        if ((this.group!.isEditing || !this.canBeEdited(object)) && !object.hasState(State.disabled)) this.tell(object, 'PRESSED');
    }

    /** A long press begins and ends editing. */
    private hold(object: LvObject): void {
        const group = this.group!;
        const isEnabled = !object.hasState(State.disabled);
        if (this.becomesLongPress()) {
            if (!this.canBeEdited(object)) {
                if (isEnabled) this.tell(object, 'LONG_PRESSED');
            } else if (group.objects.length > 1) {
                group.edit(!group.isEditing);
                object.setState(State.pressed, false);
            }
        } else if (this.repeatsLongPress() && isEnabled) this.tell(object, 'LONG_PRESSED_REPEAT');
    }

    private release(object: LvObject): void {
        const group = this.group!;
        const isEnabled = !object.hasState(State.disabled);
        if (!this.canBeEdited(object)) {
            if (isEnabled) this.finishClick(object);
        } else if (!group.isEditing) {
            if (!this.isLongPress) group.edit(true);
        } else if (this.isLongPress && group.objects.length > 1) object.setState(State.pressed, false);
        else {
            // What is edited takes a long press for a short one.
            this.endPress();
            if (!isEnabled || this.finishClick(object)) group.sendKey(Key.enter);
        }
        this.endPress();
    }

    private turn(steps: number): void {
        const group = this.group!;
        for (let i = 0; i < Math.abs(steps) && this.canGoOn; i++) {
            if (group.isEditing) group.sendKey(steps > 0 ? Key.right : Key.left);
            else group.step(steps > 0 ? 1 : -1);
        }
    }
}
