#pragma once
#include "../expressions/evaluate.h"

/*
 * What runs flows answers whether it went well. What went wrong stands here until somebody takes it: this is much smaller than handing the
 * error back through every call.
 */
inline Value &failure() { return heldValues()[HELD_FAILURE]; }

__attribute__((noinline)) bool fail(const Value &error) {
    failure() = error;
    return false;
}
bool fail(const char *message) { return fail(makeError(message)); }
bool failFatally(const char *message) {
    engine.isFatal = true;
    return fail(message);
}

/** The digits of a number that a message names. */
#define DIGITS(number) #number
#define DIGITS_OF(number) DIGITS(number)
bool failForMemory() { return failFatally(NO_MEMORY); }

/** Whether there is a value; its error is noted. */
inline bool isGood(const Value &value) { return !isError(value) || fail(value); }

/** Whether there is a place to assign to. */
bool namesPlace(const Target &target) {
    for (unsigned i = 1; i <= target.keyCount; i++)
        if (!isGood(target.place[i])) return false;
    return target.place->type == VALUE_PLACE || (isGood(*target.place) && fail("The expression names no place to assign to"));
}
