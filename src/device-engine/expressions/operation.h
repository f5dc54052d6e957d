#pragma once
#include "places.h"

/**
 * One operation of expressions. It gets its operands in the order in which they are written, already converted to the kinds that its
 * signature names, and never an error. It may change them: they are thrown away behind it.
 */
typedef Value (*Operation)(Value *operands, unsigned count);

/**
 * Written from the tables of the language. `parameters` begins with the number of operands, or '*' when their count stands on top of them;
 * then comes the kind of each: i whole number, n number, s text, b truth value, d date, B blob, a array, . anything; '?' stands before
 * those that may be missing, '+' before one that takes all that follow. Names for errors stand behind a blank.
 */
struct OperationEntry {
    Operation run;
    const char *parameters;
};
