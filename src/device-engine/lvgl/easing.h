#pragma once
#include "../values/value.h"

/*
 * The curves of timelines: from 0 to 1 while the time goes from 0 to 1. Short sums stand in for functions of the C library, which are
 * large: nobody sees a difference of 0.0001.
 */

const float PI = 3.14159265f;

/** 1 + x/a (1 + x/b (1 + …)), where the divisors stand from the innermost to the outermost. */
float sumUp(float x, const uint8_t *divisors) {
    float sum = 1;
    for (; *divisors; divisors++) sum = 1 + x / (float)*divisors * sum;
    return sum;
}

/** The sine of an angle in turns, where 1 is a whole one. */
float sineOfTurns(float turns) {
    turns -= (float)(int32_t)turns;
    if (turns < 0) turns += 1;
    const bool isNegative = turns >= 0.5f;
    if (isNegative) turns -= 0.5f;
    if (turns > 0.25f) turns = 0.5f - turns;
    const float x = turns * 2 * PI;
    static const uint8_t DIVISORS[] = {72, 42, 20, 6, 0};
    const float sine = x * sumUp(-x * x, DIVISORS);
    return isNegative ? -sine : sine;
}

/** Two to the power of a number between -20 and 1. */
float powerOf2(float exponent) {
    float result = 1;
    for (; exponent < 0; exponent += 1) result /= 2;
    static const uint8_t DIVISORS[] = {6, 5, 4, 3, 2, 1, 0};
    return result * sumUp(exponent * 0.69314718f, DIVISORS);
}

float squareRoot(float number) {
    if (number <= 0) return 0;
    float root = number > 1 ? number : 1;
    for (int i = 0; i < 12; i++) root = (root + number / root) / 2;
    return root;
}

float outBounce(float x) {
    const float d = 2.75f;
    const int part = x < 1 / d ? 0 : x < 2 / d ? 1 : x < 2.5f / d ? 2 : 3;
    static const float MIDDLES[] = {0, 1.5f / 2.75f, 2.25f / 2.75f, 2.625f / 2.75f};
    static const float HEIGHTS[] = {0, 0.75f, 0.9375f, 0.984375f};
    x -= MIDDLES[part];
    return 7.5625f * x * x + HEIGHTS[part];
}

enum CurveNumber { EASE_QUAD, EASE_CUBIC, EASE_QUART, EASE_QUINT, EASE_SINE, EASE_EXPO, EASE_CIRC, EASE_BACK, EASE_ELASTIC, EASE_BOUNCE };

/** A curve that begins slowly. */
float easeIn(int curve, float x, float back) {
    if (x <= 0 || x >= 1) return x <= 0 ? 0 : 1;
    switch (curve) {
        case EASE_SINE:
            return 1 - sineOfTurns(x / 4 + 0.25f);
        case EASE_EXPO:
            return powerOf2(10 * x - 10);
        case EASE_CIRC:
            return 1 - squareRoot(1 - x * x);
        case EASE_BACK:
            return ((back + 1) * x - back) * x * x;
        case EASE_ELASTIC:
            return -powerOf2(10 * x - 10) * sineOfTurns((x * 10 - 10.75f) / 3);
        case EASE_BOUNCE:
            return 1 - outBounce(1 - x);
        default: {
            float power = x;
            for (int i = EASE_QUAD; i <= curve; i++) power *= x;
            return power;
        }
    }
}

/** The way is 0 for a curve that begins slowly, 1 for one that ends slowly, 2 for both. */
float ease(int curve, int way, float x) {
    if (way == 0) return easeIn(curve, x, 1.70158f);
    if (way == 1) return 1 - easeIn(curve, 1 - x, 1.70158f);
    const bool isFirstHalf = x < 0.5f;
    const float time = isFirstHalf ? 2 * x : 2 - 2 * x;
    if (curve != EASE_ELASTIC) {
        const float half = easeIn(curve, time, 2.5949095f) / 2;
        return isFirstHalf ? half : 1 - half;
    }
    if (time <= 0) return x <= 0 ? 0 : 1;
    const float wave = powerOf2(10 * time - 10) * sineOfTurns((20 * x - 11.125f) / 4.5f) / 2;
    return isFirstHalf ? -wave : wave + 1;
}
