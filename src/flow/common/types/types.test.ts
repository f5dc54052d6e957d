/*
 * Pins down how values are checked, converted and labelled by type, which types the picker offers
 * and what number each type gets. Most tables share one project with a structure Point and an
 * enumeration Size; the tests of the picker and of built-in enumerations open their own. Two
 * places add to registries that all tests share, and take their entry out again.
 */
import { describe, expect, test } from 'vitest';
import { getProjectScope } from '../expression/project-scope.ts';
import { openProject } from '../testing/open-project.ts';
import { objectVariableTypes, registerObjectVariableType } from './object-variable-types.ts';
import { isValidType } from './project-value-types.ts';
import { getSystemEnums, registerSystemEnum, SYSTEM_ENUMS } from './system-enums.ts';
import { getTypeChoices } from './type-choices.ts';
import { getValueLabel, isValueTypeOf } from './value-checks.ts';

const project = openProject({
    structures: [{ name: 'Point', fields: [{ name: 'x', type: 'integer' }, { name: 'y', type: 'integer' }] }],
    enums: [{ name: 'Size', members: [{ name: 'One', value: 0 }, { name: 'Two', value: 2 }] }]
});

// Whole numbers pass from -2147483648 to 4294967295, so the first row is one too low and the
// second just fits. Messages read from the inside out. A record may lack fields, as {"x":1} does,
// but may not have unknown ones.
test.each([
    [-2147483649, 'integer', 'too large for an integer'],
    [4294967295, 'integer', null],
    [[1, 2.5], 'array:integer', 'not a integer => array element 2 is not an array:integer'],
    [{ x: 1, z: 2 }, 'struct:Point', "unknown field 'z'"],
    [{ x: 1 }, 'struct:Point', null],
    [{ x: 'a' }, 'struct:Point', "not a integer => field 'x' should be of type 'integer'"],
    [{}, 'struct:Line', "'struct:Line' not found"],
    [3, 'enum:Size', "value not in enum 'Size'"],
    [1.5, 'enum:Size', 'not an integer'],
    [2, 'enum:Size', null],
    [0, 'boolean', null],
    [true, 'boolean', null],
    [5, 'any', 'not a any'],
    [null, 'any', null],
    [{}, 'json', 'not a json']
])('%j as a value of %s: %s', (value, type, message) => {
    expect(isValueTypeOf(project, value, 'any', type)).toBe(message);
});

const convert = (value: unknown, type: string) => getProjectScope(project).typesStore.values.convert(value, type);

// The integer conversion cuts off decimals, so 2.7 becomes 2. 16777217 is 2 ** 24 + 1, which a
// float can't hold, and 1/3 needs eight digits to mean the same float again. For Point, the
// unknown z is dropped and the missing y gets the default 0.
test.each([
    [2.7, 'integer', 2],
    [' 12 ', 'integer', 12],
    [0.1, 'float', 0.1],
    [1 / 3, 'float', 0.33333334],
    [16777217, 'float', 16777216],
    [1e-7, 'float', 1e-7],
    [5, 'string', '5'],
    ['2027-01-31 12:00', 'date', new Date(2027, 0, 31, 12)],
    [null, 'integer', null],
    [['1', 2.5], 'array:integer', [1, 2]],
    [{ x: 1.5, z: 3 }, 'struct:Point', { x: 1, y: 0 }],
    [[{}], 'array:struct:Point', [{ x: 0, y: 0 }]]
])('%j is converted to %s as %j', (value, type, expected) => {
    expect(convert(value, type)).toEqual(expected);
});

// Compares by identity: each point comes back as itself, so the array is never copied.
test('what is of its type already stays the same object', () => {
    const points = [{ x: 1, y: 2 }];
    expect(convert(points, 'array:struct:Point')).toBe(points);
});

// Enumerations convert as integers do, without a look at the member names, which is why "two" is
// reported as no number.
test.each([
    ['two', 'enum:Size', '"two" is not a number'],
    ['soon', 'date', '"soon" is not a date'],
    [5, 'struct:Point', '"5" is not a struct:Point'],
    [[[]], 'array:struct:Point', 'An array is not a struct:Point']
])('%j can not be converted to %s', (value, type, message) => {
    expect(() => convert(value, type)).toThrow(message);
});

