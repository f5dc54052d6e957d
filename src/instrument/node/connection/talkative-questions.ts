import { headerOf, type Send } from './send.ts';

/** After so many single answers, what once came with one had another reason. Some instruments only warn now and then. */
const ENOUGH_SINGLE_ANSWERS = 20;

/**
 * The questions that an instrument answers with more than one line. The second line may come when another query has been
 * sent already.
 */
export class TalkativeQuestions {
    /** By their headers, with the number of single answers since. */
    #singleAnswers = new Map<string, number>();
    /** The query that was answered last, as long as nothing but more of its answer can follow. */
    #answered: Send | undefined;
    /** The one before it, whose second line may have been taken for that answer. */
    #before: Send | undefined;

    has(query: Send): boolean {
        return this.#singleAnswers.has(headerOf(query));
    }

    answered(query: Send): void {
        this.#answered = query;
        const header = headerOf(query);
        const count = this.#singleAnswers.get(header);
        if (count === ENOUGH_SINGLE_ANSWERS) this.#singleAnswers.delete(header);
        else if (count !== undefined) this.#singleAnswers.set(header, count + 1);
    }

    /** What comes now may have another reason. */
    somethingSent(): void {
        this.#before = this.#answered;
        this.#answered = undefined;
    }

    /** Gives whether that was to be expected. */
    heardMore(): boolean {
        if (!this.#answered) return false;
        const isKnown = this.has(this.#answered);
        this.#singleAnswers.set(headerOf(this.#answered), 0);
        if (!isKnown && this.#before) this.#singleAnswers.set(headerOf(this.#before), 0);
        return isKnown;
    }

    forget(): void {
        this.#singleAnswers.clear();
        this.#answered = this.#before = undefined;
    }
}
