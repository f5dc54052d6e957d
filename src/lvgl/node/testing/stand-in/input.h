/* What a finger does. An event begins at the innermost object, and goes on to those around it that want it. */

inline StandIn *screenOf(StandIn *object) { return object->parent ? screenOf(object->parent) : object; }

/** Whether a finger reaches it: only the active screen hears it, and no screen while one takes the place of another. */
inline bool isInReach(StandIn *object) { return !display.prev_scr && screenOf(object) == activeScreen(); }

inline void press(StandIn *object) {
    pressed = object;
    object->states |= LV_STATE_PRESSED;
    sendEvent(object, LV_EVENT_PRESSED);
}

/** The object doesn't look pressed any more, but stays the one on which the finger is. */
inline void scroll(StandIn *object) {
    press(object);
    if (pressed != object || !findStandIn(object)) return;
    object->states &= ~LV_STATE_PRESSED;
    isScrolling = true;
}

/** Each step may delete the object. */
inline void release() {
    StandIn *const object = pressed;
    if (!object) return;
    if (isScrolling) {
        pressed = nullptr;
        isScrolling = false;
        return;
    }
    object->states &= ~LV_STATE_PRESSED;
    const auto goesOn = [&](int code) { return pressed == object && sendEvent(object, code) && pressed == object; };
    if (!goesOn(LV_EVENT_RELEASED)) return;
    if (object->flags & LV_OBJ_FLAG_CHECKABLE) {
        object->states ^= LV_STATE_CHECKED;
        if (!goesOn(LV_EVENT_VALUE_CHANGED)) return;
    }
    goesOn(LV_EVENT_CLICKED);
    if (pressed == object) pressed = nullptr;
}

inline void click(StandIn *object) {
    press(object);
    release();
}

inline bool endsWith(const std::string &text, const std::string &end) {
    return text.size() > end.size() && text.compare(text.size() - end.size(), end.size(), end) == 0;
}

/** What a slider, a roller or a drop-down stands at. */
inline void setValue(StandIn *object, long value) {
    for (auto &[name, number] : object->numbers)
        if (endsWith(name, "_value") || endsWith(name, "_selected")) number = value;
    sendEvent(object, LV_EVENT_VALUE_CHANGED);
}

/** In version 8 it begins at the row of tabs. */
inline void chooseTab(StandIn *tabs, long number) {
    tabs->numbers["lv_tabview_active"] = number;
    sendEvent(LVGL_VERSION_MAJOR < 9 ? tabs->children.front() : tabs, LV_EVENT_VALUE_CHANGED);
}

/** The first opening makes a label, which from then on reads the options where they stand. */
inline void openList(StandIn *dropdown) {
    StandIn *const list = (StandIn *)dropdown->numbers["other part"];
    if (list->children.empty()) makeStandIn("label", list, false)->texts["lv_label_text"].lend(dropdown->texts["lv_dropdown_options"].start);
}

/** A key of a keyboard goes into its text area. */
inline void type(StandIn *keyboard) {
    StandIn *const area = standInOf((lv_obj_t *)keyboard->numbers["lv_keyboard_textarea"], "the text area of a keyboard");
    if (!area) return;
    KeptText &text = area->texts["lv_textarea_text"];
    text.copy((std::string(text.start ? text.start : "") + "k").c_str());
    sendEvent(area, LV_EVENT_VALUE_CHANGED);
}
