/*
 * Draws 1000 identifiers, more than one filling of 256 provides, so that refilling is covered too.
 */
import { expect, test } from 'vitest';
import { guid } from './guid.ts';

test('new identifiers differ and have the stored form', () => {
    const ids = new Set(Array.from({ length: 1000 }, guid));
    expect(ids.size).toBe(1000);
    for (const id of ids) expect(id).toMatch(/^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/);
});
