#include "qel-flow.h"

/* Everything but the class of values and the functions of the header belongs to this file alone. */
namespace {
#include "lvgl/easing.h"
#include "lvgl/events.h"
}

#include "values/value-members.h"
#include "lvgl/exports.h"
