import type { Point } from '../../../base/common/geometry.ts';
import { contains } from './damage.ts';
import { type DisplayInput, DisplayKey, type PointerSample } from './display-input.ts';
import { HOLD, type Scroll } from './scroll.ts';
import type { ShownWidget } from './shown-widget.ts';

/** Whoever moves the pointer by less has only pressed, in pixels. */
const TREMBLE = 6;
/** Of a wheel, as browsers count. */
const NOTCH = 100;
const SPACE = 32;

/** What one press is about, from its begin to its end. */
interface Press {
    start: Point;
    last: Point;
    hasMoved: boolean;
    target: ShownWidget | undefined;
    scroll: Scroll | undefined;
    isScrolling: boolean;
    /** When and how fast it was last moved, in pixels per millisecond. */
    time: number;
    speed: number;
}

interface UsedDisplay {
    /** In the order in which the pointer meets them. */
    under(point: Point): Iterable<ShownWidget>;
    /** In the order of the document. */
    eachWidget(): Iterable<ShownWidget>;
    now(): number;
    onPressOutside(point: Point): void;
}

/** The pointer, the wheel and the keys of a display, and what they do to its widgets. */
export class DisplayUser {
    pressed: ShownWidget | undefined;
    focused: ShownWidget | undefined;
    isFocusVisible = false;
    private press: Press | undefined;
    /** The button is still held after another page has come: that one was never pressed. */
    private isPressOver = false;
    private pointer: Point = { x: -1, y: -1 };
    private turned = 0;
    private isWheelPressed = false;

    constructor(private readonly display: UsedDisplay) {}

    take({ pointerEvents, wheel, keysPressed }: DisplayInput): void {
        // Keys must not reach what a flow has hidden.
        if (this.focused?.isShown === false) this.focus(undefined);
        for (const sample of pointerEvents) this.point(sample);
        if (wheel?.deltaY) this.turnWheel(wheel.deltaY);
        if (wheel?.pressed && !this.isWheelPressed) this.choose();
        if (wheel) this.isWheelPressed = wheel.pressed;
        for (const key of keysPressed) this.type(key);
    }

    /** Another page is shown: what was begun on the last one is over. */
    forget(): void {
        const { press } = this;
        this.isPressOver ||= press !== undefined;
        this.press = undefined;
        this.setPressed(undefined);
        press?.target?.kind.release?.(press.target);
        this.focus(undefined);
    }

    // The pointer

    private point({ x, y, pressed }: PointerSample): void {
        const point = { x, y };
        this.pointer = point;
        if (!pressed) this.isPressOver = false;
        if (!this.press) {
            if (pressed && !this.isPressOver) this.begin(point);
        } else if (pressed) this.drag(this.press, point);
        else this.end(this.press, point);
    }

    private begin(point: Point): void {
        const { target: found, scroll } = this.find(point);
        // Whoever stops a list that glides past wants nothing else.
        const target = scroll?.hold() ? undefined : found;
        const press = { start: point, last: point, hasMoved: false, target, scroll, isScrolling: false, time: this.display.now(), speed: 0 };
        this.press = press;
        this.isFocusVisible = false;
        this.focus(target?.kind.isPart ? target.parent : target);
        this.setPressed(target);
        if (target) target.kind.drag?.(target, toLocal(target, point));
        else if (!found) this.display.onPressOutside(point);
    }

    /** What there is to press and to scroll. Nothing under a widget that stands above the page can be reached through it. */
    private find(point: Point): Pick<Press, 'target' | 'scroll'> {
        let target: ShownWidget | undefined;
        let scroll: Scroll | undefined;
        for (const widget of this.display.under(point)) {
            if (!target && widget.isInteractive) target = widget;
            const own = widget.kind.getScroll?.(widget);
            if (own?.limit) scroll ??= own;
            if (widget.kind.isAbove) break;
        }
        return { target: target?.isEnabled ? target : undefined, scroll };
    }

    private drag(press: Press, point: Point): void {
        const { start, last, target, scroll } = press;
        if (Math.hypot(point.x - start.x, point.y - start.y) > TREMBLE) press.hasMoved = true;
        press.last = point;
        if (target?.kind.drag) return target.kind.drag(target, toLocal(target, point));
        if (!scroll) return;
        if (!press.hasMoved) return;
        // What is drawn along stays under the pointer.
        const from = press.isScrolling ? last : start;
        const way = scroll.isHorizontal ? from.x - point.x : from.y - point.y;
        press.isScrolling = true;
        this.setPressed(undefined);
        scroll.drag(way);
        const now = this.display.now();
        if (now > press.time) Object.assign(press, { speed: way / (now - press.time), time: now });
    }

