#pragma once
#include "../values/value.h"

/*
 * The curves of timelines: from 0 to 1 while the time goes from 0 to 1. Whole numbers stand in for functions of the C library, which are
 * large: nobody sees a difference of 0.0001.
 */

/** Numbers have so many parts of 1 here, and are less than 4. */
const int32_t CURVE_ONE = 1 << 29;

constexpr int32_t toCurve(double number) { return (int32_t)(number * CURVE_ONE); }

inline int32_t multiplyCurve(int32_t left, int32_t right) { return (int32_t)((int64_t)left * right >> 32) * 8; }

/**
 * Where a point is that begins at 1, and turns around 0 while it comes nearer. It goes the first 512th of its way, which is nearly
 * straight; then each round doubles the way.
 */
int32_t swing(int32_t time, int32_t nearing, int32_t turning) {
    nearing = multiplyCurve(time, nearing);
    turning = multiplyCurve(time, turning);
    int32_t place = CURVE_ONE - nearing + (multiplyCurve(nearing, nearing) - multiplyCurve(turning, turning)) / 2;
    int32_t height = turning - multiplyCurve(nearing, turning);
    for (int i = 0; i < 9; i++) {
        const int32_t next = multiplyCurve(place, place) - multiplyCurve(height, height);
        height = 2 * multiplyCurve(place, height);
        place = next;
    }
    return place;
}

enum CurveNumber { EASE_QUAD, EASE_CUBIC, EASE_QUART, EASE_QUINT, EASE_SINE, EASE_EXPO, EASE_CIRC, EASE_BACK, EASE_ELASTIC, EASE_BOUNCE };

/** A curve that begins slowly, or half of one that also ends slowly. */
int32_t easeIn(int curve, int32_t x, bool isHalf) {
    const double PI = 3.14159265358979;
    const int32_t left = CURVE_ONE - x;
    switch (curve) {
        case EASE_SINE:
            return CURVE_ONE - swing(x, 0, toCurve(PI / 2 / 512));
        case EASE_EXPO:
        case EASE_ELASTIC:
            return swing(left, toCurve(6.93147180559945 / 512), curve == EASE_EXPO ? 0 : isHalf ? toCurve(20 * PI / 4.5 / 512) : toCurve(20 * PI / 3 / 512));
        case EASE_CIRC: {
            const uint32_t square = (uint32_t)(CURVE_ONE - multiplyCurve(x, x)) * 2;
            uint32_t root = 0;
            for (uint32_t bit = 1 << 15; bit; bit /= 2)
                if ((root + bit) * (root + bit) <= square) root += bit;
            return CURVE_ONE - (int32_t)(root << 14);
        }
        case EASE_BACK: {
            const int32_t back = isHalf ? toCurve(1.70158 * 1.525) : toCurve(1.70158);
            return multiplyCurve(multiplyCurve(x, x), multiplyCurve(back + CURVE_ONE, x) - back);
        }
        case EASE_BOUNCE: {
            // Each jump takes half as long as the one before. The first one began before the curve.
            int32_t time = (left >> 2) * 11;
            int32_t half = CURVE_ONE;
            for (; time > half; half >>= 1) time -= half + (half >> 1);
            return multiplyCurve(half, half) - multiplyCurve(time, time);
        }
        default: {
            int32_t power = x;
            for (int i = EASE_QUAD; i <= curve; i++) power = multiplyCurve(power, x);
            return power;
        }
    }
}

/** The way is 0 for a curve that begins slowly, 1 for one that ends slowly, 2 for both. */
float ease(int curve, int way, float time) {
    // From 0 on, numbers have the order of their bits.
    int32_t bits;
    memcpy(&bits, &time, sizeof(bits));
    if (bits <= 0) return 0;
    if (bits >= 0x3f800000) return 1;
    int32_t x = (int32_t)(time * CURVE_ONE);
    const bool isHalf = way == 2;
    const bool isReversed = way == 1 || (isHalf && x > CURVE_ONE / 2);
    if (isReversed) x = CURVE_ONE - x;
    const int32_t y = easeIn(curve, x << isHalf, isHalf) >> isHalf;
    return (float)(isReversed ? CURVE_ONE - y : y) / CURVE_ONE;
}
