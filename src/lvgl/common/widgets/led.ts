/*
 * Draws a lamp as a box whose colours and shadow follow one colour and one brightness. The setters
 * only store their value and ask for a redraw; draw() then reads the styled box afresh, recolours
 * it and draws it without the drawing of LvObject.
 */
import { Part } from '../constants/codes.ts';
import { type Surface, mixColors } from '../draw/surface.ts';
import type { Engine } from '../engine/engine.ts';
import { drawBox, readBox, transformed } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';

const DARKEST = 80;
const BRIGHTEST = 255;

export class Led extends LvObject {
    private light = BRIGHTEST;

    constructor(
        engine: Engine,
        parent: LvObject | undefined,
        private shade = 0x2196f3
    ) {
        super(engine, parent, 'led');
    }

    override get defaultWidth() {
        return 26;
    }
    override get defaultHeight() {
        return 26;
    }

    get color() {
        return this.shade;
    }
    set color(color: number) {
        this.shade = color;
        this.invalidate();
    }

    get brightness() {
        return this.light;
    }
    set brightness(brightness: number) {
        // Values outside the range are clamped, so 0 becomes 80: a lamp that is off still shows.
        this.light = Math.max(DARKEST, Math.min(BRIGHTEST, brightness));
        this.invalidate();
    }

    /**
     * The middle is 167.5, so without an argument a lamp at 167 goes on and one at 168 goes off.
     */
    toggle(isOn = this.light <= (DARKEST + BRIGHTEST) / 2): void {
        this.brightness = isOn ? BRIGHTEST : DARKEST;
    }

    /** All colours take the light's own, darker the less it shines; so does the size of the glow. */
    override draw(surface: Surface): void {
        const look = readBox(this, Part.main);
        const dim = (color: number) => {
            // The strongest channel of the styled colour sets how much of the lamp's colour
            // remains: white parts keep it whole, black ones turn black. The brightness of the
            // lamp then darkens the result.
            const brightness = Math.max(...[16, 8, 0].map(shift => (color >> shift) & 255));
            return mixColors(mixColors(this.shade, 0, brightness), 0, this.light);
        };
        look.background.color = dim(look.background.color);
        look.background.gradient?.stops.forEach(stop => (stop.color = dim(stop.color)));
        look.shadow.color = dim(look.shadow.color);
        look.border.color = dim(look.border.color);
        look.outline.color = dim(look.outline.color);
        // Scaled from DARKEST up, so the glow vanishes at 80 and is whole at 255: a width of 10 at
        // 167 gives 87 * 10 / 175, cut to 4.
        look.shadow.width = Math.trunc(((this.light - DARKEST) * look.shadow.width) / (BRIGHTEST - DARKEST));
        look.shadow.spread = Math.trunc(((this.light - DARKEST) * look.shadow.spread) / (BRIGHTEST - DARKEST));
        drawBox(surface, transformed(this, Part.main, this.area), look);
    }
}
