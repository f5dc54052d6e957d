/* The display with its three screens, and how one takes the place of another. */

inline lv_disp_t display;

/** What moves the screens. Without it, those that the display knows stay as they are. */
struct Transition {
    bool isRunning;
    uint32_t start;
    uint32_t delay;
    uint32_t duration;
};
inline Transition transition;

inline StandIn *standInOf(lv_obj_t *object, const char *what) {
    StandIn *const found = findStandIn(object);
    if (object && !found) endWith(std::string("LVGL would use a deleted object: ") + what);
    return found;
}
inline StandIn *activeScreen() { return standInOf(display.act_scr, "the active screen"); }

inline void setActive(StandIn *screen) { display.act_scr = (lv_obj_t *)(void *)screen; }

inline void sendAboutScreen(StandIn *screen, int code) {
    if (findStandIn(screen)) sendEvent(screen, code);
}

/** What happens meanwhile doesn't change who hears of it. */
inline void loadAtOnce(StandIn *screen) {
    StandIn *const before = activeScreen();
    if (before) sendAboutScreen(before, LV_EVENT_SCREEN_UNLOAD_START);
    sendAboutScreen(screen, LV_EVENT_SCREEN_LOAD_START);
    setActive(screen);
    sendAboutScreen(screen, LV_EVENT_SCREEN_LOADED);
    if (before) sendAboutScreen(before, LV_EVENT_SCREEN_UNLOADED);
}

inline void loadScreen(StandIn *screen, uint32_t duration, uint32_t delay) {
    lv_obj_t *const next = (lv_obj_t *)(void *)screen;
    if (display.act_scr == next || display.scr_to_load == next) return;
    if (StandIn *const coming = standInOf(display.scr_to_load, "the screen that comes")) {
        const bool isWaiting = display.act_scr != display.scr_to_load;
        transition.isRunning = false;
        // Version 8 lets a screen that is there already take its own place.
        if (isWaiting || LVGL_VERSION_MAJOR < 9) loadAtOnce(coming);
        if (LVGL_VERSION_MAJOR >= 9) display.prev_scr = nullptr;
    }
    display.scr_to_load = next;
    if (duration == 0 && delay == 0) {
        loadAtOnce(screen);
        display.scr_to_load = nullptr;
        return;
    }
    transition = {true, lv_tick_get(), delay, duration};
    if (StandIn *const before = activeScreen()) sendEvent(before, LV_EVENT_SCREEN_UNLOAD_START);
}

/** Screens don't move without their animations. */
inline void forgetAnimation(const void *object) {
    if (object == display.scr_to_load) transition.isRunning = false;
}

inline void moveScreens() {
    const uint32_t time = lv_tick_get() - transition.start;
    if (!transition.isRunning || time < transition.delay) return;
    StandIn *const coming = standInOf(display.scr_to_load, "the screen that comes");
    if (!coming) return;
    if (display.act_scr != display.scr_to_load) {
        display.prev_scr = display.act_scr;
        setActive(coming);
        sendEvent(coming, LV_EVENT_SCREEN_LOAD_START);
    }
    if (time < transition.delay + transition.duration || !transition.isRunning) return;
    transition.isRunning = false;
    sendAboutScreen(coming, LV_EVENT_SCREEN_LOADED);
    if (StandIn *const left = standInOf(display.prev_scr, "the screen that leaves")) sendEvent(left, LV_EVENT_SCREEN_UNLOADED);
    display.prev_scr = display.scr_to_load = nullptr;
}
