import { expect, test } from 'vitest';
import { daysIn } from './zoned-days.ts';

test.each([
    ['America/New_York', '2024-12-10T12:00Z', '2024-12-10T05:00Z', '2024-12-11T05:00Z'],
    ['Asia/Kolkata', '2024-12-10T20:00Z', '2024-12-10T18:30Z', '2024-12-11T18:30Z'],
    // The day has 23 hours, then one begins at one o'clock, and then one is left out.
    ['Europe/London', '2024-03-31T12:00Z', '2024-03-31T00:00Z', '2024-03-31T23:00Z'],
    ['America/Havana', '2024-03-10T12:00Z', '2024-03-10T05:00Z', '2024-03-11T04:00Z'],
    ['Pacific/Apia', '2011-12-29T12:00Z', '2011-12-29T10:00Z', '2011-12-30T10:00Z']
])('a day in %s, at %s', (zone, time, midnight, next) => {
    expect(daysIn(zone)(Date.parse(time))).toEqual([Date.parse(midnight), Date.parse(next)]);
});
