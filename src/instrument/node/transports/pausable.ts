/** Whoever reads in a loop waits in it for the end of a pause. */
export abstract class Pausable {
    /** Settles when the pause ends; undefined when there is none. */
    protected paused: Promise<void> | undefined;
    #resume = () => {};

    pause(): void {
        this.paused ??= new Promise(resolve => (this.#resume = resolve));
    }

    resume(): void {
        this.paused = undefined;
        this.#resume();
    }
}
