#pragma once
#include "../../components/step.h"
#include "../screens.h"

/** Only letters and digits count, whatever their case. */
bool areSameNames(const char *first, const char *second) {
    const auto skip = [](const char *&text) {
        while (*text && !isDigit(*text) && !((*text | 0x20) >= 'a' && (*text | 0x20) <= 'z')) text++;
        return toLowerLetter(*text);
    };
    while (skip(first) && skip(first) == skip(second)) {
        first++;
        second++;
    }
    return !skip(first) && !skip(second);
}

/** The place of a name in a list; -1 when there is no such name. */
int findName(const char *const *names, int count, const char *name) {
    for (int i = 0; names && i < count; i++)
        if (areSameNames(names[i], name)) return i;
    return -1;
}

/**
 * One thing that a flow does with LVGL's objects. Its properties come by their places in the catalog: what was chosen in the editor is a
 * number, expressions may give a name. Ask for all of them, then look whether the action can run.
 */
struct LvglAction {
    const Step &step;
    const Record properties;
    bool hasFailed;

    bool canRun() const { return !hasFailed; }

    Value value(unsigned property) {
        if (property >= properties.count(0)) return Value();
        const Value value = evaluate(step.state, properties.item(0, property).words());
        if (!canRun() || isGood(value)) return value;
        hasFailed = true;
        return Value();
    }

    int32_t integer(unsigned property) { return value(property).getInt(); }
    bool isOn(unsigned property) { return isTrue(value(property)); }
    /** A text, which must be kept as long as it is used. */
    Value text(unsigned property) { return toShownText(value(property)); }

    /** The objects of a user widget have numbers from where the instance begins. */
    lv_obj_t *object(unsigned property) {
        const Value given = value(property);
        if (given.type == VALUE_WIDGET) return given.get<lv_obj_t *>();
        int32_t index = isText(given) ? findName(project->object_names, project->object_count, given.getString()) : given.getInt();
        if (!isText(given))
            for (const FlowState *state = &step.state; state->parent; state = state->parent)
                if (state->isLent) index += state->parent->component(state->caller).at(COMPONENT_SPECIFIC).int32(WIDGET_FIRST_OBJECT);
        lv_obj_t *const found = index >= 0 && index < project->object_count && project->objects ? project->objects[index] : nullptr;
        if (!found) fail("object", given);
        return found;
    }

    int screen(unsigned property) {
        const Value given = value(property);
        const int found = isText(given) ? findName(project->screen_names, project->screen_count, given.getString()) : findScreenOfFlow((uint16_t)(given.getInt() - 1));
        if (found < 0) fail("screen", given);
        return found;
    }

    lv_group_t *group(unsigned property) {
        const Value given = value(property);
        const int index = isText(given) ? findName(project->group_names, project->group_count, given.getString()) : given.getInt();
        lv_group_t *const found = index >= 0 && index < project->group_count && project->groups ? project->groups[index] : nullptr;
        if (!found) fail("group", given);
        return found;
    }

    int32_t style(unsigned property) {
        const Value given = value(property);
        const int found = isText(given) ? findName(project->style_names, project->style_count, given.getString()) : given.getInt();
        if (found < 0 || found >= project->style_count) fail("style", given);
        return found;
    }

    const void *image(unsigned property) {
        const Value name = text(property);
        return project->find_image ? project->find_image(name.getString()) : nullptr;
    }

    /** Puts a result where the property says. */
    void store(unsigned property, const Value &result) {
        const Target target(step.state, properties.item(0, property).words());
        hasFailed = !assign(target, step.record, result);
    }

    void fail(const char *kind, const Value &given) {
        if (hasFailed) return;
        const TextOfValue name(given);
        const Text parts[] = {toTextView("There is no "), toTextView(kind), toTextView(" "), name.text};
        hasFailed = !::fail(joinTexts(parts, 4, VALUE_ERROR));
    }
};

typedef void (*RunLvglAction)(LvglAction &action);
