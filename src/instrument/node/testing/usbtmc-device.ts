import { connect, type Socket } from 'node:net';

const HEADER_SIZE = 12;
const PACKET_SIZE = 512;

interface InTransfer {
    length: number;
    /** Gets nothing when the device refuses to speak. */
    done: (bytes: Buffer) => void;
}

/**
 * The USB socket of an instrument, as a computer sees it; the instrument behind it is reached over the network. It keeps
 * strictly to the rules, and notes whoever breaks them: one answer to one message, and no reading before a question.
 */
export class UsbtmcDevice {
    /** Everything that was written, transfer by transfer. */
    readonly written: Buffer[] = [];
    /** What a real one would tell of in its list of errors. */
    readonly errors: string[] = [];
    readonly ready: Promise<void>;
    /** Answers without a line end, as some give them. */
    endsLines = true;
    #instrument: Socket;
    #message: Buffer[] = [];
    /** How many messages still have to be answered. */
    #questions = 0;
    #answer: Buffer[] = [];
    /** How many bytes of a block have to come before a line feed can end the answer. */
    #blockLeft = 0;
    #isAnswerWhole = false;
    #request: { tag: number; size: number } | undefined;
    #wire: Buffer | undefined;
    #waiting: InTransfer[] = [];

    constructor(port: number) {
        this.#instrument = connect({ port, host: '127.0.0.1', noDelay: true });
        this.ready = new Promise(resolve => this.#instrument.once('connect', resolve));
        this.#instrument.on('data', bytes => this.#hear(bytes)).on('error', () => {});
    }

    unplug(): void {
        this.#instrument.destroy();
    }

    /** A transfer of the computer. */
    take(transfer: Buffer): void {
        this.written.push(transfer);
        const [id, tag] = transfer;
        const size = transfer.readUInt32LE(4);
        if (id === 1) this.#takePiece(transfer.subarray(HEADER_SIZE, HEADER_SIZE + size), (transfer[8]! & 1) !== 0);
        else if (id === 2) {
            if (this.#questions === 0) this.errors.push('-420,"Query UNTERMINATED"');
            this.#request = { tag: tag!, size };
            this.#speak();
        }
    }

    /** Answers how the transfer is cancelled. */
    give(length: number, done: InTransfer['done']): () => boolean {
        const transfer = { length, done };
        this.#waiting.push(transfer);
        this.#speak();
        return () => {
            const index = this.#waiting.indexOf(transfer);
            if (index >= 0) this.#waiting.splice(index, 1);
            return index >= 0;
        };
    }

    control(request: number, length: number): Buffer {
        const answer = Buffer.alloc(length);
        answer[0] = 1;
        // An ended transfer leaves nothing to be read.
        if (request === 3) {
            this.#request = undefined;
            if (!this.#wire) answer[0] = 0x81;
            this.#wire = undefined;
        }
        return answer;
    }

    #takePiece(piece: Buffer, isLast: boolean): void {
        this.#message.push(piece);
        if (!isLast) return;
        if (this.#answer.length > 0) {
            this.errors.push('-410,"Query INTERRUPTED"');
            this.#answer = [];
            this.#questions--;
        }
        const message = Buffer.concat(this.#message);
        this.#message = [];
        if (message.includes('?')) this.#questions++;
        this.#instrument.write(message);
    }

    #hear(bytes: Buffer): void {
        const header = this.#answer.length === 0 && this.#blockLeft === 0 ? /^#([1-9])(\d+)/.exec(bytes.subarray(0, 12).toString('latin1')) : null;
        if (header) this.#blockLeft = 2 + Number(header[1]) + Number(header[2]!.slice(0, Number(header[1])));
        const isBlockWhole = bytes.length > this.#blockLeft;
        this.#blockLeft = Math.max(this.#blockLeft - bytes.length, 0);
        this.#isAnswerWhole = isBlockWhole && bytes.at(-1) === 10;
        this.#answer.push(this.#isAnswerWhole && !this.endsLines ? bytes.subarray(0, -1) : bytes);
        this.#speak();
    }

    #speak(): void {
        while (this.#waiting.length > 0) {
            if (!this.#wire && this.#request && this.#answer.length > 0) this.#wire = this.#beginResponse(this.#request);
            if (!this.#wire) return;
            const { length, done } = this.#waiting.shift()!;
            const bytes = this.#wire.subarray(0, length);
            const isLast = bytes.length % PACKET_SIZE !== 0 || bytes.length === 0;
            this.#wire = isLast ? undefined : this.#wire.subarray(length);
            done(bytes);
        }
    }

    #beginResponse({ tag, size }: { tag: number; size: number }): Buffer {
        const answer = this.#answer.length === 1 ? this.#answer[0]! : Buffer.concat(this.#answer);
        const data = answer.subarray(0, size);
        const isWhole = data.length === answer.length;
        this.#answer = isWhole ? [] : [answer.subarray(size)];
        this.#request = undefined;
        const response = Buffer.alloc((HEADER_SIZE + data.length + 3) & ~3);
        response.set([2, tag, ~tag]);
        response.writeUInt32LE(data.length, 4);
        response[8] = Number(isWhole && this.#isAnswerWhole);
        response.set(data, HEADER_SIZE);
        if (response[8]) this.#questions--;
        return response;
    }
}
