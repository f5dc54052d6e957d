/*
 * Tests the rules for global variables, structures and enumerations, and the C and C++ code made
 * for native variables. Most cases open a small project from a plain object, pick an object out of
 * its variables, and compare the message texts of its check or the properties it ends up with.
 * Changes go through the project's store, so the cases also cover what the store adjusts along
 * with a change, and what undo restores. New variables come from the list's own newItem, with a
 * fake dialog that runs the validators and answers with prepared values.
 */
import { describe, expect, test } from 'vitest';
import type { Values } from '../../../base/common/validators.ts';
import { type GenericDialogOptions, provideProjectDialogs } from '../../../project/common/dialogs/project-dialogs.ts';
import type { Message } from '../../../project/common/model/message.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { openProject } from '../testing/open-project.ts';
import { getDefaultExpression } from '../types/project-value-types.ts';
import { makeNativeVariableCode } from './native-variable-code.ts';
import type { Variable } from './variable.ts';

const POINT = { name: 'Point', fields: [{ name: 'x', type: 'integer' }] };
/**
 * Red has nothing before it and gets 0, Blue states 5, and Green counts on to 6. Cases below rest
 * on these numbers: a default of 1 falls in the gap and is refused.
 */
const COLOR = { name: 'Color', members: [{ name: 'Red', automaticValue: true }, { name: 'Blue', value: 5 }, { name: 'Green', automaticValue: true }] };

/**
 * Runs the check that belongs to the object's own class. Only the texts are kept, in the order
 * they were pushed, so an expected list also proves that nothing else was reported.
 */
function check(object: QelObject): string[] {
    const messages: Message[] = [];
    getClassInfo(object).check!(object, messages);
    return messages.map(({ text }) => text);
}

// An empty list means that the variable is accepted. The overflow row shows the wrapped number:
// 3000000000 - 4294967296 = -1294967296.
test.each([
    [{ type: 'integer', defaultValue: '7' }, []],
    [{ type: 'integer', defaultValue: '2.5' }, ['not a integer']],
    [{ type: 'integer', defaultValue: 'x' }, ['Not a constant']],
    [{ type: 'integer', defaultValue: '1 +' }, ['Expected a value but the expression ends (column 4)']],
    [{ type: 'integer', defaultValue: '3000000000' }, ['An integer has 32 bits: 3000000000 becomes -1294967296']],
    [{ type: 'date', defaultValue: '"2027-01-31"' }, []],
    [{ type: 'date', defaultValue: '"abc"' }, ['not a date']],
    [{ type: 'struct:Point', defaultValue: '{x: 1}' }, []],
    [{ type: 'struct:Point', defaultValue: '{z: 1}' }, ["unknown field 'z'"]],
    [{ type: 'enum:Color', defaultValue: 'Color.Green' }, []],
    [{ type: 'enum:Color', defaultValue: '1' }, ["value not in enum 'Color'"]],
    [{ type: 'struct:Missing', defaultValue: 'null' }, ['Invalid type']],
    [{ type: 'json', defaultValue: 'JSON({"a": 1})' }, []],
    [{ type: 'json', defaultValue: '[{a: 1}]' }, []],
    [{ defaultValue: '1' }, ['"Type": not set.']],
    [{ type: 'integer' }, ['"Default value": not set.']],
    [{ id: 1001, type: 'integer', defaultValue: '1' }, ['"Id": invalid value, should be between 1 and 1000.']]
])('the check of %j reports %j', (variable, expected) => {
    // Point and Color are declared for each row, so 'struct:Missing' fails for its name and not
    // for want of any declarations.
    const project = openProject({ globalVariables: [{ name: 'v', ...variable }], structures: [POINT], enums: [COLOR] });
    expect(check(project.variables.globalVariables[0]!)).toEqual(expected);
});

test.each(['integer', 'double', 'boolean', 'string', 'date', 'json', 'any', 'blob', 'array:integer', 'struct:Line', 'enum:Color', 'object:Instrument'])(
    'what a new variable of type %s begins with suits it',
    type => {
        // Line holds an enumeration and another structure, so its default has to suit nested
        // declared types as well as plain fields.
        const line = { name: 'Line', fields: [...POINT.fields, { name: 'name', type: 'string' }, { name: 'color', type: 'enum:Color' }, { name: 'end', type: 'struct:Point' }] };
        const project = openProject({ globalVariables: [{ name: 'v', type }], structures: [POINT, line], enums: [COLOR] });
        const [variable] = project.variables.globalVariables;
        // The variable was opened without a default value, which alone would be reported as not
        // set.
        getProjectStore(project).updateObject(variable!, { defaultValue: getDefaultExpression(project, type) });
        // Object types are the exception: they are expected to give 'Invalid type' even with their
        // default expression in place.
        expect(check(variable!)).toEqual(type.startsWith('object:') ? ['Invalid type'] : []);
    }
);

