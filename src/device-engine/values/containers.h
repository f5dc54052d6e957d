#pragma once
#include "../image/read-value.h"

/*
 * Arrays and structures are lists of values that know the number of their type. They are shared until somebody changes one: then that
 * place gets a copy of its own. An array that gets more elements at its end is still shared: each value knows how many of them it has.
 * Otherwise a list that a flow collects and passes on would take time with the square of its length. Records such as {x: 1} have names and
 * values by turns. JSON values are the exception: a change is seen by everybody who holds them, so they are a counted cell with the container
 * inside.
 */

/** The type number of a record: names and values by turns. */
const uint32_t RECORD_TYPE = 1;
const uint32_t ARRAY_OF_ANYTHING = 15;
/** Stands in the type number of an array's block while all of its elements are known to be of that type. */
const uint32_t IS_RIGHT = 0x80000000;

/** Deeper values are taken for endless ones. */
const int GREATEST_DEPTH = 30;

/** Structures have numbers in the groups from 1 on; what stands above 16 bits tells of arrays. */
const uint32_t FIRST_STRUCTURE_TYPE = 0x2000;
inline bool isStructureType(uint32_t typeNumber) { return typeNumber < 0x10000 && typeNumber >= FIRST_STRUCTURE_TYPE; }

inline bool isContainer(const Value &value) { return value.isArray() || value.type == VALUE_JSON; }

/** What is inside a JSON value, or else the value itself. */
inline const Value &contentOf(const Value &value) { return value.type == VALUE_JSON ? blockOf<ArrayBlock>(value)->values[0] : value; }

/** Reads a container wherever it stands. */
struct Elements {
    uint32_t typeNumber;
    uint32_t count;

    explicit Elements(const Value &container) : typeNumber(0), count(0), block(nullptr), stored{nullptr} {
        const Value &content = contentOf(container);
        if (content.type == VALUE_ARRAY) {
            block = blockOf<ArrayBlock>(content);
            typeNumber = block->typeNumber;
            count = content.arrayLength();
        } else if (content.type == VALUE_IMAGE_ARRAY) {
            stored = {content.get<const uint8_t *>()};
            count = stored.uint32(0);
            typeNumber = stored.uint32(4);
        }
    }

    Value at(uint32_t index) const { return block ? block->values[index] : readValue(stored.at(8 + index * VALUE_SIZE)); }

    bool isArray() const { return typeNumber != RECORD_TYPE && !isStructureType(typeNumber); }

private:
    const ArrayBlock *block;
    Record stored;
};

inline uint32_t countElements(const Value &container) { return Elements(container).count; }

/** An array, and no structure or record. */
inline bool isList(const Value &value) { return isContainer(value) && Elements(value).isArray(); }

/**
 * For how many elements there is room in an array of so many: a quarter more at most. As long as that stays the same, the array can grow where
 * it is.
 */
inline uint32_t roomFor(uint32_t count) {
    uint32_t step = 1;
    while (step < count / 8 + (count % 8 != 0)) step *= 2;
    return count ? (count + step - 1) & ~(step - 1) : 1;
}

/** Says how many elements an array has, and that nobody has more of them. */
inline void setLength(Value &array, uint32_t count) { array.arrayLength() = blockOf<ArrayBlock>(array)->count = count; }

/** An array of so many missing values; an error when there is no memory for it. */
inline Value makeArray(uint32_t count, uint32_t typeNumber = ARRAY_OF_ANYTHING) {
    const size_t head = offsetof(ArrayBlock, values);
    ArrayBlock *block = count < UINT32_MAX / sizeof(Value) / 2 ? (ArrayBlock *)allocateEmpty(head + roomFor(count) * sizeof(Value)) : nullptr;
    if (!block) return outOfMemory();
    block->references = 1;
    block->typeNumber = typeNumber;
    Value array = holdBlock(VALUE_ARRAY, block);
    setLength(array, count);
    return array;
}

/** A record whose values are still missing; an error when there is no memory for it. */
inline Value makeRecord(const char *const *names, uint32_t count) {
    Value record = makeArray(count * 2, RECORD_TYPE);
    if (isError(record)) return record;
    for (Value *name = blockOf<ArrayBlock>(record)->values; count--; name += 2) new (FlowMemory{name}) Value(makeLastingText(*names++));
    return record;
}

inline Value *elementsOf(const Value &array) { return blockOf<ArrayBlock>(array)->values; }

/** The value of a record's field, by its place. */
inline Value &fieldOf(const Value &record, uint32_t field) { return elementsOf(record)[field * 2 + 1]; }

/** An array that only the given place holds, with room for more elements. */
inline Value copyArray(const Value &array, uint32_t more = 0) {
    const Elements elements(array);
    Value copy = makeArray(elements.count + more, elements.typeNumber);
    if (isError(copy)) return copy;
    Value *target = elementsOf(copy);
    for (uint32_t i = 0; i < elements.count; i++) new (FlowMemory{target++}) Value(elements.at(i));
    return copy;
}

/** Makes sure that nobody else holds the array, with room for more elements if they are wanted. Answers false without memory for that. */
inline bool makeOwn(Value &array, uint32_t more = 0) {
    const ArrayBlock *const block = array.type == VALUE_ARRAY ? blockOf<ArrayBlock>(array) : nullptr;
    if (!block || block->references > 1 || block->count != array.arrayLength() || more) {
        Value copy = copyArray(array, more);
        if (isError(copy)) return false;
        array = static_cast<Value &&>(copy);
    }
    blockOf<ArrayBlock>(array)->typeNumber &= ~IS_RIGHT;
    return true;
}

inline Value makeJson(const Value &content) {
    Value cell = makeArray(1);
    if (isError(cell)) return cell;
    elementsOf(cell)[0] = content;
    cell.type = VALUE_JSON;
    return cell;
}

struct StructureField {
    Record record;

    const char *name() const { return record.text(0); }
    uint32_t type() const { return record.uint32(4); }
    /** What the field of an enumeration holds when it is left out. */
    int32_t ofEnumeration() const { return record.int32(8); }
};

/** Structures are described in the image: their names, and the names and types of their fields. */
struct StructureType {
    Record record;

    bool exists() const { return record.start != nullptr; }
    uint32_t typeNumber() const { return record.uint32(0); }
    const char *name() const { return record.text(4); }
    uint32_t fieldCount() const { return record.uint32(8); }
    StructureField field(uint32_t index) const { return {record.reference(12).at(index * 12)}; }
};

inline StructureType findStructure(uint32_t typeNumber) {
    if (isStructureType(typeNumber))
        for (uint32_t i = 0; i < engine.image.root.count(ROOT_STRUCTURES); i++) {
            const StructureType type = {engine.image.root.item(ROOT_STRUCTURES, i)};
            if (type.typeNumber() == typeNumber) return type;
        }
    return {{nullptr}};
}
