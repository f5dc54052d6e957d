/* What LVGL's functions do, as far as programs notice. Versions have several names for one. */

/** An argument of a call. */
struct Argument {
    std::string note;
    long number;
    const char *text;
    bool isText;
    bool isObject;
};

inline std::string describe(const char *text) { return text ? "\"" + std::string(text) + "\"" : "0"; }

template <typename T> Argument readArgument(T value) {
    if constexpr (std::is_same_v<T, const char *> || std::is_same_v<T, char *>) return {describe((const char *)value), (long)value, value, true, false};
    else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) return {std::to_string((long)value), (long)value, nullptr, false, false};
    else if constexpr (std::is_pointer_v<T>) {
        const StandIn *const object = findStandIn((const void *)value);
        const bool isObject = std::is_same_v<std::remove_cv_t<std::remove_pointer_t<T>>, lv_obj_t>;
        return {object ? "#" + std::to_string(object->number) : value ? "…" : "0", (long)value, nullptr, false, isObject};
    } else return {"{}", 0, nullptr, false, false};
}

inline bool has(const std::string &text, const char *part) { return text.find(part) != std::string::npos; }

/** The name of what a function sets or gets, without the verb: "lv_label_text". */
inline std::string propertyOf(std::string name, const char *verb) {
    if (const size_t end = name.find("_static"); end != std::string::npos) name.erase(end);
    const size_t place = name.find(verb);
    if (place == std::string::npos) return "";
    name.erase(place, strlen(verb) - 1);
    return has(name, "lv_tabview") && has(name, "_act") ? "lv_tabview_active" : name;
}

/** The kinds that have the functions of another one too. */
inline bool isOfKind(const StandIn *object, const std::string &kind) {
    static const std::map<std::string, std::vector<std::string>> bases = {
        {"spinbox", {"textarea"}}, {"keyboard", {"btnmatrix", "buttonmatrix"}}, {"slider", {"bar"}}, {"spinner", {"arc"}}, {"animimg", {"img", "image"}}};
    if (object->kind.empty() || object->kind == kind || kind == "obj") return true;
    const auto found = bases.find(object->kind);
    return found != bases.end() && std::find(found->second.begin(), found->second.end(), kind) != found->second.end();
}

struct ClassName {
    const void *address;
    const char *name;
};
/** Of the classes that the program names; the last one has no name. */
extern const ClassName classNames[];

inline std::string nameOfClass(long address) {
    const ClassName *each = classNames;
    while (each->name && each->address != (const void *)address) each++;
    return each->name ? each->name : "?";
}

/** LVGL reads the object whatever it is. */
inline void checkObject(const std::string &name, const Argument &argument) {
    const StandIn *const object = findStandIn((const void *)argument.number);
    if (!object) endWith(name + (argument.number ? " was called with a deleted object" : " was called without an object"));
    const std::string kind = name.substr(3, name.find('_', 3) - 3);
    const bool isOfObjects = kind == "obj" || kind == "group" || kind == "screen" || kind == "scr" || kind == "event" || kind == "anim" || has(name, "_create");
    if (!isOfObjects && !isOfKind(object, kind)) endWith(name + " was called for an object of another kind: " + object->kind);
}

/** A part of an object that LVGL makes with it; here when it is first asked for. */
inline StandIn *findPart(const std::string &name, StandIn *object) {
    long &part = object->numbers["part " + name];
    if (!part) part = (long)makeStandIn("", object, false);
    return (StandIn *)part;
}

inline StandIn *create(const std::string &name, StandIn *parent) {
    if (has(name, "_add_tab")) return makeStandIn("", findPart("lv_tabview_content", parent));
    const std::string kind = has(name, "_create") ? name.substr(3, name.find("_create") - 3) : "";
    StandIn *const made = makeStandIn(kind, parent);
    if (kind == "switch" || kind == "checkbox") made->flags = LV_OBJ_FLAG_CHECKABLE;
    if (kind == "dropdown") {
        StandIn *const list = makeStandIn("", screenOf(parent), false);
        made->numbers["other part"] = (long)list;
        list->numbers["other part"] = (long)made;
    }
    if (kind == "tabview" && LVGL_VERSION_MAJOR < 9) makeStandIn("btnmatrix", made, false)->flags = LV_OBJ_FLAG_EVENT_BUBBLE;
    return made;
}

