#pragma once
#include "flow-state.h"

/* Variables that the program holds. Their numbers follow those of the others. */

inline const native_var_t *findNative(unsigned index) {
    const unsigned position = index - engine.image.globalCount + 1;
    return engine.project && position < engine.project->native_var_count ? engine.project->native_vars + position : nullptr;
}

Value readNative(unsigned index) {
    engine.dependsOnMore = true;
    const native_var_t *variable = findNative(index);
    if (!variable || !variable->get) return Value();
    switch (variable->type) {
        case NATIVE_VAR_TYPE_INTEGER:
            return makeInteger(((int32_t(*)())variable->get)());
        case NATIVE_VAR_TYPE_FLOAT:
            return makeFloat(((float (*)())variable->get)());
        case NATIVE_VAR_TYPE_DOUBLE:
            return makeNumber(((double (*)())variable->get)());
        case NATIVE_VAR_TYPE_BOOLEAN:
            return makeBoolean(((bool (*)())variable->get)());
        case NATIVE_VAR_TYPE_STRING:
            // The program may change the text while a flow still has it.
            return StringValue(((const char *(*)())variable->get)());
        default:
            return Value();
    }
}

void writeNative(unsigned index, const Value &value) {
    const native_var_t *variable = findNative(index);
    if (!variable || !variable->set) return;
    switch (variable->type) {
        case NATIVE_VAR_TYPE_INTEGER:
            return ((void (*)(int32_t))variable->set)(value.getInt());
        case NATIVE_VAR_TYPE_FLOAT:
            return ((void (*)(float))variable->set)(value.getFloat());
        case NATIVE_VAR_TYPE_DOUBLE:
            return ((void (*)(double))variable->set)(value.getDouble());
        case NATIVE_VAR_TYPE_BOOLEAN:
            return ((void (*)(bool))variable->set)(value.getBoolean());
        case NATIVE_VAR_TYPE_STRING:
            return ((void (*)(const char *))variable->set)(value.getString());
        default:
            return;
    }
}
