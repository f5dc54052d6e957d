/*
 * Holds the engine's expression machine to the results of the editor's evaluator. One helper
 * evaluates the parsed text directly, the other compiles it to words and builds the frame that
 * they run on. Both use the same example values, so a row needs a single expected result or error
 * for the two ways. Further tests fix the order of the words, assignment to targets, the
 * protection of JSON constants and the error for a missing end.
 */
import { expect, test } from 'vitest';
import { buildExpressionNode } from '../../flow/common/expression/compiler.ts';
import { Evaluation, makeEvaluator } from '../../flow/common/expression/evaluator.ts';
import { expressionParser } from '../../flow/common/expression/expression-parser.ts';
import { makeEndInstruction, makeEndInstructionWithType } from '../../flow/common/expression/instructions.ts';
import { ExampleAssets, exampleScope, exampleValues } from '../../flow/common/expression/testing/example-scope.ts';
import { findValueTypeInExpressionNode } from '../../flow/common/expression/value-type-pass.ts';
import { assignToWords, evaluateWords, type ExpressionFrame } from './expression-machine.ts';

const VOLTAGE = 3.3;
/**
 * The test by "in" lets a name count as there even when its value is null or undefined.
 */
const dataContext = { has: (name: string) => name in exampleValues, get: (name: string) => exampleValues[name] };
/**
 * Whatever input is asked for, the answer is 3.3, which is why "voltage * 2" is expected to be
 * 6.6.
 */
const evaluation = new Evaluation(exampleScope, dataContext, { getInputValue: () => VOLTAGE, timelinePosition: 1.5 });

function evaluateInEditor(text: string): unknown {
    const root = expressionParser.parse(text);
    findValueTypeInExpressionNode(exampleScope, root);
    return makeEvaluator(root)(evaluation);
}

/**
 * With isTarget the words describe a place to assign to, and their end also carries the type of
 * that place.
 */
function compile(text: string, isTarget = false) {
    const root = expressionParser.parse(text);
    const type = findValueTypeInExpressionNode(exampleScope, root, isTarget);
    const assets = new ExampleAssets();
    const words = buildExpressionNode(assets, exampleScope, root);
    words.push(...(isTarget ? makeEndInstructionWithType(assets, type) : [makeEndInstruction()]));
    // Words refer to the entries by index, so the order here has to be that of the assets and the
    // scope. A JSON constant holds a number counted from 1, so 1 means jsonValues[0]. Two globals
    // are called speed and are told apart by their type. Globals are cloned, because the
    // assignments below would otherwise change the example values for later tests.
    const frame: ExpressionFrame = {
        constants: assets.constants.map(({ value, valueType }) => (valueType === 'json' ? assets.jsonValues[(value as number) - 1] : value)),
        inputs: [undefined, VOLTAGE],
        outputs: [undefined],
        localVariables: exampleScope.localVariables.map(({ name }) => exampleValues[name]),
        globalVariables: assets.globals.map(({ name, type }) => structuredClone(exampleValues[name === 'speed' && type === 'double' ? 'lib.speed' : name])),
        context: evaluation
    };
    return { words, frame, assets };
}

