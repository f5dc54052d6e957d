/*
 * Tests checking, compiling, evaluating and name lookup of expressions against one small project
 * that exists only in memory. Before the first test its files are provided, the main project is
 * opened and the library that it imports as "lib" comes with it; the first component of the
 * project then serves as the place where the expressions stand. Most suites are tables of an
 * expression and its result or exact error message. All of them share the same project and
 * component, so a test must not change these.
 */
import { beforeAll, describe, expect, test } from 'vitest';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { provideProjectFiles } from '../../../project/common/store/project-files.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import { DataContext } from '../data-context.ts';
import '../register-flow-language.ts';
import { firstComponent, type TestComponent } from '../testing/test-page.ts';
import type { AssignableValue } from './assignable-value.ts';
import { checkAssignableExpression, checkExpression, checkTemplateLiteralExpression, evalAssignableExpression } from './expression.ts';
import { buildAssignableExpression, buildExpression, evalConstantExpression, evalExpression } from './expression.ts';
import { resolveNames } from './resolve-names.ts';
import { ExampleAssets } from './testing/example-scope.ts';

/**
 * The default value is itself the text of an expression, so a string needs its own quotes, as in
 * '"abc"'. Left out, it is null, which the cases with "missing" rely on.
 */
const variable = (name: string, type: string, defaultValue = 'null') => ({ name, type, defaultValue });

/**
 * Some names occur more than once, and cases depend on it: "speed" is a variable here and in the
 * library and also a key inside "data", and "Shade" is both a variable and an enum. The values are
 * used in the sums further down, so changing one changes expected results.
 */
const MAIN = {
    settings: { general: { projectType: 'dashboard', imports: [{ projectFilePath: 'lib.qel-project', importAs: 'lib' }] }, build: {} },
    variables: {
        globalVariables: [
            variable('speed', 'integer', '7'),
            variable('title', 'string', '"abc"'),
            variable('color', 'enum:Color', 'Color.Red'),
            variable('values', 'array:integer', '[10, 20, 30]'),
            variable('corner', 'struct:Point', '{x: 1, y: 2}'),
            variable('corners', 'array:struct:Point', '[{x: 1}]'),
            variable('data', 'any', '{speed: 5}'),
            variable('missing', 'string'),
            variable('Shade', 'struct:Point', '{x: 3}')
        ],
        structures: [{ name: 'Point', fields: [{ name: 'x', type: 'integer' }, { name: 'y', type: 'integer' }] }],
        enums: [
            { name: 'Color', members: [{ name: 'Red', value: 0 }, { name: 'Green', value: 5 }] },
            { name: 'Shade', members: [{ name: 'Dark', value: 9 }] }
        ]
    },
    userPages: [{ name: 'Main', components: [{}], localVariables: [variable('width', 'integer', '100')] }],
    texts: {
        languages: [{ languageID: 'hr' }],
        resources: [
            { resourceID: 'hello', translations: [{ languageID: 'hr', text: 'Zdravo' }] },
            { resourceID: 'empty', translations: [{ languageID: 'hr', text: ' ' }] }
        ]
    }
};
/**
 * Its "speed" is a double of 0.5, against the integer 7 of the main project, which shows which of
 * the two was found. "corner" has the type Point, which only the main project declares. "own"
 * exists only here, so without "lib." it must stay unknown.
 */
const LIBRARY = {
    settings: { general: { projectType: 'dashboard' }, build: {} },
    variables: {
        globalVariables: [variable('speed', 'double', '0.5'), variable('own', 'integer', '1'), variable('mode', 'enum:Mode', 'Mode.On'), variable('corner', 'struct:Point', '{x: 8}')],
        structures: [],
        enums: [{ name: 'Mode', members: [{ name: 'On', value: 3 }] }]
    }
};

/**
 * Set in beforeAll, which runs after the describe bodies and the tables of test.each have been
 * evaluated. Use it only inside a test or in a function that a test calls.
 */
let project: Project;
let component: TestComponent;

