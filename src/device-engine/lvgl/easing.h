#pragma once
#include "../values/value.h"

/*
 * The curves of timelines: from 0 to 1 while the time goes from 0 to 1. Short sums stand in for functions of the C library, which are
 * large: nobody sees a difference of 0.0001.
 */

typedef float (*Curve)(float);

const float PI = 3.14159265f;

/** The sine of an angle in turns, where 1 is a whole one. */
float sineOfTurns(float turns) {
    turns -= (float)(int32_t)turns;
    if (turns < 0) turns += 1;
    const bool isNegative = turns >= 0.5f;
    if (isNegative) turns -= 0.5f;
    if (turns > 0.25f) turns = 0.5f - turns;
    const float x = turns * 2 * PI;
    const float square = x * x;
    const float sine = x * (1 - square / 6 * (1 - square / 20 * (1 - square / 42 * (1 - square / 72))));
    return isNegative ? -sine : sine;
}

/** Two to the power of a number between -20 and 1. */
float powerOf2(float exponent) {
    float result = 1;
    for (; exponent < 0; exponent += 1) result /= 2;
    const float x = exponent * 0.69314718f;
    return result * (1 + x * (1 + x / 2 * (1 + x / 3 * (1 + x / 4 * (1 + x / 5 * (1 + x / 6))))));
}

float squareRoot(float number) {
    if (number <= 0) return 0;
    float root = number > 1 ? number : 1;
    for (int i = 0; i < 12; i++) root = (root + number / root) / 2;
    return root;
}

float easeQuad(float x) { return x * x; }
float easeCubic(float x) { return x * x * x; }
float easeQuart(float x) { return x * x * x * x; }
float easeQuint(float x) { return x * x * x * x * x; }
float easeSine(float x) { return 1 - sineOfTurns(x / 4 + 0.25f); }
float easeExpo(float x) { return x <= 0 ? 0 : powerOf2(10 * x - 10); }
float easeCirc(float x) { return 1 - squareRoot(1 - x * x); }
float easeBack(float x) { return 2.70158f * x * x * x - 1.70158f * x * x; }
float easeBackBoth(float x) { return 3.5949095f * x * x * x - 2.5949095f * x * x; }
float easeElastic(float x) { return x <= 0 || x >= 1 ? x : -powerOf2(10 * x - 10) * sineOfTurns((x * 10 - 10.75f) / 3); }
float easeElasticBoth(float x) {
    if (x <= 0 || x >= 1) return x;
    const float wave = sineOfTurns((20 * x - 11.125f) / 4.5f);
    return x < 0.5f ? -powerOf2(20 * x - 10) * wave / 2 : powerOf2(10 - 20 * x) * wave / 2 + 1;
}
float easeBounce(float x) {
    x = 1 - x;
    const float d = 2.75f;
    const float n = 7.5625f;
    if (x < 1 / d) return 1 - n * x * x;
    const float middle = x < 2 / d ? 1.5f : x < 2.5f / d ? 2.25f : 2.625f;
    const float height = x < 2 / d ? 0.75f : x < 2.5f / d ? 0.9375f : 0.984375f;
    x -= middle / d;
    return 1 - (n * x * x + height);
}

inline float easeOut(Curve curve, float x) { return 1 - curve(1 - x); }
/** The first half as the curve goes, the second half as it comes back. */
inline float easeBoth(Curve curve, float x) { return x < 0.5f ? curve(2 * x) / 2 : 1 - curve(2 - 2 * x) / 2; }
