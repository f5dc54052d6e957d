/*
 * Checks feasts, a leap month, month beginnings, the changes of prefix at days 10, 20 and 21, and
 * a year before the supported range.
 */
import { expect, test } from 'vitest';
import { nameInChinese } from './chinese-days.ts';

test.each([
    ['2024-02-09', '除夕'],
    ['2024-02-10', '春节'],
    ['2023-03-22', '闰二月'],
    ['2022-11-23', '三十'],
    ['2022-11-24', '十一月'],
    ['2022-12-02', '初九'],
    ['2022-12-03', '初十'],
    ['2022-12-13', '二十'],
    ['2022-12-14', '廿一'],
    ['2022-12-25', '圣诞节'],
    ['1900-12-31', undefined]
])('%s is %s', (date, name) => expect(nameInChinese(new Date(date))).toBe(name));
