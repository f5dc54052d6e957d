import { lacksFew } from './received-text.ts';

/** More lines are never on their way back. */
const MOST_LINES = 100;

/** Stands before what is typed in a terminal, and so before its echo. */
const PROMPT = /^\S{0,20}[>#$%]\s*/;

/** Some instruments, mostly on serial lines, say again what they hear. That is no answer. */
export class Echoes {
    /** Found out when the instrument is asked who it is. */
    isOn = false;
    /** What will come back. */
    #lines: string[] = [];

    wrote(command: string): void {
        if (!this.isOn) return;
        this.#lines.push(...command.split('\n').map(line => line.trim()));
        this.#lines.splice(0, this.#lines.length - MOST_LINES);
    }

    /** Echoes may end with a carriage return, and answers with a line feed: then both come as one line. */
    split(line: string): string[] {
        return (this.isOn && line.match(/[^\r]+(?:\r\n?)?|\r\n?/g)) || [line];
    }

    /** What a received line says besides the echo in it. `mayIdentify`: it may answer who the instrument is. */
    skip(line: string, mayIdentify: boolean): string {
        const text = line.trim();
        const said = text.replace(PROMPT, '');
        // No instrument answers this with the question itself.
        if (mayIdentify && said.startsWith('*IDN?')) {
            this.isOn = true;
            if (!this.#lines.includes('*IDN?')) this.#lines.unshift('*IDN?');
        }
        if (!this.isOn) return line;
        const isEcho = (written: string) => written === text || lacksFew(said, written);
        const index = this.#lines.findIndex(written => isEcho(written) || (written.includes('?') && line.includes(written)));
        if (index < 0) return line;
        const [written] = this.#lines.splice(0, index + 1).slice(-1) as [string];
        // The end of its line may be lost, or never come: then the answer follows at once.
        return isEcho(written) ? '' : line.slice(line.indexOf(written) + written.length);
    }

    forget(): void {
        this.isOn = false;
        this.#lines = [];
    }
}