beforeAll(async () => {
    // MAIN imports the library by its bare file name, so the library has to lie in the same folder
    // as the main file.
    const files: Record<string, object> = { '/p/main.qel-project': MAIN, '/p/lib.qel-project': LIBRARY };
    // Must come before openFile, which reads through it. Fetching and writing are rejected, so a
    // test that tries either gets an error.
    provideProjectFiles({
        read: async path => new TextEncoder().encode(JSON.stringify(files[path])),
        fetch: () => Promise.reject(),
        write: () => Promise.reject(),
        exists: async path => path in files
    });
    const store = ProjectStore.create({ type: 'project-editor' });
    await store.openFile('/p/main.qel-project');
    project = store.project!;
    component = firstComponent(project);
});

describe('an expression', () => {
    // There is nothing to compare: a case passes when checkExpression returns without throwing.
    test.each([
        'speed + width * voltage',
        'lib.speed > 1 ? Color.Red : color',
        'corner.x + values[$index]',
        'data.speed',
        'data.list[0].speed',
        'T"hello" + title',
        'Flow.makeValue("Point", {x: speed, y: 2})',
        'Flow.makeValue("struct:Point", {x: data})',
        'JSON({"a": 1})',
        'Flow.translate("hello")',
        'Math.PI * Math.max(1, 2, 3)'
    ])('%s passes the check', text => checkExpression(component, text));

    // Columns count from 1: "speed +" has seven characters and the value is missing behind them,
    // so column 8. "result" is refused here because it is an output, which can be written but not
    // read; the table of targets below accepts it.
    test.each([
        [undefined, 'Empty expression'],
        ['  ', 'Empty expression'],
        ['speed +', 'Expression error: Expected a value but the expression ends (column 8)'],
        ['speed + /*expr*/', 'Expression error: The placeholder /*expr*/ is not replaced (column 9)'],
        ['unknown', "identifier 'unknown' is neither input or local or global variable"],
        ['own', "identifier 'own' is neither input or local or global variable"],
        ['result', "identifier 'result' is neither input or local or global variable"],
        ['f(1)', 'Invalid call expression'],
        ['Math.fly(1)', "Unknown function 'Math.fly'"],
        ['LVGL.colorDarken(1, 2)', "Function 'LVGL.colorDarken' not supported"],
        ['Math.abs()', "In function 'Math.abs' call expected 1 arguments, but got 0"],
        ['Math.round(1, 2, 3)', "In function 'Math.round' call expected 1 to 2 arguments, but got 3"],
        ['Math.max()', "In function 'Math.max' call expected at least 1 arguments, but got 0"],
        ['Color.Blue', "Enum member 'Blue' not found in enum 'Color'"],
        ['Color[0]', "Invalid enum field type: 'Literal'"],
        ['color.Red', 'Unknown enumeration type enum:Color'],
        ['[color][0].Red', 'Unknown enumeration type enum:Color'],
        ['speed[0]', "Array type expected but found 'integer'"],
        ['corner.z', 'Member access ".z" is not allowed'],
        ['lib.slow', "Unknown variable 'slow' in import 'lib'"],
        ['lib', "identifier 'lib' is neither input or local or global variable"],
        ['lib["speed"]', "Array type expected but found 'importedProject'"],
        ['T"nope"', "text resource ID 'nope' not found"],
        ['Flow.translate(title)', 'invalid text resource ID'],
        ['Flow.makeValue("Line", {x: 1})', "Invalid type 'struct:Line'"],
        ['Flow.makeValue("Point", 1)', 'Invalid value: invalid value parameter of Flow.MakeValue'],
        ['Flow.makeValue("Point", {z: 1})', "Invalid value: unknown field 'z'"],
        ['Flow.makeValue("Point", {x: "a"})', "Invalid value: string => field 'x' should be of type 'integer'"]
    ])('%s is refused: %s', (text, message) => {
        // The whole message has to be equal. A plain string given to toThrow would also accept a
        // message that merely contains it.
        expect(() => checkExpression(component, text)).toThrow(expect.objectContaining({ message }));
    });

    test('tells where the mistake is', () => {
        // Offsets count from 0 and the end is exclusive: "speed * (corner." takes 0 to 15, so the
        // "z" is 16 to 17.
        expect(() => checkExpression(component, 'speed * (corner.z + 1)')).toThrow(expect.objectContaining({ start: 16, end: 17 }));
    });
});

