/*
 * Checks that an assignment knows the structure behind its variable: renaming a field changes the
 * record in the value, a field that doesn't exist is reported, and a variable that is chosen only
 * at run time brings no such message.
 */
import { expect, test } from 'vitest';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import '../../../pages/common/pages/page.ts';
import type { Message } from '../../../project/common/model/message.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { renameObject } from '../../../project/common/search/rename.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { describeFlow, setVariable } from '../testing/describe-flow.ts';
import type { SetVariableActionComponent } from './set-variable.ts';
import './set-variable.ts';

test('a value follows the fields of the structure that its variable has', () => {
    const project = openProject({
        globalVariables: [{ name: 'point', type: 'struct:Point' }, { name: 'other', type: 'any' }],
        structures: [{ name: 'Point', fields: [{ name: 'x', type: 'integer' }] }],
        userPages: [{ name: 'Main', ...describeFlow({ set: setVariable('point = {x: 1}') }) }]
    });
    const [component] = (project.userPages[0] as unknown as { components: SetVariableActionComponent[] }).components;
    const [entry] = component!.entries;
    // In {x: 1} nothing says that x belongs to Point; only the type of the variable next to it
    // does.
    renameObject(project.variables.structures[0]!.fields[0]!, 'left');
    expect(entry!.value).toBe('{left: 1}');
    // Puts back the old name, which the structure no longer has now that its field is called left.
    getProjectStore(project).updateObject(entry!, { value: '{x: 1}' });
    const messages: Message[] = [];
    getClassInfo(entry!).check!(entry!, messages);
    expect(messages.map(({ text }) => text)).toEqual(['The structure has no field "x"']);
    // The record may be meant for the other one.
    getProjectStore(project).updateObject(entry!, { variable: '1 > 2 ? point : other' });
    // The messages of the first check are still in the list, so a length of 1 means that this
    // check has added none.
    getClassInfo(entry!).check!(entry!, messages);
    expect(messages).toHaveLength(1);
});
