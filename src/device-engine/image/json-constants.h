#pragma once
#include "../values/parse-json.h"

/**
 * Makes the JSON values of the image: who holds one sees the changes of all others. This is done before anything is read, so that reading
 * needs no memory. Answers an error when there is none, and nothing when there are no such values.
 */
Value makeJsonConstants() {
    const uint32_t count = engine.image.root.count(ROOT_JSON_TEXTS);
    Value all = count ? makeArray(count) : Value();
    for (uint32_t i = 0; i < count && !isError(all); i++) {
        Value value = parseJson(toTextView((const char *)engine.image.root.item(ROOT_JSON_TEXTS, i).start));
        // Whatever tells what the value is has a text of its own.
        (isError(value) && !value.isCounted ? all : elementsOf(all)[i]) = static_cast<Value &&>(value);
    }
    return all;
}
