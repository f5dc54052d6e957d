/*
 * Checks that a rename reaches the texts that name the renamed object and no others, and that
 * undoing restores the project. The first test renames one object of each kind in a project where
 * they share a name, and compares the paths of the changed texts. The second renames a screen, a
 * user widget and widgets in turn, and follows the identifiers in actions and in a keyboard.
 */
import { expect, test } from 'vitest';
import '../../../pages/common/register-pages.ts';
import '../register-lvgl-widgets.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import { getObjectFromPath } from '../../../project/common/model/object-path.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import { isReferenced } from '../../../project/common/search/reference-search.ts';
import { renameObject } from '../../../project/common/search/rename.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { LVGLWidget } from '../widgets/lvgl-widget.ts';

/* One word for everything: only its kind and its place tell what it names. */

const WORD = 'home';
/**
 * `expression('text')` gives `{ text: 'home', textType: 'expression' }`, so the same word is read
 * as a variable and not as plain text.
 */
const expression = (name: string) => ({ [name]: WORD, [`${name}Type`]: 'expression' });

function open() {
    // `border_color` has the name in the middle of an expression, while `align` is no reference
    // and must keep its text through all the renames.
    const styles = { MAIN: { DEFAULT: { bg_color: WORD, border_color: `darken(${WORD}, 20%)`, text_font: WORD, bg_img_src: WORD, align: WORD } } };
    // The expected paths count on this order: `actions.6.text` is the last action, whose text is
    // an expression. The one before it has the same word as plain text and must not change.
    const actions = [
        { action: 'changeScreen', screen: WORD },
        { action: 'objAddStyle', style: WORD },
        { action: 'groupFocusNext', group: WORD },
        { action: 'imageSetSrc', src: WORD },
        { action: 'objStyleSetProperty', property: 'bg_color', value: WORD },
        { action: 'labelSetText', text: WORD },
        { action: 'labelSetText', ...expression('text') }
    ];
    // Their positions show up in the expected paths as well, as `label 0` to `label 2`, although
    // the last of them is an LED.
    const widgets = [
        { type: 'LVGLLabelWidget', text: WORD, localStyles: { definition: styles }, useStyle: WORD, group: WORD },
        { type: 'LVGLLabelWidget', ...expression('text') },
        { type: 'LVGLLedWidget', color: WORD }
    ];
    return openProject({
        projectType: 'lvgl',
        flowSupport: true,
        general: { lvglVersion: '9.2.2' },
        globalVariables: [{ name: WORD, type: 'string' }],
        userPages: [{ name: WORD, width: 100, height: 100, components: [...widgets, { type: 'LVGLActionComponent', actions }] }],
        bitmaps: [{ name: WORD }],
        fonts: [{ name: WORD }],
        lvglStyles: { styles: [{ name: WORD, forWidgetType: 'LVGLLabelWidget' }], defaultStyles: { LVGLLabelWidget: WORD } },
        lvglGroups: { groups: [{ name: WORD }] },
        themesVersion: 1,
        themes: [{ name: 'Default' }],
        colors: [{ name: WORD }]
    });
}

/** The paths of all texts that have the new name. */
function findChanged(json: unknown, path = ''): string[] {
    // `includes` also finds the name within a longer text, such as `darken(new, 20%)`. For the
    // same reason, no other text in the project may contain `new`, or it would count as changed.
    if (typeof json === 'string') return json.includes('new') ? [path] : [];
    if (typeof json !== 'object' || json === null) return [];
    // Keys are joined with dots, and the first gets none before it.
    return Object.entries(json).flatMap(([key, value]) => findChanged(value, `${path}${path && '.'}${key}`));
}

