#pragma once
#include "../qel-flow.h"

/** Answers 0 when there is none left; everything that asks for memory must be ready for that. */
inline void *allocate(size_t size) {
    return QEL_FLOW_MALLOC(size);
}

inline void deallocate(void *memory) {
    if (memory) QEL_FLOW_FREE(memory);
}
