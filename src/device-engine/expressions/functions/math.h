#pragma once
#include "../operation.h"

__attribute__((noinline)) inline double floorOf(double number) {
    const double whole = truncate(number);
    return whole > number ? whole - 1 : whole;
}

/** The nearest whole number, halves up. */
inline double roundHalfUp(double number) {
    const double whole = floorOf(number);
    return copysign(number - whole >= 0.5 ? whole + 1 : whole, number);
}

/** Moves the decimal point of a finite number. It works on decimal digits, in which 1.005 is exact. */
__attribute__((noinline)) inline double shiftPoint(double number, int places) {
    const Decimal decimal = findShortestDecimal(fabs(number));
    return copysign(readDecimal(decimal.digits, decimal.exponent + places), number);
}

double op_Math_abs(double number) { return fabs(number); }
double op_Math_sign(double number) { return fabs(number) > 0 ? copysign(1, number) : number; }
double op_Math_floor(double number) { return floorOf(number); }
double op_Math_ceil(double number) { return -floorOf(-number); }
double op_Math_trunc(double number) { return truncate(number); }

double op_Math_round(Value *operands, unsigned) {
    const double number = toNumber(operands[0]);
    if (!isFinite(number)) return number;
    const int decimals = !isMissing(operands[1]) ? limit(toNumber(operands[1]), -1000, 1000) : 0;
    if (decimals == 0) return roundHalfUp(number);
    const double shifted = shiftPoint(number, decimals);
    return isFinite(shifted) ? shiftPoint(roundHalfUp(shifted), -decimals) : number;
}

/** What is no number wins. */
__attribute__((noinline)) inline double findOutermost(const Value *operands, unsigned count, bool wantsGreatest) {
    const Value *found = operands;
    for (const Value *each = operands; each < operands + count; each++)
        if (isNaN(*each) || compareValues(*each, *found) == (wantsGreatest ? 1 : -1)) found = each;
    return toNumber(*found);
}
double op_Math_min(Value *operands, unsigned count) { return findOutermost(operands, count, false); }
double op_Math_max(Value *operands, unsigned count) { return findOutermost(operands, count, true); }

double op_Math_sqrt(double number) { return sqrt(number); }

static uint32_t chance;

double op_Math_random(Value *, unsigned) {
    engine.dependsOnMore = true;
    if (!chance) chance = lv_tick_get() * 2654435761u | 1;
    chance ^= chance << 13;
    chance ^= chance >> 17;
    chance ^= chance << 5;
    return scale(chance, -32);
}

bool op_Math_isNaN(Value *operands, unsigned) { return isNaN(operands[0]); }

/* The build knows which functions a project uses. Without these, the program does without a part of the C library, too. */
#if QEL_FOR_LVGL_MATH_OPTION
#define IN_LIBRARY(function) function
#else
#define IN_LIBRARY(function) answerNothing
inline double answerNothing(double) { return notANumber(); }
inline double answerNothing(double, double) { return notANumber(); }
#endif

double op_Math_pow(double base, double exponent) {
    const bool isOpen = !isFinite(exponent) && fabs(base) == 1;
    return isOpen ? notANumber() : IN_LIBRARY(pow)(base, exponent);
}
double op_Math_atan2(double y, double x) { return IN_LIBRARY(atan2)(y, x); }
double op_Math_exp(double number) { return IN_LIBRARY(exp)(number); }
double op_Math_log(double number) { return IN_LIBRARY(log)(number); }
double op_Math_log2(double number) { return IN_LIBRARY(log2)(number); }
double op_Math_log10(double number) { return IN_LIBRARY(log10)(number); }
double op_Math_sin(double number) { return IN_LIBRARY(sin)(number); }
double op_Math_cos(double number) { return IN_LIBRARY(cos)(number); }
double op_Math_tan(double number) { return IN_LIBRARY(tan)(number); }
double op_Math_asin(double number) { return IN_LIBRARY(asin)(number); }
double op_Math_acos(double number) { return IN_LIBRARY(acos)(number); }
double op_Math_atan(double number) { return IN_LIBRARY(atan)(number); }
