#pragma once
#include "../../run/flows.h"
#include "../screens.h"

/** The next character of a name: only letters and digits count, whatever their case. */
char nextOfName(const char *&text) {
    while (const char character = *text) {
        text++;
        if (isDigit(character) || isLetter(character)) return character | 0x20;
    }
    return 0;
}

bool areSameNames(const char *first, const char *second) {
    for (;;) {
        const char character = nextOfName(first);
        if (character != nextOfName(second)) return false;
        if (!character) return true;
    }
}

/** The place of a name in a list; -1 when there is no such name. */
int findName(const char *const *names, int count, const char *name) {
    for (int i = 0; names && i < count; i++)
        if (areSameNames(names[i], name)) return i;
    return -1;
}

const void *findImage(const char *name) { return engine.project->find_image ? engine.project->find_image(name) : nullptr; }

/** What the properties of actions are. From the groups on they have names: what was chosen in the editor is a number, expressions may give the name. */
enum LvglPropertyKind : char { FIRST_PROPERTY_KIND = 'b', PROPERTY_BOOLEAN = 'b', PROPERTY_TEXT = 'c', PROPERTY_NUMBER = 'd', PROPERTY_GROUP = 'g', PROPERTY_OBJECT = 'o', PROPERTY_SCREEN = 's', PROPERTY_STYLE = 'y' };

/** One thing that a flow does with LVGL's objects. */
struct LvglAction {
    const Step &step;
    const Record properties;
    bool hasFailed;
    /** The last property, where it is more than a number. */
    Value value;
    /** What the properties say, by their places in the catalog. Objects and groups are pointers. */
    intptr_t numbers[8];

    LvglAction(const Step &step, Record properties) : step(step), properties(properties), hasFailed(false) {}

    /** Answers false when one of the properties has an error. */
    bool read(const char *kinds) {
        for (unsigned i = 0; kinds[i] >= FIRST_PROPERTY_KIND; i++) {
            value = evaluate(step.state, properties.item(0, i).words());
            if (kinds[i] == PROPERTY_TEXT) value = toShownText(value);
            if (!isGood(value)) return false;
            numbers[i] = kinds[i] == PROPERTY_BOOLEAN ? isTrue(value) : kinds[i] < PROPERTY_GROUP ? value.getInt() : find(kinds[i]);
            if (hasFailed) return false;
        }
        return true;
    }

    /** What the value names or has the number of: an object or group itself, or the place of a screen or style. */
    intptr_t find(char kind) {
        const char *what = "object";
        const char *const *names = engine.project->object_names;
        int count = engine.project->object_count;
        int place = isMissing(value) ? -1 : value.getInt();
        switch (kind) {
            case PROPERTY_SCREEN:
                what = "screen";
                names = engine.project->screen_names;
                count = engine.project->screen_count;
                place = findScreenOfFlow((uint16_t)(place - 1));
                break;
            case PROPERTY_GROUP:
                what = "group";
                names = engine.project->group_names;
                count = engine.project->group_count;
                break;
            case PROPERTY_STYLE:
                what = "style";
                names = engine.project->style_names;
                count = engine.project->style_count;
                break;
            default:
                if (value.type == VALUE_WIDGET) place = (int)value.words[0];
                else if (place >= 0) place += findFirstObject();
        }
        if (isText(value)) place = findName(names, count, value.getString());
        if ((unsigned)place < (unsigned)count) {
            if (kind == PROPERTY_SCREEN || kind == PROPERTY_STYLE) return place;
            // Objects that were deleted are 0.
            const intptr_t found = kind == PROPERTY_GROUP ? (intptr_t)engine.project->groups[place] : (intptr_t)engine.project->objects[place];
            if (found) return found;
        }
        fail(what);
        return 0;
    }

    /** The objects of a user widget have numbers from where the instance begins. */
    int findFirstObject() const {
        int first = 0;
        for (const FlowState *state = &step.state; state->parent; state = state->parent)
            if (!state->isCall) first += state->caller.at(COMPONENT_SPECIFIC).int32(WIDGET_FIRST_OBJECT);
        return first;
    }

    /** Puts a result where the property says. */
    void store(unsigned property, const Value &result) {
        hasFailed = !assign(step.state, properties.item(0, property).words(), step.record, result);
    }

    void fail(const char *kind) {
        const TextOfValue name(value);
        const Text parts[] = {toTextView(kind), name.text};
        hasFailed = !::fail(joinTexts("There is no % %", parts, VALUE_ERROR));
    }
};

/** Does it. The first two properties are at hand; the object is 0 where there is none. */
typedef void (*RunLvglAction)(lv_obj_t *object, intptr_t number, LvglAction &action);
