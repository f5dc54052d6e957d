import { defineFunctions, type FunctionRow } from './define-functions.ts';

const pad = (number: number, digits = 2) => String(number).padStart(digits, '0');

function toLocalText(date: Date): string {
    if (Number.isNaN(date.getTime())) return '';
    const day = `${pad(date.getFullYear(), 4)}-${pad(date.getMonth() + 1)}-${pad(date.getDate())}`;
    return `${day} ${pad(date.getHours())}:${pad(date.getMinutes())}:${pad(date.getSeconds())}`;
}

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
            const date = new Date(2000, month - 1, day, hours, minutes, seconds, milliseconds);
            date.setFullYear(date.getFullYear() + year - 2000);
            return date;
        }
    ],
    [
        'Date.fromString(text: string): date',
        'The date that a text such as "2027-01-31 12:30:00" names.',
        (_, text) => new Date(text)
    ],
    ['Date.toString(date: date): string', 'The date as a text such as "2027-01-31 12:30:00".', (_, date) => toLocalText(date)],
    [
        'Date.toLocaleString(date: date): string',
        'The date in the notation of the language in use.',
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
