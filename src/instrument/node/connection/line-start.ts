import { isBlank, toText } from './received-text.ts';

/** What has come of a line that isn't whole yet. */
export class LineStart {
    text = '';

    get isBlank(): boolean {
        return isBlank(this.text);
    }

    add(bytes: Uint8Array): void {
        this.text += toText(bytes);
    }

    /** All that there is, with what follows it. */
    take(bytes?: Uint8Array): string {
        const text = bytes ? this.text + toText(bytes) : this.text;
        this.text = '';
        return text;
    }

    /** The header of a block may come in pieces: gives the received bytes with what of it was there before. */
    withHeader(bytes: Uint8Array): Uint8Array {
        const header = /(?:^|[;,])(#\d*)$/.exec(this.text.slice(-13))?.[1];
        if (header === undefined) return bytes;
        this.text = this.text.slice(0, -header.length);
        return Buffer.concat([Buffer.from(header), bytes]);
    }
}
