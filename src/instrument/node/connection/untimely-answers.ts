import { headerOf, type Send } from './send.ts';

/** After so many answers it's known how soon a question can be answered. */
const ENOUGH_ANSWERS = 5;
/** An answer is early when it comes in less than this part of the shortest time, and so many milliseconds sooner. */
const EARLY = 0.9;
const SMALLEST_DIFFERENCE = 0.25;
/** Most answers come within twice the shortest time and this, in milliseconds: the network may hold back the second of two. */
const TOLERANCE = 50;
/** No question waits longer for what may still come, in milliseconds. */
const LONGEST_PAUSE = 1000;

/**
 * Finds out that one answer too many has come while a question waited: something that the instrument said by itself, or a
 * late answer, though it seemed to have given them all. It was taken for the answer. The real one would go to the next
 * question, and so on for as long as they follow each other without a pause.
 *
 * Such an answer often comes sooner than any before, or comes late and is the first one after a question was given up. So
 * does many a right one: it is given at once, but then the next question makes a pause, in which the real answer would show
 * itself. That costs next to nothing, since answers can't be the quickest so far many times.
 */
export class UntimelyAnswers {
    /** How often each question was answered, by its header, and in how many milliseconds at least. */
    #times = new Map<string, { count: number; shortest: number }>();
    /** When the last question was sent. */
    askedAt = 0;
    /** The last question that was given up, as long as nothing has come that may be its answer. */
    #unanswered: Send | undefined;
    /** A later one has been answered. */
    #isOvertaken = false;
    /** The last question, if its answer was early or late. */
    #suspect: Send | undefined;
    #pauseUntil = 0;

    /** When a question can be sent, by `performance.now()`. It waits for half of its own time at most. */
    getEarliest({ timeout }: Send): number {
        return Math.min(this.#pauseUntil, performance.now() + timeout / 2);
    }

    asked(): void {
        this.askedAt = performance.now();
        this.#suspect = undefined;
    }

    gaveUp(query: Send): void {
        this.#unanswered = query;
        this.#isOvertaken = false;
    }

    answered(query: Send): void {
        const time = performance.now() - this.askedAt;
        const header = headerOf(query);
        const { count, shortest } = this.#times.get(header) ?? { count: 0, shortest: time };
        this.#times.set(header, { count: count + 1, shortest: Math.min(shortest, time) });
        const usual = (count > 0 ? 2 * shortest : 0) + TOLERANCE;
        const isEarly = count >= ENOUGH_ANSWERS && time < Math.min(EARLY * shortest, shortest - SMALLEST_DIFFERENCE);
        const isLate = this.#unanswered && !this.#isOvertaken && time > usual;
        this.#isOvertaken = true;
        if (!isEarly && !isLate) return;
        this.#suspect = query;
        this.#pauseUntil = performance.now() + Math.min(usual, LONGEST_PAUSE);
    }

    /** Something else has come since the last answer. Gives the question that got a wrong one, or whose answer came late, if any. */
    heardMore(): Send | undefined {
        const suspect = this.#suspect;
        const unanswered = this.#isOvertaken ? this.#unanswered : undefined;
        if (suspect) this.#times.delete(headerOf(suspect));
        this.#suspect = this.#unanswered = undefined;
        return suspect ?? unanswered;
    }

    forget(): void {
        this.#times.clear();
        this.#suspect = this.#unanswered = undefined;
        this.#pauseUntil = 0;
    }
}
