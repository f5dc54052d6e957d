/**
 * What code uses that stands below its maker, such as the files of a project in shared code: the first function answers it, and the
 * maker calls the second while it loads. A text is the error of whoever asks before that.
 */
export function provided<T>(initial: T | string): [get: () => T, provide: (value: T) => void] {
    let current = initial;
    const get = () => {
        if (typeof current === 'string') throw new Error(current);
        return current as T;
    };
    return [get, value => void (current = value)];
}

/** The same for a single function, which is called as if it were here. */
export function providedFunction<F extends (...args: never[]) => unknown>(initial: F): [call: F, provide: (implementation: F) => void] {
    let current = initial;
    return [((...args) => current(...args)) as F, implementation => void (current = implementation)];
}
