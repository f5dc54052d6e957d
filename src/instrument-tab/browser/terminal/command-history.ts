import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { type Check, readViewState, writeViewState } from '../../../ui/browser/view-state.ts';

export const CONF_COMMANDS_HISTORY_SIZE = 1000;

const isTexts: Check<string[]> = (value): value is string[] => Array.isArray(value) && value.every(text => typeof text === 'string');

/** The lines that were sent to an instrument, oldest first, and the place in them to which a command input has gone back. */
export class CommandHistory {
    readonly #key: string;
    #lines: string[] = [];
    #cursor: number | undefined;

    constructor(instrument: Pick<InstrumentObject, 'viewStateKey'>) {
        this.#key = instrument.viewStateKey('window/terminal/commands-history');
    }

    /** Other inputs and windows write here too, so the lines are read each time. */
    add(line: string): void {
        writeViewState(this.#key, [...this.#read(), line].slice(-CONF_COMMANDS_HISTORY_SIZE));
        this.#cursor = undefined;
    }

    /** The line before the shown one; before the oldest there is an empty one. */
    previous(): string {
        if (this.#cursor === undefined) {
            this.#lines = this.#read();
            this.#cursor = this.#lines.length;
        }
        this.#cursor = Math.max(-1, this.#cursor - 1);
        return this.#lines[this.#cursor] ?? '';
    }

    /** The line after the shown one; after the newest there is an empty one. */
    next(): string {
        if (this.#cursor === undefined) return '';
        this.#cursor = Math.min(this.#lines.length, this.#cursor + 1);
        return this.#lines[this.#cursor] ?? '';
    }

    #read(): string[] {
        return readViewState(this.#key, isTexts, []);
    }
}