// The last column is the offset of the warning in the bare expression, such as 7 for "length"
// behind "values.".
test.each([
    ['values.length > 2', 'An array has no ".length": write Array.length(values)', 7],
    ['"a\\u0000b"', 'A text ends at its first character 0: put such texts together with String.fromCodePoint(0)', 0],
    ['1 + corners.x', 'An array has no ".x": write corners[0].x', 12]
])('%s is allowed, with a warning', (text, message, start) => {
    const warnings: unknown[] = [];
    checkExpression(component, text, warning => warnings.push(warning));
    checkTemplateLiteralExpression(component, `a {${text}}`, warning => warnings.push(warning));
    // Both calls fill the same list, the bare expression first. In the template "a {" stands
    // before the expression, so the same warning has to start 3 characters later.
    expect(warnings).toEqual([expect.objectContaining({ message, start }), expect.objectContaining({ message, start: start + 3 })]);
});

// Unlike Flow.makeValue in the table of errors, which refuses an unknown field "z", the new
// element of an array only causes a warning. The start is that of the field name, not of the
// object.
test('a new element that has a field more than its structure is allowed, with a warning', () => {
    const warnings: unknown[] = [];
    checkExpression(component, 'Array.append(corners, {x: 1, z: 2})', warning => warnings.push(warning));
    expect(warnings).toEqual([expect.objectContaining({ message: 'The structure has no field "z"', start: 29 })]);
});

test.each(['speed', 'result', 'width', 'lib.speed', 'corner.x', 'values[speed + 1]', 'speed > 1 ? speed : width'])('%s can be assigned to', text => {
    checkAssignableExpression(component, text);
    // The third word from the end has to be 0xf000 for each form of target, be it a plain
    // variable, a field, an element with a computed index or a choice between two variables. Code
    // of fewer than three words gives an empty slice and fails.
    expect(buildAssignableExpression(new ExampleAssetsOf(project), undefined, component, text).slice(-3, -2)).toEqual([0xf000]);
});

// "$index" can be read, as the first table shows, but is no place to write to.
test.each([
    ['', 'empty expression'],
    ['$index', "identifier '$index' is neither output or local or global variable"],
    ['speed + 1', 'Invalid expression node "BinaryExpression"'],
    ['[speed]', 'Invalid expression node "ArrayExpression"'],
    ['color.Red', 'Unknown enumeration type enum:Color']
])('%s can not be assigned to: %s', (text, message) => {
    expect(() => checkAssignableExpression(component, text)).toThrow(expect.objectContaining({ message }));
});

test('templates are checked part by part, with places in the text as it is written', () => {
    checkTemplateLiteralExpression(component, 'U = {voltage} V, {x}');
    // The column counts from the start of the template: "U = {voltage +" has 14 characters, so the
    // missing value is at column 15.
    const message = 'Expression error: Expected a value but the expression ends (column 15)';
    expect(() => checkTemplateLiteralExpression(component, 'U = {voltage +} V')).toThrow(expect.objectContaining({ message }));
    // Quotes in the template are plain text, so the part behind them is still found and checked:
    // "nope" takes 17 to 21.
    expect(() => checkTemplateLiteralExpression(component, 'U = "{voltage}" {nope}')).toThrow(expect.objectContaining({ start: 17, end: 21 }));
});

/** Numbers the variables of a real project. */
class ExampleAssetsOf extends ExampleAssets {
    constructor(private readonly project: Project) {
        super();
    }

    /**
     * Looks for the object itself, not for its name, so the two variables called "speed" get
     * different numbers.
     */
    override getGlobalVariableIndex(variable: object): number {
        return (this.project.allGlobalVariables as object[]).indexOf(variable);
    }

    /**
     * One number serves for every type, as no expectation here looks at it.
     */
    override getTypeIndex(): number {
        return 7;
    }
}

