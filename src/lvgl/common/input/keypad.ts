import { State } from '../constants/codes.ts';
import { Key } from '../constants/keys.ts';
import type { LvObject } from '../objects/object.ts';
import { InputDevice } from './input-device.ts';

interface KeyState {
    key: number;
    isDown: boolean;
}

/** Keys: they go to the focused object of their group; "next" and "previous" move the focus. */
export class Keypad extends InputDevice<KeyState> {
    readonly kind = 'keypad';
    private state: KeyState = { key: 0, isDown: false };
    private held: number | undefined;

    set(key: number, isDown: boolean): void {
        this.put(() => ({ key, isDown }), () => false);
    }

    get isHeld() {
        return this.state.isDown;
    }

    /** Stays down until it is let go, or another key is pressed. */
    pressKey(key: number): void {
        this.releaseKey();
        this.set(key, true);
        this.held = key;
    }

    releaseKey(): void {
        if (this.held !== undefined) this.set(this.held, false);
        this.held = undefined;
    }

    protected override process(next = this.state): void {
        const { isDown: wasDown, key: before } = this.state;
        this.state = next;
        const object = this.group?.focused;
        if (this.stillWaits(next.isDown) || !object) return;
        const isEnabled = !object.hasState(State.disabled);
        if (next.isDown && !wasDown) this.press(object, next.key, isEnabled);
        else if (next.isDown && isEnabled) this.hold(object, next.key);
        else if (wasDown && isEnabled) this.release(object, before);
    }

    private press(object: LvObject, key: number, isEnabled: boolean): void {
        const group = this.group!;
        this.beginPress();
        if (this.moveFocus(key) || !isEnabled) return;
        group.sendKey(key);
        if (!this.canGoOn || object.isDeleted) return;
        if (key === Key.enter) this.tell(object, 'PRESSED');
        if (key === Key.escape) this.tell(object, 'CANCEL');
    }

    private moveFocus(key: number): boolean {
        if (key !== Key.next && key !== Key.previous) return false;
        this.group!.edit(false);
        this.group!.step(key === Key.next ? 1 : -1);
        return true;
    }

    private hold(object: LvObject, key: number): void {
        const isEnter = key === Key.enter;
        if (isEnter && !this.tell(object, 'PRESSING')) return;
        if (this.becomesLongPress()) {
            if (isEnter) this.tell(object, 'LONG_PRESSED');
            else this.repeatSoon();
        } else if (this.repeatsLongPress()) {
            if (isEnter) this.tell(object, 'LONG_PRESSED_REPEAT');
            else if (!this.moveFocus(key)) this.group!.sendKey(key);
        }
    }

    private release(object: LvObject, key: number): void {
        if (key === Key.enter) this.finishClick(object);
        this.endPress();
    }
}
