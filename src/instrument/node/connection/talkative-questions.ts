import { headerOf, type Send } from './send.ts';

/**
 * The questions that an instrument has answered with more than one line. Next time, the second line may come when another
 * query has been sent already.
 */
export class TalkativeQuestions {
    #headers = new Set<string>();
    /** The query that was answered last, as long as nothing but more of its answer can follow. */
    #answered: Send | undefined;

    has(query: Send): boolean {
        return this.#headers.has(headerOf(query));
    }

    answered(query: Send): void {
        this.#answered = query;
    }

    /** What comes now may have another reason. */
    somethingSent(): void {
        this.#answered = undefined;
    }

    heardMore(): void {
        if (this.#answered) this.#headers.add(headerOf(this.#answered));
    }

    forget(): void {
        this.#headers.clear();
        this.#answered = undefined;
    }
}
