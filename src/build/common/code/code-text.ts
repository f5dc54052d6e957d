export { getName, NamingConvention } from '../../../project/common/project/asset-names.ts';

/** One level of indentation in all generated code. */
export const TAB = '    ';

/** "int count", but "char *text" */
export const declareVariable = (type: string, name: string): string => `${type}${type.endsWith('*') ? '' : ' '}${name}`;

/** Builds a text line by line. */
export class Build {
    result = '';
    indentation = '';

    startBuild(): void {
        this.result = '';
        this.indentation = '';
    }

    indent(): void {
        this.indentation += TAB;
    }

    unindent(): void {
        this.indentation = this.indentation.slice(0, -TAB.length);
    }

    line(text: string): void {
        this.result += `${this.indentation}${text}\n`;
    }

    text(text: string): void {
        this.result += text;
    }

    blockStart(text: string): void {
        this.line(text);
        this.indent();
    }

    blockEnd(text: string): void {
        this.unindent();
        this.line(text);
    }
}

/** The text with the prefix before each of its lines. */
export function indent(prefix: string, text: string): string {
    return text
        .split('\n')
        .map(line => prefix + line)
        .join('\n');
}

const BYTES_IN_LINE = 16;
const HEX_DIGITS = Uint8Array.from('0123456789ABCDEF', digit => digit.charCodeAt(0));
const ASCII = new TextDecoder();

/** The bytes as the body of a C array. @contract */
export function dumpData(data: Uint8Array): string {
    return dumpLines(data, 0, data.length) + '\n';
}

/** A part of the body that begins with a line of its own. An array can be large, and this way its text can be made bit by bit. */
export function dumpLines(data: Uint8Array, from: number, to: number): string {
    // A text that is put together from millions of pieces takes many times as long.
    const text = new Uint8Array((to - from) * 6 + Math.ceil((to - from) / BYTES_IN_LINE) * 4);
    let end = 0;
    for (let position = from; position < to; position++) {
        if (position > 0) text[end++] = 0x2c;
        const isLineStart = position % BYTES_IN_LINE === 0;
        if (isLineStart) text[end++] = 0x0a;
        for (let blanks = isLineStart ? TAB.length : 1; blanks > 0; blanks--) text[end++] = 0x20;
        const byte = data[position]!;
        text[end++] = 0x30;
        text[end++] = 0x78;
        text[end++] = HEX_DIGITS[byte >> 4]!;
        text[end++] = HEX_DIGITS[byte & 15]!;
    }
    return ASCII.decode(text.subarray(0, end));
}

/** An enumeration of complete entries; C knows none without any. */
export function makeEnum(name: string, entries: readonly string[]): string {
    return `enum ${name} {\n${entries.map(entry => TAB + entry).join(',\n')}\n};`;
}
