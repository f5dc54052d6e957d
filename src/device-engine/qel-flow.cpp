/* Flows know what is infinite or no number, whatever programs are compiled with. */
#if __FINITE_MATH_ONLY__
#ifdef __clang__
#error "Compile qel-flow.cpp without -ffast-math"
#else
#pragma GCC optimize("no-fast-math", "no-finite-math-only")
#endif
#endif

#include "qel-flow.h"
#if QEL_FOR_LVGL_LZ4_OPTION
#include "qel-flow-lz4.h"
#endif
#if QEL_FOR_LVGL_SHA256_OPTION
#include "qel-flow-sha256.h"
#endif

/* Where a value is made that has no place of its own yet. */
struct FlowMemory {
    void *start;
};
inline void *operator new(size_t, FlowMemory memory) { return memory.start; }

/* Everything but the class of values and the functions of the header belongs to this file alone. */
namespace {
#include "lvgl/events.h"
#include "lvgl/mqtt-events.h"
}

#include "values/value-members.h"
#include "lvgl/exports.h"
