/*
 * Tests the SCPI objects by opening small projects from plain data and looking at messages,
 * labels, converted responses and what the type dialog gets and answers. One helper wraps the
 * commands of a test into a single subsystem and hands out the parts that the tests need. The
 * import of the asset registration has no names because it is there for its effect: the classes
 * must be registered before a project can be opened.
 */
import { expect, test } from 'vitest';
import type { Values } from '../../../base/common/validators.ts';
import { checkProject, openProject } from '../../../flow/common/testing/open-project.ts';
import { type GenericDialogOptions, provideProjectDialogs } from '../../../project/common/dialogs/project-dialogs.ts';
import type { Message } from '../../../project/common/model/message.ts';
import { getLabel, getListLabel } from '../../../project/common/model/labels.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { getObjectPathAsString } from '../../../project/common/model/object-path.ts';
import { findPropertyByNameInObject } from '../../../project/common/model/value-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import '../register-assets.ts';
import type { ScpiParameter, ScpiResponse } from './scpi-command.ts';

/**
 * "Empty" has no member list at all, so it also shows that the default value fills one in.
 */
const ENUMS = [{ name: 'Range', members: [{ name: 'LOW' }, { name: 'HIGH', value: '1' }] }, { name: 'Empty' }];

/**
 * The check is handed out as a function, so it runs only in the tests that call it, on the state
 * of that moment.
 */
function open(commands: object[], enums: object[] = ENUMS) {
    const project = openProject({ scpi: { subsystems: [{ name: 'MEASure', commands }], enums } });
    return { scpi: project.scpi!, commands: project.scpi!.subsystems[0]!.commands, store: getProjectStore(project), check: () => checkProject(project) };
}

const NR1 = [{ type: 'nr1' }];
/**
 * The check covers the whole project and may report other things too; only messages with one of
 * these words are compared.
 */
const isWanted = (text: string) => /Parameter|Member|Type|Enumeration|Name/.test(text);

test('the check finds what a firmware or an extension could not use', async () => {
    // Each character is the name of one parameter, and the digit at the same place makes it
    // optional: "abc" with "100" gives an optional a, then b and c as mandatory. A place without a
    // digit means mandatory.
    const parameters = (names: string, optional = '') => [...names].map((name, index) => ({ name, type: NR1, isOptional: optional[index] === '1' }));
    // The properties of `command` are spread last, so a test can replace the name "A".
    const about = async (parameters: object[], command: object = {}) => (await open([{ name: 'A', parameters, ...command }]).check()).filter(isWanted);
    expect(await about(parameters('aba'))).toEqual(["Parameter name 'a' is not unique"]);
    // A name that occurs three times is reported once, just like one that occurs twice.
    expect(await about(parameters('aaa'))).toEqual(["Parameter name 'a' is not unique"]);
    expect(await about(parameters('abc', '100'))).toEqual(['Parameter must be optional', 'Parameter must be optional']);
    expect(await about([{}])).toEqual(['"Name": not set.', '"Type": not set.']);
    // Four entries, three messages: an empty type, a missing enumeration and an unknown one. The
    // last entry refers to an enumeration that exists. The list as a whole is not empty, so the
    // parameter itself adds nothing.
    const types = [{ type: '' }, { type: 'discrete' }, { type: 'discrete', enumeration: 'Gone' }, { type: 'discrete', enumeration: 'Range' }];
    expect(await about([{ name: 'a', type: types }])).toEqual(['"Type": not set.', '"Enumeration": not set.', '"Enumeration": "Gone" not found.']);
    // The blank after the question mark does not keep this from being a query, and its default
    // response has no types.
    expect(await about([], { name: 'A? ' })).toEqual(['"Type": not set.']);
    const twice = [{ name: 'Range', members: [{ name: 'LOW' }, { name: 'LOW' }, {}] }];
    expect((await open([], twice).check()).filter(isWanted)).toEqual(["Member name 'LOW' is not unique", '"Name": not set.']);
});

test('a message about a name points at the last object that has it', () => {
    const [, , last] = open([{ name: 'A', parameters: ['a', 'b', 'a'].map(name => ({ name, type: NR1 })) }]).commands[0]!.parameters;
    const messages: Message[] = [];
    // Runs the check of this one parameter and not of the project, so messages of the first "a"
    // cannot mix in.
    getClassInfo(last!).check!(last!, messages);
    expect(messages.map(({ object }) => getObjectPathAsString(object!))).toEqual([`${getObjectPathAsString(last!)}/name`]);
});