test('the lite variant asks for the sizes of strings and arrays', () => {
    const variables = [
        { name: 's', type: 'string', size: 0, defaultValue: '""' },
        { name: 'a', type: 'array:array:integer', size: 2, defaultValue: '[]' }
    ];
    const { globalVariables } = openProject({ projectType: 'qel-gui-lite', globalVariables: variables }).variables;
    // The array has a valid size of 2, yet the nested type is refused, and that is the only
    // message. The string fails for its size of 0.
    expect(globalVariables.map(check)).toEqual([
        ['String length must be an integer greater than zero'],
        ["Type 'array:array:integer' not supported"]
    ]);
});

test('a variable of a dashboard is never native, and undoing a move leaves it as it was', () => {
    const project = openProject({ globalVariables: [{ name: 'v', type: 'integer', native: true }] });
    const { variables } = project;
    const store = getProjectStore(project);
    const [variable] = variables.globalVariables;
    // The group makes the deletion and the addition one step, so the single undo below takes back
    // both.
    store.undoManager.inGroup(() => {
        store.deleteObject(variable!, { dropPlace: variables });
        store.addObject(variables.globalVariables, variable!);
    });
    expect(variable!.native).toBe(false);
    // The flag that the move cleared has to come back with the place in the list, or undo would
    // leave a changed variable behind.
    store.undoManager.undo();
    expect(variable!.native).toBe(true);
});

describe('a new variable', () => {
    const create = async (list: QelObject[], values: Values) => {
        const problems: string[] = [];
        // Answers as if the user had confirmed the dialog. Problems are collected but don't hold
        // it back, so a case can look at the complaints and at the variable made in spite of them.
        const showGenericDialog = async (_store: unknown, { dialogDefinition }: GenericDialogOptions) => {
            // Fields hidden for these values are skipped, since their validators would judge input
            // that was never asked for. A field without a condition counts as visible.
            const fields = dialogDefinition.fields.filter(({ visible }) => visible?.(values) ?? true);
            // A validator that finds nothing may return null or undefined; the empty list makes
            // flatMap drop it.
            for (const { name, validators = [] } of fields) problems.push(...validators.flatMap(check => check(values, name) ?? []));
            return { values };
        };
        provideProjectDialogs({ showGenericDialog });
        return { variable: (await getClassInfo(list).newItem!(list)) as Variable, problems };
    };

    test.each([
        ['object:Instrument', true],
        ['object:TCPSocket', false],
        ['integer', false]
    ])('of type %s is persistent: %s', async (type, persistent) => {
        const { variables } = openProject({ globalVariables: [{ name: 'other', type: 'boolean' }] });
        const { globalVariables } = variables;
        const store = getProjectStore(variables);
        expect((await create(globalVariables, { name: 'v', type, defaultValue: 'null' })).variable.persistent).toBe(persistent);
        // So is one that gets the type later.
        store.updateObject(globalVariables[0]!, { type });
        // Boolean lets a missing property count as not persistent.
        expect(Boolean(globalVariables[0]!.persistent)).toBe(persistent);
        // Persistence follows the type in both directions: an Instrument that turns into a string
        // loses it again.
        store.updateObject(globalVariables[0]!, { type: 'string' });
        expect(Boolean(globalVariables[0]!.persistent)).toBe(false);
    });

    test('has a size where the target has no memory to spare', async () => {
        const { globalVariables } = openProject({ projectType: 'qel-gui-lite', globalVariables: [{ name: 'taken' }] }).variables;
        const values = { name: 'taken', type: 'string', defaultValue: '""' };
        // The name is already in the list and NaN is no length, so two fields complain, in the
        // order of the fields. The missing arraySize isn't reported for a string.
        const { problems } = await create(globalVariables, { ...values, stringLength: NaN });
        expect(problems).toEqual(['This field has no unique value.', 'Invalid value.']);
        // Both sizes are given, and the type decides: a string takes its length, 9, and the 7 is
        // ignored.
        expect((await create(globalVariables, { ...values, stringLength: 9, arraySize: 7 })).variable.size).toBe(9);
    });
});

