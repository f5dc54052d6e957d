#pragma once
#include "answers.h"

/* Which screen is shown. Screens are counted from 0; their flows have other numbers. */

/** The screen of a flow; -1 when it has none. */
int findScreenOfFlow(uint16_t flow) {
    int screen = engine.project->screen_count - 1;
    while (screen >= 0 && engine.project->screen_flows[screen] != flow) screen--;
    return screen;
}

#if LVGL_VERSION_MAJOR < 9
#define lv_screen_load_anim lv_scr_load_anim
#define lv_screen_load_anim_t lv_scr_load_anim_t
#define lv_display_t lv_disp_t
#define lv_display_get_default lv_disp_get_default
#define lv_anim_delete lv_anim_del
#define lv_obj_send_event lv_event_send
#endif

/** Makes the screen, and lets its flow run: then it can be loaded. */
bool prepareScreen(int screen) {
    if (screen != engine.shownScreen) forgetAnswers();
    engine.shownScreen = screen;
    const bool isGoingWell = showPage(engine.project->screen_flows[screen]);
    if (!engine.project->objects[screen] && engine.project->create_screen) engine.project->create_screen(screen);
    return isGoingWell;
}

/**
 * Brings a transition that still runs to its end, unless it leads to this screen: when another change interrupts it, LVGL forgets screens, or
 * takes no more touches.
 */
void endTransition(const lv_obj_t *next) {
    lv_display_t *const display = lv_display_get_default();
    if (!display || !display->scr_to_load || display->scr_to_load == next) return;
    lv_obj_t *const screens[] = {display->prev_scr ? display->prev_scr : display->act_scr, display->scr_to_load};
    display->scr_to_load = nullptr;
    display->draw_prev_over_act = false;
    for (lv_obj_t *const screen : screens) {
        lv_anim_delete(screen, nullptr);
        lv_obj_set_pos(screen, 0, 0);
        lv_obj_remove_local_style_prop(screen, LV_STYLE_OPA, LV_PART_MAIN);
    }
    // One that still waits for its delay leaves everything as it was.
    if (!display->prev_scr) return;
    lv_obj_send_event(screens[1], LV_EVENT_SCREEN_LOADED, nullptr);
    // Who has heard of that may have deleted the one before.
    lv_obj_t *const left = display->prev_scr;
    display->prev_scr = nullptr;
    if (left) lv_obj_send_event(left, LV_EVENT_SCREEN_UNLOADED, nullptr);
}

const intptr_t NO_TRANSITION[3] = {};

/** Changes the screen; never while LVGL tells of another change. A transition has its kind, its duration and its delay. */
bool showScreen(int screen, const intptr_t *transition) {
    engine.isScreenWaiting = false;
    endTransition(engine.project->objects[screen]);
    const bool isGoingWell = prepareScreen(screen);
    lv_obj_t *const object = engine.project->objects[screen];
    if (object) lv_screen_load_anim(object, (lv_screen_load_anim_t)transition[0], (uint32_t)transition[1], (uint32_t)transition[2], false);
    return isGoingWell;
}

/** Lets "Change to Previous Screen" come back to the one that is shown. */
void keepScreen() {
    if (engine.shownScreen < 0) return;
    if (engine.previousScreenCount == MOST_PREVIOUS_SCREENS) memmove(engine.previousScreens, engine.previousScreens + 1, --engine.previousScreenCount * sizeof(engine.previousScreens[0]));
    engine.previousScreens[engine.previousScreenCount++] = (uint16_t)engine.shownScreen;
}
