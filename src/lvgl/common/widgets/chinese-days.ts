const FIRST_YEAR = 1901;
const LAST_YEAR = 2099;
const DIGITS = ['十', '一', '二', '三', '四', '五', '六', '七', '八', '九', '十'];
const MONTHS = ['正月', ...DIGITS.slice(2).map(digit => `${digit}月`), '十一月', '十二月'];
/** By month and day of the Chinese calendar. */
const feasts: { [date: string]: string } = { '1-1': '春节', '1-15': '元宵节', '5-5': '端午节', '7-7': '七夕节', '7-15': '中元节', '8-15': '中秋节', '9-9': '重阳节', '12-8': '腊八节' };
const NEW_YEARS_EVE = '除夕';
/** By month and day of ours. */
const holidays: { [date: string]: string } = {
    ...{ '1-1': '元旦', '2-14': '情人节', '3-8': '妇女节', '3-12': '植树节', '3-15': '消费节', '4-1': '愚人节', '5-1': '劳动节', '5-4': '青年节' },
    ...{ '6-1': '儿童节', '7-1': '建党节', '8-1': '建军节', '9-10': '教师节', '10-1': '国庆节', '10-31': '万圣节', '12-24': '平安夜', '12-25': '圣诞节' }
};

/** Made for the first calendar that needs it: it takes its time. */
let format: Intl.DateTimeFormat | undefined;

function toChinese(date: Date): { month: number; day: number; isLeapMonth: boolean } {
    format ??= new Intl.DateTimeFormat('en-u-ca-chinese', { timeZone: 'UTC', month: 'numeric', day: 'numeric' });
    const parts = Object.fromEntries(format.formatToParts(date).map(({ type, value }) => [type, value]));
    return { month: parseInt(parts.month!), day: Number(parts.day), isLeapMonth: /\D/.test(parts.month!) };
}

/** What a day is called in the Chinese calendar: a feast, a month that begins, or its number. */
export function nameInChinese(date: Date): string | undefined {
    const year = date.getUTCFullYear();
    if (year < FIRST_YEAR || year > LAST_YEAR) return undefined;
    const { month, day, isLeapMonth } = toChinese(date);
    const tomorrow = toChinese(new Date(date.getTime() + 86_400_000));
    const isEve = tomorrow.month === 1 && tomorrow.day === 1 && !tomorrow.isLeapMonth;
    const feast = isEve ? NEW_YEARS_EVE : isLeapMonth ? undefined : feasts[`${month}-${day}`];
    const name = feast ?? holidays[`${date.getUTCMonth() + 1}-${date.getUTCDate()}`];
    if (name) return name;
    if (day === 1) return (isLeapMonth ? '闰' : '') + MONTHS[month - 1];
    if (day % 10 === 0) return ['初十', '二十', '三十'][day / 10 - 1];
    return ['初', '十', '廿'][Math.trunc(day / 10)]! + DIGITS[day % 10]!;
}