describe('members of an enumeration', () => {
    test('count on from the one before', () => {
        const { members } = openProject({ enums: [COLOR] }).variables.enums[0]!;
        expect(members.map(({ value }) => value)).toEqual([0, 5, 6]);
    });

    test('are whole numbers', () => {
        const { members } = openProject({ enums: [{ name: 'Size', members: [{ name: 'Half', value: 0.5 }, { name: 'One', value: 1 }] }] }).variables.enums[0]!;
        // Only the 0.5 of Half is refused; One shows that a stated whole number passes.
        expect(members.map(check)).toEqual([['"Value": invalid value.'], []]);
    });

    test('keep the number that was shown when they stop counting', () => {
        const project = openProject({ enums: [COLOR] });
        const green = project.variables.enums[0]!.members[2]!;
        const { undoManager } = getProjectStore(project);
        getProjectStore(project).updateObject(green, { automaticValue: false });
        // The store filled in 6, the number Green had by counting on from Blue. The undo
        // description still speaks of the automatic value, which is what the user changed.
        expect([green.specificValue, undoManager.undoDescription]).toEqual([6, expect.stringContaining('Changed (Automatic value): ')]);
        // The 9 comes in the same update that turns counting on again. It is dropped, and the
        // value is 5 + 1 = 6.
        getProjectStore(project).updateObject(green, { automaticValue: true, specificValue: 9 });
        expect([green.specificValue, green.value]).toEqual([undefined, 6]);
    });
});

test('older type names are brought up to date', () => {
    const variables = [
        { name: 'a', type: 'struct', structure: 'Point' },
        { name: 'b', type: 'custom:Instrument' },
        { name: 'c', type: 'struct:$ActionParams' },
        { name: 'd', type: 'array:struct:$ActionParams' }
    ];
    const { globalVariables } = openProject({ globalVariables: variables }).variables;
    // $ActionParams is renamed where it is the whole type, but stays as it is inside an array
    // type.
    expect(globalVariables.map(({ type }) => type)).toEqual([
        'struct:Point',
        'object:Instrument',
        'struct:$ClickEvent',
        'array:struct:$ActionParams'
    ]);
    // The dot makes this a path: the old property must not linger among the stored values once its
    // name has moved into the type.
    expect(globalVariables[0]).not.toHaveProperty('_qel_values.structure');
});

test('native variables come with code that can be pasted', () => {
    const project = openProject({ projectType: 'lvgl', globalVariables: [{ name: 'userName', type: 'string' }] });
    const variable = project.variables.globalVariables[0]!;
    // The whole text is compared, with its blank lines and the newline at the end. strncpy writes
    // no terminator when the value has 100 characters or more, so the setter puts a 0 at index 100
    // - 1 = 99.
    expect(makeNativeVariableCode(variable, 'C')).toBe(
        [
            '#include <string.h>',
            '#include "vars.h"',
            '',
            'char user_name[100] = { 0 };',
            '',
            'const char *get_var_user_name() {',
            '    return user_name;',
            '}',
            '',
            'void set_var_user_name(const char *value) {',
            '    strncpy(user_name, value, sizeof(user_name) / sizeof(char));',
            '    user_name[sizeof(user_name) / sizeof(char) - 1] = 0;',
            '}',
            ''
        ].join('\n')
    );
    expect(makeNativeVariableCode(variable, 'C++')).toContain('    return user_name.c_str();');
});

// 'value' would clash with the setter's parameter, 'default' is a keyword and 'time' a function of
// the C library. 'valued' shows that only whole names count.
test.each([['value', 'value_'], ['default', 'default_'], ['time', 'time_'], ['valued', 'valued']])('the code for a native variable "%s" keeps it in a place of its own', (name, kept) => {
    const project = openProject({ projectType: 'lvgl', globalVariables: [{ name, type: 'integer' }] });
    const code = makeNativeVariableCode(project.variables.globalVariables[0]!, 'C');
    // Only the storage gets the underscore; the accessors keep the plain name, as in get_var_value
    // returning value_. The newline makes sure that nothing follows on the line.
    for (const line of [`int32_t ${kept};`, `int32_t get_var_${name}() {`, `    return ${kept};`, `    ${kept} = value;`]) expect(code).toContain(`${line}\n`);
});
