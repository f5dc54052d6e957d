import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Bench, IDENTIFICATION, pass } from '../testing/bench.ts';
import { createRandom } from '../testing/create-random.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

interface Character {
    /** What comes while it works is lost, as with small devices on a serial port. */
    forgetful: boolean;
    /** How long it takes to identify itself, in milliseconds. */
    identificationTime: number;
    /** It tells something new each time, such as how long it is on. */
    counts: boolean;
    /** It answers each question of a line in a line of its own. */
    answersApart: boolean;
    /** Its answers begin as its identification does. */
    namesItself: boolean;
    /** It says again what it hears, and its line loses a character of that now and then. */
    echoes: boolean;
}

/**
 * Answers in order, but late, in pieces that don't care where an answer ends, twice, or not at all. "ASK? 7" is answered
 * with "answer 7", and "BAD" with an error.
 */
class FickleInstrument {
    #bench: Bench;
    #random: () => number;
    #character: Character;
    #messages: string[] = [];
    #isBusy = false;
    #identified = 0;
    #answered = new Set<string>();
    /** What is on its way. */
    #sent = '';

    constructor(bench: Bench, random: () => number, character: Character) {
        this.#bench = bench;
        this.#random = random;
        this.#character = character;
        bench.onWrite = message => this.#take(message.trim());
    }

    hasAnswered(query: string): boolean {
        return this.#answered.has(query);
    }

    #take(message: string): void {
        if (this.#character.echoes) this.#send(`${this.#random() < 0.1 ? this.#loseCharacter(message) : message}\r`);
        if (this.#isBusy && this.#character.forgetful) return;
        this.#messages.push(message);
        if (!this.#isBusy) void this.#work();
    }

    async #work(): Promise<void> {
        this.#isBusy = true;
        for (let message = this.#messages.shift(); message !== undefined; message = this.#messages.shift()) {
            const isIdentification = message === '*IDN?';
            await pause(isIdentification ? this.#character.identificationTime : this.#pick([0, 1, 30, 400, 3000]));
            if (isIdentification) this.#send(`${IDENTIFICATION}${this.#character.counts ? ` up ${++this.#identified}` : ''}\n`);
            else if (message === 'BAD') this.#send('**ERROR: bad\n');
            else if (message.includes('ASK?') && this.#random() < 0.9) {
                const prefix = this.#character.namesItself ? 'ACME,Model 1,' : '';
                const answers = message.split(';').filter(unit => unit.includes('ASK?')).map(unit => unit.replace('ASK?', `${prefix}answer`));
                const answer = `${answers.join(this.#character.answersApart ? '\n' : ';')}\n`;
                this.#send(answer.repeat(this.#random() < 0.1 ? 2 : 1));
                this.#answered.add(message);
            }
        }
        this.#isBusy = false;
    }

    #loseCharacter(text: string): string {
        const place = Math.floor(this.#random() * text.length);
        return text.slice(0, place) + text.slice(place + 1);
    }

    #send(text: string): void {
        this.#sent += text;
        if (this.#sent === text) void this.#deliver();
    }

    async #deliver(): Promise<void> {
        while (this.#sent !== '') {
            await pause(this.#pick([0, 1, 300]));
            let length = this.#random() < 0.7 ? this.#sent.length : Math.ceil(this.#random() * this.#sent.length);
            // Nobody could tell an answer that comes twice from the next one if it began after the next query.
            const next = this.#sent.slice(length).split('\n', 1)[0]!;
            const isRepeated = this.#sent.slice(0, length).trim().split('\n').some(line => next.endsWith(line));
            if (this.#sent[length - 1] === '\n' && isRepeated) length++;
            const piece = this.#sent.slice(0, length);
            this.#sent = this.#sent.slice(length);
            this.#bench.receive(piece);
        }
    }

    #pick(values: number[]): number {
        return values[Math.floor(this.#random() * values.length)]!;
    }
}

const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds));

/** Asks twelve times, sometimes before the instrument is ready, and tells each outcome. */
async function converse(bench: Bench, random: () => number): Promise<string[]> {
    const outcomes: string[] = [];
    for (let number = 1; number <= 12; number++) {
        // For the last answer there is time enough, whatever has happened.
        const timeout = number === 12 ? 120_000 : [50, 500, 5000][Math.floor(random() * 3)];
        const isDouble = number < 12 && random() < 0.2;
        const command = number < 12 && random() < 0.15 ? '*IDN?' : `ASK? ${number}${isDouble ? `;ASK? ${number}00` : ''}`;
        const delay = random() < 0.2 ? 50 : 0;
        if (random() < 0.1) void bench.connection.send('BAD', { delay });
        const query = bench.query(command, { timeout, delay });
        if (random() < 0.4) void bench.connection.send(['GO', 'BAD', `GO;ASK? ${number}00`][Math.floor(random() * 3)]!);
        while (query.result === undefined) await pass(25);
        const { message, error } = query.result as { message?: string; error?: string };
        outcomes.push(message ?? `${command} -> ${error ?? String(query.result).replaceAll('ACME,Model 1,answer', 'answer')}`);
        if (random() < 0.4) await pass(random() * 1000);
    }
    return outcomes;
}

/** The error may be that of a command before the query. */
const OWN_ANSWER = /^ASK\? (\d+)(;\S+ \d+)? -> answer \1(;answer \1\d\d)?$|^\*IDN\? -> ACME,|-> \*\*ERROR: bad$|^Timeout while executing query: /;

const USUAL: Character = { forgetful: false, identificationTime: 1, counts: false, answersApart: false, namesItself: false, echoes: false };

it.each<[string, Partial<Character>]>([
    ['a usual instrument', {}],
    ['one that identifies itself slowly', { identificationTime: 1500 }],
    ['one that identifies itself differently each time', { counts: true }],
    ['one that hears nothing while it works', { forgetful: true }],
    ['one that answers each question by itself', { answersApart: true }],
    ['one whose answers begin with its name', { namesItself: true }],
    ['one that echoes on a bad line', { echoes: true }],
    ['one that has most of this', { forgetful: true, identificationTime: 1500, counts: true, answersApart: true, namesItself: true }]
])('gives every query its own answer or none: %s', async (_, character) => {
    for (let seed = 1; seed <= 100; seed++) {
        const random = createRandom(seed);
        const bench = await new Bench().connect(...(character.echoes ? ['*IDN?\r'] : []));
        const instrument = new FickleInstrument(bench, random, { ...USUAL, ...character });
        const outcomes = await converse(bench, random);
        expect(outcomes.filter(outcome => !OWN_ANSWER.test(outcome)), `round ${seed}`).toEqual([]);
        expect(bench.written).toContain('ASK? 12\n');
        if (instrument.hasAnswered('ASK? 12')) expect(outcomes.at(-1)).not.toContain('Timeout');
        bench.connection.disconnect();
    }
});
