import { hasOddQuotes, isBlank, toText } from './received-text.ts';

/** The header of a block is not longer. */
const HEADER_LENGTH = 13;

/** What has come of a line that isn't whole yet. It may be long and come in thousands of pieces: they are put together once. */
export class LineStart {
    #pieces: string[] = [];
    #end = '';
    length = 0;
    /** What follows belongs to a quoted text. */
    isQuoted = false;

    get isBlank(): boolean {
        return this.#pieces.every(isBlank);
    }

    get text(): string {
        return this.#pieces.join('');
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
        this.isQuoted = false;
    }

    /** The header of a block may come in pieces: gives the received bytes with what of it was there before. */
    withHeader(bytes: Uint8Array): Uint8Array {
        const header = /(?:^|[;,])(#\d*)$/.exec(this.#end)?.[1];
        if (header === undefined) return bytes;
        this.#dropEnd(header.length);
        return Buffer.concat([Buffer.from(header), bytes]);
    }

    #dropEnd(count: number): void {
        this.#end = this.#end.slice(0, -count);
        this.length -= count;
        while (count > 0) {
            const piece = this.#pieces.pop()!;
            if (piece.length > count) this.#pieces.push(piece.slice(0, -count));
            count -= piece.length;
        }
    }

    #add(text: string): void {
        if (text === '') return;
        this.#pieces.push(text);
        this.#end = (this.#end + text.slice(-HEADER_LENGTH)).slice(-HEADER_LENGTH);
        this.length += text.length;
        if (hasOddQuotes(text)) this.isQuoted = !this.isQuoted;
    }
}
