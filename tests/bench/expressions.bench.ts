/*
 * Sets the project's own expressions against the expr-eval library, with the same texts and values
 * on both sides. Three comparisons end in compare, which gives own time divided by the library's,
 * so a result below 1 means that the own code is faster. They cover texts not seen before, a
 * prepared expression evaluated again and again, and an expression compiled to words and decoded
 * as the engine does it. The last measurement has no counterpart: it checks the 50,000 expressions
 * of a generated project through workInSlices and gives the time in milliseconds.
 */
import { Parser } from 'expr-eval';
import { workInSlices } from '../../src/project/common/work-in-slices.ts';
import type { Project } from '../../src/project/common/project/project.ts';
import { getProjectStore } from '../../src/project/common/store/get-project-store.ts';
import { DataContext } from '../../src/flow/common/data-context.ts';
import { ExpressionDecoder } from '../../src/engine/common/expressions/expression-decoder.ts';
import { FlowTypes } from '../../src/engine/common/values/flow-types.ts';
import { VariableList } from '../../src/engine/common/values/variable-list.ts';
import { Evaluation } from '../../src/flow/common/expression/evaluator.ts';
import type { TypedName } from '../../src/flow/common/expression/expression-scope.ts';
import { buildExpression, checkExpression, evalExpression, type ExpressionContext } from '../../src/flow/common/expression/expression.ts';
import type { ExpressionAssets } from '../../src/flow/common/expression/instructions.ts';
import { getExpressionScope } from '../../src/flow/common/expression/object-scope.ts';
import { prepareExpression } from '../../src/flow/common/expression/prepared-expression.ts';
import { openProject } from '../../src/flow/common/testing/open-project.ts';
import { firstComponent, type TestComponent } from '../../src/flow/common/testing/test-page.ts';
import { median } from './times.ts';

export const name = 'Expressions, against expr-eval with the same texts';

const ROUNDS = 15;
const NEW_TEXTS = 20_000;
const EVALUATIONS = 200_000;
const CHECKS = 50_000;

const values = { speed: 7, level: 2.5, width: 100 };
/**
 * The project gets the values as text for defaults, while expr-eval takes the object above
 * directly. Both come from one source, so they cannot drift apart.
 */
const variables = Object.entries(values).map(([name, value]) => ({ name, type: 'double', defaultValue: String(value) }));

function time(work: () => void): number {
    const start = performance.now();
    work();
    return performance.now() - start;
}

/** Both run by turns, so that whatever else the computer does meets both. */
function compare(own: (round: number) => void, other: (round: number) => void): number {
    // The library goes first in each round, and the ratio is formed within the round. Of 15 ratios
    // the first three are left out while the code is still being compiled, and the median is taken
    // of 12.
    const ratios = Array.from({ length: ROUNDS }, (_, round) => {
        const otherTime = time(() => other(round));
        return time(() => own(round)) / otherTime;
    });
    return median(ratios.slice(3));
}

export async function run() {
    // One page with one empty component is enough: the component only serves as the place from
    // which names are looked up.
    const project = openProject({ globalVariables: variables, userPages: [{ name: 'Main', components: [{}], localVariables: [] }] });
    const component = firstComponent(project);
    const context = { dataContext: new DataContext(project), projectStore: getProjectStore(project) };
    return [
        { label: 'New texts: parsed, typed and evaluated', value: compareNewTexts(context, component), limit: 1, unit: 'x the time' },
        { label: 'Known texts: evaluated again', value: compareKnownTexts(component), limit: 0.5, unit: 'x the time' },
        { label: 'Compiled words in the flow engine', value: compareWords(component), limit: 0.2, unit: 'x the time' },
        { label: '50,000 expressions checked in slices', value: await timeChecks(), limit: 1000, unit: 'ms' }
    ];
}

function compareNewTexts(context: ExpressionContext, component: TestComponent): number {
    const parser = new Parser();
    // Each text has a number of its own, from 0 to 299,999 over all rounds, so nothing remembered
    // by text can answer for a later one. Text 5 of round 2 begins with "(speed + 40005)".
    const textsOf = (round: number) => Array.from({ length: NEW_TEXTS }, (_, i) => `(speed + ${round * NEW_TEXTS + i}) * 2 - width / level`);
    // All texts are made before the clock starts, so joining strings is not part of either time.
    const rounds = Array.from({ length: ROUNDS }, (_, round) => textsOf(round));
    return compare(
        round => rounds[round]!.forEach(text => evalExpression(context, component, text)),
        round => rounds[round]!.forEach(text => parser.parse(text).evaluate(values))
    );
}

/**
 * With the values above this is (7 + 1) * 2 - 100 / 2.5 = 16 - 40 = -24.
 */
const KNOWN_TEXT = '(speed + 1) * 2 - width / level';

