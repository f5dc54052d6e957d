#pragma once
#include "conversions.h"

/* What places of a declared type hold. Missing values stay missing. */

const uint32_t TYPE_INTEGER = 7;
const uint32_t TYPE_FLOAT = 11;
const uint32_t TYPE_DOUBLE = 12;
const uint32_t TYPE_BOOLEAN = 2;
const uint32_t TYPE_TEXT = 13;
const uint32_t TYPE_DATE = 21;
/** Anything may stand there. */
const uint32_t TYPE_ANY = 0;

/** The type of the elements of an array: one of the ones on top less. */
inline uint32_t elementTypeOf(uint32_t arrayType) { return (arrayType >> 17 << 16) | (arrayType & 0xffff); }

const uint32_t LONGEST_QUOTED = 40;

inline Value failToConvert(const Value &value, const char *what) {
    if (isContainer(value)) return makeError(Elements(value).isArray() ? "An array" : "A structure", toTextView(what));
    const TextOfValue shown(value);
    if (value.type == VALUE_DATE) return makeError(shown.text.length ? "" : "An invalid date", shown.text, what);
    Text text = shown.text;
    const bool isLong = text.length > LONGEST_QUOTED;
    if (isLong) text.length = LONGEST_QUOTED;
    const Text parts[] = {{"\"", 1}, text, toTextView(isLong ? "…\"" : "\""), toTextView(what)};
    return joinTexts(parts, 4, VALUE_ERROR);
}

/** The date that a text or a number stands for. */
inline Value readDate(const Value &value) {
    if (value.type == VALUE_DATE) return value;
    const double milliseconds = isText(value) ? readDateText(textOf(value)) : toNumber(value);
    return makeValue(VALUE_DATE, milliseconds);
}

Value convertParts(const Value &value, uint32_t elementType, StructureType structure, int depth);

/** The value as a place of the type holds it; an error when it can't be of the type. */
Value convert(const Value &value, uint32_t typeNumber, int depth = 0) {
    if (isMissing(value) || isError(value)) return value;
    switch (typeNumber) {
        case TYPE_INTEGER:
            if (isInteger(value)) return value;
            break;
        case TYPE_FLOAT:
        case TYPE_DOUBLE:
            break;
        case TYPE_BOOLEAN:
            return makeBoolean(isTrue(value));
        case TYPE_TEXT:
            return toText(value);
        case TYPE_DATE: {
            const Value date = readDate(value);
            const double milliseconds = date.get<double>();
            return milliseconds != milliseconds && isText(value) ? failToConvert(value, " is not a date") : date;
        }
        default: {
            if (depth > GREATEST_DEPTH) return makeError("The value is too deep");
            const StructureType structure = findStructure(typeNumber);
            if (!structure.exists() && !(typeNumber >> 16)) return value;
            return convertParts(value, elementTypeOf(typeNumber), structure, depth + 1);
        }
    }
    if (typeNumber != TYPE_INTEGER && isNumber(value)) {
        const bool isExact = typeNumber == TYPE_DOUBLE || (isInteger(value) && value.getInt() < 16777216 && value.getInt() > -16777216);
        return isExact ? value : makeFloat(value.getFloat());
    }
    const double number = toNumber(value);
    if (number != number && !isNumber(value)) return failToConvert(value, " is not a number");
    if (typeNumber == TYPE_INTEGER) return makeInteger(toInt32(number));
    return typeNumber == TYPE_FLOAT ? makeFloat((float)number) : makeNumber(number);
}

/** What a field holds when a record leaves it out. */
inline Value getDefaultValue(uint32_t typeNumber, int32_t ofEnumeration) {
    switch (typeNumber) {
        case TYPE_INTEGER:
            return makeInteger(ofEnumeration);
        case TYPE_FLOAT:
        case TYPE_DOUBLE:
            return makeInteger(0);
        case TYPE_BOOLEAN:
            return makeBoolean(false);
        case TYPE_TEXT:
            return makeLastingText("");
        case TYPE_DATE:
            return makeValue(VALUE_DATE, 0.0);
        default:
            return makeNull();
    }
}

/** The place of a field's value among the elements; -1 when there is no such field. */
int32_t findField(const Elements &elements, Text name) {
    if (elements.typeNumber != RECORD_TYPE) {
        const StructureType type = findStructure(elements.typeNumber);
        return type.exists() ? type.findField(name) : -1;
    }
    for (uint32_t i = 0; i + 1 < elements.count; i += 2)
        if (areSameTexts(textOf(elements.at(i)), name)) return (int32_t)i + 1;
    return -1;
}

/** The element at a place; missing when there is none. */
Value elementAt(const Elements &elements, int32_t index) { return index >= 0 && (uint32_t)index < elements.count ? elements.at((uint32_t)index) : Value(); }

/** An array whose elements are all of the type, or a structure with exactly the fields of its own; the value itself when it is that already. */
Value convertParts(const Value &value, uint32_t elementType, StructureType structure, int depth) {
    const Elements parts(value);
    const bool isArray = !structure.exists();
    if (!isContainer(value) || parts.isArray() != isArray) {
        const Text texts[] = {toTextView(isArray ? " is not an array" : " is not a struct:"), toTextView(isArray ? "" : structure.name())};
        const Value what = joinTexts(texts, 2);
        return isError(what) ? what : failToConvert(value, what.getString());
    }
    const uint32_t typeNumber = isArray ? parts.typeNumber : structure.typeNumber();
    const uint32_t count = isArray ? parts.count : structure.fieldCount();
    const bool isRight = parts.typeNumber == typeNumber;
    Value converted;
    for (uint32_t i = 0; i < count; i++) {
        const Value old = isRight ? parts.at(i) : elementAt(parts, findField(parts, toTextView(structure.fieldName(i))));
        const uint32_t type = isArray ? elementType : structure.fieldType(i);
        Value part = isArray || old.type != VALUE_UNDEFINED ? convert(old, type, depth) : getDefaultValue(type, structure.fieldDefault(i));
        if (isError(part)) return part;
        if (converted.type == VALUE_UNDEFINED) {
            if (isRight && areSame(old, part)) continue;
            converted = makeArray(count, typeNumber);
            if (isError(converted)) return converted;
            for (uint32_t before = 0; before < i; before++) new (FlowMemory{elementsOf(converted) + before}) Value(parts.at(before));
        }
        elementsOf(converted)[i] = static_cast<Value &&>(part);
    }
    return converted.type == VALUE_UNDEFINED ? value : converted;
}
