import { parseScpiValue } from '../../common/scpi/scpi-value.ts';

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
        // Whatever it is, it comes each time that the instrument is asked.
        const isRepeated = text === this.candidate;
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

/** Maker, model, serial number, and the version of the firmware. */
function hasStandardFields(text: string): boolean {
    return /^[^,]*[a-z][^,]*(,[^,]*){3}$/i.test(text);
}

/** The version may be new, and some add how long they are on. */
export function isSameInstrument(identification: string, text: string): boolean {
    const known = identification.split(',');
    const fields = text.split(',');
    return known.length >= 4 && fields.length >= 4 && [0, 1, 2].every(index => known[index]!.trim() === fields[index]!.trim());
}

/** One of them says who it is in the usual form, and the other isn't that. Texts in a form of their own may differ each time. */
export const isAnotherInstrument = (known: string, text: string): boolean => [known, text].some(hasStandardFields) && known !== text && !isSameInstrument(known, text);
