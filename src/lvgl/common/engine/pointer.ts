import { Direction, Flag, State } from '../constants/codes.ts';
import { contains } from '../draw/area.ts';
import type { Point } from '../draw/line.ts';
import type { LvObject } from '../objects/object.ts';
import { scrollRoom } from '../objects/scrolling.ts';
import { drag, runOn } from '../objects/scroll-to.ts';
import type { Engine } from './engine.ts';

/** A finger that moves less still presses, it doesn't scroll. */
const SCROLL_LIMIT = 10;
const LONG_PRESS = 400;
const REPEAT = 100;
/** A content that a finger has thrown goes as far as it would in this time at the same speed. */
const RUN_ON_TIME = 300;

/** The finger or mouse: turns places and presses into events, scrolls and focus. */
export class Pointer {
    private at: Point = { x: 0, y: 0 };
    private start: Point = { x: 0, y: 0 };
    private pressed: LvObject | undefined;
    private isDown = false;
    private nextLongPress = 0;
    private isLongPress = false;
    /** In pixels per millisecond. */
    private speed: Point = { x: 0, y: 0 };
    private measured: Point = { x: 0, y: 0 };

    constructor(private readonly engine: Engine) {}

    get position(): Point {
        return this.at;
    }

    /** Called with the present state, as often as one likes. */
    update(x: number, y: number, isDown: boolean): void {
        const before = this.at;
        this.at = { x, y };
        if (isDown && !this.isDown) this.press();
        else if (isDown) this.move(x - before.x, y - before.y);
        else if (this.isDown) this.release();
        this.isDown = isDown;
    }

    private press(): void {
        const { engine, at } = this;
        engine.updateLayout();
        this.start = this.measured = at;
        this.speed = { x: 0, y: 0 };
        this.pressed = findAt(engine.topLayer, at) ?? findAt(engine.screen, at);
        this.nextLongPress = engine.clock.now + LONG_PRESS;
        this.isLongPress = false;
        if (!this.pressed) return;
        if (this.pressed.has(Flag.clickFocusable)) engine.focus.byPointer(this.pressed);
        this.pressed.setState(State.pressed, true);
        this.pressed.send('PRESSED', at);
    }

    private move(x: number, y: number): void {
        const { engine, pressed } = this;
        if (engine.scrolledObject) return this.scroll(engine.scrolledObject, x, y);
        if (!pressed || pressed.isDeleted) return;
        const dx = this.at.x - this.start.x;
        const dy = this.at.y - this.start.y;
        const scrolled = Math.max(Math.abs(dx), Math.abs(dy)) >= SCROLL_LIMIT ? findScrollable(pressed, dx, dy) : undefined;
        if (scrolled) {
            engine.scrolledObject = scrolled;
            pressed.setState(State.pressed, false);
            pressed.send('PRESS_LOST');
            scrolled.setState(State.scrolled, true);
            scrolled.send('SCROLL_BEGIN');
            return this.scroll(scrolled, x, y);
        }
        pressed.send('PRESSING', this.at);
        if (engine.clock.now < this.nextLongPress) return;
        pressed.send(this.isLongPress ? 'LONG_PRESSED_REPEAT' : 'LONG_PRESSED');
        this.isLongPress = true;
        this.nextLongPress = engine.clock.now + REPEAT;
    }

    private scroll(object: LvObject, x: number, y: number): void {
        drag(object, object.scrollDirection & Direction.horizontal ? -x : 0, object.scrollDirection & Direction.vertical ? -y : 0);
    }

    /** Time goes on: a finger that lies still presses all the same. */
    advance(time: number): void {
        if (!this.isDown || time <= 0) return;
        this.move(0, 0);
        const average = (speed: number, from: number, to: number) => (speed + (to - from) / time) / 2;
        this.speed = { x: average(this.speed.x, this.measured.x, this.at.x), y: average(this.speed.y, this.measured.y, this.at.y) };
        this.measured = this.at;
    }

    private release(): void {
        const { engine, pressed } = this;
        const scrolled = engine.scrolledObject;
        this.pressed = undefined;
        if (scrolled) {
            engine.scrolledObject = undefined;
            scrolled.setState(State.scrolled, false);
            const distance = (speed: number, direction: number) =>
                scrolled.scrollDirection & direction && scrolled.has(Flag.scrollMomentum) ? -speed * RUN_ON_TIME : 0;
            if (!runOn(scrolled, { x: distance(this.speed.x, Direction.horizontal), y: distance(this.speed.y, Direction.vertical) }))
                scrolled.send('SCROLL_END');
            return;
        }
        if (!pressed || pressed.isDeleted) return;
        pressed.setState(State.pressed, false);
        pressed.send('RELEASED', this.at);
        if (pressed.isDeleted) return;
        if (!this.isLongPress) pressed.send('SHORT_CLICKED', this.at);
        pressed.send('CLICKED', this.at);
    }
}

/** The topmost object at a place that can be clicked. */
function findAt(object: LvObject, at: Point): LvObject | undefined {
    if (object.has(Flag.hidden)) return undefined;
    const isInside = contains(object.area, at.x, at.y);
    if (!isInside && !object.has(Flag.overflowVisible)) return undefined;
    for (const child of [...object.children].reverse()) {
        const found = findAt(child, at);
        if (found) return found;
    }
    return isInside && object.has(Flag.clickable) && !object.hasState(State.disabled) ? object : undefined;
}

/** The nearest object around that has more content in the direction of the movement. */
function findScrollable(object: LvObject, x: number, y: number): LvObject | undefined {
    const isHorizontal = Math.abs(x) > Math.abs(y);
    for (let each: LvObject | undefined = object; each; each = each.parent) {
        if (each.has(Flag.scrollable)) {
            const room = scrollRoom(each);
            const rest = isHorizontal ? (x > 0 ? room.left : room.right) : y > 0 ? room.top : room.bottom;
            if (rest > 0 && each.scrollDirection & (isHorizontal ? Direction.horizontal : Direction.vertical)) return each;
        }
        if (!each.has(isHorizontal ? Flag.scrollChainHor : Flag.scrollChainVer)) return undefined;
    }
    return undefined;
}
