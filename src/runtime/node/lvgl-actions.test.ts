/*
 * Runs every listed LVGL action in a single flow step, on three LVGL versions. The value table and
 * the project set up in the test belong together: a property that wants an object gets the name of
 * one that the test creates. A last step sets a variable to 77, and the label showing it tells
 * that the flow got past all the actions.
 */
import { expect, test, vi } from 'vitest';
import { setVariable } from '../../actions/common/testing/describe-flow.ts';
import { actionDefinitions, type LVGLActionPropertyDefinition } from '../../lvgl-widgets/common/actions/lvgl-action-type.ts';
import { describeScreen, runLvgl } from './testing/run-lvgl.ts';

const png = 'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
const VALUES: Record<string, unknown> = {
    ...{ integer: 2, boolean: true, string: 'text', screen: 'Main', style: 'plain', image: 'dot', group: 'all', widget: 'button' },
    ...{ 'style-property': 'bg_opa', 'style-value': '100' }
};

/** Something that the property can take: an object of the right kind has that one's name. */
const valueOf = ({ type }: LVGLActionPropertyDefinition) => VALUES[type] ?? (type.startsWith('widget:') ? type.slice('widget:'.length).toLowerCase() : undefined);

test.each(['8.4.0', '9.2.2', '9.5.0'])('all that flows can do with objects works in LVGL %s', async lvglVersion => {
    const kinds = ['Arc', 'Bar', 'Slider', 'Label', 'Dropdown', 'Roller', 'Image', 'Keyboard', 'Textarea', 'Tabview'];
    // The names are in lower case because a property of type widget:Arc is given the value arc.
    const widgets = Object.fromEntries([['button', { type: 'Button', group: 'all' }], ...kinds.map(type => [type.toLowerCase(), { type }])]);
    const actions = actionDefinitions.map(({ name, properties, defaults }) => {
        // An assignable property takes the name of a variable to write to, of widget or integer
        // type. The others take their default or else a value from the table, marked as a literal.
        const values = properties.flatMap(property =>
            property.isAssignable
                ? [[property.name, property.type === 'widget' ? 'object' : 'number']]
                : [[property.name, defaults[property.name] ?? valueOf(property)], [`${property.name}Type`, 'literal']]
        );
        return { action: name, ...Object.fromEntries(values) };
    });
    const steps = { start: 'Start', act: { type: 'LVGL', actions }, done: setVariable('number = 77') };
    const main = describeScreen('Main', { ...widgets, shown: { type: 'Label', text: 'number', textType: 'expression' } }, steps, ['start -> act', 'act -> done']);
    const { textOf, runtime } = await runLvgl([main], {
        general: { lvglVersion },
        globalVariables: [
            { name: 'number', type: 'integer', defaultValue: '0' },
            { name: 'object', type: 'widget', defaultValue: 'null' }
        ],
        bitmaps: [{ name: 'dot', image: png, bpp: 32 }],
        lvglGroups: { groups: [{ name: 'all' }] },
        lvglStyles: { styles: [{ name: 'plain', forWidgetType: 'LVGLButtonWidget', childStyles: [], definition: { definition: {} } }], defaultStyles: {} }
    });
    // An error of the runtime stands in for the text, so a failed action shows up in the
    // comparison instead of a label stuck at 0.
    await vi.waitFor(() => expect(runtime.error ?? textOf('shown')).toBe('77'));
});
