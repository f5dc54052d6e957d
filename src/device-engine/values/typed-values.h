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

Value convertElements(const Value &value, uint32_t elementType, int depth);
Value convertFields(const Value &value, StructureType type, int depth);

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
        default:
            if (depth > GREATEST_DEPTH) return makeError("The value is too deep");
            if (typeNumber >> 16) return convertElements(value, elementTypeOf(typeNumber), depth + 1);
            if (const StructureType type = findStructure(typeNumber); type.exists()) return convertFields(value, type, depth + 1);
            return value;
    }
    const double number = toNumber(value);
    if (number != number && !isNumber(value)) return failToConvert(value, " is not a number");
    if (typeNumber == TYPE_INTEGER) return makeInteger(toInt32(number));
    return typeNumber == TYPE_FLOAT && !(isInteger(value) && number < 16777216 && number > -16777216) ? makeNumber(widenFloat((float)number)) : makeNumber(number);
}

/** The array itself when all of its elements are already of the type. */
Value convertElements(const Value &value, uint32_t elementType, int depth) {
    if (!isContainer(value) || !Elements(value).isArray()) return failToConvert(value, " is not an array");
    const Elements elements(value);
    Value converted;
    for (uint32_t i = 0; i < elements.count; i++) {
        const Value old = elements.at(i);
        Value element = convert(old, elementType, depth);
        if (isError(element)) return element;
        if (converted.type == VALUE_UNDEFINED) {
            if (areSame(old, element)) continue;
            converted = copyArray(contentOf(value));
            if (isError(converted)) return converted;
        }
        elementsOf(converted)[i] = static_cast<Value &&>(element);
    }
    return converted.type == VALUE_UNDEFINED ? value : converted;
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

/** The value of a field by its name; missing when there is none. */
inline Value findFieldByName(const Elements &elements, Text name) {
    if (elements.typeNumber == RECORD_TYPE) {
        for (uint32_t i = 0; i + 1 < elements.count; i += 2)
            if (areSameTexts(textOf(elements.at(i)), name)) return elements.at(i + 1);
        return Value();
    }
    const StructureType type = findStructure(elements.typeNumber);
    const int field = type.exists() ? type.findField(name) : -1;
    return field >= 0 && (uint32_t)field < elements.count ? elements.at((uint32_t)field) : Value();
}

/** A structure that has exactly the fields of the type. */
Value convertFields(const Value &value, StructureType type, int depth) {
    const Elements fields(value);
    if (!isContainer(value) || fields.isArray()) {
        const Text parts[] = {toTextView(" is not a struct:"), toTextView(type.name())};
        const Value what = joinTexts(parts, 2);
        return isError(what) ? what : failToConvert(value, what.getString());
    }
    const bool isRight = fields.typeNumber == type.typeNumber();
    Value structure = makeArray(type.fieldCount(), type.typeNumber());
    if (isError(structure)) return structure;
    bool isSame = isRight;
    for (uint32_t i = 0; i < type.fieldCount(); i++) {
        const Value old = isRight ? fields.at(i) : findFieldByName(fields, toTextView(type.fieldName(i)));
        Value field = old.type == VALUE_UNDEFINED ? getDefaultValue(type.fieldType(i), type.fieldDefault(i)) : convert(old, type.fieldType(i), depth);
        if (isError(field)) return field;
        isSame = isSame && areSame(old, field);
        elementsOf(structure)[i] = static_cast<Value &&>(field);
    }
    return isSame ? value : structure;
}
