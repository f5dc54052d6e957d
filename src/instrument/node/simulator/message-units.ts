/** One command of a message: its header as typed, and its parameters. */
export interface MessageUnit {
    header: string;
    parameters: string[];
}

/** The length of the first whole message in the received text, its line feed included; 0 when more has to come. */
export function findMessageEnd(text: string): number {
    return scan(text, character => character === '\n') + 1;
}

/** Cuts a message at its semicolons and each command at its commas; texts in quotes and blocks stay whole. */
export function parseMessage(message: string): MessageUnit[] {
    return cut(message, ';')
        .map(trim)
        .filter(unit => unit !== '')
        .map(unit => {
            const [header] = unit.split(/\s/, 1);
            const rest = trim(unit.slice(header.length));
            return { header, parameters: rest === '' ? [] : cut(rest, ',').map(trim) };
        });
}

/** Without the blanks around it. Those at the end of a block belong to it. */
export function trim(text: string): string {
    const start = text.trimStart();
    return /(^|[\s,])#[1-9]/.test(start) ? start : start.trimEnd();
}

function cut(text: string, separator: string): string[] {
    const parts = [];
    let rest = text;
    for (let end = scan(rest, character => character === separator); end >= 0; end = scan(rest, character => character === separator)) {
        parts.push(rest.slice(0, end));
        rest = rest.slice(end + 1);
    }
    return [...parts, rest];
}

/** The first place outside quotes and blocks where the test holds, or -1. */
function scan(text: string, test: (character: string) => boolean): number {
    let quote = '';
    for (let index = 0; index < text.length; index++) {
        const character = text[index];
        if (quote) {
            if (character === quote) quote = '';
        } else if (character === '"' || character === "'") {
            quote = character;
        } else if (character === '#' && /[1-9]/.test(text[index + 1] ?? '')) {
            const digits = Number(text[index + 1]);
            index += 1 + digits + Number(text.slice(index + 2, index + 2 + digits));
        } else if (test(character)) {
            return index;
        }
    }
    return -1;
}

/** A definite-length block: "#", the number of digits of the length, the length, and the bytes. */
export function toBlock(bytes: Uint8Array): Buffer {
    const length = String(bytes.length);
    return Buffer.concat([Buffer.from(`#${length.length}${length}`), bytes]);
}

/** The bytes of a block parameter, or of the text itself when it is none. */
export function fromBlock(parameter: string): Buffer {
    if (!/^#[1-9]/.test(parameter)) return Buffer.from(parameter, 'latin1');
    const start = 2 + Number(parameter[1]);
    return Buffer.from(parameter.slice(start, start + Number(parameter.slice(2, start))), 'latin1');
}
