import { isBlank, toText } from './received-text.ts';

/** The header of a block is not longer. */
const HEADER_LENGTH = 13;

/** What has come of a line that isn't whole yet. It may be long and come in thousands of pieces: they are put together once. */
export class LineStart {
    #pieces: string[] = [];
    #end = '';
    length = 0;

    get isBlank(): boolean {
        return this.#pieces.every(isBlank);
    }

    get text(): string {
        if (this.#pieces.length > 1) this.#pieces = [this.#pieces.join('')];
        return this.#pieces[0] ?? '';
    }

    get lastCharacter(): string {
        return this.#end.slice(-1);
    }

    add(bytes: Uint8Array): void {
        this.#add(toText(bytes));
    }

    /** All that there is, with what follows it. */
    take(bytes?: Uint8Array): string {
        if (bytes) this.add(bytes);
        const { text } = this;
        this.forget();
        return text;
    }

    forget(): void {
        this.#pieces = [];
        this.#end = '';
        this.length = 0;
    }

    /** The header of a block may come in pieces: gives the received bytes with what of it was there before. */
    withHeader(bytes: Uint8Array): Uint8Array {
        const header = /(?:^|[;,])(#\d*)$/.exec(this.#end)?.[1];
        if (header === undefined) return bytes;
        this.#add(this.take().slice(0, -header.length));
        return Buffer.concat([Buffer.from(header), bytes]);
    }

    #add(text: string): void {
        if (text === '') return;
        this.#pieces.push(text);
        this.#end = (this.#end + text.slice(-HEADER_LENGTH)).slice(-HEADER_LENGTH);
        this.length += text.length;
    }
}
