/** While something moves, the browser shows the picture that it has; this long after that, in milliseconds, it draws a sharp one. */
const SETTLE_TIME = 150;
/** How long a press may take to become a gesture, in milliseconds. */
const PREPARED_TIME = 1000;

/** Moves an element by an animation that stands still: the browser then skips all that it does for a changed style. */
export class Mover {
    #animation: Animation | undefined;
    #last = '';
    #frame: number | undefined;
    #timer: ReturnType<typeof setTimeout> | undefined;

    constructor(private readonly element: HTMLElement) {}

    /** To where it stays. */
    place(transform: string): void {
        this.#last = transform;
        this.settle();
    }

    /** It may move soon. What the browser does once for a moving picture is then done before the first move. */
    prepare(): void {
        this.#show();
        this.#settleAfter(PREPARED_TIME);
    }

    move(transform: string): void {
        if (transform === this.#last) return;
        this.#last = transform;
        // The pointer can move several times for each picture.
        this.#frame ??= requestAnimationFrame(() => this.#show());
        this.#settleAfter(SETTLE_TIME);
    }

    #settleAfter(time: number): void {
        clearTimeout(this.#timer);
        this.#timer = setTimeout(() => this.settle(), time);
    }

    #show(): void {
        this.#frame = undefined;
        const frames = [{ transform: this.#last }, { transform: this.#last }];
        if (this.#animation) (this.#animation.effect as KeyframeEffect).setKeyframes(frames);
        else this.#animation = this.element.animate(frames, { duration: 1e9, fill: 'both' });
    }

    settle(): void {
        clearTimeout(this.#timer);
        if (this.#frame !== undefined) cancelAnimationFrame(this.#frame);
        this.#frame = undefined;
        this.element.style.transform = this.#last;
        this.#animation?.cancel();
        this.#animation = undefined;
    }
}
