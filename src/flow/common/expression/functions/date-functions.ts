/*
 * Supplies the date operations of the expression language. The converter for date parameters runs
 * toDate first, so the implementations work on Date objects and use their local-time methods.
 * Months count from 1 in expressions but from 0 in Date, and the shift is made both when a date is
 * put together and when its month is read.
 */
import { dateToText, toDate } from '../dynamic-values.ts';
import { defineFunctions, type FunctionRow } from './define-functions.ts';

/**
 * Builds the row for a function that reads one number from a date. The signature is text that
 * defineFunctions parses, so its form must stay exactly like this.
 */
const part = (name: string, help: string, read: (date: Date) => number): FunctionRow => [
    `Date.${name}(date: date): integer`,
    help,
    (_, date) => read(date)
];

/** Local time throughout. */
export const dateFunctions = defineFunctions(64, [
    ['Date.now(): date', 'The current date and time.', () => new Date()],
    [
        'Date.make(year: integer, month: integer, day: integer, hours?: integer, minutes?: integer, seconds?: integer, milliseconds?: integer): date',
        'A date from its parts; January is month 1.',
        (_, year, month, day, hours = 0, minutes = 0, seconds = 0, milliseconds = 0) => {
            // Given to the constructor, the years 0 to 99 would be those of the last century.
            const date = new Date(2000, 0);
            // Sets all three parts in one call, so no half-changed date can roll over in between.
            // Parts out of range carry on: month 13 of 2026 becomes January 2027, and day 0 the
            // last day of the month before.
            date.setFullYear(year, month - 1, day);
            // Comes after the day, so that the hours are local time on the final date; 24 hours
            // give midnight of the next day.
            date.setHours(hours, minutes, seconds, milliseconds);
            return date;
        }
    ],
    [
        'Date.fromString(text: string): date',
        'The date that a text such as "2027-01-31 12:30:00" names.',
        (_, text) => toDate(text)
    ],
    ['Date.toString(date: date): string', 'The date as a text such as "2027-01-31 12:30:00".', (_, date) => dateToText(date)],
    [
        'Date.toLocaleString(date: date): string',
        'The date in the notation of the language in use; devices write it as Date.toString does.',
        (_, date) => date.toLocaleString()
    ],
    part('getYear', 'The year of a date.', date => date.getFullYear()),
    part('getMonth', 'The month of a date, from 1 to 12.', date => date.getMonth() + 1),
    part('getDay', 'The day of the month, from 1 to 31.', date => date.getDate()),
    part('getWeekday', 'The day of the week: 0 is Sunday, 6 is Saturday.', date => date.getDay()),
    part('getHours', 'The hours of a date, from 0 to 23.', date => date.getHours()),
    part('getMinutes', 'The minutes of a date.', date => date.getMinutes()),
    part('getSeconds', 'The seconds of a date.', date => date.getSeconds()),
    part('getMilliseconds', 'The milliseconds of a date.', date => date.getMilliseconds())
]);