test.each([
    [[1, 2, 3], 'array:integer', '3 element(s)'],
    ['a"b', 'string', '"a\\"b"'],
    [2, 'enum:Size', 'Two'],
    [undefined, 'any', 'undefined'],
    [{ a: 1 }, 'struct:Point', ''],
    [true, 'boolean', 'true']
])('%j of type %s is shown as %s', (value, type, label) => {
    expect(getValueLabel(project, value, type)).toBe(label);
});

// The valid types have to stay the first four of the list, as the expectation is cut from it.
// "struct:Size" fails because Size is an enumeration.
test('a type that names something the project lacks is invalid', () => {
    const types = ['integer', 'array:array:struct:Point', 'struct:$ClickEvent', 'enum:Size', 'struct:Size', 'array:enum:Nope', 'object:Nope', 'int', ''];
    expect(types.filter(type => isValidType(project, type))).toEqual(types.slice(0, 4));
});

// The undefined caption is that of the basic types. The firmware project has no flow support but
// isn't LVGL either, so it keeps the arrays of basic types; LVGL gets those only with flow
// support.
test.each([
    [{ projectType: 'dashboard' }, [undefined, 'Structures', 'Arrays', 'Array of Structures']],
    [{ projectType: 'lvgl' }, [undefined]],
    [{ projectType: 'lvgl', flowSupport: true }, [undefined, 'Arrays']],
    [{ projectType: 'firmware' }, [undefined, 'Arrays']]
])('the picker of %j offers valid types', (json, captions) => {
    const project = openProject(json);
    const sections = getTypeChoices(project);
    expect(sections.map(({ caption }) => caption)).toEqual(captions);
    // The type stands in the compared pair so that a failure tells which one is invalid.
    for (const type of sections.flatMap(({ types }) => types)) expect([type, isValidType(project, type)]).toEqual([type, true]);
});

test('built-in enumerations belong to project types and LVGL versions', () => {
    // The new entry must be the last of the shared list until the end of the test: `has` looks for
    // the last one, and the pop removes it.
    registerSystemEnum({ name: 'TEST_ALIGN', members: [{ name: 'LEFT', value: 1 }], projectTypes: ['lvgl'], lvglVersions: ['9.2.2', '9.3.0'] });
    const has = (general: object) => getSystemEnums({ project: openProject({ general }) }).includes(SYSTEM_ENUMS.at(-1)!);
    expect(has({ projectType: 'lvgl', lvglVersion: '9.3.0' })).toBe(true);
    expect(has({ projectType: 'lvgl', lvglVersion: '8.4.0' })).toBe(false);
    expect(has({ projectType: 'dashboard' })).toBe(false);
    SYSTEM_ENUMS.pop();
});

describe('the numbers of types', () => {
    // The type must be registered before the store is built, which numbers the object types it
    // finds and keeps them. This body runs while tests are collected, so the type is gone from the
    // registry again before the tests above run.
    registerObjectVariableType('TestLink', {
        createValue: () => ({}),
        destroyValue: () => {},
        valueFieldDescriptions: [{ name: 'id', valueType: 'string', getFieldValue: value => value.id }]
    });
    const { typesStore } = getProjectScope(project);
    objectVariableTypes.delete('TestLink');

    // The group times 8192, plus a count from 0: Point is the first structure of the project, 2 *
    // 8192 = 16384, and TestLink the first object type, 5 * 8192 = 40960. One level of array adds
    // 65536, so 7 becomes 65543; two levels add 196608. "array:any" lacks that bit because it is
    // numbered as a basic type.
    test.each([
        ['integer', 7],
        ['array:any', 15],
        ['event', 37],
        ['array:integer', 65543],
        ['array:array:integer', 196615],
        ['struct:$ClickEvent', 8192],
        ['struct:Point', 16384],
        ['object:TestLink', 40960],
        ['array:object:TestLink', 106496],
        ['struct:Nope', undefined],
        ['array:struct:Nope', undefined]
    ])('%s has the number %s', (type, index) => {
        expect(typesStore.getValueTypeIndex(type)).toBe(index);
    });

    test('objects have the common status among their fields', () => {
        const status = typesStore.getFieldType('object:TestLink', 'status')!;
        // 6 * 8192, the first number for records inside objects. Their type names are generated,
        // so the test asks the field for its name.
        expect(typesStore.getValueTypeIndex(status)).toBe(49152);
        expect(typesStore.getFieldType(status, 'error')).toBe('string');
        expect(typesStore.getFieldIndex('struct:Point', 'y')).toBe(1);
    });
});
