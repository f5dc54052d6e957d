#pragma once
#include "../operation.h"

/* A device knows no time zones: its clock tells local time. */

Value op_Date_now(Value *, unsigned) {
    engine.dependsOnMore = true;
    return makeValue(VALUE_DATE, (double)QEL_FLOW_DATE());
}

Value op_Date_make(Value *operands, unsigned count) {
    double parts[DATE_PART_COUNT] = {};
    for (unsigned i = 0; i < count && i < DATE_PART_COUNT; i++)
        if (!isMissing(operands[i])) parts[i] = toNumber(operands[i]);
    return makeValue(VALUE_DATE, makeDate(parts));
}

Value op_Date_fromString(Value *operands, unsigned) { return readDate(operands[0]); }
Value op_Date_toString(Value *operands, unsigned) { return toText(operands[0]); }

inline double readDatePart(const Value &date, DatePart part) {
    int32_t parts[DATE_WEEKDAY + 1];
    return readDateParts(date.get<double>(), parts) ? parts[part] : notANumber();
}
double op_Date_getYear(Value *operands, unsigned) { return readDatePart(operands[0], DATE_YEAR); }
double op_Date_getMonth(Value *operands, unsigned) { return readDatePart(operands[0], DATE_MONTH); }
double op_Date_getDay(Value *operands, unsigned) { return readDatePart(operands[0], DATE_DAY); }
double op_Date_getWeekday(Value *operands, unsigned) { return readDatePart(operands[0], DATE_WEEKDAY); }
double op_Date_getHours(Value *operands, unsigned) { return readDatePart(operands[0], DATE_HOURS); }
double op_Date_getMinutes(Value *operands, unsigned) { return readDatePart(operands[0], DATE_MINUTES); }
double op_Date_getSeconds(Value *operands, unsigned) { return readDatePart(operands[0], DATE_SECONDS); }
double op_Date_getMilliseconds(Value *operands, unsigned) { return readDatePart(operands[0], DATE_MILLISECONDS); }