// In the example values speed is 7, level 2.5 and width 100. So "speed - level * 2" is 2, which
// isn't above 100, and the row goes on to title + speed, "abc7". The shift by 33 gives 2 because
// JavaScript takes the count modulo 32.
test.each([
    ['1 + 2 * 3', 7],
    ['7 / 2', 3.5],
    ['-7 % 3', -1],
    ['1 << 33', 2],
    ['0 || title', 'abc'],
    ['1 == "1"', true],
    ['null == missing', true],
    ['null == 0', false],
    ['speed - level * 2 > width ? "fast" : title + speed', 'abc7'],
    ['voltage * 2', 6.6],
    ['!isOn', false],
    ['color == Color.Green', true],
    ['values[1] + corners[0].y + corner.x', 25],
    ['lib.speed + speed', 7.5],
    ['data.list', [{ name: 'deep' }]],
    ['data.empty', null],
    ['missing == null ? Math.PI : 0', Math.PI],
    ['[speed, 2, [3]]', [7, 2, [3]]],
    ['Flow.makeValue("Point", {x: speed, y: 2})', { x: 7, y: 2 }],
    ['Flow.makeArrayValue("array:double", [1, level])', [1, 2.5]],
    ['$index * 10 + $indexes[1]', 41],
    ['Flow.index(1)', 1],
    ['T"hello" + "!"', 'Zdravo!'],
    ['JSON({"a": [1, ")"]})', { a: [1, ')'] }],
    ['JSON.get(JSON({"a.b": {"c": 5}}), "a\\\\.b.c")', 5],
    ['Flow.pageTimelinePosition() + 0.5', 2],
    ['Math.max(speed, width, 3) + Math.round(2.345, 2)', 102.35],
    ['String.format("%05.1f|%-4s|%x", level, title, 255)', '002.5|abc |ff'],
    ['Array.join(Array.append(values, speed), ";")', '10;20;30;7'],
    // A branch that isn't taken may fail.
    ['isOn ? 1 : Array.length(speed)', 1]
])('%s is %j in the editor and in the engine', (text, expected) => {
    expect(evaluateInEditor(text)).toEqual(expected);
    const { words, frame } = compile(text);
    expect(evaluateWords(words, 0, frame)).toEqual(expected);
});

// The third row shows that both sides of && are evaluated: its left side is false and the right
// one still fails. With ?: the branch not taken is left out, as the last row above checks.
test.each([
    ['Array.length(speed)', /must be an array/],
    ['values[missing]', /is undefined/],
    ['false && Array.length(speed)', /must be an array/],
    ['1 + Crypto.sha256(speed)', /must be a blob/]
])('%s fails in the editor and in the engine', (text, message) => {
    expect(() => evaluateInEditor(text)).toThrow(message);
    // Compiled outside the expectation, so that an error from the compiler fails the test and
    // isn't taken for the expected one.
    const { words, frame } = compile(text);
    expect(() => evaluateWords(words, 0, frame)).toThrow(message);
});

test('words are operands from left to right, then the operation', () => {
    expect(compile('speed - width').words).toEqual([0x6000, 0x4000, 0xc001, 0xe000]);
    expect(compile('values[2]').words).toEqual([0x6005, 0x0002, 0xa000, 0xe000]);
    // Both branches are in the words in front of the operation, so which of them counts is settled
    // during evaluation.
    expect(compile('isOn ? voltage : 1').words).toEqual([0x6003, 0x2001, 0x0002, 0xc016, 0xe000]);
});

// Each row pairs a target with a way to read the same place from the frame; speed is global 0,
// values 5 and corners 7. As counter is 3, "values[counter - 2]" is item 1. isOn is true, so the
// conditions lead to their first branch.
test.each([
    ['speed', (frame: ExpressionFrame) => frame.globalVariables[0]],
    ['values[counter - 2]', (frame: ExpressionFrame) => (frame.globalVariables[5] as number[])[1]],
    ['corners[0].x', (frame: ExpressionFrame) => (frame.globalVariables[7] as { x: number }[])[0]!.x],
    ['isOn ? result : speed', (frame: ExpressionFrame) => frame.outputs[0]],
    ['isOn ? values[Math.abs(-1)] : values[0]', (frame: ExpressionFrame) => (frame.globalVariables[5] as number[])[1]]
])('a value can be assigned to %s', (text, read) => {
    const { words, frame } = compile(text, true);
    // The text "99.5" has to arrive as the number 99, so the rows also check the conversion to the
    // target's type.
    assignToWords(words, 0, frame, '99.5');
    expect(read(frame)).toBe(99);
});

test('changing a value that came from a JSON constant leaves the constant as it is', () => {
    // Words and frame are used twice. The first result is changed to 2, and the second must still
    // be 1, which needs a copy of the constant for each evaluation.
    const { words, frame } = compile('JSON({"a": 1})');
    (evaluateWords(words, 0, frame) as { a: number }).a = 2;
    expect(evaluateWords(words, 0, frame)).toEqual({ a: 1 });
});

test('words without an end are refused', () => {
    // compile appends an end to its words, so the list is written by hand here. Evaluation has to
    // report the missing end and not run on past the last word.
    expect(() => evaluateWords([0x0000], 0, compile('1').frame)).toThrow('no end');
});
