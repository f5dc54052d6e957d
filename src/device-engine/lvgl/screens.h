#pragma once
#include "answers.h"

/* Which screen is shown. Screens are counted from 0; their flows have other numbers. */

/** The screen of a flow; -1 when it has none. */
int findScreenOfFlow(uint16_t flow) {
    for (int i = 0; i < engine.project->screen_count; i++)
        if (engine.project->screen_flows[i] == flow) return i;
    return -1;
}

/** A transition has its kind, its duration and its delay. */
bool showScreen(int screen, const intptr_t *transition) {
    if (!engine.project || (unsigned)screen >= engine.project->screen_count) return true;
    if (screen != engine.shownScreen) forgetAnswers();
    engine.shownScreen = screen;
    // The screen finds its flow running when it is loaded.
    const bool isShown = showPage(engine.project->screen_flows[screen]);
    if (!engine.project->objects[screen] && engine.project->create_screen) engine.project->create_screen(screen);
    lv_obj_t *const object = engine.project->objects[screen];
    if (!object) return isShown;
#if LVGL_VERSION_MAJOR >= 9
    if (transition) lv_screen_load_anim(object, (lv_screen_load_anim_t)transition[0], (uint32_t)transition[1], (uint32_t)transition[2], false);
    else lv_screen_load(object);
#else
    if (transition) lv_scr_load_anim(object, (lv_scr_load_anim_t)transition[0], (uint32_t)transition[1], (uint32_t)transition[2], false);
    else lv_scr_load(object);
#endif
    return isShown;
}

/** Lets "Change to Previous Screen" come back to the one that is shown. */
void keepScreen() {
    if (engine.shownScreen < 0) return;
    if (engine.previousScreenCount == MOST_PREVIOUS_SCREENS) memmove(engine.previousScreens, engine.previousScreens + 1, --engine.previousScreenCount * sizeof(engine.previousScreens[0]));
    engine.previousScreens[engine.previousScreenCount++] = (uint16_t)engine.shownScreen;
}