describe('compiling', () => {
    // The default makes new assets for each call, so the last constant comes from this expression
    // alone. Pass assets only to control the numbering.
    const build = (expression: string | number | undefined, assets = new ExampleAssetsOf(project)) => ({
        words: buildExpression(assets, undefined, component, expression),
        lastConstant: assets.constants.at(-1)
    });

    // The limits of integer lie one inside those of 32 bits: 2147483646 is still an integer, while
    // 2147483647 and -2147483648 are already doubles. The last row is text and goes through the
    // parser, with the same result.
    test.each([
        [undefined, 'undefined'],
        [2147483646, 'integer'],
        [2147483647, 'double'],
        [-2147483648, 'double'],
        [1.5, 'double'],
        ['3000000000', 'double']
    ])('%s is a constant of type %s', (expression, valueType) => {
        const { words, lastConstant } = build(expression);
        // One word names the constant, and 0xe000 is the last one.
        expect(words).toHaveLength(2);
        expect(words[1]).toBe(0xe000);
        // For undefined only the words are compared; the type in its row serves just the title.
        if (expression !== undefined) expect(lastConstant!.valueType).toBe(valueType);
    });

    test('more constants than words can name are an error, not another instruction', () => {
        const assets = new ExampleAssetsOf(project);
        // Replaces the numbering on this one object, which reaches the limit without adding
        // thousands of constants.
        assets.getConstantIndex = () => 8192;
        expect(() => build('1', assets)).toThrow('Too many constants');
        assets.getConstantIndex = () => 8191;
        // 8191 is 0x1fff, the most that 13 bits hold. 8192 would set the next bit, which is why it
        // has to throw instead of giving a word.
        expect(build('1', assets).words).toEqual([0x1fff, 0xe000]);
    });

    // A choice is a target only if both of its results are: with "width" in place of the 5 it is
    // accepted above.
    test.each(['speed + 1', 'speed > 1 ? speed : 5'])('%s is no target', text => {
        expect(() => buildAssignableExpression(new ExampleAssetsOf(project), undefined, component, text)).toThrow('Expression is not assignable');
    });
});

describe('evaluation', () => {
    // A function, so that each test gets a new data context, made when the project is already
    // loaded. It holds no flow state, hence the error for the input "voltage".
    const context = () => ({ dataContext: new DataContext(project).createWithLocalVariables(firstLocals()), projectStore: getProjectStore(project) });
    const firstLocals = () => (project as unknown as { userPages: { localVariables: any[] }[] }).userPages[0]!.localVariables;

    // The form decides the type: the number 5 is a double, the text "5" an integer and "1.0" a
    // float. A computed result, as of "!true", has the type "undefined".
    test.each([
        [5, { value: 5, valueType: 'double' }],
        [true, { value: true, valueType: 'boolean' }],
        ['5', { value: 5, valueType: 'integer' }],
        ['1.0', { value: 1, valueType: 'float' }],
        ['Math.PI', { value: Math.PI, valueType: 'double' }],
        [undefined, { value: undefined, valueType: 'undefined' }],
        ['Color.Green', { value: 5, valueType: 'enum:Color' }],
        ['!true', { value: false, valueType: 'undefined' }],
        ['T"hello"', { value: 'Zdravo', valueType: 'string' }]
    ])('of the constant %j gives %j', (expression, expected) => {
        expect(evalConstantExpression(project, expression)).toEqual(expected);
    });

    // The syntax error comes without the words "Expression error:" that the other functions put
    // before it. The translation of "empty" is a single blank, which counts as not defined.
    test.each([
        ['speed', 'Not a constant'],
        ['1 +', 'Expected a value but the expression ends (column 4)'],
        ['Foo.bar', "Unknown constant 'Foo.bar'"],
        ['[1][0]', 'constant MemberExpression currently not supported'],
        ['T"empty"', 'Translation for text resource "empty" and language "hr" not defined']
    ])('of %s as a constant fails: %s', (expression, message) => {
        expect(() => evalConstantExpression(project, expression)).toThrow(expect.objectContaining({ message }));
    });

    // The first row is 7 * 2 + 0.5 + 100 = 114.5. In "Shade.x + Shade.Dark" the same word is the
    // variable and then the enum, 3 + 9 = 12. The element of "corners" is written without y, which
    // adds nothing to its x of 1.
    test.each([
        ['speed * 2 + lib.speed + width', 114.5],
        ['data.speed + corner.y', 7],
        ['lib.mode', 3],
        ['lib.corner.x', 8],
        ['corners[0].x + corners[0].y', 1],
        ['Shade.x + Shade.Dark', 12],
        ['Flow.getThemeColor(0)', 0],
        ['missing == null ? "none" : missing', 'none']
    ])('of %s with variables gives %j', (text, expected) => {
        expect(evalExpression(context(), component, text)).toEqual(expected);
    });

    // In the last row 9999 blanks are each replaced by 9999 characters; every one of them grows
    // the text by 9998, and 9999 * 9998 = 99970002 is the number in the message.
    test.each([
        ['speed +', 'Expression error: Expected a value but the expression ends (column 8)'],
        ['voltage', 'cannot get input "voltage" value without flow state'],
        ['unknown', 'Unknown identifier "unknown"'],
        ['values[missing]', 'missing is undefined'],
        ['String.padStart(title, 500000000)', '500000000 characters are too many for a text'],
        ['String.replaceAll(String.padStart("", 9999), " ", String.padStart("", 9999))', '99970002 characters are too many for a text']
    ])('of %s with variables fails: %s', (text, message) => {
        expect(() => evalExpression(context(), component, text)).toThrow(expect.objectContaining({ message }));
    });

    // With speed at 7 the condition "speed > 100" is false, so the target is the field x, given by
    // its name and the object that holds it. An unknown name gives a target of type "null" here
    // and does not throw.
    test.each([
        ['speed', { type: 'global-variable', valueType: 'integer', name: 'speed' }],
        ['lib.speed', { type: 'global-variable', valueType: 'double', name: 'lib.speed' }],
        ['width', { type: 'local-variable', valueType: 'integer', name: 'width' }],
        ['result', { type: 'output', valueType: 'integer', name: 'result' }],
        ['speed > 100 ? speed : corner.x', { type: 'flow-value', valueType: 'integer', name: 'x', object: { x: 1, y: 2 } }],
        ['unknown', { type: 'null', valueType: 'null' }]
    ])('of %s as a target finds %j', (text, expected) => {
        // Spreading makes a plain object, so only the listed fields are compared, not the class;
        // more fields may be present.
        expect({ ...(evalAssignableExpression(context(), component, text) as AssignableValue) }).toMatchObject(expected);
    });
});

