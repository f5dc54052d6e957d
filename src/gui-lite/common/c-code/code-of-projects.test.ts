/*
 * Checks the C code and the error messages that lite projects lead to. Each test describes a
 * project as JSON, opens it and compiles it into a program, then compares either the collected
 * problems or the printed text. The imports without names register the actions, pages and widgets
 * that the JSON refers to by type. Name checks are a separate step after compiling, so tests that
 * expect such errors call it themselves.
 */
import { expect, test } from 'vitest';
import '../../../actions/common/register-actions.ts';
import { getExpressionScope } from '../../../flow/common/expression/object-scope.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import '../../../pages/common/register-pages.ts';
import '../../../widgets/common/register-widgets.ts';
import { Problems } from '../program/problems.ts';
import { compileProgram } from '../program/program.ts';
import { Variables } from '../program/variables.ts';
import { convertTo } from '../values/convert-code.ts';
import { checkNames, Names } from './names.ts';
import { printCode } from './print-code.ts';
import { SectionPrinter } from './sections.ts';

const page = (json: object = {}) => ({ name: 'Main', components: [], connectionLines: [], ...json });
/**
 * What a test passes replaces a whole list of the defaults and isn't merged into it: a test with
 * its own userPages no longer has the local variable x.
 */
const open = (json: object = {}) =>
    openProject({
        projectType: 'qel-gui-lite',
        globalVariables: [
            { name: 'n', type: 'integer', defaultValue: '0' },
            { name: 'a', type: 'string', size: 16, defaultValue: '""' },
            { name: 't', type: 'float', defaultValue: '0' },
            { name: 'on', type: 'boolean', defaultValue: 'false' },
            { name: 'color', type: 'enum:Color', defaultValue: '0' },
            { name: 'far', type: 'integer', native: true }
        ],
        enums: [{ name: 'Color', members: [{ name: 'Red', automaticValue: true }] }],
        styles: [{ name: 'default' }],
        userPages: [page({ localVariables: [{ name: 'x', type: 'integer', defaultValue: '0' }] })],
        ...json
    });

// Sums are computed as unsigned and cast back, because overflow of signed integers is undefined in
// C. A percent sign from a literal is doubled, as it ends up in a format string. The native
// variable is read through its getter. In the last row, é becomes its two UTF-8 bytes in octal,
// and the question mark is escaped so that no trigraph can arise.
test.each([
    ['a + 1', 'String_format(&qelgui_ctx, "%s%d", global_vars.a, 1)'],
    ['"x" + "y"', '"xy"'],
    ['"50%" + n', 'String_format(&qelgui_ctx, "50%%%d", global_vars.n)'],
    ['"T=" + String.format("%.1f", t)', 'String_format(&qelgui_ctx, "T=%.1f", global_vars.t)'],
    ['String.format("%ld%s", t, n)', 'String_format(&qelgui_ctx, "%d%s", qelgui_float_to_int(global_vars.t), String_format(&qelgui_ctx, "%d", global_vars.n))'],
    ['"On: " + on', 'String_format(&qelgui_ctx, "On: %s", global_vars.on ? "true" : "false")'],
    ['a == "on"', 'strcmp(global_vars.a, "on") == 0'],
    ['-(n + x) * 3.0', '(int)(-((unsigned)global_vars.n + Main_page_local_vars.x)) * 3.0f'],
    ['n / 2 + n % far', '(int)((unsigned)(global_vars.n / 2) + qelgui_remainder(global_vars.n, get_far()))'],
    ['color == Color.Red && a', '(global_vars.color == Color_Red) && (strcmp(global_vars.a, "") != 0)'],
    ['Math.PI', '3.141592653589793'],
    ['"é\\n?" + Math.PI', 'String_format(&qelgui_ctx, "\\303\\251\\n\\?%.4g", 3.141592653589793)']
])('%s is %s in C', (text, code) => {
    const project = open();
    const variables = new Variables(project, new Problems());
    // The result isn't used; the call is there for what it leaves in the variables, as some rows
    // use the page's local x.
    variables.ofFlow(project.userPages[0]!);
    const compiled = variables.compileOrThrow(getExpressionScope(project.userPages[0]!), text);
    expect(printCode(compiled, new Names(compileProgram(project)).getVariable)).toBe(code);
    // Rows that yield numbers or booleans must be convertible to a string too.
    expect(convertTo(compiled, 'string')!.type).toBe('string');
});

