import { toText } from './received-text.ts';

/** What some instruments say when they are ready for more, such as "SCPI> ". */
const PROMPT = /^(?:([\w=.:/-]{0,30}> ?))+$/;

/** No prompts that come together are longer, in bytes. */
const LONGEST = 200;

/** A prompt ends no line: what comes next, however late, would seem to belong to it. */
export class Prompt {
    #text = '';

    /** How many bytes at the start of a line are prompts. It is known from the first time that it came alone. */
    measure(bytes: Uint8Array): number {
        if (bytes.length > LONGEST && bytes[0] !== this.#text.charCodeAt(0)) return 0;
        const start = toText(bytes.subarray(0, LONGEST));
        if (bytes.length <= LONGEST) this.#text = PROMPT.exec(start)?.[1] ?? this.#text;
        let length = 0;
        while (this.#text !== '' && start.startsWith(this.#text, length)) length += this.#text.length;
        return length;
    }

    forget(): void {
        this.#text = '';
    }
}
