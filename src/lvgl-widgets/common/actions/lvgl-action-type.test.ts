/*
 * Tests how LVGL actions are checked, summed up and changed, on a small project that `open` builds
 * for each case. The two imports without names register the page and widget classes that the
 * project is made of. The table covers the checks, the next test the summaries, and the last one
 * the values that change along with an edit, undo included.
 */
import { expect, test } from 'vitest';
import '../../../pages/common/register-pages.ts';
import '../register-lvgl-widgets.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { Message } from '../../../project/common/model/message.ts';
import type { NewValues } from '../../../project/common/model/new-values.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { LVGLActionComponent } from './lvgl-action-component.ts';
import { LVGLActionType } from './lvgl-action-type.ts';

/**
 * A valid action for the tests to vary; the first row of the table expects no message from it.
 */
const anim = { action: 'animX', object: 'panel1', start: 0, end: 100, delay: 0, time: 1000, relative: true, instant: false, path: 'LINEAR' };

function open(...actions: object[]) {
    // `twice` is there two times to make a name ambiguous, and `title` is a label, which makes it
    // the wrong type where a tabview is asked for.
    const widgets = [{ type: 'Panel', identifier: 'panel1' }, { type: 'Label', identifier: 'title' }, { type: 'Label', identifier: 'twice' }, { type: 'Label', identifier: 'twice' }];
    const components = [...widgets.map(({ type, ...more }) => ({ type: `LVGL${type}Widget`, ...more })), { type: 'LVGLActionComponent', actions }];
    const project = openProject({
        projectType: 'lvgl',
        flowSupport: true,
        general: { lvglVersion: '8.4.0' },
        globalVariables: [{ name: 'number', type: 'integer' }],
        userPages: [{ name: 'Main', width: 100, height: 100, components }]
    });
    // The action component stands behind the four widgets, so it is looked up by its type.
    const component = (project.userPages[0] as Page).components.find(({ type }) => type === 'LVGLActionComponent') as LVGLActionComponent;
    return { store: getProjectStore(project), actions: component.actions };
}

// Each row holds an action and the messages expected from it, in order. In the tabview row `/./`
// accepts whatever text the second message has: the action names no variable to store into.
test.each([
    [anim, []],
    [{ ...anim, object: 'gone', path: 'CURVED' }, ['"Object": "gone" not found.', '"Path": "CURVED" not found.']],
    [{ ...anim, start: '1 +', startType: 'expression', end: 'gone', endType: 'expression' }, [/^Invalid expression/, /gone/]],
    [{ action: 'tabviewGetActiveTab', object: 'title' }, ['Invalid widget type', /./]],
    [{ action: 'objExplode' }, ['Unknown action "objExplode"']],
    [{ action: 'groupFocusObj', object: 'twice' }, ['Multiple widgets with the same name']],
    [{ action: 'groupFocusNext', group: 'gone' }, ['"Group": "gone" not found.']],
    [{ action: 'changeScreen', screen: 'gone', fadeMode: 'NONE', speed: 0, delay: 0, useStack: true }, ['"Screen": "gone" not found.']],
    [{ action: 'objAddStyle', object: 'panel1' }, ['"Style": not set.']],
    [{ action: 'objStyleSetProperty', object: 'panel1', property: 'colour', value: 0 }, ['Unknown style property "colour"']],
    [{ action: 'objStyleSetProperty', object: 'panel1', property: 'pad_radial', value: 0 }, ['Style property "PADDING / Pad radial" doesn\'t exist in LVGL version 8.4.0']],
    [{ action: 'objStyleSetProperty', object: 'panel1', property: 'bg_color', value: 'notacolor' }, ['invalid color']]
])('the checks tell what is wrong with an action: %j', (action, expected) => {
    const messages: Message[] = [];
    LVGLActionType.classInfo.check!(open(action).actions[0]!, messages);
    // A string has to be the whole message, while a pattern needs to match just a part of it.
    // Comparing the lists as a whole also catches a message too many.
    expect(messages.map(({ text }) => text)).toEqual(expected.map(text => (text instanceof RegExp ? expect.stringMatching(text) : text)));
});

test('what an action does is told in short', () => {
    const { actions } = open(anim, { ...anim, object: 'any', objectType: 'expression', relative: false }, { action: 'objStyleSetProperty', object: 'panel1', property: 'bg_color', value: 'red' });
    // A non-breaking space parts the name from the rest of a summary; it is turned into a colon
    // here so that the expected texts can be read.
    expect(actions.map(({ summary }) => summary.replace('\u00a0', ': '))).toEqual([
        'Anim X: panel1 Start=0 End=100 Delay=0 Time=1000 RELATIVE LINEAR',
        'Anim X: {any} Start=0 End=100 Delay=0 Time=1000 LINEAR',
        'Obj Style Set Property: Object=panel1, Property=Bg color, Value=red'
    ]);
});

test('a value stays what it is where an expression takes its place, and goes where it means nothing any more', () => {
    const { store, actions } = open(anim, { action: 'objStyleSetProperty', object: 'panel1', property: 'bg_color', value: 'red' });
    const [move, style] = actions as unknown as [{ path: string }, { value: unknown }] & LVGLActionType[];
    const set = (action: object, values: object) => store.updateObject(action as LVGLActionType, values as NewValues<LVGLActionType>);
    // Makes the edit and reads the path afterwards. In the array below the second call starts from
    // what the first one left.
    const pathAfter = (values: object) => {
        set(move, values);
        return move.path;
    };
    expect([pathAfter({ pathType: 'expression' }), pathAfter({ pathType: 'literal' })]).toEqual(['LV_ANIM_PATH.LINEAR', 'LINEAR']);
    set(move, { pathType: 'expression' });
    // This edit has no `pathType`, so the text stays as typed. `FOO` is no member, which is why
    // going back to a literal ends at `LINEAR`, the first one.
    set(move, { path: 'LV_ANIM_PATH.FOO' });
    expect(pathAfter({ pathType: 'literal' })).toBe('LINEAR');
    // `bg_color` and `border_color` take the same kind of value, so red still fits. `pad_top`
    // takes another kind, and the value goes.
    set(style, { property: 'border_color' });
    expect(style.value).toBe('red');
    set(style, { property: 'pad_top' });
    expect(style.value).toBeUndefined();
    // A single undo is enough to bring the cleared value back.
    store.undoManager.undo();
    expect(style.value).toBe('red');
});
