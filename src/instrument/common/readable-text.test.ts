/*
 * Checks that bytes kept as characters are decoded as UTF-8 where they form it, and otherwise stay
 * readable.
 */
import { expect, it } from 'vitest';
import { readableText } from './readable-text.ts';

it.each([
    ['25 °C in UTF-8', Buffer.from('25 °C').toString('latin1'), '25 °C'],
    ['25 °C in Latin-1', '25 °C', '25 °C'],
    ['plain text', 'ON;1', 'ON;1'],
    ['text that never was bytes', 'µ → Ω', 'µ → Ω']
])('reads %s', (_, text, readable) => expect(readableText(text)).toBe(readable));