/**
 * Widgets share the id "w" unless told otherwise, which is why the row with 88 of them clears it.
 */
const widget = (type: string, json: object = {}) => ({ type: `${type}Widget`, objID: 'w', left: 0, top: 0, width: 10, height: 10, customInputs: [], customOutputs: [], ...json });
const action = (type: string, objID: string, json: object = {}) => ({ type: `${type}ActionComponent`, objID, customInputs: [], customOutputs: [], ...json });
const line = (source: string, output: string, target: string, input = '@seqin') => ({ source, output, target, input });
/**
 * The row that uses these connects Log back to IsTrue, so the loop has no Delay in it.
 */
const again = [action('Start', 's'), action('IsTrue', 'b', { value: 'on' }), action('Log', 'l', { value: 'n' })];

test.each([
    ['a widget that the library lacks', page({ components: [widget('Slider')] }), 'The device has no Slider'],
    ['a name with a blank', page({ name: 'My page' }), '"My page" can\'t be a name in C: it takes letters, digits and "_"'],
    ['a widget far away', page({ components: [widget('Rectangle', { left: 40000 })] }), 'The device has no room for places and sizes beyond 32767'],
    ['a function that the library lacks', page({ components: [widget('Text', { data: 'Math.sin(t)' })] }), 'The device has no function Math.sin'],
    ['a list', page({ components: [widget('Text', { data: '[1, 2]' })] }), 'The device has no form for [1, 2]'],
    ['a text for a number', page({ components: [widget('Text', { data: 'String.format("%d", a)' })] }), '"%d" can\'t show a value of the type string'],
    ['too few values', page({ components: [widget('Text', { data: 'String.format("%d")' })] }), 'There is no value for "%d"'],
    ['more widgets than there is room for', page({ components: Array.from({ length: 88 }, () => widget('Rectangle', { objID: undefined })) }), 'The page can show 88 widgets at once, and the device has room for 87'],
    [
        'a flow without a pause',
        page({ components: again, connectionLines: [line('s', '@seqout', 'b'), line('b', 'True', 'l'), line('l', '@seqout', 'b')] }),
        'The flow comes back here without a Delay: the device would do nothing else any more'
    ],
    ['an unknown page', page({ components: [action('Start', 's'), action('ShowPage', 'p', { page: 'Gone' })], connectionLines: [line('s', '@seqout', 'p')] }), 'There is no page "Gone"']
])('%s is an error at its place', (_, userPage, text) => {
    const program = compileProgram(open({ userPages: [userPage] }));
    checkNames(program);
    // The comparison is exact, so a second message fails the row. For a page, checkNames tests
    // five names made from its own, and "My page" must nevertheless be reported once.
    expect(program.problems.messages.map(message => message.text)).toEqual([text]);
    expect(program.problems.messages[0]!.object).toBeDefined();
});

test('a path may be long, but not branch for ever', () => {
    // Builds a chain from step0 to the given length. The first link leaves Start by its only
    // output; each later step is joined to the next one by every output in the list.
    const path = (length: number, step: (objID: string) => ReturnType<typeof action>, outputs: string[]) => {
        const components = [action('Start', 'step0'), ...Array.from({ length }, (_, index) => step(`step${index + 1}`))];
        const connectionLines = components.slice(1).flatMap(({ objID }, index) => (index ? outputs : ['@seqout']).map(output => line(`step${index}`, output, objID)));
        return compileProgram(open({ userPages: [page({ components, connectionLines })] }));
    };
    // One route through 3000 steps must compile without a problem, and each step must leave its
    // own assignment in the code.
    const long = path(3000, objID => action('SetVariable', objID, { entries: [{ variable: 'n', value: 'n + 1' }] }), ['@seqout']);
    expect(long.problems.messages).toEqual([]);
    expect(new SectionPrinter(long).buildDef().match(/global_vars.n = /g)).toHaveLength(3000);
    // True and False both lead to the same next step, so the number of routes doubles each time:
    // ten steps already give 1024. Following each one separately would never end, so an error is
    // expected instead.
    const branched = path(1500, objID => action('IsTrue', objID, { value: 'on' }), ['True', 'False']);
    expect(branched.problems.messages.map(({ text }) => text)).toEqual(['The path has too many branches up to here: let an action do a part of it']);
});

