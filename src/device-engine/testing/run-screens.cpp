/*
 * Runs a whole program: the generated screens of a project and its flows. Each line of the standard input is something that happens:
 * "click NAME", "set NAME NUMBER", "wait MILLISECONDS", and what else `happen` knows. After each a line of JSON tells how things stand.
 */
#include "lvgl-stand-in.cpp"
#include <cstdlib>
#include <iostream>
#include <sstream>
#include "ui.h"

/** The members of the table of objects, in their order. */
static const char *const OBJECT_NAMES[] = {
#include "object-names.inc"
    nullptr};

const int FRAME = 20;

static uint32_t now;
static std::vector<std::string> logs;
static std::vector<std::string> errors;

extern "C" {
#if LVGL_VERSION_MAJOR >= 9
void *lv_malloc(size_t size) { return malloc(size); }
void lv_free(void *memory) { free(memory); }
#else
void *lv_mem_alloc(size_t size) { return malloc(size); }
void lv_mem_free(void *memory) { free(memory); }
#endif
uint32_t lv_tick_get(void) { return now; }
}

static StandIn *objectAt(int place) { return ((StandIn **)&objects)[place]; }

static int findObject(const std::string &name) {
    for (int i = 0; OBJECT_NAMES[i]; i++)
        if (name == OBJECT_NAMES[i]) return i;
    fprintf(stderr, "There is no object %s\n", name.c_str());
    exit(1);
}

static std::string quote(const std::string &text) {
    std::string quoted = "\"";
    for (const char character : text) {
        if (character == '"' || character == '\\') quoted += '\\';
        quoted += character == '\n' ? "\\n" : std::string(1, character);
    }
    return quoted + '"';
}

static std::string join(const std::vector<std::string> &texts) {
    std::string list;
    for (const std::string &text : texts) list += (list.empty() ? "" : ", ") + quote(text);
    return "[" + list + "]";
}

static void passTime(int milliseconds) {
    for (; milliseconds >= 0; milliseconds -= FRAME) {
        ui_tick();
        passFrame();
        now += FRAME;
    }
}

static void tellState() {
    std::string list;
    std::string screen;
    for (int i = 0; OBJECT_NAMES[i]; i++) {
        StandIn *const object = objectAt(i);
        if (!object) continue;
        if (object == activeScreen()) screen = OBJECT_NAMES[i];
        list += (list.empty() ? "" : ", ") + quote(OBJECT_NAMES[i]) + ": {\"isHidden\": " + (object->flags & LV_OBJ_FLAG_HIDDEN ? "true" : "false") +
                ", \"isChecked\": " + (object->states & LV_STATE_CHECKED ? "true" : "false");
        if (object->texts.count("lv_label_text")) list += ", \"text\": " + quote(object->texts.at("lv_label_text").start);
        list += "}";
    }
    std::vector<std::string> variables;
    for (int i = 0; i < VARIABLE_COUNT; i++) variables.push_back(qel_flow_get_string(i));
    printf("{\"screen\": %s, \"variables\": %s, \"objects\": {%s}, \"logs\": %s, \"errors\": %s, \"calls\": %s}\n", quote(screen).c_str(), join(variables).c_str(),
           list.c_str(), join(logs).c_str(), join(errors).c_str(), join(notes).c_str());
    notes.clear();
}

/** Lets it happen to an object if a finger reaches that. */
static void happen(const std::string &verb, StandIn *object, int number) {
    if (!object || !isInReach(object)) return;
    if (verb == "click") click(object);
    else if (verb == "press") press(object);
    else if (verb == "scroll") scroll(object);
    else if (verb == "set") setValue(object, number);
    else if (verb == "tab") chooseTab(object, number);
    else if (verb == "open") openList(object);
    else if (verb == "type") type(object);
    else if (verb == "close") deleteObject(object);
}

int main() {
    qel_flow_on_log([](const char *text) { logs.push_back(text); });
    qel_flow_on_error([](const char *message, int, int) { errors.push_back(message); });
    ui_init();
    passTime(0);
    tellState();
    for (std::string line; std::getline(std::cin, line);) {
        std::istringstream words(line);
        std::string verb, name;
        int number = 0;
        words >> verb;
        if (verb == "wait") words >> number;
        else if (verb == "release") release();
        else {
            words >> name >> number;
            happen(verb, objectAt(findObject(name)), number);
        }
        passTime(verb == "wait" ? number : 0);
        tellState();
    }
    qel_flow_end();
}
