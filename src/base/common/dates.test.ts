/*
 * Checks how dates, durations and week numbers come out under different locales. The functions
 * read the locale and formats from settings that they share, so a test first sets what it needs
 * and then compares whole texts. Expected values are in local time, as the dates are built from
 * local parts.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { formatCalendarDate, formatDate, formatDateTimeLong } from './dates.ts';
import { formatDuration, formatDurationWithParam } from './durations.ts';
import { DATE_FORMATS, getDateFormat, getLocale, getTimeFormat, setLocaleSettings } from './locale-settings.ts';
import { LOCALES } from './locales.ts';
import { getDayOfWeek, getDayOfWeekLabels, getDayOfWeekName, getFirstDayOfWeek, getWeekNumber } from './weeks.ts';

// The settings outlive a test, so each one starts again from en-US.
beforeEach(() => setLocaleSettings({ locale: 'en-US' }));

/**
 * Months count from 0, so this is Tuesday, 5 March 2024. The day, month and minute have one digit,
 * which shows whether a token pads.
 */
const date = new Date(2024, 2, 5, 14, 7, 9, 30);

describe('formatDate', () => {
    test.each([
        ['en-US', ['03/05/2024', '3/5/2024', 'March 5, 2024', 'Mar 5, 2024']],
        ['en-GB', ['05/03/2024', '5/3/2024', '5 March 2024', '5 Mar 2024']],
        ['de', ['05.03.2024', '5.3.2024', '5. März 2024', '5. März 2024']],
        ['th', ['05/03/2024', '5/3/2024', '5 มีนาคม 2024', '5 มี.ค. 2024']]
    ])('%s', (locale, texts) => {
        expect(DATE_FORMATS.map(({ format }) => formatDate(date, format, locale))).toEqual(texts);
    });

    test('tokens', () => {
        expect(formatDate(date, 'YYYY-MM-DD HH:mm:ss.SSS')).toBe('2024-03-05 14:07:09.030');
        // Single letters don't pad, and the brackets keep "LL" from turning into a date.
        expect(formatDate(date.getTime(), 'D.M. [LL at] H:m, MMMM dddd')).toBe('5.3. LL at 14:7, March Tuesday');
        setLocaleSettings({ locale: 'ar-EG' });
        // Number tokens don't go through Intl, so the digits stay 0 to 9 even in a locale that
        // writes others.
        expect(formatDate(date, 'YYYY-MM-DD')).toBe('2024-03-05');
        expect(formatDate(NaN)).toBe('Invalid date');
    });
});

test('date and time follow the settings; what is missing or unusable gives the default', () => {
    expect(formatDateTimeLong(date)).toMatch(/^03\/05\/2024 2:07:09\sPM$/);
    setLocaleSettings({ locale: 'hr', dateFormat: 'LL' });
    expect(formatDateTimeLong(date)).toBe('5. ožujka 2024. 14:07:09');
    setLocaleSettings({ locale: 'en_US.UTF-8', dateFormat: '', timeFormat: '' });
    expect([getLocale(), getDateFormat(), getTimeFormat()]).toEqual([new Intl.DateTimeFormat().resolvedOptions().locale, 'L', 'LTS']);
});

test('recent dates are named', () => {
    // "Now" is one o'clock at night and the dates are at 23:05, so only counting calendar days
    // gives "Yesterday" for a time two hours ago. Intl may put a special space before "PM", which
    // is made a plain one.
    const named = (day: number) => formatCalendarDate(new Date(2024, 2, day, 23, 5), new Date(2024, 2, 12, 1)).replace(/\s/g, ' ');
    // Six days ago still has a weekday; seven days ago and tomorrow get the numeric date.
    expect([12, 11, 10, 6, 5, 13].map(named)).toEqual(['Today 11:05 PM', 'Yesterday 11:05 PM', 'Sunday 11:05 PM', 'Wednesday 11:05 PM', '03/05/2024', '03/13/2024']);
});

test.each([
    ['en-US', 0, 0, [1, 52, 1]],
    ['de', 1, 6, [52, 52, 1]],
    ['fa', 6, 1, [1, 1, 1]]
])('weeks in %s', (locale, firstDay, placeOfSunday, weeks) => {
    setLocaleSettings({ locale });
    expect(getFirstDayOfWeek()).toBe(firstDay);
    expect(getDayOfWeek(new Date(2023, 0, 1))).toBe(placeOfSunday);
    // 1 January 2023 is a Sunday: in German weeks it closes week 52 of the year before. 30
    // December 2023 is a Saturday, which in Persian weeks begins the week of 1 January, hence 1.
    expect([new Date(2023, 0, 1), new Date(2023, 11, 30, 23), new Date(2024, 0, 1)].map(getWeekNumber)).toEqual(weeks);
});

test('weekdays have names', () => {
    expect([0, 6].map(day => getDayOfWeekName(day))).toEqual(['Sunday', 'Saturday']);
});

test('labels tell the weekdays apart', () => {
    expect(getDayOfWeekLabels().join(' ')).toBe('Su Mo Tu We Th Fr Sa');
    for (const locale of ['ar-EG', 'de', 'he', 'th', 'vi', 'zh-CN']) {
        setLocaleSettings({ locale });
        expect(new Set(getDayOfWeekLabels()).size, locale).toBe(7);
    }
});

test('durations', () => {
    // Rounding comes before splitting: 59,600 ms become 60 seconds and so a full minute, never "60
    // seconds".
    expect([0, 61_000, 59_600, 90_061_000, -3_600_000].map(formatDuration)).toEqual([
        '0 seconds',
        '1 minute, 1 second',
        '1 minute, 0 seconds',
        '1 day, 1 hour, 1 minute, 1 second',
        '-1 hour, 0 minutes, 0 seconds'
    ]);
    // The smallest token sets the rounding: with "SS" 5007 ms become 5010. Without an hour token
    // the minutes run past 59.
    expect([0, 5007, 59_996, 4_503_200].map(ms => formatDurationWithParam(ms, 'mm:ss.SS'))).toEqual(['00:00.00', '00:05.01', '01:00.00', '75:03.20']);
    expect(formatDurationWithParam(90_061_000, 'd h:mm')).toBe('1 1:01');
});

test('every offered locale works and has a name', () => {
    for (const [code, name] of Object.entries(LOCALES)) {
        setLocaleSettings({ locale: code });
        // Getting the same code back shows that the locale was taken and not replaced by the
        // default.
        expect(getLocale()).toBe(code);
        expect(name).not.toBe(code);
    }
    expect(LOCALES['en-GB']).toBe('English (United Kingdom)');
});
