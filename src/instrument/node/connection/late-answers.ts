import { parseScpiValue } from '../../common/scpi/scpi-value.ts';
import { isSameInstrument } from './identity.ts';
import { lacksFew } from './received-text.ts';

/** An instrument identifies itself within this time unless it is busy, in milliseconds. */
export const CONF_IDN_EXPECTED_TIMEOUT = 2000;
/** One that has just done so is asked again after this time, in milliseconds: it may not have heard all questions. */
const PAUSE_WHEN_AWAKE = 1000;
/** A silent instrument is asked this often at least, so that a query with the usual time-out finds it when it's back. */
const MAX_PAUSE = 30_000;
/** What is said twice is said again within this time, in milliseconds. */
const LATEST_REPETITION = 1000;
/** An instrument that calls itself a little different each time is believed after so many times. */
const ENOUGH_LOOKALIKES = 3;

/**
 * Finds out when answers that no query waits for have all come. Instruments answer in order, so they are asked "*IDN?",
 * which they have answered before: what comes before that answer is old, and nothing old comes after it.
 */
export class LateAnswers {
    /** What the instrument says about itself, and perhaps what it seems to say now. */
    #names: string[] = [];
    #write: () => void;
    /** How many more identifications must come until all old answers have. */
    #needed = 0;
    /** How many may come that no query has asked for. */
    #expected = 0;
    /** When the instrument told who it is, as long as it has answered nothing since. */
    #toldAt = -Infinity;
    /** An answer that comes again before the next identification, if the instrument says everything twice. */
    #suspicion: string | undefined;
    /** How often each answer comes. */
    #copies = 1;
    /** The last line that isn't the known identification, and the one before the instrument was asked again. */
    #line: string | undefined;
    #lineBefore: string | undefined;
    /** After how many questions such a line began as the identification does, and whether it did since the last one. */
    #lookalikes = 0;
    #hasLookalike = false;
    #askedAt = 0;
    /** How often it was asked in vain. */
    #failures = 0;
    #timer: NodeJS.Timeout | undefined;

    /** `write` sends "*IDN?". */
    constructor(write: () => void) {
        this.#write = write;
    }

    /** Without it, nothing can be found out. */
    set identification(identification: string | undefined) {
        this.#names = identification === undefined ? [] : [identification];
        this.#toldAt = performance.now();
        this.#copies = 1;
        this.#suspicion = undefined;
    }

    get saysAllTwice(): boolean {
        return this.#copies === 2;
    }

    /** Whether the next answer could be an old one. */
    get mayCome(): boolean {
        return this.#needed > 0 && this.#names.length > 0;
    }

    /** Whether the next line could be an identification that no query has asked for. */
    get mayIdentify(): boolean {
        return this.#expected > 0 && this.#names.length > 0;
    }

    /** Something may still come: the answer to a query that was given up, or more of what the instrument is saying. */
    expect(command = ''): void {
        if (asksIdentification(command)) this.#expected += this.#copies;
        // Those asked for earlier prove nothing.
        this.#needed = this.#expected + 1;
        this.#line = this.#lineBefore = undefined;
    }

    /** So many identifications may still come, and nothing else. */
    expectIdentifications(count: number): void {
        this.#expected += count;
        if (this.#needed > 0) this.#needed = this.#expected + 1;
    }

    /** A query has its answer, so everything before it has come. */
    settle(): void {
        this.#needed = this.#expected = this.#failures = 0;
        this.#toldAt = -Infinity;
    }

    /** Asks the instrument, and now and then again, until `stop`. */
    start(): void {
        if (this.#expected < this.#needed) this.#ask();
        this.#awaitAnswer();
    }

    /** Asks the instrument once, in case that it hears it. */
    tryOnce(): void {
        if (this.#expected < this.#needed) this.#ask();
    }

    stop(): void {
        clearTimeout(this.#timer);
        this.#timer = undefined;
    }

    /** Whether a line is an identification that no query has asked for. */
    takes(line: string): boolean {
        if (!this.mayIdentify) return false;
        const text = line.trim();
        const known = this.#findName(text);
        if (known >= 0) this.#lookalikes = 0;
        else if (!this.#isLookalike(text)) {
            // What it says each time it is asked may be its name now, unless that's an error or a reading, which may repeat.
            if (text === this.#lineBefore && typeof parseScpiValue(text) === 'string') this.#names[1] = text;
            this.#line = text;
            return false;
        }
        // When it still has its first name, the other one was an answer that came twice.
        this.#names.length = Math.max(known, 0) + 1;
        this.#line = this.#lineBefore = this.#suspicion = undefined;
        this.#failures = 0;
        this.#toldAt = performance.now();
        this.#expected--;
        this.#needed = Math.max(this.#needed - 1, 0);
        if (this.#needed > 0 && this.#timer) this.#awaitAnswer(PAUSE_WHEN_AWAKE);
        return true;
    }

    /** Whether the instrument may only have told a second time who it is, as some do with all that they say. */
    mayRepeat(line: string): boolean {
        return !this.saysAllTwice && performance.now() - this.#toldAt < LATEST_REPETITION && this.#findName(line.trim()) >= 0;
    }

    /** The instrument has told twice who it is, and then this: when that comes twice too, everything does. */
    suspect(answer: string): void {
        this.#suspicion = answer;
    }

    /** What comes while no query waits. */
    heardUnasked(line: string): void {
        if (line !== this.#suspicion || this.saysAllTwice) return;
        this.#copies = 2;
        // The first answer to the last question is enough.
        if (this.#needed > 0) this.#needed = 2 * this.#needed - 1;
        this.#expected *= 2;
    }

    /** A query has got the identification, which may come again. */
    told(): void {
        this.#expected += this.#copies - 1;
    }

    /** The rest of something else may stand before the first one, such as a prompt. */
    #findName(text: string): number {
        return this.#names.findIndex((name, index) => text === name || (index === 0 && (lacksFew(text, name) || text.endsWith(name) || isSameInstrument(name, text))));
    }

    /** Some add how long they are on, or how warm they are. An answer that only begins like the identification comes once. */
    #isLookalike(text: string): boolean {
        if (text.split(/[\s,]/, 1)[0] !== this.#names[0]!.split(/[\s,]/, 1)[0]) return false;
        if (!this.#hasLookalike) this.#lookalikes++;
        this.#hasLookalike = true;
        return this.#lookalikes >= ENOUGH_LOOKALIKES;
    }

    #ask(): void {
        this.#lineBefore = this.#line;
        this.#line = undefined;
        this.#hasLookalike = false;
        this.#expected += this.#copies;
        this.#askedAt = performance.now();
        this.#write();
    }

    /** A busy instrument may have lost the question, or have little room for more of them. */
    #awaitAnswer(pause?: number): void {
        this.stop();
        const time = this.#askedAt + Math.min(CONF_IDN_EXPECTED_TIMEOUT * 2 ** this.#failures, MAX_PAUSE);
        this.#timer = setTimeout(() => {
            this.#failures++;
            this.#ask();
            this.#awaitAnswer();
        }, pause ?? Math.max(time - performance.now(), 0));
    }
}

export function asksIdentification(command: string): boolean {
    return /\*IDN\?/i.test(command);
}