// Each row has the path of the object to rename and the places that must follow. The places are in
// sorted order, because the result is sorted before it is compared.
test.each([
    ['variables/globalVariables/0', ['actions.6.text', 'label 1.text']],
    ['userPages/0', ['actions.0.screen']],
    ['lvglStyles/styles/0', ['actions.1.style', 'label 0.useStyle', 'lvglStyles.defaultStyles.LVGLLabelWidget']],
    ['lvglGroups/groups/0', ['actions.2.group', 'label 0.group']],
    ['bitmaps/0', ['actions.3.src', 'style.bg_img_src']],
    ['fonts/0', ['style.text_font']],
    ['colors/0', ['actions.4.value', 'label 2.color', 'style.bg_color', 'style.border_color']]
])('what names %s follows its new name, and no other text does', (path, expected) => {
    const project = open();
    const object = getObjectFromPath(project, path.split('/')) as QelObject;
    expect(isReferenced(object)).toBe(true);
    const before = objectToJS(project);
    renameObject(object, 'new');
    // Cuts the paths down to what the rows above list.
    // `userPages.0.components.0.children.0.useStyle` first loses everything up to `children.` and
    // then becomes `label 0.useStyle`. The styles have to be shortened before the last step, which
    // would otherwise put `label` in front of their leading digit.
    const changed = findChanged(objectToJS(project)).map(place =>
        place
            .replace(/^userPages\.0\.components\.\d+\.(children\.)?/, '')
            .replace('0.localStyles.definition.MAIN.DEFAULT', 'style')
            .replace(/^(\d)/, 'label $1')
    );
    // The object's own name has changed too, but it is no reference.
    expect(changed.filter(place => place !== `${path.replaceAll('/', '.')}.name`).sort()).toEqual(expected);
    // A single undo has to take back the rename and all the texts that followed it.
    getProjectStore(project).undoManager.undo();
    expect(objectToJS(project)).toEqual(before);
});

test('what names widgets follows their names, and those of the screens and user widgets around them', () => {
    const dial = { type: 'LVGLLabelWidget', identifier: 'Value' };
    // The same action for each name: a screen, a widget inside a user widget, a widget on the
    // page, and a name that matches nothing.
    const action = (object: string) => ({ action: 'objSetX', object });
    const project = openProject({
        projectType: 'lvgl',
        flowSupport: true,
        general: { lvglVersion: '9.2.2' },
        userWidgets: [{ name: 'Dial', width: 50, height: 50, components: [dial] }],
        userPages: [
            {
                name: 'Main',
                width: 100,
                height: 100,
                components: [
                    { type: 'LVGLUserWidgetWidget', identifier: 'Left dial', userWidgetPageName: 'Dial' },
                    { type: 'LVGLTextareaWidget', identifier: 'Entry' },
                    { type: 'LVGLKeyboardWidget', textarea: 'entry' },
                    { type: 'LVGLActionComponent', actions: ['main', 'left_dial__value', 'entry', 'missing'].map(action) }
                ]
            }
        ]
    });
    const page = project.userPages[0] as Page;
    const widgets = [...visitObjects(project)].filter(object => object instanceof LVGLWidget);
    // Searches by the identifier that a widget has at the time of the call, so each rename below
    // has to ask for the name that still holds.
    const find = (name: string) => widgets.find(({ identifier }) => identifier === name)!;
    const keyboard = widgets.find(widget => 'textarea' in widget) as unknown as { textarea: string };
    const { actions } = page.components.find(component => 'actions' in component) as unknown as { actions: { object: string }[] };
    // Reads the texts anew at each call, with the keyboard's last.
    const names = () => [...actions.map(({ object }) => object), keyboard.textarea];
    const before = names();
    renameObject(page, 'Start');
    // Widgets are renamed through their `identifier`, so the property is given explicitly. This
    // turns `left_dial__value` into `dial_1__value`, and the next rename makes it `dial_1__volts`:
    // both parts of the identifier are followed.
    renameObject(find('Left dial'), 'Dial 1', 'identifier');
    renameObject(find('Value'), 'Volts', 'identifier');
    renameObject(find('Entry'), 'Input', 'identifier');
    // `missing` stays as it was, since it named no widget. `entry` became `input` in the action
    // and in the keyboard.
    expect(names()).toEqual(['start', 'dial_1__volts', 'input', 'missing', 'input']);
    // Four renames take four undos, so the texts that followed add no steps of their own.
    for (let step = 0; step < 4; step++) getProjectStore(project).undoManager.undo();
    expect(names()).toEqual(before);
});
