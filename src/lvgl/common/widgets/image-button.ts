/*
 * Draws a button from up to three pictures per state: one at each end and a middle one repeated
 * between them. setSource stores a set under the number of its look, and current picks the set for
 * the present states. Height, content width and drawing all go by that one choice, so they agree
 * on which pictures count.
 */
import { CONTENT, DPI, State } from '../constants/codes.ts';
import { drawImage, type ImageSource } from '../draw/image.ts';
import type { Surface } from '../draw/surface.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvEvent } from '../engine/events.ts';
import { LvObject } from '../objects/object.ts';
import { imageLookOf } from './image.ts';

interface Sources {
    left: ImageSource | undefined;
    middle: ImageSource | undefined;
    right: ImageSource | undefined;
}

/** Which set of pictures a state shows, in the order of LVGL's numbers. */
const Look = { released: 0, pressed: 1, disabled: 2, checkedReleased: 3, checkedPressed: 4, checkedDisabled: 5 } as const;

/** A button of three pictures; the middle one repeats itself. */
export class ImageButton extends LvObject {
    private readonly sources: (Sources | undefined)[] = [];

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'imagebutton');
    }

    override get defaultWidth() {
        return this.engine.traits.isVersion8 ? DPI : CONTENT;
    }
    override get defaultHeight() {
        return this.engine.traits.isVersion8 ? DPI : CONTENT;
    }

    setSource(look: number, sources: Sources): void {
        this.sources[look] = sources;
        const sides = (sources.left?.width ?? 0) + (sources.right?.width ?? 0);
        // Without a middle picture nothing can fill a gap, so the button becomes exactly as wide
        // as its ends: 10 and 12 make 22.
        if (!sources.middle && sides > 0) this.setStyle('width', sides);
        this.takeHeight();
        this.changed();
    }

    /** The button is as high as the picture that it shows. */
    private takeHeight(): void {
        const { left, middle, right } = this.current ?? {};
        const shown = middle ?? left ?? right;
        if (shown) this.setStyle('height', shown.height);
    }

    override handle(event: LvEvent): void {
        // The base class goes first, so that the height is taken from the states as it leaves
        // them.
        super.handle(event);
        if (event.name === 'PRESSED' || event.name === 'RELEASED' || event.name === 'PRESS_LOST') this.takeHeight();
    }

    /** A middle picture alone repeats itself only where the button is given more room. */
    override get selfWidth(): number {
        const { left, middle, right } = this.current ?? {};
        return middle && !left && !right ? middle.width : 0;
    }

    private get current(): Sources | undefined {
        const isChecked = this.hasState(State.checked);
        const isPressed = this.hasState(State.pressed);
        // Disabled outranks pressed, and each of the three has its checked counterpart.
        const look = this.hasState(State.disabled)
            ? isChecked
                ? Look.checkedDisabled
                : Look.disabled
            : isChecked
              ? isPressed
                  ? Look.checkedPressed
                  : Look.checkedReleased
              : isPressed
                ? Look.pressed
                : Look.released;
        // A missing set falls back to the unpressed one of the same checked state and then to the
        // released one. A checked and pressed button with only looks 0 and 3 shows 3.
        return this.sources[look] ?? this.sources[isChecked ? Look.checkedReleased : Look.released] ?? this.sources[Look.released];
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        const sources = this.current;
        if (!sources) return;
        const { left, middle, right } = sources;
        const { x1, x2, y1 } = this.area;
        const look = imageLookOf(this);
        if (left) drawImage(surface, x1, y1, left.surface, look);
        // x2 is still part of the area, hence the 1 that is added.
        if (right) drawImage(surface, x2 - right.width + 1, y1, right.surface, look);
        if (!middle) return;
        const from = x1 + (left?.width ?? 0);
        const to = x2 - (right?.width ?? 0);
        // The clip cuts the last repetition before the right picture. In an area from 0 to 99 with
        // ends of 10, a middle picture of 30 starts at 10, 40 and 70 and is cut after 89.
        surface.within({ x1: from, x2: to, y1, y2: this.area.y2 }, () => {
            // A picture that is lower than the button, as that of another state can be, repeats itself downwards too; not in version 8.
            const bottom = this.engine.traits.isVersion8 ? y1 : this.area.y2;
            for (let y = y1; y <= bottom; y += middle.height) for (let x = from; x <= to; x += middle.width) drawImage(surface, x, y, middle.surface, look);
        });
    }
}
