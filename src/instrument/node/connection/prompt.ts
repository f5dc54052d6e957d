/** What some instruments say when they are ready for more, such as "SCPI> ", once or again and again. */
const PROMPTS = /^(?:([\w=.:/-]{0,30}>) *)+$/;

/** No prompts that come together are longer, in characters. */
export const LONGEST_PROMPT = 200;

/** A prompt ends no line: the next answer, however late, would seem to go on with it. */
export class Prompt {
    /** Without the blank after it, which may come alone. */
    #text = '';

    get isKnown(): boolean {
        return this.#text !== '';
    }

    /** Whether the start of a line is nothing else. Which prompt an instrument has is found out while no answer is waited for. */
    isAll(start: string, mayLearn: boolean): boolean {
        const text = start.trim();
        const found = mayLearn ? PROMPTS.exec(text)?.[1] : undefined;
        // Others may have taken a part of it, or of the one before.
        const isKnown = found === undefined || (this.isKnown && (this.#text.endsWith(found) || found.endsWith(this.#text)));
        if (!isKnown) this.#text = found;
        return found !== undefined || (this.isKnown && this.measure(text) === text.length);
    }

    /** Whether the rest of it may still come. */
    beginsWith(start: string): boolean {
        return start !== '' && this.#text.startsWith(start.trimStart());
    }

    /** So many characters belong to it, where a line begins. */
    measure(line: string): number {
        let length = 0;
        while (this.isKnown && line.startsWith(this.#text, length)) {
            length += this.#text.length;
            while (line[length] === ' ') length++;
        }
        return length;
    }

    forget(): void {
        this.#text = '';
    }
}
