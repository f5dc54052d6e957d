#pragma once
#include "../values/containers.h"

Value parseJson(Text text);

Value getJsonConstant(uint32_t id) {
    const uint32_t count = image.root.count(ROOT_JSON_TEXTS);
    if (id == 0 || id > count) return Value();
    if (!jsonConstants) {
        jsonConstants = (Value *)allocateEmpty(count * sizeof(Value));
        if (!jsonConstants) return outOfMemory();
    }
    Value &value = jsonConstants[id - 1];
    if (value.type == VALUE_UNDEFINED) value = parseJson(toTextView((const char *)image.root.item(ROOT_JSON_TEXTS, id - 1).start));
    return value;
}
