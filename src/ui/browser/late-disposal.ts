import { Reaction, transaction } from 'mobx';

/*
 * A view that goes lets go of all that it has observed, and for thousands that takes longer than to take them out of the page. So of very
 * many that go at once, most let go in the moments after that. None of them hears of anything any more.
 */

/** So many in one turn do it at once. */
const AT_ONCE = 200;
/** For so long the others hold the page at a time, in milliseconds. */
const SLICE = 10;

const { dispose } = Reaction.prototype;
const waiting: Reaction[] = [];
let countOfTurn = 0;

Reaction.prototype.dispose = function (this: Reaction): void {
    if (this.isDisposed) return;
    if (countOfTurn === 0) setTimeout(() => (countOfTurn = 0));
    if (++countOfTurn <= AT_ONCE) return dispose.call(this);
    this.isDisposed = true;
    if (waiting.push(this) === 1) setTimeout(disposeSome);
};

function disposeSome(): void {
    const end = performance.now() + SLICE;
    try {
        transaction(() => {
            while (waiting.length > 0 && performance.now() < end) {
                const reaction = waiting.pop()!;
                reaction.isDisposed = false;
                dispose.call(reaction);
            }
        });
    } finally {
        if (waiting.length > 0) setTimeout(disposeSome);
    }
}
