#pragma once
#include "../operation.h"

/* A device knows no time zones: its clock tells local time. */

Value op_Date_now(Value *, unsigned) {
    dependsOnMore = true;
    return makeValue(VALUE_DATE, (double)QEL_FLOW_DATE());
}

Value op_Date_make(Value *operands, unsigned count) {
    const auto read = [&](unsigned index) { return index < count && !isMissing(operands[index]) ? toNumber(operands[index]) : 0; };
    const double years = read(0) + read(1) / 12;
    if (!(years > -300000 && years < 300000)) return makeValue(VALUE_DATE, notANumber());
    const double time = ((read(3) * 60 + read(4)) * 60 + read(5)) * 1000 + read(6);
    return makeValue(VALUE_DATE, daysOf(toInt32(read(0)), toInt32(read(1)), 1) * MILLISECONDS_OF_DAY + (read(2) - 1) * MILLISECONDS_OF_DAY + time);
}

Value op_Date_fromString(Value *operands, unsigned) { return readDate(operands[0]); }
Value op_Date_toString(Value *operands, unsigned) { return toText(operands[0]); }
Value op_Date_toLocaleString(Value *operands, unsigned) { return toText(operands[0]); }

inline Value readDatePart(const Value &date, int32_t DateParts::*part) {
    DateParts parts;
    return readDateParts(date.get<double>(), parts) ? makeInteger(parts.*part) : makeNumber(notANumber());
}
Value op_Date_getYear(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::year); }
Value op_Date_getMonth(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::month); }
Value op_Date_getDay(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::day); }
Value op_Date_getWeekday(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::weekday); }
Value op_Date_getHours(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::hours); }
Value op_Date_getMinutes(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::minutes); }
Value op_Date_getSeconds(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::seconds); }
Value op_Date_getMilliseconds(Value *operands, unsigned) { return readDatePart(operands[0], &DateParts::milliseconds); }
