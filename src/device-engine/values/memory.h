#pragma once
#include "../qel-flow.h"

/** Answers 0 when there is none left; everything that asks for memory must be ready for that. */
inline void *allocate(size_t size) {
    return QEL_FLOW_MALLOC(size);
}

/** Memory in which all is 0. */
inline void *allocateEmpty(size_t size) {
    void *const memory = allocate(size);
    return memory ? memset(memory, 0, size) : nullptr;
}

inline void deallocate(void *memory) {
    if (memory) QEL_FLOW_FREE(memory);
}
