/** Asks once for each key, and remembers the answer. After a failure the next request asks again. */
export function rememberAnswers<Key, Answer>(ask: (key: Key) => Promise<Answer>): (key: Key) => Promise<Answer> {
    const answers = new Map<Key, Promise<Answer>>();
    return key => {
        let answer = answers.get(key);
        if (!answer) {
            answer = ask(key);
            answers.set(key, answer);
            answer.catch(() => answers.delete(key));
        }
        return answer;
    };
}
