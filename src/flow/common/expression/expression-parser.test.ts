/*
 * Checks the parser and the template functions by comparing trees in written form, error messages
 * with their offsets, and the places of nodes. The helper write() turns a tree into a text with
 * brackets around its operations, so one line of a table shows both how operators bind and what
 * the nodes hold.
 */
import { expect, test } from 'vitest';
import { type ExpressionNode, visitExpressionNodes } from './expression-node.ts';
import { expressionParser } from './expression-parser.ts';
import { templateLiteralToExpression, templateLiteralToExpressions, toStringLiteral } from './template-literal.ts';

/** The tree as a text with a bracket around every operation. */
function write(node: ExpressionNode): string {
    switch (node.type) {
        case 'Literal':
            // Quotes appear around texts alone, so the number 1 and the text "1" differ in the
            // expected form.
            return JSON.stringify(node.value);
        case 'Identifier':
            return node.name;
        case 'TextResource':
        case 'JSONLiteral':
            // The type is written too, because the content alone would look like a name or a
            // record.
            return `${node.type}<${node.value}>`;
        case 'BinaryExpression':
        case 'LogicalExpression':
            return `(${write(node.left)} ${node.operator} ${write(node.right)})`;
        case 'UnaryExpression':
            return `(${node.operator}${write(node.argument)})`;
        case 'ConditionalExpression':
            return `(${write(node.test)} ? ${write(node.consequent)} : ${write(node.alternate)})`;
        case 'CallExpression':
            return `${write(node.callee)}(${node.arguments.map(write).join(', ')})`;
        case 'MemberExpression':
            return node.computed ? `${write(node.object)}[${write(node.property)}]` : `${write(node.object)}.${write(node.property)}`;
        case 'ArrayExpression':
            return `[${node.elements.map(write).join(', ')}]`;
        case 'ObjectExpression':
            return `{${node.properties.map(({ key, value }) => `${write(key)}: ${write(value)}`).join(', ')}}`;
    }
}

// The second row lists operators from the weakest to the strongest, so each bracket opens inside
// the one before. In the row of numbers 017 is octal, 15, and the last has more digits than a
// double can hold, hence the zeros at its end.
test.each([
    ['a + b * c - d', '((a + (b * c)) - d)'],
    ['a || b && c | d ^ e & f == g < h << i + j % k', '(a || (b && (c | (d ^ (e & (f == (g < (h << (i + (j % k))))))))))'],
    ['a ? b : c ? d : e', '(a ? b : (c ? d : e))'],
    ['-a.b[1].c', '(-a.b[1].c)'],
    ['!-~+a', '(!(-(~(+a))))'],
    ['(a + b) * c', '((a + b) * c)'],
    ['Math.max(1, [2, 3], {x: a, y: "b"})', 'Math.max(1, [2, 3], {x: a, y: "b"})'],
    ['{"xaxis": {"type": "log"}}', '{xaxis: {type: "log"}}'],
    ['0x1F + 017 + 0b11 + .5 + 1e3 + 1.5f + 12345678901234567890', '((((((31 + 15) + 3) + 0.5) + 1000) + 1.5) + 12345678901234567000)'],
    ['T"some id" + T', '(TextResource<some id> + T)'],
    ['JSON({"a": ")"})', 'JSONLiteral<{"a": ")"}>'],
    ['json`{"a": "`"}`.a', 'JSONLiteral<{"a": "`"}>.a'],
    ['JSON.parse(JSON) + json', '(JSON.parse(JSON) + json)'],
    ['true && null == false', '(true && (null == false))'],
    [String.raw`"\"\\\n\x41\u0042" + 'it'`, String.raw`("\"\\\nAB" + "it")`],
    [String.raw`"\u{1F600}\u{41}"`, '"😀A"'],
    ['\u00a0$index\n', '$index']
])('%s is read as %s', (text, expected) => {
    expect(write(expressionParser.parse(text))).toBe(expected);
});