/** What a function of objects answers: a number, or an address. */
inline long act(const std::string &name, StandIn *object, const std::vector<Argument> &arguments) {
    const auto is = [&](const char *part) { return has(name, part); };
    const long value = arguments.size() > 1 ? arguments[1].number : 0;
    if (is("_obj_add_flag")) {
        object->flags |= value;
        for (const Group &each : std::vector<Group>(focusGroups))
            if (value & LV_OBJ_FLAG_HIDDEN && each.focused == object) moveFocus(each, 1);
    }
    if (is("_obj_remove_flag") || is("_obj_clear_flag")) object->flags &= ~value;
    if (is("_obj_add_state")) object->states |= value;
    if (is("_obj_remove_state") || is("_obj_clear_state")) object->states &= ~value;
    if (is("_obj_has_flag")) return (object->flags & value) != 0;
    if (is("_obj_has_state")) return (object->states & value) != 0;
    if (is("_obj_get_state")) return object->states;
    if (is("_obj_get_parent")) return (long)object->parent;
    if (is("_obj_get_child") && !is("_by_type")) return (size_t)value < object->children.size() ? (long)object->children[(size_t)value] : 0;
    if (is("_obj_has_class") || is("_obj_check_type")) return object->kind == nameOfClass(value) || (is("_has_class") && isOfKind(object, nameOfClass(value)));
    if (is("_obj_get_disp")) return (long)&display;
    if (is("_event_send") || is("_send_event")) return sendEvent(object, (int)value);
    if (is("_add_event_cb")) object->handlers.push_back({(lv_event_cb_t)value, (int)arguments[2].number, (void *)arguments[3].number});
    if (is("_delete_async") || is("_del_async")) leaving.push_back(object);
    else if (name == "lv_obj_delete" || name == "lv_obj_del") deleteObject(object);
    if (is("_obj_clean"))
        while (!object->children.empty()) deleteObject(object->children.front());
    if (is("_dropdown_get_list")) return object->numbers["other part"];
    if (is("_screen_load") || is("_scr_load")) loadScreen(object, arguments.size() > 2 ? (uint32_t)arguments[2].number : 0, arguments.size() > 3 ? (uint32_t)arguments[3].number : 0);
    if (is("_group_focus_obj"))
        for (const Group &each : std::vector<Group>(focusGroups))
            if (std::count(each.members.begin(), each.members.end(), object)) focus(each.group, object);
    return 0;
}

inline long actOnGroup(const std::string &name, StandIn *group, const std::vector<Argument> &arguments) {
    const auto is = [&](const char *part) { return has(name, part); };
    std::vector<StandIn *> &members = groupOf(group).members;
    if (is("_add_obj")) {
        StandIn *const added = findStandIn((const void *)arguments[1].number);
        leaveGroups(added);
        groupOf(group).members.push_back(added);
        if (!groupOf(group).focused) focus(group, added);
    }
    if (is("_remove_all_objs")) {
        members.clear();
        focus(group, nullptr);
    }
    if (is("_focus_next")) moveFocus(groupOf(group), 1);
    if (is("_focus_prev")) moveFocus(groupOf(group), -1);
    return is("_get_focused") ? (long)groupOf(group).focused : 0;
}

template <typename Result> long answerWith(const std::string &name, const std::vector<Argument> &arguments) {
    const bool isCreating = has(name, "_create") || has(name, "_new_span") || (has(name, "_add_") && std::is_pointer_v<Result> && !has(name, "_event_cb"));
    StandIn *const object = arguments.empty() ? nullptr : findStandIn((const void *)arguments[0].number);
    for (const Argument &argument : arguments)
        if (argument.isObject && (argument.number || (&argument == &arguments[0] && !isCreating))) {
            if (&argument == &arguments[0]) checkObject(name, argument);
            else if (!findStandIn((const void *)argument.number)) endWith(name + " got a deleted object");
        }
    if (has(name, "lv_anim_del") && !arguments.empty()) forgetAnimation((const void *)arguments[0].number);
    if (has(name, "_get_default")) return (long)&display;
    if (has(name, "_get_scr_prev") || has(name, "_get_screen_prev")) return (long)display.prev_scr;
    if (has(name, "_get_scr_act") || has(name, "_get_screen_active")) return (long)display.act_scr;
    if (has(name, "lv_indev_reset")) {
        pressed = nullptr;
        isScrolling = false;
    }
    if (has(name, "lv_indev_get_scroll_obj")) return isScrolling && pressed ? (long)pressed->parent : 0;
    // There is one finger.
    if (has(name, "lv_indev_get_next")) return arguments[0].number ? 0 : 1;
    if (isCreating) {
        if (std::is_same_v<Result, lv_obj_t *>) return (long)create(name, object);
        StandIn *const part = makeStandIn();
        if (object) object->parts.push_back(part);
        return (long)part;
    }
    if (!object) return 0;
    const std::string set = propertyOf(name, "_set_");
    if (!set.empty() && arguments.size() > 1) {
        if (!arguments[1].isText) object->numbers[set] = arguments[1].number;
        else if (has(name, "_static")) object->texts[set].lend(arguments[1].text);
        else object->texts[set].copy(arguments[1].text);
    }
    if (has(name, "lv_group_") && !has(name, "_focus_obj")) return actOnGroup(name, object, arguments);
    const long acted = act(name, object, arguments);
    const std::string get = propertyOf(name, "_get_");
    if (acted || get.empty() || has(name, "_obj_get_child") || has(name, "_get_parent")) return acted;
    if (std::is_same_v<Result, const char *> || std::is_same_v<Result, char *>) {
        const char *const text = object->texts[get].start;
        return (long)(text ? text : "");
    }
    if (std::is_same_v<Result, lv_obj_t *> && !has(name, "_textarea")) return (long)findPart(get, object);
    return object->numbers[get];
}

template <typename Result, typename... Arguments> Result answer(const char *name, Arguments... values) {
    const std::vector<Argument> arguments = {readArgument(values)...};
    if (!strstr(name, "_get_") && !strstr(name, "_has_") && !strstr(name, "_check_")) {
        std::string note;
        for (const Argument &argument : arguments) note += (note.empty() ? "" : ", ") + argument.note;
        notes.push_back(std::string(name) + "(" + note + ")");
    }
    const long result = answerWith<Result>(name, arguments);
    if constexpr (std::is_void_v<Result>) return;
    else if constexpr (std::is_pointer_v<Result> || std::is_arithmetic_v<Result> || std::is_enum_v<Result>) return (Result)result;
    else return Result();
}
