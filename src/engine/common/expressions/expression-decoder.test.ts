/*
 * Compares the editor's evaluator with the engine's ExpressionDecoder on the same texts, for
 * values as well as failures, and then tests what belongs to the engine: the words it reads, the
 * conversion on assignment, and when arrays and structures are copied. ExampleFlow builds the
 * words of a text, decodes them and runs them on its own variables, which last from one assign or
 * evaluate to the next. The tests make new flows, so that a change in one can't reach another.
 */
import { describe, expect, test } from 'vitest';
import { buildExpressionNode, buildTargetNode } from '../../../flow/common/expression/compiler.ts';
import { Evaluation, makeEvaluator } from '../../../flow/common/expression/evaluator.ts';
import { expressionParser } from '../../../flow/common/expression/expression-parser.ts';
import { makeEndInstruction, makeEndInstructionWithType } from '../../../flow/common/expression/instructions.ts';
import { ExampleAssets, exampleScope, exampleTypes, exampleValues } from '../../../flow/common/expression/testing/example-scope.ts';
import { findValueTypeInExpressionNode } from '../../../flow/common/expression/value-type-pass.ts';
import { markAsJson } from '../values/containers.ts';
import { FlowTypes } from '../values/flow-types.ts';
import { VariableList } from '../values/variable-list.ts';
import { ExpressionDecoder } from './expression-decoder.ts';

const VOLTAGE = 3.3;
const dataContext = { has: (name: string) => name in exampleValues, get: (name: string) => exampleValues[name] };
/**
 * The input value and the timeline position must match those in the frame of ExampleFlow, or the
 * two sides would differ for reasons other than their code.
 */
const evaluation = new Evaluation(exampleScope, dataContext, { getInputValue: () => VOLTAGE, timelinePosition: 1.5 });

function evaluateInEditor(text: string): unknown {
    const root = expressionParser.parse(text);
    findValueTypeInExpressionNode(exampleScope, root);
    return makeEvaluator(root)(evaluation);
}

/** A flow with the values of the example, and a build that numbers what its expressions name. */
class ExampleFlow {
    readonly assets = new ExampleAssets();
    readonly types = new FlowTypes(exampleTypes.types);
    /**
     * Cloned because assignments can change a value where it is, and the editor side reads the
     * same example values. A global speed of type double takes the value under lib.speed, 0.5, and
     * any other speed takes 7, which is why lib.speed + speed is 7.5.
     */
    readonly globals = new VariableList(
        this.assets.globals.map(({ name, type }) => this.types.values.convert(structuredClone(exampleValues[name === 'speed' && type === 'double' ? 'lib.speed' : name]), type))
    );
    /**
     * The voltage stands at index 1, which is the index in its word 0x2001.
     */
    readonly frame = { inputs: [undefined, VOLTAGE], locals: new VariableList(exampleScope.localVariables.list.map(({ name }) => exampleValues[name])), page: { timelinePosition: 1.5 } };
    readonly sent: unknown[] = [];

    words(text: string, isTarget = false): number[] {
        const root = expressionParser.parse(text);
        const type = findValueTypeInExpressionNode(exampleScope, root, isTarget);
        // A target ends with its type, which decodeTarget reads from behind the end word to choose
        // the conversion.
        if (isTarget) return [...buildTargetNode(this.assets, exampleScope, root), ...makeEndInstructionWithType(this.assets, type)];
        return [...buildExpressionNode(this.assets, exampleScope, root), makeEndInstruction()];
    }

    /**
     * Made anew on each access from the constants that the build has collected so far. The state
     * is in globals and frame, so a new decoder loses nothing.
     */
    get decoder(): ExpressionDecoder {
        const { globals, types } = this;
        // A JSON constant holds a number counted from 1, so 1 stands for jsonValues[0].
        const constants = this.assets.constants.map(({ value, valueType }) =>
            valueType === 'json' ? markAsJson(this.assets.jsonValues[(value as number) - 1]) : value
        );
        // Inherits from the shared evaluation and replaces translate on the new object alone, so
        // the editor side keeps its own.
        const context = Object.assign(Object.create(evaluation) as Evaluation, { translate: (index: unknown) => ['Zdravo'][Number(index)]! });
        return new ExpressionDecoder({ constants, globals, types, context, getHostField: () => undefined });
    }

    evaluate(text: string): unknown {
        // The words must be built before the decoder is fetched, because building adds the
        // constants that they refer to.
        const words = this.words(text);
        return this.decoder.decode(words)(this.frame);
    }

    assign(target: string, value: unknown): void {
        const words = this.words(target, true);
        // Keeps what is sent and ignores which output it went to.
        this.decoder.decodeTarget(words, 0, (_frame, _output, sent) => this.sent.push(sent)).assign(this.frame, value);
    }
}

