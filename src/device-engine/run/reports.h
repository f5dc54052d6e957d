#pragma once
#include "engine.h"

/* What the program hears of the flows. */

static void (*takeLog)(const char *text);
static void (*takeError)(const char *message, int flow, int component);

inline void reportLog(const char *text) {
    if (takeLog) return takeLog(text);
#ifdef LV_LOG_USER
    LV_LOG_USER("%s", text);
#endif
}

inline void reportError(const char *message, int flow, int component) {
    const Use use;
    if (takeError) return takeError(message, flow, component);
#ifdef LV_LOG_ERROR
    LV_LOG_ERROR("%s (flow %d, component %d)", message, flow, component);
#endif
}
