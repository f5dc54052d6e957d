#pragma once
#include "answers.h"

/* Which screen is shown. Screens are counted from 0; their flows have other numbers. */

/** The screen of a flow; -1 when it has none. */
int findScreenOfFlow(uint16_t flow) {
    for (int i = 0; i < project->screen_count; i++)
        if (project->screen_flows[i] == flow) return i;
    return -1;
}

/** A transition has its kind, its duration and its delay. */
bool showScreen(int screen, const intptr_t *transition) {
    if (!project || (unsigned)screen >= project->screen_count) return true;
    if (screen != shownScreen) forgetAnswers();
    shownScreen = screen;
    // The screen finds its flow running when it is loaded.
    const bool isShown = showPage(project->screen_flows[screen]);
    if (!project->objects[screen] && project->create_screen) project->create_screen(screen);
    lv_obj_t *const object = project->objects[screen];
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
    if (shownScreen < 0) return;
    if (engine.previousScreenCount == MOST_PREVIOUS_SCREENS) memmove(engine.previousScreens, engine.previousScreens + 1, --engine.previousScreenCount * sizeof(engine.previousScreens[0]));
    engine.previousScreens[engine.previousScreenCount++] = (uint16_t)shownScreen;
}