// Some results follow from JavaScript: 1 << 33 shifts by 33 mod 32 = 1 and gives 2, and -7 % 3
// takes the sign of the left side. In the long conditional 7 - 2.5 * 2 = 2 is not above the width
// of 100, so it gives "abc" + 7.
test.each([
    ['1 + 2 * 3', 7],
    ['7 / 2', 3.5],
    ['-7 % 3', -1],
    ['1 << 33', 2],
    ['0.1 + 0.2', 0.1 + 0.2],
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
    ['Flow.makeValue("Point", {x: speed})', { x: 7, y: 0, label: '' }],
    ['Flow.makeArrayValue("array:double", [1, level])', [1, 2.5]],
    ['$index * 10 + $indexes[1]', 41],
    ['$indexes == $indexes', true],
    ['Flow.index(1)', 1],
    ['T"hello" + "!"', 'Zdravo!'],
    ['System.Platform + System.ProjectFolder', 'linux/p'],
    ['JSON({"a": [1, ")"]})', { a: [1, ')'] }],
    ['JSON.get(JSON({"a.b": {"c": 5}}), "a\\\\.b.c")', 5],
    ['Flow.pageTimelinePosition() + 0.5', 2],
    ['Math.max(speed, width, 3) + Math.round(2.345, 2)', 102.35],
    ['String.format("%05.1f|%-4s|%x", level, title, 255)', '002.5|abc |ff'],
    ['Array.join(Array.append(values, speed), ";")', '10;20;30;7'],
    // What doesn't count may fail.
    ['isOn ? 1 : Array.length(speed)', 1],
    ['missing != null && Array.length(missing) > 0', false],
    ['missing == null || Array.length(missing) > 0', true]
])('%s is %j in the editor and in the engine', (text, expected) => {
    expect(evaluateInEditor(text)).toEqual(expected);
    expect(new ExampleFlow().evaluate(text)).toEqual(expected);
});

test('a sum may have any number of terms', () => {
    // Each further + nests one level deeper on the left, which would be one nested call per term.
    // Beyond MAX_DEPTH the decoder turns the terms into steps of a loop; in the second text the
    // right sum runs its own loop inside a step of the left one.
    const sum = Array.from({ length: 20_000 }, () => '1').join(' + ');
    expect([evaluateInEditor(sum), new ExampleFlow().evaluate(`${sum} > 5 && ${sum} > 6`)]).toEqual([20_000, true]);
});

// The two rows with && and || are the counterpart of those above that may fail unnoticed: here the
// failing side is needed, after true && or as the left side of ||.
test.each([
    ['Array.length(speed)', /must be an array/],
    ['values[missing]', /is undefined/],
    ['true && Array.length(speed)', /must be an array/],
    ['Array.length(speed) > 0 || true', /must be an array/],
    ['1 + Crypto.sha256(speed)', /must be a blob/]
])('%s fails in the editor and in the engine', (text, message) => {
    expect(() => evaluateInEditor(text)).toThrow(message);
    expect(() => new ExampleFlow().evaluate(text)).toThrow(message);
});

test('words are operands from left to right, then the operation', () => {
    // A new flow for each text, so the first constant that a text adds has index 2 every time.
    const words = (text: string) => new ExampleFlow().words(text);
    expect(words('speed - width')).toEqual([0x6000, 0x4000, 0xc001, 0xe000]);
    expect(words('values[2]')).toEqual([0x6005, 0x0002, 0xa000, 0xe000]);
    // Test, consequent and alternate are all pushed, without jumps, and the operation takes the
    // three together.
    expect(words('isOn ? voltage : 1')).toEqual([0x6003, 0x2001, 0x0002, 0xc016, 0xe000]);
    // Where the type is declared a field is a number, and a fraction keeps its eight bytes.
    const flow = new ExampleFlow();
    // Called for the constants that it adds; the words themselves are not needed.
    flow.words('corner.label + data.x + 0.1');
    // Skips the two constants that are there beforehand. The label is field 2 after x and y, while
    // data has no declared fields, so its x stays a name.
    expect(flow.assets.constants.slice(2)).toEqual([
        { value: 2, valueType: 'integer' },
        { value: 'x', valueType: 'string' },
        { value: 0.1, valueType: 'double' }
    ]);
});

describe('an assignment converts to the type of the place', () => {
    // A row has the target, the value, the text to read afterwards and what that gives. With isOn
    // true, !isOn ? level : speed stores 2.5 as 2: the type of the chosen branch counts, not that
    // of the other. In values[counter - 2] the counter is 3, so element 1 takes the 1.5 as 1.
    test.each([
        ['speed', '99.5', 'speed', 99],
        ['level', '99.5', 'level', 99.5],
        ['values[counter - 2]', 1.5, 'values', [10, 1, 30]],
        ['corners[0].x', 99.5, 'corners', [{ x: 99, y: 4, label: 'b' }]],
        ['isOn ? speed : level', 2.5, 'speed', 2],
        ['isOn ? level : speed', 2.5, 'level', 2.5],
        ['!isOn ? level : speed', 2.5, 'speed', 2],
        ['color', 1.7, 'color', 1],
        ['values', [1.5, '2'], 'values', [1, 2]],
        ['corner', { x: 1 }, 'corner', { x: 1, y: 0, label: '' }],
        ['corners', [{ label: 5 }], 'corners', [{ x: 0, y: 0, label: '5' }]],
        ['title', null, 'title', null]
    ])('%s = %j', (target, value, read, expected) => {
        const flow = new ExampleFlow();
        flow.assign(target, value);
        expect(flow.evaluate(read)).toEqual(expected);
    });

    // The array has elements 0 to 2, so an assignment to values[3] is refused rather than making
    // it longer.
    test.each([
        ['color', 'B', '"B" is not a number'],
        ['values', [1, 'x'], '"x" is not a number'],
        ['values', 5, '"5" is not an array'],
        ['corner', 5, '"5" is not a struct:Point'],
        ['values[3]', 5, 'There is no element 3']
    ])('%s = %j fails', (target, value, message) => {
        expect(() => new ExampleFlow().assign(target, value)).toThrow(message);
    });

    test('an output sends it', () => {
        const flow = new ExampleFlow();
        // The condition picks the output, and the text is converted to a whole number before it is
        // sent.
        flow.assign('isOn ? result : speed', '7.5');
        expect(flow.sent).toEqual([7]);
    });
});

