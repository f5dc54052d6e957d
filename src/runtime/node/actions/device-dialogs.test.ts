/*
 * Runs one flow through message boxes, a keyboard and two keypads, with dialogs that answer from a
 * prepared list. The flow is a chain: a step starts when the one before it is answered, so the
 * answers are used up in a fixed order. Afterwards the calls that the dialogs received are checked
 * for their texts, buttons and limits.
 */
import { expect, test, vi } from 'vitest';
import { provideProjectDialogs } from '../../../project/common/dialogs/project-dialogs.ts';
import { openOutsidePage, runOutside } from '../testing/run-outside.ts';

test('what devices ask their user is asked in a dialog, within the limits', async () => {
    // Taken from the front, one per dialog: the keyboard gets "abc", the first keypad 12.34, and
    // the second keypad nothing, which rejects as a dialog does that is canceled.
    const answers: (object | undefined)[] = [{ value: 'abc' }, { value: 12.34 }, undefined];
    const showGenericDialog = vi.fn(async (_store: unknown, _options: any) => {
        const values = answers.shift();
        return values ? { values } : Promise.reject();
    });
    // 0 is the position of the button pressed, so both boxes are answered with their first button.
    const showMessageBox = vi.fn(async () => 0);
    openOutsidePage({ showMessageBox });
    provideProjectDialogs({ showGenericDialog } as never);
    const keypad = { type: 'ShowKeypad', label: '"Volts"', initalValue: '5', min: '0', max: '20', precision: '0.1', unit: '"V"' };
    const shown = { type: 'Log', value: 'value', customInputs: [{ name: 'value', type: 'any' }] };
    const { logs, ...run } = runOutside(
        {
            start: 'Start',
            hello: { type: 'ShowMessageBox', messageType: 1, message: '"Hello"' },
            question: { type: 'ShowMessageBox', messageType: 3, message: '"Sure?"', buttons: '["Yes", "No"]' },
            style: { type: 'OverrideStyle' },
            text: { type: 'ShowKeyboard', label: '"Name"', initalText: '"a"', minChars: '2', maxChars: '4', password: false },
            first: keypad,
            second: keypad,
            name: shown,
            number: shown,
            never: shown,
            canceled: { type: 'Log', value: '"canceled"' }
        },
        ['start -> hello', 'hello -> question', 'question -> style', 'style -> text', 'text.result -> name.value', 'text.result -> first', 'first.result -> number.value', 'first.result -> second', 'second.result -> never.value', 'second.canceled -> canceled'],
        { projectType: 'firmware', flowSupport: true }
    );
    // With a precision of 0.1 the entered 12.34 arrives as 12.3. The step "never" must stay
    // silent, because a canceled keypad leaves by "canceled" and not by "result".
    await vi.waitFor(() => expect(run.error ?? logs).toEqual(['abc', '12.3', 'canceled']));
    // Closing a box counts as its last button: 0 where there is only OK, 1 for Yes and No.
    expect(showMessageBox.mock.calls).toEqual([
        [{ type: 'info', message: 'Hello', buttons: ['OK'], cancelId: 0 }],
        [{ type: 'question', message: 'Sure?', buttons: ['Yes', 'No'], cancelId: 1 }]
    ]);
    expect(showGenericDialog.mock.calls[1]![1].dialogDefinition.fields[0].displayName).toBe('Volts (V)');
    // Call 0 is the keyboard. Its validator answers null for a text within the limits and a
    // message otherwise: five characters exceed the 4 allowed, two are just enough.
    const [checkLength] = showGenericDialog.mock.calls[0]![1].dialogDefinition.fields[0].validators;
    expect([checkLength({ value: 'abcde' }, 'value'), checkLength({ value: 'ab' }, 'value')]).toEqual(['2 to 4 characters', null]);
});
