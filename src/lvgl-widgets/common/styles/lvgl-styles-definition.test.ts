/*
 * Checks that a wrong style value gives a message that points at that very value, and that turning
 * a choice on or off gives the right joined text. Neither needs a widget: the first works on a
 * definition in a new project, the second on the catalog alone.
 */
import { expect, test } from 'vitest';
import type { Message } from '../../../project/common/model/message.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import { lvglPropertiesMap, toggleChoice } from './catalog.ts';
import { LVGLStylesDefinition } from './lvgl-styles-definition.ts';

test('what is wrong with a style value leads to that value', () => {
    const store = ProjectStore.create({ type: 'project-editor' });
    store.newProject();
    const definition = createObject(store, { definition: { MAIN: { DEFAULT: { bg_color: 'nocolor', radius: 3, border_side: 'LEFT|TOP', align: 'NOWHERE' } } } } as object, LVGLStylesDefinition) as LVGLStylesDefinition;
    // The definition takes the place of the project's styles, which gives it a path in the tree.
    // The expected ids start with that path.
    store.updateObject(store.project!, { lvglStyles: definition });
    const messages: Message[] = [];
    definition.check(messages);
    expect(messages.map(({ text, id }) => [text, id])).toEqual([
        ['invalid color', 'lvglStyles/definition.MAIN.DEFAULT.bg_color'],
        ['invalid value for style property MAIN - DEFAULT - Align', 'lvglStyles/definition.MAIN.DEFAULT.align']
    ]);
});

// The cases in turn: adding a side, replacing sides by FULL, replacing FULL by a side, and turning
// off the last one.
test.each([
    ['BOTTOM|TOP', 'LEFT', 'BOTTOM|TOP|LEFT'],
    ['BOTTOM|TOP', 'FULL', 'FULL'],
    ['FULL', 'TOP', 'TOP'],
    ['TOP', 'TOP', 'NONE']
])('a border with the sides %s has %s turned on or off: %s', (before, side, after) => {
    expect(toggleChoice(lvglPropertiesMap.get('border_side')!, before.split('|'), side)).toBe(after);
});
