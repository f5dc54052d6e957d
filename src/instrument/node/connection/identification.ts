import { parseScpiValue } from '../../common/scpi/scpi-value.ts';
import { hasStandardFields, isSameInstrument, readName } from './identity.ts';

/** An instrument that is silent for so long is asked again, in milliseconds: some hear nothing while they start. */
const SILENCE = 500;

/**
 * Finds the answer to "*IDN?" among all that an instrument says when it is connected: it may greet, or still have
 * answers for whoever was connected before.
 */
export class Identification {
    /** The last text that could be the answer, though nothing speaks for it. */
    candidate: string | undefined;
    /** Whether anything has come. */
    hasHeard = false;
    /** How many more answers may come. */
    outstanding = 1;
    #known: string | undefined;
    #ask: () => void;
    #timer: NodeJS.Timeout | undefined;

    /** `known` is what the instrument said last time; `ask` sends "*IDN?" once more. */
    constructor(known: string | undefined, ask: () => void) {
        this.#known = known;
        this.#ask = ask;
        this.#awaitSilence();
    }

    accepts(line: string): boolean {
        this.#awaitSilence();
        this.hasHeard = true;
        const text = line.trim();
        if (typeof parseScpiValue(text) !== 'string') return false;
        // Whatever it is, it comes each time that the instrument is asked. Answers that were left unsaid may be the same, too.
        const isRepeated = text === this.candidate && (readName(text) !== undefined || readName(this.#known ?? '') === undefined);
        this.candidate = text;
        if (!isRepeated && !this.#isPlausible(text)) return false;
        this.outstanding--;
        return true;
    }

    stop(): void {
        clearTimeout(this.#timer);
    }

    /** Another instrument may have the address now, but what was left unsaid comes from the known one. */
    #isPlausible(text: string): boolean {
        const known = this.#known;
        return known === undefined ? hasStandardFields(text) : text === known || isSameInstrument(known, text);
    }

    #awaitSilence(): void {
        this.stop();
        this.#timer = setTimeout(() => {
            this.outstanding++;
            this.#ask();
            this.#awaitSilence();
        }, SILENCE);
    }
}
