#pragma once
#include "../expressions/evaluate.h"

/*
 * What runs flows answers whether it went well. What went wrong stands here until somebody takes it: this is much smaller than handing the
 * error back through every call.
 */
inline Value &failure() { return heldValues()[HELD_FAILURE]; }

bool fail(const Value &error) {
    failure() = error;
    return false;
}
bool fail(const char *message) { return fail(makeError(message)); }
bool failFatally(const Value &error) {
    isFatal = true;
    return fail(error);
}
bool failForMemory() { return failFatally(outOfMemory()); }

/** Whether there is a value; its error is noted. */
inline bool isGood(const Value &value) { return !isError(value) || fail(value); }

/** Whether there is a place to assign to. */
bool namesPlace(const Target &target) { return isGood(target.findError()); }

/** "The limit of 100 is reached": a number between two texts. */
bool failAtLimit(const char *before, int32_t limit, const char *after) {
    char count[12];
    return failFatally(makeError(before, {count, (uint32_t)writeInteger(limit, count)}, after));
}