describe('names', () => {
    // Gives each name that was resolved together with what it stands for. "own" means a global
    // variable of the main project, found by identity; for other things it is the class name, so a
    // local variable and one of the library both read "Variable".
    const resolve = (property: string, text: string) => {
        // Adds a property that holds a value type to those of the component, for the row "type".
        const propertyInfo = [...(component.constructor as typeof TestComponent).classInfo.properties, { name: 'type', type: 5, isValueType: true }];
        return resolveNames(component, propertyInfo.find(({ name }) => name === property)!, text)
            .filter(({ object }) => object)
            .map(({ start, end, object }) => [text.slice(start, end), project.variables.globalVariables.includes(object as never) ? 'own' : object!.constructor.name]);
    };

    // The property decides how its text is read. In "label" only the parts in braces are
    // expressions, so the first "speed" is not listed. In "data.speed" the second name is missing,
    // as a value of type any declares no fields. An unknown function keeps the names around it,
    // but "speed +" can not be parsed and gives none.
    test.each([
        // The variable of an import, and a field, are not the project's own variable of the same name.
        [
            'value',
            'speed + lib.speed + data.speed',
            [['speed', 'own'], ['lib', 'ImportDirective'], ['speed', 'Variable'], ['data', 'own']]
        ],
        ['value', 'corner.x == Color.Red', [['corner', 'own'], ['x', 'StructureField'], ['Color', 'Enum'], ['Red', 'EnumMember']]],
        ['value', 'Shade.x + Shade.Dark', [['Shade', 'own'], ['x', 'StructureField'], ['Shade', 'Enum'], ['Dark', 'EnumMember']]],
        ['value', 'Flow.makeValue("Point", {x: speed})', [['Point', 'Structure'], ['x', 'StructureField'], ['speed', 'own']]],
        // A mistake elsewhere hides no names.
        ['value', 'Math.fly(speed) + width', [['speed', 'own'], ['width', 'Variable']]],
        ['value', 'speed +', []],
        ['target', 'values[speed]', [['values', 'own'], ['speed', 'own']]],
        ['label', 'speed {speed} and {width + 1}', [['speed', 'own'], ['width', 'Variable']]],
        ['scpi', 'title = MEAS? {speed}; VOLT {width}', [['title', 'own'], ['speed', 'own'], ['width', 'Variable']]],
        ['type', 'array:struct:Point', [['Point', 'Structure']]]
    ])('in %s: %s', (property, text, expected) => {
        // Both sides are sorted, so the order in which names are found does not matter. The
        // expected list is copied first, because sort changes an array in place.
        expect(resolve(property, text).sort()).toEqual([...expected].sort());
    });
});
