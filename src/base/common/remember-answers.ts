/** Asks once for each key, and remembers the answer. After a failure the next request asks again, and after an answer that can change, once it is there. */
export function rememberAnswers<Key, Answer>(ask: (key: Key) => Promise<Answer>, canChange: (answer: Answer) => boolean = () => false): (key: Key) => Promise<Answer> {
    const answers = new Map<Key, Promise<Answer>>();
    return key => {
        let answer = answers.get(key);
        if (!answer) {
            answer = ask(key);
            answers.set(key, answer);
            answer.then(canChange, () => true).then(isOver => isOver && answers.delete(key));
        }
        return answer;
    };
}
