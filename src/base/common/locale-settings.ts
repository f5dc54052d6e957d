export interface LocaleSettings {
    /** A locale code such as "en-GB". */
    locale: string;
    /** A format of `DATE_FORMATS`. */
    dateFormat: string;
    /** A format of `TIME_FORMATS`. */
    timeFormat: string;
}

/** The formats that the user can choose from; the first is the default. */
export const DATE_FORMATS = [
    { format: 'L', description: 'Locale default' },
    { format: 'l', description: 'Locale default #2' },
    { format: 'LL', description: 'Locale default #3' },
    { format: 'll', description: 'Locale default #4' }
] as const;

export const TIME_FORMATS = [{ format: 'LTS', description: 'Locale default' }] as const;

const systemLocale = (): string => new Intl.DateTimeFormat().resolvedOptions().locale;

let current: LocaleSettings | undefined;

/**
 * Tells this process how the user wants texts, dates and numbers written. Called once when the process or page
 * starts. What is empty, or a locale that does not exist, gives the default.
 */
export function setLocaleSettings({ locale, dateFormat, timeFormat }: Partial<LocaleSettings>): void {
    current = {
        locale: locale && isLocale(locale) ? locale : systemLocale(),
        dateFormat: dateFormat || DATE_FORMATS[0].format,
        timeFormat: timeFormat || TIME_FORMATS[0].format
    };
}

export const getLocale = (): string => settings().locale;
export const getDateFormat = (): string => settings().dateFormat;
export const getTimeFormat = (): string => settings().timeFormat;

function settings(): LocaleSettings {
    if (!current) setLocaleSettings({});
    return current!;
}

/** Whether dates can be written in this locale here. Browsers lack the data of some: they write other dates, or "M01" for January. */
export function isLocale(code: string): boolean {
    try {
        return Intl.DateTimeFormat.supportedLocalesOf(code).length > 0 && !/M\d\d/.test(new Intl.DateTimeFormat(code, { month: 'long' }).format(0));
    } catch {
        return false;
    }
}
