type InTurn<Key> = <Result>(work: () => Promise<Result>, key?: Key) => Promise<Result>;

/** Answers a function that begins work when all that it was given before has ended, in whatever way. What has another key goes on beside it. */
export function makeTurns<Key = undefined>(): InTurn<Key> {
    const last = new Map<Key | undefined, Promise<void>>();
    return (work, key) => {
        const result = (last.get(key) ?? Promise.resolve()).then(work);
        const forget = () => void (last.get(key) === ended && last.delete(key));
        const ended: Promise<void> = result.then(forget, forget);
        last.set(key, ended);
        return result;
    };
}
