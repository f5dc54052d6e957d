/*
 * Runs the text helpers over a table of function, input and expected result, then checks the sort
 * order on its own. A null or undefined input is expected to give an empty string instead of an
 * error.
 */
import { expect, test } from 'vitest';
import { camelize, capitalize, extname, firstWord, humanize, pascalCase, stringCompare, underscore } from './text.ts';

test.each([
    [capitalize, '  two words ', 'Two words'],
    [capitalize, undefined, ''],
    [humanize, 'displayName', 'Display name'],
    [humanize, 'file-name.txt', 'File name'],
    [humanize, 'myHTMLParser', 'My htmlparser'],
    [humanize, 'left_shift', 'Left shift'],
    [humanize, '.hidden', ''],
    [humanize, null, ''],
    [underscore, 'myVarName', 'my_var_name'],
    [underscore, 'HTMLParser', 'html_parser'],
    [underscore, 'readADCValue2', 'read_adc_value2'],
    [underscore, 'a-b c', 'a_b_c'],
    [underscore, ' ABC_1 ', 'ABC_1'],
    [underscore, 'X1y', 'x1y'],
    [underscore, undefined, ''],
    [pascalCase, 'hello world', 'Hello World'],
    [pascalCase, 'my_var HELLO', 'My_var Hello'],
    [camelize, 'foo-bar_baz qux', 'fooBarBazQux'],
    [camelize, '-foo', 'Foo'],
    [camelize, 'foo-', 'foo'],
    [camelize, 'Foo-bar', 'FooBar'],
    [extname, 'archive.tar.gz', '.gz'],
    [extname, 'none', ''],
    [firstWord, ' Acme Power Supplies', 'Acme']
])('%o of %j gives %j', (convert, text, result) => {
    expect(convert(text)).toBe(result);
});

test('texts are ordered by character, whatever their letter case', () => {
    expect(stringCompare('apple', 'Apple')).toBe(0);
    expect(stringCompare(undefined, '')).toBe(0);
    // "A" stays ahead of "a" because the two compare as equal and sorting is stable. "é" comes
    // last since lower-cased texts are compared by character code, not by the alphabet of a
    // language.
    expect(['b', 'A', 'é', 'B1', 'a'].sort(stringCompare)).toEqual(['A', 'a', 'b', 'B1', 'é']);
});
