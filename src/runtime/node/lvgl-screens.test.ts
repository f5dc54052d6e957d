import { expect, test, vi } from 'vitest';
import { setVariable } from '../../actions/common/testing/describe-flow.ts';
import { describeScreen, runLvgl } from './testing/run-lvgl.ts';

const globalVariables = [{ name: 'count', type: 'integer', defaultValue: '3' }];

test('labels follow expressions, and events of widgets start flows', async () => {
    const widgets = {
        label: { type: 'Label', text: '"Count " + count', textType: 'expression' },
        button: { type: 'Button', left: 100, eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }] }
    };
    const main = describeScreen('Main', widgets, { add: setVariable('count = count + 1') }, ['button.CLICKED -> add']);
    const { display, textOf, runtime } = await runLvgl([main], { globalVariables });
    await vi.waitFor(() => expect(textOf('label')).toBe('Count 3'));
    display.point({ x: 150, y: 20, pressed: true });
    display.point({ x: 150, y: 20, pressed: false });
    await vi.waitFor(() => expect(textOf('label')).toBe('Count 4'));
    expect(runtime.logs.logs).toEqual([]);
});
