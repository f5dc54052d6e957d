import { afterAll, beforeAll, expect, test } from 'vitest';
import { describeFlow } from '../../actions/common/testing/describe-flow.ts';
import { openProject } from '../../flow/common/testing/open-project.ts';
import { build, TestRun } from '../common/testing/run-flow.ts';
import { DeviceEngine } from './testing/device-engine.ts';

/* The functions of the expression language answer the same on a device as in the editor. */

let device: DeviceEngine;
beforeAll(async () => {
    device = await DeviceEngine.compile('9.2.2', '-O1', '-fsanitize=address,undefined', '-fno-sanitize-recover=all');
    expect(device.warnings).toBe('');
});
afterAll(() => device?.remove());

/** Widgets have nothing to do in flows. */
const NO_WIDGETS = new Proxy({}, { get: () => () => {} });

const structures = [{ name: 'Point', fields: [{ name: 'x', type: 'integer' }, { name: 'y', type: 'double' }] }];

/** One flow writes the value of each expression into the log, in both engines. */
function compare(expressions: readonly string[]): void {
    const steps = Object.fromEntries(expressions.map((value, index) => [`log${index}`, { type: 'Log', value }]));
    const lines = expressions.map((_, index) => `${index === 0 ? 'start' : `log${index - 1}`} -> log${index}`);
    const json = () => ({ projectType: 'lvgl', flowSupport: true, structures: structuredClone(structures), userPages: [{ name: 'Main', width: 100, height: 100, ...describeFlow({ start: 'Start', ...steps }, lines) }] });
    const editor = new TestRun(json(), NO_WIDGETS).start();
    const { logs, error, blocks } = device.run(build(openProject(json())).image, ['start', 'run']);
    const toRows = (texts: readonly string[]) => texts.map((text, index) => `${expressions[index]} = ${text}`);
    expect(toRows(logs)).toEqual(toRows(editor.logs));
    expect([error, blocks]).toEqual([editor.recorder.error?.message, 0]);
    expect(logs.length).toBe(expressions.length);
}

const NUMBERS = ['0', '-0.0', '1', '-1', '0.5', '-0.5', '1.5', '2.5', '-2.5', '0.1', '1.005', '-7.49', '123456.789', '2147483647', '-2147483648', '1e15', '4.5e300', '5e-324', '(0/0)', '(1/0)', '(-1/0)'];

test.each(['abs', 'sign', 'floor', 'ceil', 'trunc', 'round', 'sqrt', 'isNaN'])('Math.%s', name => compare(NUMBERS.map(number => `Math.${name}(${number})`)));

/** C libraries differ in the last digit. */
test.each(['exp', 'log', 'log2', 'log10', 'sin', 'cos', 'tan', 'asin', 'acos', 'atan'])('Math.%s', name =>
    compare(NUMBERS.map(number => `Math.round(Math.${name}(${number}), 9)`)));

test('functions of several numbers', () => {
    const pairs = NUMBERS.flatMap(first => NUMBERS.slice(0, 12).map(second => [first, second]));
    for (const name of ['min', 'max']) compare(pairs.map(pair => `Math.${name}(${pair.join(', ')}, 3)`));
    compare(NUMBERS.flatMap(number => [-3, -1, 0, 1, 2, 5, 20].map(decimals => `Math.round(${number}, ${decimals})`)));
    compare(['2, 10', '2, 0.5', '-8, 3', '0, 0', '1, (1/0)', '-1, (1/0)', '1, (0/0)', '(0/0), 0'].map(pair => `Math.pow(${pair})`));
});
