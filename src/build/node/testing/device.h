// What generated code expects of the firmware around it, as small as compilers accept it.
#pragma once

#include <stdint.h>

enum DataOperationEnum { DATA_OPERATION_GET };
struct WidgetCursor {};
struct Cursor {};
typedef void (*ActionExecFunc)();

struct ArrayValue;

struct Value {
    int number;
    ArrayValue *array;

    static Value makeArrayRef(int, int, int) { return Value(); }
    ArrayValue *getArray() const { return array; }
    bool isArray() const { return array != nullptr; }
    int getInt() const { return number; }
    float getFloat() const { return number; }
    double getDouble() const { return number; }
    bool getBoolean() const { return number != 0; }
    const char *getString() const { return ""; }
};

struct ArrayValue {
    Value values[1];
};

inline Value IntegerValue(int value) { return Value{value, nullptr}; }
inline Value FloatValue(float) { return Value(); }
inline Value DoubleValue(double) { return Value(); }
inline Value BooleanValue(bool) { return Value(); }
inline Value StringValue(const char *) { return Value(); }

template <typename T, int type> struct ArrayOf {
    Value value;
    ArrayOf(Value value) : value(value) {}
};
typedef ArrayOf<int, 1> ArrayOfInteger;
typedef ArrayOf<const char *, 2> ArrayOfString;
