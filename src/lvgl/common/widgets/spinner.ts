import { Flag } from '../constants/codes.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvObject } from '../objects/object.ts';
import { Arc } from './arc.ts';

/** A part of a ring that runs round for ever. */
export class Spinner extends Arc {
    constructor(engine: Engine, parent: LvObject | undefined, duration = 1000, length = 200) {
        super(engine, parent, 'spinner');
        this.flags &= ~Flag.clickable;
        this.setBackground({ start: 0, end: 360 });
        this.setRotation(270);
        this.run(duration, length);
    }

    run(duration: number, length: number): void {
        const { clock } = this.engine;
        const round = { duration, repeatCount: Infinity };
        clock.animate(this, 'end', { ...round, from: length, to: 360 + length, apply: end => this.setIndicator({ end }) });
        clock.animate(this, 'start', { ...round, from: 0, to: 360, path: this.engine.paths.spinner, apply: start => this.setIndicator({ start }) });
    }
}