describe('structures and arrays behave as copies', () => {
    test('whoever keeps one has a value of his own', () => {
        const flow = new ExampleFlow();
        flow.assign('data', flow.evaluate('corners'));
        // Now both data and this constant hold what corners contains, so the next change has to
        // leave their version alone.
        const seen = flow.evaluate('corners[0]');
        flow.assign('corners[0].x', 50);
        // A second change after the copy, which must add to the first one and not start again from
        // the old structure.
        flow.assign('corners[0].y', 60);
        flow.assign('corner', flow.evaluate('corners[0]'));
        // Here the variable that received the structure changes, and corners[0] must keep its 50.
        flow.assign('corner.x', 70);
        expect([seen, flow.evaluate('data'), flow.evaluate('corners'), flow.evaluate('corner')]).toEqual([
            { x: 3, y: 4, label: 'b' },
            [{ x: 3, y: 4, label: 'b' }],
            [{ x: 50, y: 60, label: 'b' }],
            { x: 70, y: 60, label: 'b' }
        ]);
    });

    test('one that nobody else holds is changed where it is', () => {
        const flow = new ExampleFlow();
        // Gives the variable an array of its own, whatever it shared before, so that the next
        // change has no reason to copy.
        flow.assign('values[0]', 1);
        // Global 5 is values, as in the word 0x6005. It is fetched with peek because evaluate
        // would hand the array out, and the next change would then copy it.
        const own = flow.globals.peek(5);
        // Taking the length inside the index is a mere look at the array and must not count as
        // holding it.
        flow.assign('values[Array.length(values) - 1]', 2);
        expect(flow.evaluate('values[0] + values[2]')).toBe(3);
        expect(flow.globals.peek(5)).toBe(own);
    });

    test('a change of one in a list copies no other, also when the list is kept elsewhere', () => {
        const flow = new ExampleFlow();
        // The list now has three elements, and the last two come from the same corner.
        flow.assign('corners', flow.evaluate('Array.append(Array.append(corners, corner), corner)'));
        const kept = flow.evaluate('corners') as unknown[];
        // Taken as text before the changes, since kept itself would show a change made in place.
        const texts = JSON.stringify(kept);
        flow.assign('corners[1].x', 50);
        flow.assign('corners[1].y', 60);
        const changed = flow.evaluate('corners') as unknown[];
        // Element 1 is a new object, while 0 and 2 are still the very objects in the kept list.
        expect([JSON.stringify(kept), changed[1], changed.map((corner, i) => corner === kept[i])]).toEqual([texts, { x: 50, y: 60, label: 'a' }, [true, false, true]]);
        flow.assign('corners[1].x', 70);
        // The list fetched after the first changes must keep its 50 too. Element 2 still has the x
        // of corner, 1, so the sum is 71.
        expect([changed[1], flow.evaluate('corners[1].x + corners[2].x')]).toEqual([{ x: 50, y: 60, label: 'a' }, 70 + (kept[2] as { x: number }).x]);
    });

    test('what an element takes is not copied before one of both changes', () => {
        const flow = new ExampleFlow();
        flow.assign('corners[0]', flow.evaluate('corner'));
        // Both are fetched before the change, while they should still be one and the same object.
        const [corner, element] = [flow.evaluate('corner'), flow.evaluate('corners[0]')];
        const text = JSON.stringify(corner);
        flow.assign('corners[0].x', 50);
        expect([element === corner, JSON.stringify(flow.evaluate('corner')), flow.evaluate('corners[0].x')]).toEqual([true, text, 50]);
    });

    test('JSON values are shared', () => {
        const flow = new ExampleFlow();
        flow.assign('data', flow.evaluate('JSON({"a": [1, 2]})'));
        const json = flow.evaluate('data');
        // Unlike the structures above, a JSON value is changed where it is, so json, fetched
        // earlier, shows the 5 as well.
        flow.assign('data.a[0]', 5);
        expect(json).toEqual({ a: [5, 2] });
    });
});

test('words without an end are refused', () => {
    // The one word pushes a constant and nothing follows, so decoding itself fails, before there
    // is a function to run.
    expect(() => new ExampleFlow().decoder.decode([0x0000])).toThrow('no end');
});
