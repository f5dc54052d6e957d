#include "qel-flow.h"

/* Everything but the class of values and the functions of the header belongs to this file alone. */
namespace {
#include "lvgl/program.h"
}

#include "values/value-members.h"
#include "lvgl/exports.h"
