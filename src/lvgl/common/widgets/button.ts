/*
 * Makes a plain object into a button that sizes itself to its content and joins the default group.
 */
import { CONTENT, Flag } from '../constants/codes.ts';
import type { Engine } from '../engine/engine.ts';
import { LvObject } from '../objects/object.ts';

export class Button extends LvObject {
    constructor(engine: Engine, parent: LvObject | undefined, kind = 'button') {
        super(engine, parent, kind);
        // A button must not scroll its own content, yet scrolls into view when focused.
        this.flags = (this.flags & ~Flag.scrollable) | Flag.scrollOnFocus;
    }

    override get joinsDefaultGroup() {
        return true;
    }

    override get defaultWidth() {
        return CONTENT;
    }
    override get defaultHeight() {
        return CONTENT;
    }
}
