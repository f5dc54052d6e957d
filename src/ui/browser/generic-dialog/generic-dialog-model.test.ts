/*
 * Tries `GenericDialogModel` without drawing anything. Texts go in as initial values or through
 * `change`; then the converted values, the messages or the progress line are read back. The later
 * tests depend on the order of their steps, since messages and progress result from what was
 * called before.
 */
import { expect, test } from 'vitest';
import type { DialogField } from './dialog-fields.ts';
import { GenericDialogModel } from './generic-dialog-model.ts';

const model = (fields: DialogField[], values = {}) => new GenericDialogModel({ fields }, values);

test.each<[string, Omit<DialogField, 'name'>, unknown, unknown]>([
    ['digits at the start of an integer', { type: 'integer' }, '12abc', 12],
    ['no digits', { type: 'integer' }, 'abc', NaN],
    ['a fraction in an integer field', { type: 'integer' }, '1.9', NaN],
    ['a thousand with its separator', { type: 'integer' }, '12 000', NaN],
    ['an integer with an exponent', { type: 'optional-integer' }, '1e3', NaN],
    ['an optional integer left empty', { type: 'optional-integer' }, ' ', undefined],
    ['a number', { type: 'number' }, ' 1.5e3 ', 1500],
    ['a number with a comma', { type: 'number' }, '1,5', NaN],
    ['a number and more', { type: 'number' }, '5V', NaN],
    ['a slider that was moved', { type: 'range' }, '31', 31],
    ['a slider without a value', { type: 'range', minValue: 5 }, undefined, 5],
    ['an enum without a value', { type: 'enum', enumItems: ['first', 'second'] }, undefined, 'first'],
    ['an enum of numbers', { type: 'enum', enumItems: [1, 0] }, '0', 0],
    ['an enum with an unknown value', { type: 'enum', enumItems: ['first'] }, 'gone', undefined],
    ['a value with its unit', { unit: 'voltage' }, '5 mV', 0.005],
    ['a number field with a unit', { type: 'number', unit: 'frequency' }, '2KHz', 2000],
    ['a chosen radio button', { type: 'radio', enumItems: [1, 2] }, '2', '2'],
    ['a radio button as it was', { type: 'radio', enumItems: [1, 2] }, 2, '2']
])('converts %s', (_, field, text, value) => {
    // A text with a unit is entered as an edit, all others are initial values. The slider without
    // a value needs the latter: the constructor puts its `minValue` 5 in the field.
    const { values } = model([{ name: 'a', ...field }], field.unit ? {} : { a: text });
    expect(field.unit ? edit(field, text) : values.a).toEqual(value);
});

/**
 * Starts with no initial value, so what comes back can only stem from the text.
 */
function edit(field: Omit<DialogField, 'name'>, text: unknown): unknown {
    const edited = model([{ name: 'a', ...field }]);
    edited.change(edited.definition.fields[0], text);
    return edited.values.a;
}

test('a value with a unit is exact until it is edited', () => {
    const field = { name: 'frequency', unit: 'frequency' };
    const dialog = model([field], { frequency: 1_234_567 });
    // The text is rounded to 1.23457 MHz, but the field is unedited, so `values` still gives the
    // initial number.
    expect(dialog.texts.frequency).toBe('1.23457MHz');
    expect(dialog.values.frequency).toBe(1_234_567);
    // Entering the very text that stands there counts as an edit. From now on the text is parsed:
    // 1.23457 million is 1,234,570, and the last digits are gone.
    dialog.change(field, '1.23457MHz');
    expect(dialog.values.frequency).toBe(1_234_570);
});

// The empty text is refused although the field is not `required`, since it is no number either.
test.each(['1,5', 'abc', ''])('a number field refuses "%s"', text => {
    const dialog = model([{ name: 'level', type: 'number' }], { level: text });
    expect(dialog.check()).toBe(false);
    expect(dialog.errors).toEqual({ level: ['Invalid value.'] });
});

test('shows messages from a refused check until they are mended', () => {
    const voltage = { name: 'voltage', unit: 'voltage' };
    // `visible` gets the converted voltage, so it compares with the number 1 and not with the text
    // "1V".
    const hidden = { name: 'count', type: 'integer' as const, visible: (values: { voltage?: number }) => values.voltage === 1 };
    const dialog = model([voltage, hidden], { voltage: 5, count: 'none' });

    // Before the first check an edit brings up no message, however wrong the text is.
    dialog.change(voltage, 'abc');
    expect(dialog.errors).toBeUndefined();
    expect(dialog.check()).toBe(false);
    expect(dialog.errors).toEqual({ voltage: ['Invalid value.'] });
    // Once there are messages, each edit checks again. This one mends the voltage and also brings
    // the count into view, whose text "none" is no integer.
    dialog.change(voltage, '1V');
    expect(dialog.errors).toEqual({ count: ['Invalid value.'] });
    // At 2 V the count is hidden again and no longer checked, so no message is left. Its value is
    // still among the results.
    dialog.change(voltage, '2V');
    expect(dialog.errors).toBeUndefined();
    expect(Object.keys(dialog.values)).toEqual(['voltage', 'count']);
});

test('after Abort the next progress is refused, a new OK starts afresh', () => {
    const dialog = model([]);
    dialog.submit(({ onProgress }) => {
        expect(onProgress('info', 'Connecting...')).toBe(true);
        expect(dialog.progress).toEqual({ type: 'info', message: 'Connecting...' });
        // Abort only sets a mark. The line goes away, and the work learns of it, when progress is
        // next reported.
        dialog.abort();
        expect(onProgress('info', 'Reading...')).toBe(false);
        expect(dialog.progress.type).toBe('none');
    });
    dialog.submit(({ onProgress }) => expect(onProgress('error', new Error('No answer'))).toBe(true));
    expect(dialog.progress).toEqual({ type: 'error', message: 'No answer' });
});

test.each([
    ['info', 'none'],
    ['error', 'error']
])('after an OK that is not accepted, a line of type "%s" becomes "%s"', async (type, shown) => {
    const dialog = model([]);
    // `onProgress` gives true here, so the promise gives false, as an `onOk` does that keeps the
    // dialog open. The line can be read right after `submit`, because an async function runs at
    // once up to its first `await`. When the promise settles, only a line of type "info" is
    // removed.
    const accepted = dialog.submit(async ({ onProgress }) => !onProgress(type, 'Connecting...'));
    expect(dialog.progress.type).toBe(type);
    expect(await accepted).toBe(false);
    expect(dialog.progress.type).toBe(shown);
});
