#pragma once
#include "characters.h"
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

inline bool isNumericType(uint32_t typeNumber) { return typeNumber == TYPE_INTEGER || typeNumber == TYPE_FLOAT || typeNumber == TYPE_DOUBLE; }

/** The type of the elements of an array: one of the ones on top less. */
inline uint32_t elementTypeOf(uint32_t arrayType) { return (arrayType >> 17 << 16) | (arrayType & 0xffff); }

const uint32_t LONGEST_QUOTED = 40;

/** The value that can't be of a type, then what it isn't. */
inline Value failToConvert(const Value &value, const char *what, const char *typeName = "") {
    const TextOfValue shown(isContainer(value) ? Value() : value);
    Text name = shown.text;
    const char *pattern = "% is not %%";
    if (isContainer(value)) name = toTextView(Elements(value).isArray() ? "An array" : "A structure");
    else if (value.type == VALUE_DATE) {
        if (name.length == 0) name = toTextView("An invalid date");
    } else {
        const uint32_t end = findByte(name, LONGEST_QUOTED);
        pattern = end < name.length ? "\"%…\" is not %%" : "\"%\" is not %%";
        name.length = end;
    }
    const Text parts[] = {name, toTextView(what), toTextView(typeName)};
    return joinTexts(pattern, parts, VALUE_ERROR);
}

/** The date that a text or a number stands for. */
inline Value readDate(const Value &value) {
    if (value.type == VALUE_DATE) return value;
    return makeValue(VALUE_DATE, isText(value) ? readDateText(textOf(value)) : toDate(toNumber(value)));
}

void convertParts(Value &value, uint32_t typeNumber, StructureType structure, int depth);

/** Brings the value into the form in which a place of the type holds it; an error when it can't be of the type. */
void convert(Value &value, uint32_t typeNumber, int depth = 0) {
    if (isMissing(value) || isError(value)) return;
    if (typeNumber == TYPE_BOOLEAN) value = makeBoolean(isTrue(value));
    else if (typeNumber == TYPE_TEXT) value = toText(value);
    else if (typeNumber == TYPE_DATE) {
        Value date = readDate(value);
        if (isNaN(date) && isText(value)) date = failToConvert(value, "a date");
        value = static_cast<Value &&>(date);
    } else if (isNumericType(typeNumber)) {
        // Up to this size a float holds every whole number.
        if (isInteger(value) && (typeNumber != TYPE_FLOAT || value.words[0] + 0xffffff < 0x1ffffff)) return;
        if (typeNumber == TYPE_DOUBLE && isNumber(value)) return;
        const double number = toNumber(value);
        if (!isNumber(value) && isNaN(value)) value = failToConvert(value, "a number");
        else value = typeNumber == TYPE_INTEGER ? makeInteger(toInt32(number)) : typeNumber == TYPE_FLOAT ? makeFloat((float)number) : makeNumber(number);
    } else if (depth > GREATEST_DEPTH) value = makeError("The value is too deep");
    else {
        const StructureType structure = findStructure(typeNumber);
        if (structure.exists() || typeNumber >> 16) convertParts(value, typeNumber, structure, depth + 1);
    }
}

/**
 * The same for what an input or a parameter of a flow receives. What can't be of the type passes unchanged, and so do arrays and structures
 * where a simple type is declared; only structures must be right.
 */
void convertParameter(Value &value, uint32_t typeNumber) {
    const bool isSimple = typeNumber < FIRST_STRUCTURE_TYPE;
    if (isSimple && isContainer(value)) return;
    Value converted(value);
    convert(converted, typeNumber);
    // Whatever tells what the value is has a text of its own. The rest is a lack of memory.
    if (!isError(converted) || !converted.isCounted || (typeNumber & 0xffff) >= FIRST_STRUCTURE_TYPE) value = static_cast<Value &&>(converted);
}

/** What a field holds when a record leaves it out, before it is converted. */
inline Value getDefaultValue(uint32_t typeNumber, int32_t ofEnumeration) {
    if (typeNumber == TYPE_TEXT) return makeEmptyText();
    return isNumericType(typeNumber) || typeNumber == TYPE_BOOLEAN || typeNumber == TYPE_DATE ? makeInteger(ofEnumeration) : makeNull();
}

/** The place of a field's value among the elements; -1 when there is no such field. */
int32_t findField(const Elements &elements, Text name) {
    const StructureType type = findStructure(elements.typeNumber);
    for (uint32_t i = 0; type.exists() && i < type.fieldCount(); i++)
        if (areSameTexts(toTextView(type.field(i).name()), name)) return (int32_t)i;
    for (uint32_t i = 0; elements.typeNumber == RECORD_TYPE && i < elements.count; i += 2)
        if (areSameTexts(textOf(elements.at(i)), name)) return (int32_t)i + 1;
    return -1;
}

/** A record of names, which are texts, and values by turns. The last value of a name counts, at the place of the first. */
Value joinFields(const Value *parts, uint32_t count) {
    Value record = makeArray(count, RECORD_TYPE);
    if (isError(record)) return record;
    uint32_t length = 0;
    setLength(record, 0);
    for (const Value *part = parts; part + 1 < parts + count; part += 2) {
        int32_t place = findField(Elements(record), textOf(part[0]));
        if (place < 0) {
            elementsOf(record)[length] = part[0];
            place = (int32_t)length + 1;
            setLength(record, length += 2);
        }
        elementsOf(record)[place] = part[1];
    }
    return record;
}

/** The element at a place; missing when there is none. */
Value elementAt(const Elements &elements, int32_t index) { return index >= 0 && (uint32_t)index < elements.count ? elements.at((uint32_t)index) : Value(); }

/** Makes an array whose elements are all of the type, or a structure with exactly the fields of its own. */
void convertParts(Value &value, uint32_t typeNumber, StructureType structure, int depth) {
    const Elements parts(value);
    const bool isArray = !structure.exists();
    if (isArray && parts.typeNumber == (typeNumber | IS_RIGHT)) return;
    if (!isContainer(value) || parts.isArray() != isArray) {
        value = isArray ? failToConvert(value, "an array") : failToConvert(value, "a struct:", structure.name());
        return;
    }
    const uint32_t count = isArray ? parts.count : structure.fieldCount();
    // What is right already stays the same container.
    const bool isRight = isArray || parts.typeNumber == structure.typeNumber();
    bool isChanged = !isRight;
    Value converted = isRight ? contentOf(value) : makeArray(count, structure.typeNumber());
    for (uint32_t i = 0; i < count && !isError(converted); i++) {
        const StructureField field = isArray ? StructureField{} : structure.field(i);
        const uint32_t type = isArray ? elementTypeOf(typeNumber) : field.type();
        const Value old = isRight ? parts.at(i) : elementAt(parts, findField(parts, toTextView(field.name())));
        Value part = isArray || old.type != VALUE_UNDEFINED ? old : getDefaultValue(type, field.ofEnumeration());
        convert(part, type, depth);
        if (isRight && areSame(old, part)) continue;
        isChanged = true;
        if (!isError(part) && !makeOwn(converted)) part = outOfMemory();
        (isError(part) ? converted : elementsOf(converted)[i]) = static_cast<Value &&>(part);
    }
    if (isChanged) value = static_cast<Value &&>(converted);
    // The next place of this type needn't look at them again.
    if (!isArray || value.type != VALUE_ARRAY) return;
    ArrayBlock *const block = blockOf<ArrayBlock>(value);
    if (block->count == value.arrayLength()) block->typeNumber = typeNumber | IS_RIGHT;
}
