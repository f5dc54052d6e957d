/*
 * Checks how a script becomes a function that returns the value of its last statement, and how
 * flows run such scripts. The first tests call the converted text directly, without a flow. The
 * later ones open a project, once to see which outputs of a script can be deleted, and once to run
 * a broken script beside a working one.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { toFunctionBody } from '../../../actions/common/scripts/completion-value.ts';
import { describeFlow } from '../../../actions/common/testing/describe-flow.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { canDelete } from '../../../project/common/store/items.ts';
import { WasmRuntime } from '../../common/simulator/wasm-runtime.ts';
import { openOutsidePage } from '../testing/run-outside.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

// Declarations have no value of their own, so "3; var b = o.a" still gives 3. Statements inside
// functions and getters must stay as they are: the 5 in the getter is not a result.
test.each([
    ['1 + 1', 2],
    ['var a = 2;\na * 3;', 6],
    ['if (false) 1; else { 5 }', 5],
    ['let sum = 0; for (let i = 0; i < 4; i++) { sum += i }', 6],
    ['function twice(x) { x; return x * 2 }\ntwice(4), 7', 7],
    ['({ a: 1 }).a // one', 1],
    ['const o = { get a() { 5; return 2 } }; 3; var b = o.a', 3],
    ['var nothing = 1', undefined]
])('"%s" gives %s', (text, value) => {
    expect(new Function(toFunctionBody(text))()).toBe(value);
});

test('a script can not wait, but functions in it can', () => {
    // The body is run by a plain function whose result is used at once, so an "await" at the top
    // level is refused while converting. In an inner async function it is left alone, as the
    // promise itself is then the value.
    expect(() => toFunctionBody('const answer = await fetch("x")')).toThrow('"await" is not possible here: the result must be there at once');
    expect(() => toFunctionBody('await fetch("x")')).toThrow('"await"');
    expect(new Function(toFunctionBody('typeof (async () => { await 1 })()'))()).toBe('object');
    expect(new Function(toFunctionBody('const o = { async wait() { await 1 } }; typeof o.wait()'))()).toBe('object');
});

test('a script keeps its last output: a file without any would get it back', () => {
    const flow = describeFlow({ script: { type: 'EvalJSExpr', expression: '1', customOutputs: ['result', 'x'].map(name => ({ name, type: 'any' })) } }, []);
    const project = openProject({ userPages: [{ name: 'Main', ...flow }] });
    const { customOutputs } = (project.userPages[0] as Page).components[0]!;
    // With two outputs either may go. After one is deleted, the same list holds a single output,
    // and that one is locked.
    expect(customOutputs.map(canDelete)).toEqual([true, true]);
    getProjectStore(project).deleteObject(customOutputs[0]!);
    expect(customOutputs.map(canDelete)).toEqual([false]);
});

test('flows run scripts with their values; one that can not be read fails alone', async () => {
    openOutsidePage();
    const told = vi.spyOn(console, 'error').mockImplementation(() => {});
    onTestFinished(() => told.mockRestore());
    const script = (expression: string) => ({ type: 'EvalJSExpr', expression, catchError: true });
    // The message of the error that ends the run tells what was heard.
    const end = { type: 'Error', message: 'why + "; " + result', customInputs: ['why', 'result'].map(name => ({ name, type: 'any' })) };
    // "wrong" hands its error to "end" without starting it; only "right" does that. So the final
    // message shows both that the error was caught and that the other script still ran.
    const flow = describeFlow(
        { start: 'Start', wrong: script('1 +'), right: script('[{count + 1}, {count + 1} * 2, "{count * 3}"].join()'), end },
        ['start -> wrong', 'start -> right', 'wrong.@error -> end.why', 'right.result -> end.result', 'right -> end']
    );
    const project = openProject({ userPages: [{ name: 'Main', ...flow }], globalVariables: [{ name: 'count', type: 'integer', defaultValue: '4' }] });
    const runtime = new WasmRuntime(getProjectStore(project));
    onTestFinished(() => runtime.stopRuntime(false));
    void runtime.startRuntime(false);
    // With count at 4, {count + 1} gives 5 and its double 10. Inside quotes a placeholder is
    // replaced by a name like any other, but JavaScript sees plain text there, so "values._val1"
    // comes out instead of 12.
    await vi.waitFor(() => expect(runtime.error).toBe("Unexpected token ')'; 5,10,values._val1"));
    expect(told.mock.calls).toEqual([['Error in EvalJSExprActionComponent_execute', expect.any(SyntaxError)]]);
});
