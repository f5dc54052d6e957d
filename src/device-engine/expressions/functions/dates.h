#pragma once
#include "../operation.h"

/* A device knows no time zones: its clock tells local time. */

Value op_Date_now(Value *, unsigned) {
    dependsOnMore = true;
    return makeValue(VALUE_DATE, (double)QEL_FLOW_DATE());
}

Value op_Date_make(Value *operands, unsigned count) {
    double parts[7];
    for (unsigned i = 0; i < 7; i++) parts[i] = i < count && !isMissing(operands[i]) ? toNumber(operands[i]) : 0;
    const double years = parts[0] + parts[1] / 12;
    if (!(years > -300000 && years < 300000)) return makeValue(VALUE_DATE, notANumber());
    const double time = ((parts[3] * 60 + parts[4]) * 60 + parts[5]) * 1000 + parts[6];
    return makeValue(VALUE_DATE, daysOf(toInt32(parts[0]), toInt32(parts[1]), 1) * MILLISECONDS_OF_DAY + (parts[2] - 1) * MILLISECONDS_OF_DAY + time);
}

Value op_Date_fromString(Value *operands, unsigned) { return readDate(operands[0]); }
Value op_Date_toString(Value *operands, unsigned) { return toText(operands[0]); }
Value op_Date_toLocaleString(Value *operands, unsigned) { return toText(operands[0]); }

inline double readDatePart(const Value &date, int32_t DateParts::*part) {
    DateParts parts;
    return readDateParts(date.get<double>(), parts) ? parts.*part : notANumber();
}
double op_Date_getYear(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::year); }
double op_Date_getMonth(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::month); }
double op_Date_getDay(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::day); }
double op_Date_getWeekday(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::weekday); }
double op_Date_getHours(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::hours); }
double op_Date_getMinutes(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::minutes); }
double op_Date_getSeconds(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::seconds); }
double op_Date_getMilliseconds(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::milliseconds); }
