/** In milliseconds. */
const FIRST_WAIT = 400;
const WAIT = 60;

/** A small button of a widget that goes on for as long as it is held. */
export class HeldButton {
    /** 1: the value grows, -1: it shrinks, 0: nothing is held. */
    step = 0;
    private wait = 0;

    constructor(private readonly act: (step: number) => void) {}

    press(step: number): void {
        this.step = step;
        this.wait = FIRST_WAIT;
        this.act(step);
    }

    release(): void {
        this.step = 0;
    }

    move(elapsed: number): void {
        if (!this.step) return;
        for (this.wait -= elapsed; this.wait <= 0; this.wait += WAIT) this.act(this.step);
    }
}
