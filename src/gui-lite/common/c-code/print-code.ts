import { type Code, isFraction, type LiteVariable } from '../values/code.ts';

/** A text as C reads it. What isn't ASCII stands there byte by byte, so that every compiler takes it in the same way. */
export function printText(text: string): string {
    const print = (byte: number) => {
        if (byte === 0x0a) return '\\n';
        // "?" could begin a trigraph.
        if (byte === 0x22 || byte === 0x5c || byte === 0x3f) return `\\${String.fromCharCode(byte)}`;
        return byte < 32 || byte > 126 ? `\\${byte.toString(8).padStart(3, '0')}` : String.fromCharCode(byte);
    };
    return `"${Array.from(new TextEncoder().encode(text), print).join('')}"`;
}

/** How the program names a variable. */
export type NameVariable = (variable: LiteVariable) => string;

/** The expression in C, without the outermost parentheses. */
export function printCode(code: Code, nameOf: NameVariable): string {
    const print = (part: Code) => printOperand(part, nameOf);
    if (isWrapped(code)) return `(int)${printUnsigned(code, nameOf)}`;
    if (code.kind === 'binary' && code.operator === '>>') return `${print(code.left)} >> ${printShift(code.right, nameOf)}`;
    if (code.kind === 'binary' && !needsFunction(code)) return `${print(code.left)} ${code.operator} ${print(code.right)}`;
    if (code.kind === 'compare-texts') return `strcmp(${printCode(code.left, nameOf)}, ${printCode(code.right, nameOf)}) ${code.operator} 0`;
    if (code.kind === 'conditional') return `${print(code.test)} ? ${print(code.yes)} : ${print(code.no)}`;
    return print(code);
}

/** Whole numbers wrap around at 32 bits. In C only those without a sign do. */
const isWrapped = (code: Code): boolean =>
    (code.kind === 'binary' && ['+', '-', '*', '<<'].includes(code.operator) && !isFraction(code.type)) ||
    (code.kind === 'unary' && code.operator === '-' && !isFraction(code.type) && code.operand.kind !== 'literal');

/** Such a calculation without a sign. It is enough that one of two operands has none. */
function printUnsigned(code: Code, nameOf: NameVariable): string {
    const print = (part: Code) => (isWrapped(part) ? printUnsigned(part, nameOf) : printOperand(part, nameOf));
    const cast = (part: Code) => (isWrapped(part) ? '' : '(unsigned)') + print(part);
    if (code.kind === 'unary') return `(-${cast(code.operand)})`;
    const { left, operator, right } = code as Code & { kind: 'binary' };
    if (operator === '<<') return `(${cast(left)} << ${printShift(right, nameOf)})`;
    return isWrapped(right) ? `(${print(left)} ${operator} ${print(right)})` : `(${cast(left)} ${operator} ${print(right)})`;
}

/** Only the last five bits say how far. */
function printShift(distance: Code, nameOf: NameVariable): string {
    const isKnown = distance.kind === 'literal' && Number(distance.value) < 32;
    return isKnown ? printOperand(distance, nameOf) : `(${printOperand(distance, nameOf)} & 31)`;
}

/** The same as a part of another one. */
export function printOperand(code: Code, nameOf: NameVariable): string {
    if (isWrapped(code)) return printCode(code, nameOf);
    const printList = (parts: readonly Code[]) => parts.map(part => printCode(part, nameOf)).join(', ');
    switch (code.kind) {
        case 'literal':
            return printLiteral(code.value, code.type);
        case 'member':
            return code.name;
        case 'variable':
            return nameOf(code.variable);
        case 'unary':
            return `${code.operator}(${printCode(code.operand, nameOf)})`;
        case 'convert':
            return `${printConversion(code)}(${printCode(code.operand, nameOf)})`;
        case 'format':
            return `String_format(&qelgui_ctx, ${printText(code.format)}, ${printList(code.values)})`;
        case 'binary':
            if (needsFunction(code)) return `qelgui_${code.operator === '/' ? 'divide' : 'remainder'}(${printList([code.left, code.right])})`;
            return `(${printCode(code, nameOf)})`;
        default:
            return `(${printCode(code, nameOf)})`;
    }
}

/** What a cast makes of a fraction that is too large for a whole number is up to the processor. */
function printConversion({ type, operand }: Code & { kind: 'convert' }): string {
    if (type !== 'integer') return `(${type})`;
    return isFraction(operand.type) ? `qelgui_${operand.type}_to_int` : '(int)';
}

function printLiteral(value: number | boolean | string, type: string): string {
    if (typeof value === 'string') return printText(value);
    if (!isFraction(type as Code['type'])) return String(value);
    return `${value}${Number.isInteger(value) && !String(value).includes('e') ? '.0' : ''}${type === 'float' ? 'f' : ''}`;
}

/** Division by 0 would end the program, or worse. */
const needsFunction = ({ operator, type, right }: Code & { kind: 'binary' }): boolean =>
    (operator === '/' || operator === '%') && !isFraction(type) && !(right.kind === 'literal' && Number(right.value) > 0);
