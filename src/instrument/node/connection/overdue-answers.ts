import { headerOf, type Send } from './send.ts';

/** What hasn't been answered after this time never will be, in milliseconds. */
const LATEST_ANSWER = 300_000;

/** An answer may come this much sooner or later than usual. */
const EARLIEST = 0.8;
const LATEST = 2;
/** In milliseconds: no instrument is that exact. */
const TOLERANCE = 20;

/** No answer is held back for longer, in milliseconds. */
const LONGEST_DOUBT = 1000;

interface Question {
    command: string;
    until: number;
    /** The instrument has answered something since that was asked later. */
    isOvertaken: boolean;
}

/**
 * Questions that were given up and have no answer yet. Most never get one, because they were mistyped. But some instruments
 * tell out of turn who they are, which then proves nothing, and their late answers come when others are waited for. Only
 * time tells them apart: an answer that comes at the usual time is believed; one that comes too soon, or much too late, is
 * only when no other follows.
 */
export class OverdueAnswers {
    #questions: Question[] = [];
    /** How long questions take, by their headers and altogether, in milliseconds. */
    #times = new Map<string, number>();
    #usualTime: number | undefined;

    expect(command: string): void {
        this.#questions.push({ command, until: performance.now() + LATEST_ANSWER, isOvertaken: false });
    }

    /** Another question is sent, since nothing old seems to come any more: the instrument has told so after this time. */
    overtake(time: number): void {
        if (this.#questions.length === 0) return;
        this.#usualTime ??= time;
        this.#questions = this.#questions.filter(({ until }) => performance.now() < until);
        for (const question of this.#questions) question.isOvertaken = true;
    }

    /** One answer more has come than was waited for. Gives the question that it may belong to, if that was thought to have none: older ones were rather mistyped. */
    hearSurplus(): string | undefined {
        const question = this.#questions.pop();
        return question?.isOvertaken ? question.command : undefined;
    }

    /** For so many milliseconds another answer may follow the one that came after `time`. */
    getDoubt(query: Send, time: number): number {
        if (this.#questions.length === 0) return 0;
        const usual = this.#times.get(headerOf(query)) ?? this.#usualTime ?? 0;
        const isLate = time > usual * LATEST + TOLERANCE;
        if (!isLate && time >= usual * EARLIEST) return 0;
        return Math.min(isLate ? Math.max(usual / EARLIEST, time / 10) : usual / EARLIEST - time, LONGEST_DOUBT);
    }

    /** A query was answered after this time. A rare long one changes little. */
    learn(query: Send, time: number): void {
        const header = headerOf(query);
        this.#times.set(header, smooth(this.#times.get(header), time));
        this.#usualTime = smooth(this.#usualTime, time);
    }

    forget(): void {
        this.#questions = [];
        this.#times.clear();
        this.#usualTime = undefined;
    }
}

const smooth = (usual: number | undefined, time: number): number =>
    usual === undefined ? time : 0.7 * usual + 0.3 * Math.min(time, usual * LATEST + TOLERANCE);