    private end({ target, scroll, isScrolling, hasMoved, speed, time }: Press, point: Point): void {
        this.press = undefined;
        this.setPressed(undefined);
        if (isScrolling) {
            if (this.display.now() - time < HOLD) scroll!.throw(speed);
            return;
        }
        if (!target) return;
        target.kind.release?.(target);
        if (!target.isShown) return;
        if (target.kind.drag ? !hasMoved : contains(target.rect, point)) click(target, toLocal(target, point));
    }

    private setPressed(widget: ShownWidget | undefined): void {
        if (this.pressed === widget) return;
        this.pressed?.invalidate();
        widget?.invalidate();
        this.pressed = widget;
    }

    // The wheel and the keys

    private turnWheel(deltaY: number): void {
        for (const widget of this.display.under(this.pointer)) {
            const scroll = widget.kind.getScroll?.(widget);
            if (scroll?.limit) return scroll.push(deltaY);
            if (widget.kind.turn && widget.isEnabled) return this.turn(widget, deltaY);
            if (widget.kind.isAbove) return;
        }
        if (this.focused) this.turn(this.focused, deltaY);
    }

    /** A wheel may report less than a notch at a time. */
    private turn(widget: ShownWidget, deltaY: number): void {
        this.turned += deltaY / NOTCH;
        const notches = Math.trunc(this.turned);
        this.turned -= notches;
        for (let left = Math.abs(notches); left > 0; left--) widget.kind.turn?.(widget, -Math.sign(notches));
    }

    private type(key: number): void {
        const { focused } = this;
        if (focused?.isEnabled && focused.kind.press?.(focused, key)) return;
        if (key === DisplayKey.enter || key === SPACE) this.choose();
        else if (key === DisplayKey.next) this.moveFocus(1);
        else if (key === DisplayKey.previous) this.moveFocus(-1);
        else if (key === DisplayKey.escape) this.focus(undefined);
        else if (key === DisplayKey.up || key === DisplayKey.right) this.step(1);
        else if (key === DisplayKey.down || key === DisplayKey.left) this.step(-1);
    }

    /** Arrows change the value of what has one, and lead on from everything else. */
    private step(step: number): void {
        const { focused } = this;
        if (focused?.kind.turn) focused.kind.turn(focused, step);
        else this.moveFocus(-step);
    }

    private choose(): void {
        if (this.focused?.isEnabled) click(this.focused, undefined);
    }

    private moveFocus(step: number): void {
        const widgets = [...this.display.eachWidget()].filter(widget => widget.isInteractive && widget.isEnabled && !widget.kind.isPart);
        if (widgets.length === 0) return;
        const at = this.focused ? widgets.indexOf(this.focused) : -1;
        const next = at < 0 ? (step > 0 ? 0 : widgets.length - 1) : (at + step + widgets.length) % widgets.length;
        this.isFocusVisible = true;
        this.focus(widgets[next]);
        reveal(widgets[next]!);
    }

    private focus(widget: ShownWidget | undefined): void {
        const { focused } = this;
        focused?.invalidate();
        widget?.invalidate();
        if (focused === widget) return;
        this.focused = widget;
        focused?.kind.blur?.(focused);
    }
}

/** Scrolls what is around a widget until it can be seen. */
function reveal({ rect, parent }: ShownWidget): void {
    for (let around = parent; around; around = around.parent) {
        const scroll = around.kind.getScroll?.(around);
        if (!scroll?.limit) continue;
        const [side, length] = scroll.isHorizontal ? (['left', 'width'] as const) : (['top', 'height'] as const);
        const before = rect[side] - around.rect[side];
        const behind = before + rect[length] - around.rect[length];
        if (before < 0) scroll.drag(before);
        else if (behind > 0) scroll.drag(Math.min(behind, before));
    }
}

const toLocal = ({ rect }: ShownWidget, { x, y }: Point): Point => ({ x: x - rect.left, y: y - rect.top });

function click(widget: ShownWidget, point: Point | undefined): void {
    const { click, drag } = widget.kind;
    if (click) click(widget, point);
    else if (!drag) widget.sendEvent();
}
