#pragma once
#include "../operation.h"

__attribute__((noinline)) inline double floorOf(double number) {
    const double whole = truncate(number);
    return whole > number ? whole - 1 : whole;
}

/** The nearest whole number, halves up. */
inline double roundHalfUp(double number) {
    const double whole = floorOf(number);
    const double nearest = number - whole >= 0.5 ? whole + 1 : whole;
    return nearest == 0 && signbit(number) ? -0.0 : nearest;
}

/** Moves the decimal point. It works on decimal digits, in which 1.005 is exact. */
inline double shiftPoint(double number, int places) {
    if (number == 0 || !isFinite(number)) return number;
    const Decimal decimal = findShortestDecimal(number < 0 ? -number : number);
    const double shifted = readDecimal(decimal.digits, decimal.exponent + places, false);
    return number < 0 ? -shifted : shifted;
}

/** Many functions differ in nothing but what they make of a number. */
Value calculate(const Value *operands, double (*function)(double number)) { return makeNumber(function(toNumber(operands[0]))); }

Value op_Math_abs(Value *operands, unsigned) {
    const double number = toNumber(operands[0]);
    return makeNumber(signbit(number) ? -number : number);
}
Value op_Math_sign(Value *operands, unsigned) {
    const double number = toNumber(operands[0]);
    return makeNumber(number > 0 ? 1 : number < 0 ? -1 : number);
}
Value op_Math_floor(Value *operands, unsigned) { return calculate(operands, floorOf); }
Value op_Math_ceil(Value *operands, unsigned) { return makeNumber(-floorOf(-toNumber(operands[0]))); }
Value op_Math_trunc(Value *operands, unsigned) { return calculate(operands, truncate); }

Value op_Math_round(Value *operands, unsigned count) {
    const double number = toNumber(operands[0]);
    const int decimals = count > 1 && !isMissing(operands[1]) ? operands[1].getInt() : 0;
    if (decimals == 0) return makeNumber(isFinite(number) ? roundHalfUp(number) : number);
    const double shifted = shiftPoint(number, decimals);
    return makeNumber(isFinite(shifted) ? shiftPoint(roundHalfUp(shifted), -decimals) : number);
}

/** What is no number wins. */
inline Value findOutermost(const Value *operands, unsigned count, bool wantsGreatest) {
    double found = toNumber(operands[0]);
    for (unsigned i = 1; i < count; i++) {
        const double number = toNumber(operands[i]);
        if (number != number || (wantsGreatest ? number > found : number < found)) found = number;
    }
    return makeNumber(found);
}
Value op_Math_min(Value *operands, unsigned count) { return findOutermost(operands, count, false); }
Value op_Math_max(Value *operands, unsigned count) { return findOutermost(operands, count, true); }

Value op_Math_sqrt(Value *operands, unsigned) { return calculate(operands, sqrt); }

static uint32_t chance;

Value op_Math_random(Value *, unsigned) {
    dependsOnMore = true;
    if (!chance) chance = lv_tick_get() * 2654435761u | 1;
    chance ^= chance << 13;
    chance ^= chance >> 17;
    chance ^= chance << 5;
    return makeNumber(chance / 4294967296.0);
}

Value op_Math_isNaN(Value *operands, unsigned) {
    const double number = toNumber(operands[0]);
    return makeBoolean(number != number);
}

/* The build knows which functions a project uses. Without these, the program does without a part of the C library, too. */
#if QEL_FOR_LVGL_MATH_OPTION
#define IN_LIBRARY(function) function
#else
#define IN_LIBRARY(function) answerNothing
inline double answerNothing(double) { return notANumber(); }
inline double answerNothing(double, double) { return notANumber(); }
#endif

Value op_Math_pow(Value *operands, unsigned) {
    const double base = toNumber(operands[0]);
    const double exponent = toNumber(operands[1]);
    const bool isOpen = !isFinite(exponent) && (base == 1 || base == -1);
    return makeNumber(isOpen ? notANumber() : IN_LIBRARY(pow)(base, exponent));
}
Value op_Math_atan2(Value *operands, unsigned) { return makeNumber(IN_LIBRARY(atan2)(toNumber(operands[0]), toNumber(operands[1]))); }
Value op_Math_exp(Value *operands, unsigned) { return calculate(operands, IN_LIBRARY(exp)); }
Value op_Math_log(Value *operands, unsigned) { return calculate(operands, IN_LIBRARY(log)); }
Value op_Math_log2(Value *operands, unsigned) { return calculate(operands, IN_LIBRARY(log2)); }
Value op_Math_log10(Value *operands, unsigned) { return calculate(operands, IN_LIBRARY(log10)); }
Value op_Math_sin(Value *operands, unsigned) { return calculate(operands, IN_LIBRARY(sin)); }
Value op_Math_cos(Value *operands, unsigned) { return calculate(operands, IN_LIBRARY(cos)); }
Value op_Math_tan(Value *operands, unsigned) { return calculate(operands, IN_LIBRARY(tan)); }
Value op_Math_asin(Value *operands, unsigned) { return calculate(operands, IN_LIBRARY(asin)); }
Value op_Math_acos(Value *operands, unsigned) { return calculate(operands, IN_LIBRARY(acos)); }
Value op_Math_atan(Value *operands, unsigned) { return calculate(operands, IN_LIBRARY(atan)); }
