import { BaseDirection, DPI, Flag, Part, State } from '../constants/codes.ts';
import type { Surface } from '../draw/surface.ts';
import type { Engine } from '../engine/engine.ts';
import { drawPart, extraSizeOf } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';

export class Switch extends LvObject {
    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'switch');
        this.flags = (this.flags & ~Flag.scrollable) | Flag.checkable | Flag.scrollOnFocus;
    }

    override get joinsDefaultGroup() {
        return true;
    }

    override get defaultWidth() {
        return Math.trunc((DPI * 4) / 10);
    }
    override get defaultHeight() {
        return Math.trunc((DPI * 4) / 17);
    }

    override get extraSize(): number {
        const pads = (['left', 'right', 'top', 'bottom'] as const).map(side => this.style(`pad_${side}`, Part.knob));
        return Math.max(super.extraSize, extraSizeOf(this, Part.indicator), extraSizeOf(this, Part.knob) + Math.max(0, ...pads));
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        const { area, width, height } = this;
        const pad = (side: 'left' | 'right' | 'top' | 'bottom', part: number) => this.style(`pad_${side}`, part);
        const { main, indicator, knob } = Part;
        drawPart(surface, this, indicator, {
            x1: area.x1 + pad('left', main),
            y1: area.y1 + pad('top', main),
            x2: area.x2 - pad('right', main),
            y2: area.y2 - pad('bottom', main)
        });

        const { hasVerticalSwitches, isVersion8 } = this.engine.traits;
        const isVertical = hasVerticalSwitches && height > width;
        const size = Math.min(width, height);
        const isAtEnd = isVertical ? !this.hasState(State.checked) : this.hasState(State.checked) !== (this.style('base_dir') === BaseDirection.rightToLeft);
        const start = isAtEnd ? Math.max(width, height) - size : 0;
        const place = isVertical
            ? { ...area, y1: area.y1 + start, y2: area.y1 + start + size - 1 }
            : // In version 8 the knob is a pixel wider than high.
              { ...area, x1: area.x1 + start, x2: area.x1 + start + height - (isVersion8 ? 0 : 1) };
        drawPart(surface, this, knob, {
            x1: place.x1 - pad('left', knob),
            y1: place.y1 - pad('top', knob),
            x2: place.x2 + pad('right', knob),
            y2: place.y2 + pad('bottom', knob)
        });
    }
}
