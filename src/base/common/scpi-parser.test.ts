/*
 * Checks how SCPI text becomes parts, which error a mistake gives, and which places the tokens
 * carry. The two tables go through parseScpi and so cover tokenizer and parser together; the last
 * two tests call the tokenizer alone.
 */
import { expect, test } from 'vitest';
import { parseScpi } from './scpi-parser.ts';
import { tokenizeScpi } from './scpi-tokenizer.ts';

/**
 * The index is the number of a part's tag. These begin at 1, so the first name stays empty.
 */
const NAMES = ['', 'text', 'expr', 'assign', 'query', 'command', 'end'];
const partsOf = (text: string) => parseScpi(text).map(({ tag, value }) => (value === undefined ? NAMES[tag] : `${NAMES[tag]} ${value}`));

// A marker follows the text it belongs to, and the target of an assignment appears only in its
// marker: "x = MEAS:VOLT?" gives the text MEAS:VOLT? and then the assignment to x.
test.each([
    ['', ['end']],
    ['*IDN?', ['text *IDN?', 'query', 'end']],
    ['VOLT {v}', ['text VOLT ', 'expr {v}', 'command', 'end']],
    ['CH{n}:VOLT?', ['text CH', 'expr {n}', 'text :VOLT?', 'query', 'end']],
    ['SOUR{a}{b}:{c}:LEV 1{d} , {e}', ['text SOUR', 'expr {a}', 'expr {b}', 'text :', 'expr {c}', 'text :LEV 1', 'expr {d}', 'text  , ', 'expr {e}', 'command', 'end']],
    ['x = MEAS:VOLT?', ['text MEAS:VOLT?', 'assign x', 'end']],
    ['{out} = *IDN?', ['text *IDN?', 'assign {out}', 'end']],
    ['x =? SYST:BEEP', ['text SYST:BEEP', 'assign x', 'end']],
    ['A; B', ['text A', 'command', 'text  B', 'command', 'end']],
    ['A;\r\n:B:C ON;\n\n', ['text A', 'command', 'text :B:C ON', 'command', 'end']],
    ['MEAS:VOLT? (@1,2)', ['text MEAS:VOLT? (@1,2)', 'query', 'end']],
    ['DATA #15he;\no', ['text DATA #15he;\no', 'command', 'end']],
    ['DATA #10,#HFF', ['text DATA #10,#HFF', 'command', 'end']],
    [`DISP "a ""b"" {c}", 'd'`, [`text DISP "a ""b"" {c}", 'd'`, 'command', 'end']],
    ['VOLT .5,-1.5e3,10 mV,1kHz', ['text VOLT .5,-1.5e3,10 mV,1kHz', 'command', 'end']]
])('%j', (text, parts) => {
    expect(partsOf(text)).toEqual(parts);
});

test.each([
    ['VOLT 1e-3', 'Unexpected "-" in exponent at line 1, column 8'],
    ['VOLT +', 'Unexpected end of input while parsing integer part of numeric'],
    ['VOLT 1.', 'Unexpected end of input while parsing fraction part of numeric'],
    ['VOLT .', 'Unexpected end of input while parsing fraction part of numeric'],
    ['VOLT 1E', 'Unexpected end of input while parsing exponent part of numeric'],
    ['VOLT .V', 'Unexpected "V" in fraction at line 1, column 7'],
    ['A\r\n!', 'Unexpected "!" at line 2, column 1'],
    ['DISP "a""', 'Unexpected end of input while parsing string'],
    ['VOLT {v', 'Unexpected end of input while parsing input spec'],
    ['VOLT (1)', 'Unexpected "1" in channels at line 1, column 7'],
    ['VOLT (', 'Unexpected end of input while parsing channels'],
    ['DATA #0', 'Unexpected "0" in arbitrary binary data at line 1, column 7'],
    ['DATA #2x', 'Unexpected "x" in arbitrary binary data at line 1, column 8'],
    ['DATA #15hell', 'Unexpected end of input while parsing binary'],
    ['A\n\nB', 'Unexpected token "mnemonic" at line 3, column 2'],
    ['MMEM:LOAD file txt', 'Unexpected token "mnemonic" at line 1, column 19'],
    ['x =', 'Unexpected token "end" at line 1, column 4'],
    ['x = VOLT', 'Unexpected token "end" at line 1, column 9'],
    ['* IDN?', 'Unexpected token "space" at line 1, column 3'],
    ['VOLT 1,;', 'Unexpected token "symbol" at line 1, column 8']
])('%j fails', (text, message) => {
    expect(() => parseScpi(text)).toThrow(new Error(message));
});

test('what is no text fails too', () => {
    // As a string this list is "[object Object]", and its first bracket begins no token.
    expect(() => tokenizeScpi([{}] as never)).toThrow('at line 1, column 1');
});

test('tokens tell their places', () => {
    // The line end is two characters but one token, with the offset behind the first of them, 3,
    // and the column of the first, 2. The next line begins at offset 4, so the symbol at offset 7
    // has column 3.
    const places = tokenizeScpi('AB\r\n{x}="s" (@1)').map(({ tag, value, offset, line, column }) => [tag, value, offset, line, column]);
    expect(places).toEqual([
        ['mnemonic', 'AB', 2, 0, 2],
        ['newline', '\n', 3, 0, 2],
        ['input', '{x}', 4, 1, 0],
        ['symbol', '=', 7, 1, 3],
        ['string', '"s"', 10, 1, 6],
        ['space', ' ', 12, 1, 8],
        ['channels', '(@1)', 15, 1, 11],
        ['end', '', 16, 1, 12]
    ]);
});