// The third value is an offset from 0, while the column in the message counts from 1: offset 6 is
// column 7. An expression that breaks off is reported right behind its last sign, not behind the
// blanks that follow, as "a +  " shows.
test.each([
    ['', 'Expected a value but the expression ends (column 1)', 0],
    ['(a + b', 'Expected ")" to close the "(" at column 1 but the expression ends (column 7)', 6],
    ['a +  ', 'Expected a value but the expression ends (column 4)', 3],
    ['a\n  b', 'Expected an operator but found "b" (line 2, column 3)', 4],
    ['a = 1', '"=" can not be used here: to compare, write "==" (column 3)', 2],
    ['1 + 2x', '"2x" is not a number (column 5)', 4],
    ['f("a', 'The closing " of the text is missing (column 3)', 2],
    ['/*a*/ + 1', 'The placeholder /*a*/ is not replaced (column 1)', 0],
    ['a /* sum of all */', 'An expression can not hold comments (column 3)', 2],
    ['a # b', 'Unexpected character "#" (column 3)', 2],
    ['{1: 2}', 'Expected a field name but found "1" (column 2)', 1]
])('%j is refused: %s', (text, message, start) => {
    expect(() => expressionParser.parse(text)).toThrow(expect.objectContaining({ message, start }));
});

// The three texts reach the limit in different ways: brackets through parseExpression, signs
// through parseUnary, and the member chain, which is read in a loop, through the height of its
// tree.
test.each(['('.repeat(10_000), '-'.repeat(10_000), `a${'.a'.repeat(10_000)}`])(
    'a text of endless depth is refused before it exhausts the stack',
    text => {
        expect(() => expressionParser.parse(text)).toThrow('nested too deeply');
    }
);

test('every node knows its place in the text', () => {
    const text = ' (a + b) * max[1].x ';
    const places = [...visitExpressionNodes(expressionParser.parse(text))].map(({ location }) => text.slice(location.start.offset, location.end.offset));
    // The root starts at the bracket, but a + b excludes its brackets, as they make no node. The
    // blanks around the text belong to nobody.
    expect(places).toEqual(['(a + b) * max[1].x', 'a + b', 'a', 'b', 'max[1].x', 'max[1]', 'max', '1', 'x']);
});

test('every call gives a tree of its own', () => {
    const first = expressionParser.parse('a + 1');
    // If trees were shared between calls, this mark would show up in the second one.
    first.valueType = 'integer';
    expect(expressionParser.parse('a + 1').valueType).toBeUndefined();
});

// Two values side by side get an empty text in front, so that + joins them: hours 1 and minutes 2
// must not become 3. A single {speed} gets none and keeps its type. Empty braces, and braces with
// a blank after the opening one, stay text.
test.each([
    ['U = {u + 1} V', '"U = " + (u + 1) + " V"'],
    ['{speed}', '(speed)'],
    ['{hours}{minutes} h', '"" + (hours) + (minutes) + " h"'],
    ['a{hours}{minutes}', '"a" + (hours) + (minutes)'],
    ['JSON {} and {value}!', '"JSON {} and " + (value) + "!"'],
    ['{x} and { y}', '"{x} and { y}"'],
    ['', '']
])('the template %j becomes %s', (template, expression) => {
    expect(templateLiteralToExpression(template)).toBe(expression);
});

test('the parts of a template are where the braces are', () => {
    // The ranges include both braces, and `end` is exclusive: {bc} fills offsets 1 to 4.
    expect(templateLiteralToExpressions('a{bc}{de}')).toEqual([{ start: 1, end: 5 }, { start: 5, end: 9 }]);
});

test('any text can be written as a literal', () => {
    // Holds what is easily lost in writing a literal: quotes, a backslash, line ends, the line
    // separator U+2028, and $&, which String.replace would take for the matched text.
    const text = 'a "b"\\ \n\t\r\u2028$&';
    expect(expressionParser.parse(toStringLiteral(text))).toMatchObject({ type: 'Literal', value: text });
});
