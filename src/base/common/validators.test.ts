/*
 * Checks the field validators one by one, then the object that runs them for all fields of a
 * dialog. A validator gets the whole object and the name of a field, and answers null or a
 * message. makeValidator gathers the messages by field in errors, and checkValidity tells whether
 * there were none. The last test covers checks that throw and checks that overlap in time.
 */
import { expect, test, vi } from 'vitest';
import { delay } from './delay.ts';
import { makeValidator } from './make-validator.ts';
import { filterFloat, filterInteger, validators } from './validators.ts';

const REQUIRED = 'Please fill out this field.';
const INVALID = 'Invalid value.';
/**
 * Only the beginning and the end are fixed, so the explanation between them can be reworded
 * without breaking the test.
 */
const NOT_AN_IDENTIFIER = expect.stringMatching(/^Not a valid identifier\. .* Spaces are not allowed\.$/);

// Empty input is treated differently: the ranges let '' and NaN pass, whereas integer and unit
// reject undefined, and optionalInteger accepts it. For required, 0 and false count as filled in,
// but blanks alone don't.
test.each([
    [validators.required, 0, null],
    [validators.required, false, null],
    [validators.required, '  ', REQUIRED],
    [validators.required, undefined, REQUIRED],
    [validators.rangeInclusive(1, 100), 100, null],
    [validators.rangeInclusive(1, 100), '101', 'Please enter value between 1 and 100.'],
    [validators.rangeInclusive(0), -1, 'Please enter value greater than or equal to 0.'],
    [validators.rangeInclusive(1, 100), '', null],
    [validators.rangeExclusive(0), 0, 'Please enter value greater than 0.'],
    [validators.rangeExclusive(0), NaN, null],
    [validators.rangeExclusive(0, 1), 1, 'Please enter value between (not included) 0 and 1.'],
    [validators.integer, '+12', null],
    [validators.integer, '12.0', INVALID],
    [validators.integer, undefined, INVALID],
    [validators.optionalInteger, undefined, null],
    [validators.optionalInteger, '12.0', INVALID],
    [validators.unit('voltage'), '5 mV', null],
    [validators.unit('voltage'), '5 xV', INVALID],
    [validators.unit('voltage'), undefined, INVALID],
    [validators.invalidCharacters('$.'), 'a.b$', 'Character "$" is not allowed.'],
    [validators.invalidCharacters('.'), '', null],
    [validators.filePath, undefined, null],
    [validators.filePath, 'docs/help.html', null],
    [validators.filePath, 'a?b', 'Invalid file name'],
    [validators.identifierValidator, '_x1', null],
    [validators.identifierValidator, '1x', NOT_AN_IDENTIFIER],
    [validators.identifierValidator, '$x', NOT_AN_IDENTIFIER],
    [validators.identifierValidator, undefined, NOT_AN_IDENTIFIER]
])('case %#: %o of %j', (validator, value, message) => {
    // toEqual is needed because NOT_AN_IDENTIFIER is a matcher and not a string; toBe would
    // compare identity.
    expect(validator({ field: value }, 'field')).toEqual(message);
});

test('values are unique when no other member has the same, whatever the object itself has', () => {
    const first = { name: 'a', size: 5 };
    const second = { name: 'b', size: 6 };
    const { unique } = validators;
    expect(unique(first, [first, second])(first, 'name')).toBeNull();
    expect(unique({}, [first, second])({ name: 'a' }, 'name')).toBe('This field has no unique value.');
    // The object under check can be an edited copy. The first argument alone says which member to
    // leave out, so "b" still collides with second.
    expect(unique(first, [first, second], 'Taken')({ name: 'b' }, 'name')).toBe('Taken');
    // The text "5" and the number 5 count as different values.
    expect(unique({}, [first])({ size: '5' }, 'size')).toBeNull();
});

test('texts are read as numbers only when they are written as such', () => {
    expect(['1e-7', '+5', '-Infinity', 2.5].map(filterFloat)).toEqual([1e-7, 5, -Infinity, 2.5]);
    // A plain Number() would accept ".5", "5.", " 1" and "0x10", and would turn '' and null into
    // 0.
    for (const text of ['.5', '5.', '1,5', ' 1', '0x10', '', null]) expect(filterFloat(text)).toBeNaN();
    // "1e3" is whole in value, but it isn't written as an integer.
    expect([filterInteger('-12'), filterInteger('1e3')]).toEqual([-12, NaN]);
});

test('a dialog gets the messages of the last check of all its fields', async () => {
    const isFree = async ({ name }: { name?: string }) => (name === 'taken' ? 'Taken' : null);
    const validation = makeValidator({ name: [validators.required, isFree], size: [validators.integer, validators.rangeInclusive(1)] });
    expect(await validation.checkValidity({ name: 'taken', size: '0.5' })).toBe(false);
    // "0.5" fails both checks of size, and both messages are kept in the order of the validators:
    // the first failure doesn't end the checking of a field.
    expect(validation.errors).toEqual({ name: ['Taken'], size: [INVALID, 'Please enter value greater than or equal to 1.'] });
    expect(await validation.checkValidity({ name: 'free', size: '5' })).toBe(true);
    expect(validation.errors).toEqual({});
});

test('a failing check ends and approves nothing; a slow one does not hide later results', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    const validation = makeValidator({
        name: async ({ name }) => {
            if (name === 'slow') await delay(5);
            if (name === 'broken') throw new Error('no connection');
            return name === 'slow' ? 'Slow' : null;
        }
    });
    expect(await validation.checkValidity({ name: 'broken' })).toBe(false);
    // A check that throws counts as failed, and the field gets the general message instead of the
    // text of the error.
    expect(validation.errors).toEqual({ name: [INVALID] });
    // This isn't awaited yet, so that the next check starts and ends while this one is still
    // waiting.
    const slow = validation.checkValidity({ name: 'slow' });
    expect(await validation.checkValidity({ name: 'fine' })).toBe(true);
    expect(await slow).toBe(false);
    // The older check still answers false to its own caller, but although it ends last, its "Slow"
    // must not replace the result of the newer one.
    expect(validation.errors).toEqual({});
    log.mockRestore();
});
