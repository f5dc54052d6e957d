#pragma once
#include "numbers.h"

/* Dates are milliseconds since 1970. A device knows no time zones: its clock tells local time. */

/** The parts of a date, in the order in which texts have them. */
enum DatePart { DATE_YEAR, DATE_MONTH, DATE_DAY, DATE_HOURS, DATE_MINUTES, DATE_SECONDS, DATE_MILLISECONDS, DATE_WEEKDAY };
const int DATE_PART_COUNT = 7;

/** What stands behind each part. Between the day and the time there may be a blank. */
const char DATE_SEPARATORS[] = "--T::.Z";

/** How many of a part make one of the part before. */
const uint16_t DATE_RATIOS[] = {1, 12, 1, 24, 60, 60, 1000};

/*
 * Months and days are counted from March of a year long before all dates, so that nothing is negative, and the day that leap years add is
 * the last one of its year.
 */
const int32_t FIRST_YEAR = -4000000;
const int32_t FIRST_MONTH = FIRST_YEAR * 12 + 3;
const int32_t DAYS_BEFORE_1970 = 1461689468;

/** The day on which a month begins. */
inline uint32_t firstDayOf(uint32_t month) {
    const uint32_t year = month / 12;
    return year * 365 + year / 4 - year / 100 + year / 400 + (month % 12 * 153 + 2) / 5;
}

/** Dates are whole milliseconds; what lies too far away is none. */
__attribute__((noinline)) inline double toDate(double milliseconds) { return fabs(milliseconds) <= 8.64e15 ? truncate(milliseconds) + 0.0 : notANumber(); }

/** Parts may be greater than they are in texts: the month 14 is the second one of the next year. */
double makeDate(const double *parts) {
    double time = 0;
    for (int i = 0; i < DATE_PART_COUNT; i++) {
        time = time * DATE_RATIOS[i] + parts[i];
        // Beyond these months there are no dates, and no hours lead back to one.
        if (i == DATE_MONTH) time = (int32_t)(firstDayOf((uint32_t)(limit(time, FIRST_MONTH, -FIRST_MONTH) - FIRST_MONTH)) - DAYS_BEFORE_1970 - 1);
    }
    return toDate(time);
}

/** Answers false for what is no date. */
__attribute__((noinline)) inline bool readDateParts(double milliseconds, int32_t *parts) {
    if (!isFinite(milliseconds)) return false;
    uint64_t time = (uint64_t)((int64_t)milliseconds + DAYS_BEFORE_1970 * 86400000LL);
    for (int i = DATE_MILLISECONDS; i >= DATE_HOURS; i--) {
        parts[i] = (int32_t)(time % DATE_RATIOS[i]);
        time /= DATE_RATIOS[i];
    }
    const uint32_t days = (uint32_t)time;
    parts[DATE_WEEKDAY] = (int32_t)((days + 3) % 7);
    // In 400 years there are 4800 months and 146097 days.
    uint32_t month = (uint32_t)(time * 4800 / 146097) + 1;
    while (firstDayOf(month) > days) month--;
    parts[DATE_DAY] = (int32_t)(days - firstDayOf(month)) + 1;
    parts[DATE_MONTH] = (int32_t)((month + 2) % 12) + 1;
    parts[DATE_YEAR] = (int32_t)((month + 2) / 12) + FIRST_YEAR;
    return true;
}

/** Writes a date such as "2027-01-31 12:00:00", or "2027-01-31T12:00:00.000Z" in JSON. Answers how many characters it takes: none for what is no date. */
inline int writeDate(double milliseconds, char *target, bool isJson = false) {
    int32_t parts[DATE_WEEKDAY + 1];
    if (!readDateParts(milliseconds, parts)) return 0;
    char *position = target;
    const bool isLong = isJson && (uint32_t)parts[DATE_YEAR] > 9999;
    if (parts[DATE_YEAR] < 0) {
        *position++ = '-';
        parts[DATE_YEAR] = -parts[DATE_YEAR];
    } else if (isLong) *position++ = '+';
    int digits = isLong ? 6 : 4;
    for (int i = 0; i < (isJson ? 7 : 6); i++) {
        position = writeWhole(position, (uint32_t)parts[i], digits);
        *position++ = i == DATE_DAY && !isJson ? ' ' : DATE_SEPARATORS[i];
        digits = i == DATE_SECONDS ? 3 : 2;
    }
    return (int)(position - target) - !isJson;
}

/** The date that a text such as "2027-01-31", "2027-01-31 12:30" or "2027-01-31T12:30:05.250Z" names; no number for any other. */
double readDateText(Text text) {
    static const uint16_t GREATEST[] = {12, 31, 24, 59, 59, 999};
    double parts[DATE_PART_COUNT];
    const char *position = skipSpaces(text.start);
    int count = 0;
    for (int i = 0; i < DATE_PART_COUNT; i++) {
        int32_t number = i == DATE_DAY;
        if (isDigit(*position)) {
            number = 0;
            // Of a fraction only three digits count.
            int32_t weight = 100;
            for (; isDigit(*position); position++) {
                const int digit = *position - '0';
                if (i == DATE_MILLISECONDS) number += digit * weight;
                else if (number < 1000000) number = number * 10 + digit;
                weight /= 10;
            }
            if (i > DATE_YEAR && (number > GREATEST[i - 1] || (number == 0 && i <= DATE_DAY))) return notANumber();
            count++;
            if ((*position == ' ' ? 'T' : *position) == DATE_SEPARATORS[i] && isDigit(position[1])) position++;
        }
        parts[i] = number;
    }
    while (isSpace(*position) || *position == 'Z') position++;
    return count < 2 || count == 4 || position != text.start + text.length ? notANumber() : makeDate(parts);
}
