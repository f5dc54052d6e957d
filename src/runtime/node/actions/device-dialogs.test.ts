import { expect, test, vi } from 'vitest';
import { provideProjectDialogs } from '../../../project/common/dialogs/project-dialogs.ts';
import { runOutside } from '../testing/run-outside.ts';

test('what devices ask their user is asked in a dialog, within the limits', async () => {
    const answers: (object | undefined)[] = [{ value: 'abc' }, { value: 12 }, undefined];
    const showGenericDialog = vi.fn(async (_store: unknown, _options: any) => {
        const values = answers.shift();
        return values ? { values } : Promise.reject();
    });
    const info = vi.fn(async () => {});
    provideProjectDialogs({ showGenericDialog, info } as never);
    const keypad = { type: 'ShowKeypad', label: '"Volts"', initalValue: '5', min: '0', max: '20', precision: '0.1', unit: '"V"' };
    const shown = { type: 'Log', value: 'value', customInputs: [{ name: 'value', type: 'any' }] };
    const { logs, ...run } = runOutside(
        {
            start: 'Start',
            hello: { type: 'ShowMessageBox', messageType: 1, message: '"Hello"' },
            text: { type: 'ShowKeyboard', label: '"Name"', initalText: '"a"', minChars: '2', maxChars: '4', password: false },
            first: keypad,
            second: keypad,
            name: shown,
            number: shown,
            never: shown,
            canceled: { type: 'Log', value: '"canceled"' }
        },
        ['start -> hello', 'hello -> text', 'text.result -> name.value', 'text.result -> first', 'first.result -> number.value', 'first.result -> second', 'second.result -> never.value', 'second.canceled -> canceled'],
        { projectType: 'firmware', flowSupport: true }
    );
    await vi.waitFor(() => expect(run.error ?? logs).toEqual(['abc', '12', 'canceled']));
    expect(info).toHaveBeenCalledWith('Hello', '');
    const [checkLength] = showGenericDialog.mock.calls[0]![1].dialogDefinition.fields[0].validators;
    expect([checkLength({ value: 'abcde' }, 'value'), checkLength({ value: 'ab' }, 'value')]).toEqual(['2 to 4 characters', null]);
});
