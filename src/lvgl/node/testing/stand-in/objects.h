/*
 * LVGL without LVGL: objects that remember what was set, and notes of what was called. It frees what LVGL frees, at the same moments: a
 * program that goes on to use an object or a text ends here with a message, or by the sanitizer.
 */
#include <lvgl/lvgl.h>
#if LVGL_VERSION_MAJOR >= 9
#include <lvgl/src/lvgl_private.h>
#endif
#include <algorithm>
#include <cstdio>
#include <cstdlib>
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

/** A text of an object: its own copy, or that of whoever has set it. */
struct KeptText {
    const char *start = nullptr;
    char *own = nullptr;

    void copy(const char *text) {
        char *const made = strdup(text ? text : "");
        release();
        start = own = made;
    }
    void lend(const char *text) {
        release();
        start = text;
    }
    void release() {
        if (own) memset(own, 0xa5, strlen(own));
        free(own);
        start = own = nullptr;
    }
};

/** What stands for an object of LVGL, or for a part of one. Who reads its fields finds zeros. */
struct StandIn {
    char fields[1024];
    int number;
    /** As functions name it: "slider". */
    std::string kind;
    bool isDeleting;
    StandIn *parent;
    std::vector<StandIn *> children;
    /** What goes with it and is no object, such as the pieces of a text. */
    std::vector<StandIn *> parts;
    long flags;
    long states;
    std::map<std::string, long> numbers;
    std::map<std::string, KeptText> texts;
    std::vector<Handler> handlers;
};

inline int standInCount;
inline std::vector<StandIn *> standIns;
inline std::vector<std::string> notes;

/** The program has done what LVGL can't bear. */
[[noreturn]] inline void endWith(const std::string &fault) {
    fprintf(stderr, "%s\nThe last calls:\n", fault.c_str());
    for (size_t i = notes.size() > 20 ? notes.size() - 20 : 0; i < notes.size(); i++) fprintf(stderr, "%s\n", notes[i].c_str());
    exit(1);
}

/** What LVGL makes by itself has no number of its own. */
inline StandIn *makeStandIn(const std::string &kind = "", StandIn *parent = nullptr, bool isNumbered = true) {
    StandIn *const made = new StandIn();
    made->number = isNumbered ? standInCount++ : -1;
    made->kind = kind;
    made->parent = parent;
    if (parent) parent->children.push_back(made);
    standIns.push_back(made);
    return made;
}

inline StandIn *findStandIn(const void *pointer) {
    const auto found = std::find(standIns.begin(), standIns.end(), pointer);
    return found == standIns.end() ? nullptr : *found;
}

/** The innermost event that somebody hears at this moment. */
inline lv_event_t *heard;

inline void *getOrigin(const lv_event_t *event) {
#if LVGL_VERSION_MAJOR >= 9
    return event->original_target;
#else
    return event->target;
#endif
}

inline void freeStandIn(StandIn *object) {
    for (lv_event_t *event = heard; event; event = event->prev)
        if (event->current_target == (void *)object || getOrigin(event) == (void *)object) event->deleted = 1;
    for (StandIn *const part : object->parts) freeStandIn(part);
    for (auto &[name, text] : object->texts) text.release();
    standIns.erase(std::find(standIns.begin(), standIns.end(), object));
    memset(object->fields, 0xa5, sizeof(object->fields));
    delete object;
}

/** Whether an event goes on to the parent. */
inline bool bubbles(const StandIn *object, int code) { return object->flags & LV_OBJ_FLAG_EVENT_BUBBLE && code != LV_EVENT_DELETE; }

/** Tells an object of something that happens to it, and whoever hears its events. Answers false when it is gone then. */
inline bool sendEvent(StandIn *object, int code, void *parameter = nullptr) {
    for (StandIn *hearing = object; hearing; hearing = bubbles(hearing, code) ? hearing->parent : nullptr) {
        for (const Handler &handler : std::vector<Handler>(hearing->handlers)) {
            if (handler.code != LV_EVENT_ALL && handler.code != code) continue;
            lv_event_t event = {};
            event.code = (lv_event_code_t)code;
            event.user_data = handler.userData;
            event.param = parameter;
            event.current_target = (lv_obj_t *)(void *)hearing;
#if LVGL_VERSION_MAJOR >= 9
            event.original_target = (lv_obj_t *)(void *)object;
#else
            event.target = (lv_obj_t *)(void *)object;
#endif
            event.prev = heard;
            heard = &event;
            handler.run(&event);
            heard = event.prev;
            if (!findStandIn(object) || !findStandIn(hearing)) return false;
        }
    }
    return true;
}

extern "C" {
lv_event_code_t lv_event_get_code(lv_event_t *event) { return event->code; }
void *lv_event_get_user_data(lv_event_t *event) { return event->user_data; }
uint32_t lv_event_get_key(lv_event_t *) { return 0; }
#if LVGL_VERSION_MAJOR >= 9
void *lv_event_get_target(lv_event_t *event) { return event->original_target; }
lv_obj_t *lv_event_get_target_obj(lv_event_t *event) { return (lv_obj_t *)event->original_target; }
void *lv_event_get_current_target(lv_event_t *event) { return event->current_target; }
lv_obj_t *lv_event_get_current_target_obj(lv_event_t *event) { return (lv_obj_t *)event->current_target; }
#else
lv_obj_t *lv_event_get_target(lv_event_t *event) { return event->target; }
lv_obj_t *lv_event_get_current_target(lv_event_t *event) { return event->current_target; }
lv_obj_draw_part_dsc_t *lv_event_get_draw_part_dsc(lv_event_t *event) { return (lv_obj_draw_part_dsc_t *)event->param; }
#endif
}
