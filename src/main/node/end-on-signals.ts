import type { Ends } from './end-application.ts';

/** One press of Ctrl+C may come twice: from the terminal, and from the program that started this one. In milliseconds. */
const SAME_WISH = 500;

/** A busy computer takes as long as a question. */
const HINT = 'Brivon is closing. If it takes long, one of its windows is waiting for an answer. Press Ctrl+C again to end it at once.';

/**
 * Ctrl+C, a closed terminal and the end of a session ask the windows for unsaved work, as every other way to close them.
 * Whoever doesn't want to be asked presses Ctrl+C again.
 */
export function endOnSignals({ quit, end }: Ends): void {
    let askedAt: number | undefined;
    const onSignal = (signal: NodeJS.Signals) => {
        if (askedAt === undefined) {
            askedAt = performance.now();
            const hint = setTimeout(() => console.log(HINT), SAME_WISH);
            void quit().finally(() => {
                clearTimeout(hint);
                askedAt = undefined;
            });
        } else if (signal !== 'SIGHUP' && performance.now() - askedAt > SAME_WISH) {
            // A terminal that closes says so several times, and nobody is there to insist.
            void end().then(() => process.exit());
        }
    };
    for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, onSignal);
}
