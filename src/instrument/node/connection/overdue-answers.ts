import { headerOf, type Send } from './send.ts';

/** What hasn't been answered after this time never will be, in milliseconds. */
const LATEST_ANSWER = 300_000;

/** An answer may come so much later than usual, and then so many milliseconds. */
const LATE = 2;
const TOLERANCE = 20;

/** It may come so much sooner than ever before: while another one is overdue, and otherwise when the question was asked often. */
const EARLY = 0.9;
const FAR_TOO_EARLY = 0.5;
const OFTEN = 20;
/** Nobody is that exact, in milliseconds. */
const SMALLEST_DIFFERENCE = 1;

/** A second answer over the network may wait until the first one is known to have arrived, in milliseconds. */
const DELIVERY_TIME = 50;

/** No answer is held back for longer, in milliseconds. */
const LONGEST_DOUBT = 1000;

/** After a doubt without a reason, late answers are believed for so many milliseconds, and twice as long after each further one. */
const SHORTEST_TRUST = 100;

interface Question {
    command: string;
    until: number;
    /** The instrument has answered something since that was asked later. */
    isOvertaken: boolean;
}

/** How long answers take, in milliseconds. */
interface Times {
    count: number;
    shortest: number;
    usual: number;
}

/**
 * Tells answers from others that come late or unasked, where their order doesn't.
 *
 * Some questions were given up and have no answer yet. Most never get one, because they were mistyped. But some instruments
 * tell out of turn who they are, which then proves nothing, and their late answers come when others are waited for. Only
 * time tells them apart: an answer that comes sooner than it ever did, or much later than usual, is only believed when no
 * other follows. The same holds for one that is far too early at any time: an instrument that says something by itself
 * while a question waits seems to have answered it, and the real answer would go to the next question, and so on.
 */
export class OverdueAnswers {
    #questions: Question[] = [];
    /** Of each question, by its header. */
    #times = new Map<string, Times>();
    #timesOfAll: Times | undefined;
    /** Doubts without a reason, since the last one that had one. */
    #wrongDoubts = 0;
    #trustedUntil = 0;

    expect(command: string): void {
        this.#questions.push({ command, until: performance.now() + LATEST_ANSWER, isOvertaken: false });
    }

    /** Another question is sent, since nothing old seems to come any more: the instrument has told so after this time. */
    overtake(time: number): void {
        if (this.#questions.length === 0) return;
        this.#timesOfAll ??= include(undefined, time);
        this.#questions = this.#questions.filter(({ until }) => performance.now() < until);
        for (const question of this.#questions) question.isOvertaken = true;
    }

    /**
     * One answer more has come than was waited for. Gives the question that it may belong to, if that was thought to have
     * none: older ones were rather mistyped.
     */
    hearSurplus(): string | undefined {
        this.#wrongDoubts = this.#trustedUntil = 0;
        const question = this.#questions.pop();
        return question?.isOvertaken ? question.command : undefined;
    }

    /** For so many milliseconds another answer may follow the one that came after `time`. */
    getDoubt(query: Send, time: number): number {
        const isOverdue = this.#questions.length > 0;
        const times = this.#times.get(headerOf(query));
        if (!isOverdue && (!times || times.count < OFTEN)) return 0;
        const { shortest, usual } = times ?? this.#timesOfAll ?? { shortest: 0, usual: 0 };
        const isLate = isOverdue && time > usual * LATE + TOLERANCE && performance.now() >= this.#trustedUntil;
        if (!isLate && time >= shortest * (isOverdue ? EARLY : FAR_TOO_EARLY) - SMALLEST_DIFFERENCE) return 0;
        const rest = isLate ? Math.max(usual, time / 10) : usual - time;
        return Math.min(rest + DELIVERY_TIME, LONGEST_DOUBT);
    }

    /** No other answer has followed the one that was held back. */
    dispel(): void {
        this.#trustedUntil = performance.now() + SHORTEST_TRUST * 2 ** this.#wrongDoubts++;
    }

    /** A query was answered after this time. */
    learn(query: Send, time: number): void {
        const header = headerOf(query);
        this.#times.set(header, include(this.#times.get(header), time));
        this.#timesOfAll = include(this.#timesOfAll, time);
    }

    forget(): void {
        this.#questions = [];
        this.#times.clear();
        this.#timesOfAll = undefined;
        this.#wrongDoubts = this.#trustedUntil = 0;
    }
}

/** A rare long time changes little. */
function include(times: Times | undefined, time: number): Times {
    if (!times) return { count: 1, shortest: time, usual: time };
    const { count, shortest, usual } = times;
    return { count: count + 1, shortest: Math.min(shortest, time), usual: 0.7 * usual + 0.3 * Math.min(time, usual * LATE + TOLERANCE) };
}
