#pragma once
#include "../../lvgl/themes.h"
#include "../operation.h"
#include "arrays.h"

Value op_Flow_record(Value *operands, unsigned count) { return joinFields(operands, count); }

/** The number of a type by its name, such as "array:double" or "struct:Point"; anything goes with one that isn't known. */
uint32_t findTypeNumber(const char *name) {
    // Each behind its number.
    static const char BASIC_TYPES[] = "\7integer\0\13float\0\14double\0\2boolean\0\15string\0\25date\0";
    if (strncmp(name, "array:", 6) == 0) {
        const uint32_t element = findTypeNumber(name + 6);
        return (element >> 16 << 17) | 0x10000 | (element & 0xffff);
    }
    if (strncmp(name, "enum:", 5) == 0) return TYPE_INTEGER;
    for (const char *type = BASIC_TYPES; *type; type += strlen(type) + 1)
        if (strcmp(type + 1, name) == 0) return (uint8_t)*type;
    if (strncmp(name, "struct:", 7) == 0) name += 7;
    for (uint32_t i = 0; i < engine.image.root.count(ROOT_STRUCTURES); i++) {
        const StructureType type = {engine.image.root.item(ROOT_STRUCTURES, i)};
        if (strcmp(type.name(), name) == 0) return type.typeNumber();
    }
    return TYPE_ANY;
}

Value op_Flow_makeValue(Value *operands, unsigned) {
    convert(operands[1], findTypeNumber(operands[0].getString()));
    return operands[1];
}

/** The build names a text by its place. */
Value op_Flow_translate(Value *operands, unsigned) {
    const uint32_t index = (uint32_t)operands[0].getInt();
    if (engine.image.root.count(ROOT_LANGUAGES) == 0) return makeEmptyText();
    const Record language = engine.image.root.item(ROOT_LANGUAGES, 0);
    return index < language.count(4) ? makeLastingText((const char *)language.item(4, index).start) : makeEmptyText();
}

/** Here only the ticks of a meter are counted. */
Value op_Flow_index(Value *operands, unsigned) {
    engine.dependsOnMore = true;
    return toNumber(operands[0]) > 0 ? Value() : makeInteger(g_qelFlowLvlgMeterTickIndex);
}
Value op_Flow_indexes(Value *, unsigned) {
    Value index;
    index = op_Flow_index(&index, 0);
    return op_Flow_array(&index, 1);
}

Value op_Flow_pageTimelinePosition(Value *, unsigned) {
    engine.dependsOnMore = true;
    return makeFloat(engine.currentState->page().timelinePosition);
}
int32_t op_Flow_getThemeColor(Value *operands, unsigned) { return (int32_t)getThemeColor((uint32_t)operands[0].getInt()); }

/** Constants of a computer, which a device doesn't have. */
Value op_Flow_systemConstant(Value *, unsigned) { return makeEmptyText(); }

/** Each part of 0xRRGGBB on its way to black or white. */
inline int32_t mixColor(const Value *operands, uint32_t target) {
    const uint32_t color = (uint32_t)operands[0].getInt();
    const uint32_t level = (uint32_t)limit(toNumber(operands[1]), 0, 255);
    uint32_t mixed = 0;
    for (int shift = 0; shift <= 16; shift += 8) {
        const uint32_t part = color >> shift & 255;
        mixed |= (part * (255 - level) + target * level + 127) / 255 << shift;
    }
    return (int32_t)mixed;
}
int32_t op_LVGL_colorDarken(Value *operands, unsigned) { return mixColor(operands, 0); }
int32_t op_LVGL_colorLighten(Value *operands, unsigned) { return mixColor(operands, 255); }
