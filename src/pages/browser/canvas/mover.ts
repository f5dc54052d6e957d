/** While something moves, the browser shows the picture that it has; this long after that, in milliseconds, it draws a sharp one. */
const SETTLE_TIME = 150;

/** Moves an element by an animation that stands still: the browser then skips all that it does for a changed style. */
export class Mover {
    #animation: Animation | undefined;
    #last = '';
    #timer: ReturnType<typeof setTimeout> | undefined;

    constructor(private readonly element: HTMLElement) {}

    /** To where it stays. */
    place(transform: string): void {
        this.#last = transform;
        this.settle();
    }

    move(transform: string): void {
        if (transform === this.#last) return;
        this.#last = transform;
        const frames = [{ transform }, { transform }];
        if (this.#animation) (this.#animation.effect as KeyframeEffect).setKeyframes(frames);
        else this.#animation = this.element.animate(frames, { duration: 1e9, fill: 'both' });
        clearTimeout(this.#timer);
        this.#timer = setTimeout(() => this.settle(), SETTLE_TIME);
    }

    settle(): void {
        clearTimeout(this.#timer);
        this.element.style.transform = this.#last;
        this.#animation?.cancel();
        this.#animation = undefined;
    }
}
