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

    /** Whether a received line is only an echo. */
    takes(line: string): boolean {
        const text = line.trim();
        const withoutPrompt = text.replace(PROMPT, '');
        // No instrument answers this with the question itself.
        const isIdentification = withoutPrompt === '*IDN?';
        if (isIdentification) this.isOn = true;
        else if (!this.isOn) return false;
        const index = this.#lines.findIndex(written => written === text || written === withoutPrompt);
        this.#lines.splice(0, index + 1);
        return index >= 0 || isIdentification;
    }

    forget(): void {
        this.isOn = false;
        this.#lines = [];
    }
}
