#pragma once
#include "numbers.h"

/* Dates are milliseconds since 1970. A device knows no time zones: its clock tells local time. */

const double MILLISECONDS_OF_DAY = 86400000.0;

struct DateParts {
    int32_t year;
    /** From 1 on. */
    int32_t month;
    int32_t day;
    /** 0 is Sunday. */
    int32_t weekday;
    int32_t hours;
    int32_t minutes;
    int32_t seconds;
    int32_t milliseconds;

    DateParts() : year(0), month(0), day(0), weekday(0), hours(0), minutes(0), seconds(0), milliseconds(0) {}
};

/** Days since 1970 of a day; months beyond the year count on. */
inline int32_t daysOf(int32_t year, int32_t month, int32_t day) {
    year += (month - 1) / 12;
    month = (month - 1) % 12 + 1;
    if (month <= 0) {
        month += 12;
        year--;
    }
    // The year begins in March here, so that the day that leap years add is its last.
    if (month <= 2) year--;
    const int32_t era = (year >= 0 ? year : year - 399) / 400;
    const int32_t yearOfEra = year - era * 400;
    const int32_t dayOfYear = (153 * (month + (month > 2 ? -3 : 9)) + 2) / 5;
    return era * 146097 + yearOfEra * 365 + yearOfEra / 4 - yearOfEra / 100 + dayOfYear + day - 1 - 719468;
}

/** Answers false for what is no date. */
inline bool readDateParts(double milliseconds, DateParts &parts) {
    if (!(milliseconds >= -8.64e15 && milliseconds <= 8.64e15)) return false;
    int32_t days = (int32_t)(milliseconds / MILLISECONDS_OF_DAY);
    double rest = milliseconds - days * MILLISECONDS_OF_DAY;
    if (rest < 0) {
        rest += MILLISECONDS_OF_DAY;
        days--;
    }
    const int32_t inDay = (int32_t)rest;
    parts.milliseconds = inDay % 1000;
    parts.seconds = inDay / 1000 % 60;
    parts.minutes = inDay / 60000 % 60;
    parts.hours = inDay / 3600000;
    parts.weekday = (days % 7 + 11) % 7;
    // The estimates are never too small, and for the dates that people meet hardly too great.
    parts.year = 1970 + days / (days < 0 ? 366 : 365);
    while (daysOf(parts.year, 1, 1) > days) parts.year--;
    parts.month = 12;
    while (daysOf(parts.year, parts.month, 1) > days) parts.month--;
    parts.day = days - daysOf(parts.year, parts.month, 1) + 1;
    return true;
}

inline char *writeDigits(char *position, int32_t number, int count) {
    for (int i = count - 1; i >= 0; i--, number /= 10) position[i] = (char)('0' + number % 10);
    return position + count;
}

/** Writes a date such as "2027-01-31 12:00:00", or "2027-01-31T12:00:00.000Z" in JSON. Answers how many characters it takes: none for what is no date. */
inline int writeDate(double milliseconds, char *target, bool isJson = false) {
    DateParts parts;
    if (!readDateParts(milliseconds, parts)) return 0;
    char *position = target;
    if (parts.year < 0) *position++ = '-';
    const int32_t year = parts.year < 0 ? -parts.year : parts.year;
    position = writeDigits(position, year, year > 99999 ? 6 : year > 9999 ? 5 : 4);
    *position++ = '-';
    position = writeDigits(position, parts.month, 2);
    *position++ = '-';
    position = writeDigits(position, parts.day, 2);
    *position++ = isJson ? 'T' : ' ';
    position = writeDigits(position, parts.hours, 2);
    *position++ = ':';
    position = writeDigits(position, parts.minutes, 2);
    *position++ = ':';
    position = writeDigits(position, parts.seconds, 2);
    if (isJson) {
        *position++ = '.';
        position = writeDigits(position, parts.milliseconds, 3);
        *position++ = 'Z';
    }
    return (int)(position - target);
}

/** The date that a text such as "2027-01-31", "2027-01-31 12:30" or "2027-01-31T12:30:05.250Z" names; no number for any other. */
double readDateText(Text text) {
    static const char SEPARATORS[] = "--T::.";
    static const uint16_t GREATEST[] = {9999, 12, 31, 24, 59, 59, 999};
    int32_t parts[] = {0, 1, 1, 0, 0, 0, 0};
    const char *position = text.start;
    const char *end = text.start + text.length;
    while (position < end && isSpace(*position)) position++;
    while (position < end && (isSpace(end[-1]) || end[-1] == 'Z')) end--;
    int count = 0;
    for (; count < 7 && position < end; count++) {
        if (count > 0 && *position++ != SEPARATORS[count - 1] && !(count == 3 && position[-1] == ' ')) return notANumber();
        const char *const start = position;
        int32_t number = 0;
        for (; position < end && isDigit(*position); position++)
            if (position - start < (count == 6 ? 3 : 4)) number = number * 10 + (*position - '0');
        if (position == start || number > GREATEST[count]) return notANumber();
        parts[count] = number;
        // Of a fraction only three digits count.
        if (count == 6)
            for (long digits = position - start; digits < 3; digits++) parts[6] *= 10;
    }
    if (count < 2 || count == 4 || position != end || parts[1] < 1 || parts[2] < 1) return notANumber();
    return daysOf(parts[0], parts[1], parts[2]) * MILLISECONDS_OF_DAY + ((parts[3] * 60 + parts[4]) * 60 + parts[5]) * 1000.0 + parts[6];
}
