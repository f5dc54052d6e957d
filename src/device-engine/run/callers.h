#pragma once
#include "../expressions/evaluate.h"

/* What the first variables of an action or a user widget are to whoever has started it. */

/** What the component around a flow gives to one of its properties. They come last among those of the component. */
const uint16_t *findPropertyWords(const FlowState &inner, uint32_t property) {
    const uint32_t first = inner.caller.count(COMPONENT_PROPERTIES) - inner.record.count(FLOW_ASSIGNABLE_PROPERTIES);
    return inner.caller.item(COMPONENT_PROPERTIES, first + property).words();
}

/** A variable that is another name for a place of the caller takes what suits that one. */
void convertForCallers(FlowState *state, const Value *place, Value &value) {
    while (place->words[1] == PLACE_LOCAL) {
        const uint32_t index = place->words[0];
        const Value &slot = state->locals()[index];
        if (slot.type == VALUE_OUTER_PLACE) return convertParameter(value, Target(*state->parent, slot.get<const uint16_t *>()).typeNumber);
        if (slot.type != VALUE_PLACE && slot.type != VALUE_KEPT_PLACE) return;
        const uint16_t *const words = findPropertyWords(*state, index);
        const Value *const last = slot.type == VALUE_KEPT_PLACE ? &elementsOf(slot)[blockOf<ArrayBlock>(slot)->count - 1] : &slot;
        convertParameter(value, last->type == VALUE_PLACE_TYPE ? last->words[0] : findEndType(words));
        if (slot.type == VALUE_KEPT_PLACE) return;
        place = &slot;
        state = state->parent;
    }
}