test('a response of older files, which has one type, becomes a list', () => {
    // One type, one with an enumeration and a description, a response without a type, and no
    // response at all. The last two both end as empty lists.
    const { commands } = open([
        { name: 'A?', response: { type: 'nr1' } },
        { name: 'B?', response: { type: 'discrete', enumeration: 'Range', description: 'One' } },
        { name: 'C?', response: {} },
        { name: 'D' }
    ]);
    expect(commands.map(({ response }) => response.type.map(getLabel).join())).toEqual(['Nr1', 'Discrete<Range>', '', '']);
    expect(commands[1]!.response.description).toBe('One');
});

test('lists tell what a parameter and an enumeration are', () => {
    const type = [{ type: 'quoted-string' }, { type: 'discrete', enumeration: 'Range' }, { type: 'discrete' }];
    const { commands, scpi } = open([{ name: 'A', parameters: [{ name: 'value', type, isOptional: true, description: 'As set' }, { name: 'b', type: NR1 }] }]);
    // The second argument asks for the label of a collapsed entry, which is the one with the
    // details.
    const labels = commands[0]!.parameters.map(parameter => getListLabel(parameter, true));
    expect(labels).toEqual(['value: Quoted string, Discrete<Range>, Discrete<> (Optional, Description=As set)', 'b: Nr1 (Mandatory)']);
    expect(scpi.enums.map(getLabel)).toEqual(['Range (LOW | HIGH)', 'Empty ()']);
});

test('the types of a value are chosen together, in one step', async () => {
    const { commands, store } = open([{ name: 'A?', parameters: [{ name: 'a', type: [{ type: 'nr1' }, { type: 'nr3' }] }], response: { type: 'numeric' } }]);
    // These two are filled anew each time the dialog is shown, so what is expected of them below
    // refers to the latest call of `choose`.
    let shown: Values = {};
    let items: { id: string; label: string }[] = [];
    // Stands in for the user: the dialog answers with the values it was given plus the changes,
    // and the result is put into the object as one update. Without changes this is pressing OK at
    // once.
    const choose = async (object: ScpiParameter | ScpiResponse, changes: Values = {}) => {
        provideProjectDialogs({
            showGenericDialog: async (_store, { dialogDefinition: { fields }, values }: GenericDialogOptions) => {
                items = fields.find(({ name }) => name === 'enumeration')!.enumItems as typeof items;
                shown = { ...values, names: fields.map(({ name }) => name).join() };
                return { values: { ...values, ...changes } };
            }
        });
        getProjectStore(object).updateObject(object, await findPropertyByNameInObject(object, 'type')!.onSelect!(object, undefined as never));
        return object.type.map(({ type, enumeration }) => (enumeration ? `${type} ${enumeration}` : type)).join();
    };
    const [{ parameters, response }] = commands as [(typeof commands)[0]];
    // The dialog has one choice for numbers, so nr1 and nr3 together come back as nr3 even if
    // nothing is changed.
    expect(await choose(parameters[0]!)).toBe('nr3');
    expect(shown).toMatchObject({ numeric: true, numericType: 'nr3', any: false, names: 'numeric,numericType,boolean,string,dataBlock,channelList,discrete,enumeration,any' });
    expect(await choose(parameters[0]!, { discrete: true, enumeration: 'Range', channelList: true })).toBe('nr3,channel-list,discrete Range');
    // "any" takes the place of the three types before it. They went in one update, so a single
    // undo brings them all back.
    expect(await choose(parameters[0]!, { any: true })).toBe('any');
    store.undoManager.undo();
    expect(parameters[0]!.type.map(getLabel)).toEqual(['Nr3', 'Channel list', 'Discrete<Range>']);
    const { enums } = store.project!.scpi!;
    // Deleting the enumeration leaves its name in the parameter. The dialog has to offer that name
    // still, or pressing OK would quietly replace it by another.
    store.deleteObject(enums.find(({ name }) => name === 'Range')!);
    expect(await choose(parameters[0]!)).toBe('nr3,channel-list,discrete Range');
    expect(items).toContainEqual({ id: 'Range', label: 'Range (not found)' });
    // A list without an empty entry would choose its first one.
    expect(items.some(({ id }) => id === shown.enumeration)).toBe(true);
    // The response starts with "numeric", which comes back as nr3. A discrete type without an
    // enumeration keeps just its type, and the next call shows that it survives being chosen
    // again.
    expect(await choose(response, { nonStandardDataBlock: true, discrete: true })).toBe('nr3,non-standard-data-block,discrete');
    expect(await choose(response)).toBe('nr3,non-standard-data-block,discrete');
    expect(items.some(({ id }) => id === shown.enumeration)).toBe(true);
});
