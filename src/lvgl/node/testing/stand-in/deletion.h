/* What goes with an object that is deleted, in LVGL's order. */

/** Whose keys go to one of their members. */
struct Group {
    StandIn *group;
    std::vector<StandIn *> members;
    StandIn *focused;
};
inline std::vector<Group> focusGroups;

inline Group &groupOf(StandIn *group) {
    for (Group &each : focusGroups)
        if (each.group == group) return each;
    focusGroups.push_back({group, {}, nullptr});
    return focusGroups.back();
}

inline void focus(StandIn *group, StandIn *member) {
    StandIn *const before = groupOf(group).focused;
    if (before == member) return;
    groupOf(group).focused = member;
    if (before && findStandIn(before)) sendEvent(before, LV_EVENT_DEFOCUSED);
    if (member) sendEvent(member, LV_EVENT_FOCUSED);
}

inline bool isHidden(const StandIn *object) { return object && (object->flags & LV_OBJ_FLAG_HIDDEN || isHidden(object->parent)); }

/** Gives the focus to the next member that can have it, or with -1 to the one before. */
inline void moveFocus(const Group group, long direction) {
    const long count = (long)group.members.size();
    const auto found = std::find(group.members.begin(), group.members.end(), group.focused);
    const long start = group.focused ? found - group.members.begin() : direction > 0 ? -1 : count;
    for (long i = 1; i <= count; i++) {
        StandIn *const member = group.members[(size_t)((start + direction * i + count * 2) % count)];
        if (member == group.focused) return;
        if (!(member->states & LV_STATE_DISABLED) && !isHidden(member)) return focus(group.group, member);
    }
}

/** Another one has the focus then, though it may be about to go as well. */
inline void leaveGroups(StandIn *object) {
    for (size_t i = 0; i < focusGroups.size(); i++) {
        const auto isMember = [&] { return std::count(focusGroups[i].members.begin(), focusGroups[i].members.end(), object); };
        if (!isMember()) continue;
        if (focusGroups[i].focused == object) moveFocus(focusGroups[i], -1);
        if (focusGroups[i].focused == object) focusGroups[i].focused = nullptr;
        if (isMember()) focusGroups[i].members.erase(std::find(focusGroups[i].members.begin(), focusGroups[i].members.end(), object));
    }
}

/** What a finger holds, and whether that finger scrolls what is around it. */
inline StandIn *pressed;
inline bool isScrolling;

/** Version 9 tells it of the end when its children are gone already. */
inline void letGo(StandIn *object) {
    if (pressed != object) return;
    pressed = nullptr;
    const bool readsLabel = object->kind == "textarea" || object->kind == "spinbox";
    if (LVGL_VERSION_MAJOR >= 9 && readsLabel) endWith("LVGL would read the deleted label of a pressed text area");
}

inline void deleteObject(StandIn *object) {
    if (object->isDeleting) return;
    object->isDeleting = true;
    if (!object->parent) notes.push_back("The screen #" + std::to_string(object->number) + " is deleted");
    sendEvent(object, LV_EVENT_DELETE);
    while (!object->children.empty()) deleteObject(object->children.front());
    // The list of a drop-down stands on the screen.
    StandIn *const other = (StandIn *)object->numbers["other part"];
    if (other) {
        other->numbers["other part"] = 0;
        deleteObject(other);
    }
    letGo(object);
    leaveGroups(object);
    forgetAnimation(object);
    if (display.act_scr == (lv_obj_t *)(void *)object) display.act_scr = nullptr;
    if (object->parent) {
        std::vector<StandIn *> &around = object->parent->children;
        around.erase(std::find(around.begin(), around.end(), object));
    }
    freeStandIn(object);
}

/** They are deleted with the next picture. */
inline std::vector<StandIn *> leaving;

inline void deleteLeaving() {
    for (StandIn *const object : std::vector<StandIn *>(std::move(leaving))) {
        if (findStandIn(object)) deleteObject(object);
        else if (LVGL_VERSION_MAJOR < 9) endWith("LVGL would delete an object again");
    }
}

/** Reads whatever is drawn: the texts of all objects. */
inline void draw() {
    size_t length = 0;
    for (const StandIn *const each : standIns)
        for (const auto &[name, text] : each->texts) length += text.start ? strlen(text.start) : 0;
    if (length > 1 << 20) endWith("No text is as long as that");
}

/** What the program has LVGL do again and again. */
inline void passFrame() {
    deleteLeaving();
    moveScreens();
    if (!activeScreen()) endWith("There is no screen to draw");
    draw();
}
