/*
 * Checks which values count as a single name.
 */
import { expect, test } from 'vitest';
import { parseIdentifier } from './identifier.ts';

test.each(['x', '_x1', '$index', 'measuredVoltage', 'nullable'])('%j is a name', text => {
    expect(parseIdentifier(text)).toBe(true);
});

// The pattern's lookahead refuses "$" alone, the list of literals "true".
test.each(['', '1x', 'a b', 'a.b', ' a', 'a\n', '$', 'a$b', '12', 'true', undefined, 5])('%j is no name', text => {
    expect(parseIdentifier(text)).toBe(false);
});
