/**
 * Puts answers in order that may come late, or in another order than they were asked for. Whoever waits for the last one alone
 * gets none while questions come faster than answers: so each is taken that is newer than what was taken before.
 */
export class NewestAnswers {
    private asked = 0;
    private taken = 0;

    /** Call it with each question. What it answers says, once the answer is there, whether to take it. */
    ask(): () => boolean {
        const question = ++this.asked;
        return () => {
            if (question < this.taken) return false;
            this.taken = question;
            return true;
        };
    }
}