/** The time of one evaluation, again and again, against that of the other library with the same values. */
function compareEvaluations(evaluate: () => unknown): number {
    const parsed = new Parser().parse(KNOWN_TEXT);
    // A fast evaluation that gives something else would be no comparison. The check is exact,
    // without a tolerance, so a new text has to give the very same number on both sides.
    if (evaluate() !== parsed.evaluate(values)) throw new Error('The results differ');
    return compare(
        () => {
            for (let i = 0; i < EVALUATIONS; i++) evaluate();
        },
        () => {
            for (let i = 0; i < EVALUATIONS; i++) parsed.evaluate(values);
        }
    );
}

function compareKnownTexts(component: TestComponent): number {
    const { evaluate } = prepareExpression(KNOWN_TEXT);
    const scope = getExpressionScope(component);
    const dataContext = { has: (name: string) => name in values, get: (name: string) => values[name as keyof typeof values] };
    // The text is prepared once, outside the time, but a new Evaluation is made for each call and
    // is counted.
    return compareEvaluations(() => evaluate(new Evaluation(scope, dataContext)));
}

function compareWords(component: TestComponent): number {
    // This array is shared: buildExpression fills it through getConstantIndex and the decoder
    // reads it, so the words must be built before they are decoded.
    const constants: unknown[] = [];
    const globals = new VariableList(Object.values(values));
    const assets: ExpressionAssets = {
        // push answers the new length, so the first constant gets index 0 and the second 1. An
        // equal constant that is asked for again gets another entry.
        getConstantIndex: value => constants.push(value) - 1,
        // The index is the place of the name in values, and globals was filled in that same order:
        // speed is 0, level 1 and width 2. A name that is not there would give -1.
        getGlobalVariableIndex: variable => Object.keys(values).indexOf((variable as TypedName).name),
        // The known text has only numbers and global variables, so these answers stand for
        // nothing. A text with resources, types, inputs or outputs would need real indexes here.
        getJSONDocumentId: () => 0,
        getTextResourceIndex: () => 0,
        getTypeIndex: () => 0,
        getComponentInputIndex: () => 0,
        getComponentOutputIndex: () => 0
    };
    const words = buildExpression(assets, undefined, component, KNOWN_TEXT);
    const context = new Evaluation(getExpressionScope(component));
    const decoder = new ExpressionDecoder({ constants, globals, types: new FlowTypes(), context, getHostField: () => undefined });
    const evaluate = decoder.decode(words);
    // One frame serves all evaluations, since the expression reads globals and leaves the frame as
    // it is.
    const frame = { inputs: [], locals: new VariableList([]), page: { timelinePosition: 0 } };
    return compareEvaluations(() => evaluate(frame));
}

/** Every property of a large project, as after each change. */
async function timeChecks(): Promise<number> {
    const project = generateProject();
    const times: number[] = [];
    for (let round = 0; round < 7; round++) {
        const start = performance.now();
        // The time runs until the last slice is done, including whatever passes between slices, as
        // that is how long someone waits for the result.
        await new Promise<void>(resolve => workInSlices(checkAll(project), resolve));
        times.push(performance.now() - start);
    }
    return median(times);
}

/**
 * The number chooses the variable and, in two of the texts, is written into the expression itself.
 * Of 50,000 texts 20,201 are different: 10,000 of each of those two, 100 of each of the other two
 * with a number, and the plain "counter".
 */
const TEXTS = [
    (i: number) => `variable_${i % 500} * 2 + counter`,
    (i: number) => `point_${i % 500}.x > ${i} ? Color.Red : Color.Green`,
    (i: number) => `String.format("%d V", variable_${i % 500}) + " at " + counter`,
    (i: number) => `Math.max(voltage, variable_${i % 500}, point_${i % 500}.y) == ${i}`,
    () => 'counter'
];

function generateProject(): Project {
    const numbers = Array.from({ length: 500 }, (_, i) => ({ name: `variable_${i}`, type: 'integer', defaultValue: '0' }));
    const points = Array.from({ length: 500 }, (_, i) => ({ name: `point_${i}`, type: 'struct:Point', defaultValue: '{x: 0, y: 0}' }));
    return openProject({
        globalVariables: [...numbers, ...points],
        structures: [{ name: 'Point', fields: ['x', 'y'].map(name => ({ name, type: 'integer' })) }],
        enums: [{ name: 'Color', members: ['Red', 'Green'].map((name, value) => ({ name, value })) }],
        userPages: Array.from({ length: 50 }, (_, page) => ({
            name: `Page ${page}`,
            components: Array.from({ length: CHECKS / 50 }, (_, i) => ({ value: TEXTS[i % TEXTS.length]!(page * 1000 + i) })),
            localVariables: [{ name: 'counter', type: 'integer', defaultValue: '0' }]
        }))
    });
}

function* checkAll(project: Project): Generator<void> {
    for (const { components } of (project as unknown as { userPages: { components: TestComponent[] }[] }).userPages)
        for (const component of components) {
            checkExpression(component, component.value);
            // Pausing after each expression lets workInSlices stop between any two of them. A
            // single check is the smallest piece and is not divided.
            yield;
        }
}