test('an action that calls itself whatever happens is an error, also by way of another one', () => {
    // Makes an action that calls another one. With a condition, the call hangs on the True output,
    // so the action can also finish without it.
    const calls = (name: string, other: string, condition: ReturnType<typeof action>[] = []) => {
        const steps = [action('Start', `${name}s`), ...condition, action('CallAction', `${name}c`, { action: other })];
        return { name, implementationType: 'flow', components: steps, connectionLines: steps.slice(1).map((step, index) => line(steps[index]!.objID, index ? 'True' : '@seqout', step.objID)) };
    };
    const actions = [calls('a', 'b'), calls('b', 'a'), calls('c', 'c', [action('IsTrue', 'i', { value: 'on' })]), calls('d', 'a')];
    const { messages } = compileProgram(open({ actions })).problems;
    // a and b call each other unconditionally. c may stop when its condition is false, and d
    // merely leads into the circle without being part of it, so neither is reported.
    expect(messages.map(({ object }) => (object as { name?: string }).name)).toEqual(['a', 'b']);
});

test('what the generated code already has a name for can\'t be called the same', () => {
    // The Delay is needed for the generated name delay_1 to exist at all.
    const waits = page({ components: [action('Start', 's'), action('Delay', 'd', { milliseconds: '1' }), action('Log', 'l', { value: 'n' })], connectionLines: [line('s', '@seqout', 'd'), line('d', '@seqout', 'l')] });
    const names = ['delay_1', 'show_page_Main', 'STYLE_DEFAULT', 'uint8_t', 'qelgui_refresh', 'strcmp', 'round'];
    const program = compileProgram(open({ userPages: [waits], actions: names.map(name => ({ name, implementationType: 'native', components: [], connectionLines: [] })) }));
    checkNames(program);
    const told = program.problems.messages.map(({ text }) => /^"(\w+)" can't be used: something else/.exec(text)?.[1]);
    // Actions are checked before pages, so show_page_Main is still free when its action comes
    // along. The page then wants the same name for its function, which puts the complaint on Main,
    // at the end. The name round is accepted.
    expect(told).toEqual(['delay_1', 'STYLE_DEFAULT', 'uint8_t', 'qelgui_refresh', 'strcmp', 'Main']);
});

test('the name of a font takes no line of code into its comment', () => {
    // The name ends in a single backslash. At the end of a // comment, C would join the next line
    // to it and the declaration there would vanish, so the backslash must be gone from the output.
    const font = { name: 'C:\\', glyphs: [{ encoding: 32, dx: 4, width: 0, height: 0, x: 0, y: 0 }] };
    const code = new SectionPrinter(compileProgram(open({ fonts: [font], styles: [{ name: 'default', font: 'C:\\' }] }))).buildDef();
    expect(code).toContain('// Font: C:\nstatic const');
});

test('a project without fonts, themes and widgets has complete code', () => {
    const printer = new SectionPrinter(compileProgram(open()));
    expect(printer.buildDecl()).toContain('int get_far(void);');
    // C has neither empty arrays nor, in its standard form, empty structures; hence the single
    // NULL font and the unused member.
    expect(printer.buildDef()).toMatch(/fonts\[1\] = {\n {4}NULL\n};[^]*\.font = QELGUI_NO_FONT,[^]*char unused;/);
});
