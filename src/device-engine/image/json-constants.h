#pragma once
#include "../values/containers.h"

Value parseJson(Text text);

/** Each is made when it is first asked for: who holds one sees the changes of all others. */
Value getJsonConstant(uint32_t id) {
    const uint32_t count = engine.image.root.count(ROOT_JSON_TEXTS);
    if (id == 0 || id > count) return Value();
    Value &all = heldValues()[HELD_JSON];
    if (!all.isArray()) all = makeArray(count);
    if (isError(all)) return all;
    Value &value = elementsOf(all)[id - 1];
    // Without memory for it, it is tried again.
    if (value.type == VALUE_UNDEFINED || isError(value)) value = parseJson(toTextView((const char *)engine.image.root.item(ROOT_JSON_TEXTS, id - 1).start));
    return value;
}
