/* LVGL without LVGL: objects that remember what was set, and notes of what was called. */
#include <lvgl/lvgl.h>
#include <cstdio>
#include <cstring>
#include <map>
#include <string>
#include <type_traits>
#include <vector>

struct Handler {
    lv_event_cb_t run;
    int code;
    void *userData;
};

/** What stands for an object of LVGL. Who reads its fields finds zeros. */
struct StandIn {
    char fields[1024];
    int number;
    long flags;
    long states;
    std::map<std::string, long> numbers;
    std::map<std::string, std::string> texts;
    std::vector<Handler> handlers;
};

inline std::vector<StandIn *> standIns;
inline std::vector<std::string> notes;
inline StandIn *activeScreen;
/** They are deleted when the program says so. */
inline std::vector<StandIn *> leaving;

inline StandIn *makeStandIn() {
    StandIn *const made = new StandIn();
    made->number = (int)standIns.size();
    standIns.push_back(made);
    return made;
}

inline StandIn *findStandIn(const void *pointer) {
    for (StandIn *each : standIns)
        if (each == pointer) return each;
    return nullptr;
}

inline std::string describe(const char *text) { return text ? "\"" + std::string(text) + "\"" : "0"; }
inline std::string describe(char *text) { return describe((const char *)text); }
template <typename T> std::string describe(T value) {
    if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) return std::to_string((long)value);
    else if constexpr (std::is_pointer_v<T>) {
        const StandIn *const object = findStandIn((const void *)value);
        return object ? "#" + std::to_string(object->number) : value ? "…" : "0";
    } else return "{}";
}

template <typename T> long toLong(T value) {
    if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_pointer_v<T>) return (long)value;
    else return 0;
}

inline long secondOf() { return 0; }
template <typename T> long secondOf(T) { return 0; }
template <typename T, typename U, typename... More> long secondOf(T, U value, More...) { return toLong(value); }

/** The name of what a function sets or gets, without the verb: "lv_label_text". */
inline std::string propertyOf(std::string name, const char *verb) {
    if (const size_t end = name.find("_static"); end != std::string::npos) name.erase(end);
    const size_t place = name.find(verb);
    return place == std::string::npos ? "" : name.erase(place, strlen(verb) - 1);
}

inline void keep(StandIn *, const std::string &) {}
template <typename T, typename... More> void keep(StandIn *object, const std::string &property, T value, More...) {
    if constexpr (std::is_same_v<T, const char *>) object->texts[property] = value ? value : "";
    else object->numbers[property] = toLong(value);
}

inline void addHandler(StandIn *) {}
template <typename... More> void addHandler(StandIn *object, lv_event_cb_t run, lv_event_code_t code, void *userData, More...) { object->handlers.push_back({run, (int)code, userData}); }
template <typename... More> void addHandler(StandIn *, More...) {}

inline void sendEvent(StandIn *object, int code);

inline void activate(StandIn *screen) {
    StandIn *const before = activeScreen;
    if (before == screen) return;
    if (before) sendEvent(before, LV_EVENT_SCREEN_UNLOAD_START);
    sendEvent(screen, LV_EVENT_SCREEN_LOAD_START);
    activeScreen = screen;
    if (before) sendEvent(before, LV_EVENT_SCREEN_UNLOADED);
    sendEvent(screen, LV_EVENT_SCREEN_LOADED);
}

/** What LVGL does beside keeping what is set. Versions have several names for it. */
inline void act(const std::string &name, StandIn *object, long value) {
    const auto is = [&](const char *part) { return name.find(part) != std::string::npos; };
    if (is("_obj_add_flag")) object->flags |= value;
    if (is("_obj_remove_flag") || is("_obj_clear_flag")) object->flags &= ~value;
    if (is("_obj_add_state")) object->states |= value;
    if (is("_obj_remove_state") || is("_obj_clear_state")) object->states &= ~value;
    if (is("_screen_load") || is("_scr_load")) activate(object);
    if (is("_delete_async") || is("_del_async")) leaving.push_back(object);
}

template <typename Result, typename... Arguments> Result answer(const char *name, Arguments... arguments) {
    std::string note = std::string(name) + "(";
    ((note += (note.back() == '(' ? "" : ", ") + describe(arguments)), ...);
    if (!strstr(name, "_get_")) notes.push_back(note + ")");
    StandIn *object = nullptr;
    if constexpr (sizeof...(Arguments) > 0) {
        const void *const first = [](auto value, auto...) -> const void * {
            if constexpr (std::is_pointer_v<decltype(value)> && !std::is_function_v<std::remove_pointer_t<decltype(value)>>) return (const void *)value;
            else return nullptr;
        }(arguments...);
        object = findStandIn(first);
        const std::string set = propertyOf(name, "_set_");
        if (object && !set.empty()) [&](auto, auto... values) { keep(object, set, values...); }(arguments...);
        if (object && strcmp(name, "lv_obj_add_event_cb") == 0) [&](auto, auto... values) { addHandler(object, values...); }(arguments...);
        if (object) act(name, object, secondOf(arguments...));
    }
    if constexpr (std::is_void_v<Result>) return;
    else if constexpr (std::is_pointer_v<Result>) {
        const std::string get = propertyOf(name, "_get_");
        if constexpr (std::is_same_v<Result, const char *> || std::is_same_v<Result, char *>) return object && object->texts.count(get) ? (Result)object->texts[get].c_str() : (Result) "";
        else if (!get.empty()) return object ? (Result)object->numbers[get] : nullptr;
        else {
            StandIn *const made = makeStandIn();
            if (strcmp(name, "lv_switch_create") == 0 || strcmp(name, "lv_checkbox_create") == 0) made->flags = LV_OBJ_FLAG_CHECKABLE;
            return (Result)(void *)made;
        }
    } else if constexpr (std::is_arithmetic_v<Result> || std::is_enum_v<Result>) {
        if (object && strcmp(name, "lv_obj_has_flag") == 0) return (Result)((object->flags & secondOf(arguments...)) != 0);
        if (object && strcmp(name, "lv_obj_has_state") == 0) return (Result)((object->states & secondOf(arguments...)) != 0);
        return object ? (Result)object->numbers[propertyOf(name, "_get_")] : Result();
    }
    else return Result();
}

/** Tells an object of something that happens to it. */
inline void sendEvent(StandIn *object, int code) {
    for (const Handler &handler : std::vector<Handler>(object->handlers)) {
        if (handler.code != LV_EVENT_ALL && handler.code != code) continue;
        lv_event_t event = {};
        event.code = (lv_event_code_t)code;
        event.user_data = handler.userData;
        event.current_target = (lv_obj_t *)(void *)object;
        handler.run(&event);
    }
}

/** Deletes what a program has asked to be deleted later. */
inline void removeLeaving() {
    for (StandIn *object : std::vector<StandIn *>(std::move(leaving))) {
        sendEvent(object, LV_EVENT_DELETE);
        for (StandIn *&each : standIns)
            if (each == object) each = nullptr;
        delete object;
    }
    leaving.clear();
}

extern "C" {
lv_event_code_t lv_event_get_code(lv_event_t *event) { return event->code; }
void *lv_event_get_user_data(lv_event_t *event) { return event->user_data; }
uint32_t lv_event_get_key(lv_event_t *) { return 0; }
#if LVGL_VERSION_MAJOR >= 9
void *lv_event_get_target(lv_event_t *event) { return event->current_target; }
lv_obj_t *lv_event_get_target_obj(lv_event_t *event) { return (lv_obj_t *)event->current_target; }
#else
lv_obj_t *lv_event_get_target(lv_event_t *event) { return event->current_target; }
#endif
}
