#pragma once
#include "math.h"
#include "../../values/characters.h"

/* Values written into texts as printf of C does it, without its 20 kB. */

/** So many digits behind the point, or in all, are written at most. */
const int MOST_PLACES = 100;
const int GREATEST_WIDTH = 10000;
/** Greater numbers in a format mean no more than this: no text is as long. */
const int GREATEST_COUNT = 100000000;
/** The greatest number has 309 digits. */
const int MOST_FORMATTED_DIGITS = 320;

/** The values that a format has yet to write. */
struct ValueList {
    const Value *next;
    const Value *end;

    const Value &take() { return next < end ? *next++ : nothing(); }
};

/** The flags of a conversion, in the order of their bits. */
const char FORMAT_FLAGS[] = "-0#+ ";
enum FormatFlag { FLAG_LEFT = 1, FLAG_ZEROS = 2, FLAG_ALTERNATE = 4, FLAG_PLUS = 8, FLAG_SPACE = 16, FLAG_COMMAS = 32 };

/** What stands between "%" and the letter behind it. */
struct Conversion {
    uint32_t flags = 0;
    int width = 0;
    /** -1 when there is none. */
    int precision = -1;
    char type = 0;

    /** Answers what stands behind it. With values a '*' takes one, without them there may be a comma. */
    const char *read(const char *position, ValueList *values) {
        for (const char *flag; *position && (flag = strchr(FORMAT_FLAGS, *position)); position++) flags |= 1u << (flag - FORMAT_FLAGS);
        position = readCount(position, values, width);
        if (width < 0) {
            flags |= FLAG_LEFT;
            width = -width;
        }
        if (width > GREATEST_WIDTH) width = GREATEST_WIDTH;
        if (!values && *position == ',') {
            flags |= FLAG_COMMAS;
            position++;
        }
        if (*position == '.') {
            position = readCount(position + 1, values, precision);
            if (precision < 0) precision = 0;
        }
        return position;
    }

private:
    static const char *readCount(const char *position, ValueList *values, int &number) {
        number = 0;
        if (values && *position == '*') {
            number = limit(toWholeNumber(values->take()), -GREATEST_COUNT, GREATEST_COUNT);
            return position + 1;
        }
        for (; isDigit(*position); position++) number = number < GREATEST_COUNT ? number * 10 + (*position - '0') : number;
        return position;
    }
};

/** Where a text is filled up to its width, and what with. */
struct Filling {
    uint32_t place;
    char character;
};

/** Writes a number up to its last digit. Zeros may fill it up behind its sign. */
void writeFormattedNumber(TextSink &sink, const Conversion &conversion, double number, Filling &filling) {
    const char kind = conversion.type | 0x20;
    const bool isWhole = kind < 'e' || kind > 'g';
    const bool isUnsigned = kind > 'i';
    if (!isUnsigned && number != number) return sink.add("nan");
    if (isWhole) number = truncate(number) + 0.0;
    if (isUnsigned && (signbit(number) || !isFinite(number))) number = (uint32_t)toInt32(number);
    if (signbit(number)) sink.add('-');
    else if (conversion.flags & (FLAG_PLUS | FLAG_SPACE) && !isUnsigned) sink.add(conversion.flags & FLAG_PLUS ? '+' : ' ');
    if (!isFinite(number)) return sink.add("inf");

    const bool hasPrecision = conversion.precision >= 0;
    int places = hasPrecision ? conversion.precision : isWhole ? 1 : 6;
    if (places > MOST_PLACES) places = MOST_PLACES;
    if (kind == 'g' && places > 0) places--;
    Decimal decimal;
    const int shift = findDecimal(number, isWhole ? 0 : kind == 'f' ? places : MOST_PLACES, false, decimal);
    uint8_t room[MOST_FORMATTED_DIGITS + 12];
    Digits digits(room, decimal.digits, decimal.exponent, shift < 0 ? places + 17 + GUARD_DIGITS : MOST_FORMATTED_DIGITS, kind == 'x' ? 16 : kind == 'o' ? 8 : 10);
    digits.shift(shift);
    if (conversion.flags & FLAG_ALTERNATE && digits.count) {
        if (kind == 'x') sink.add("0x");
        if (kind == 'o' && places < digits.top() + 2) places = digits.top() + 2;
    }
    if (conversion.flags & FLAG_ZEROS && !(isWhole && hasPrecision)) filling = {sink.length, '0'};
    if (isWhole) return digits.write(sink, places - 1, 0, 0);
    int digitsOfPower = kind == 'f' ? 0 : 2;
    digits.round((digitsOfPower ? digits.top() : 0) - places);
    const int top = digits.top();
    int last = (digitsOfPower ? top : 0) - places;
    if (kind == 'g') {
        if (top >= -4 && top <= places) digitsOfPower = 0;
        while (!(conversion.flags & FLAG_ALTERNATE) && digits.digitAt(last) == 0 && (digitsOfPower || last < 0)) last++;
    }
    digits.write(sink, 0, last, digitsOfPower);
}

/** Answers false for a letter that has no meaning. */
bool writeFormatted(TextSink &sink, const Conversion &conversion, const Value &value) {
    const uint32_t start = sink.length;
    Filling filling = {start, ' '};
    int missing = conversion.width;
    if (conversion.type == 's' || conversion.type == 'c') {
        const TextOfValue shown(value);
        Text text = shown.text;
        char character[4];
        if (conversion.type == 'c' && !isText(value)) text = {character, (uint32_t)writeCharacter((uint32_t)limit(toNumber(value), 0, 0x10ffff), character)};
        text.length = findByte(text, conversion.type == 'c' ? 1 : (uint32_t)conversion.precision);
        sink.add(text);
        missing -= (int)countPositions(text);
    } else if (strchr("diuoxXfFeEgG", conversion.type)) {
        writeFormattedNumber(sink, conversion, toNumber(value), filling);
        missing -= (int)(sink.length - start);
        const bool isUpper = conversion.type < 'a' && conversion.type != 'F';
        for (uint32_t i = start; isUpper && sink.target && i < sink.length; i++)
            if (sink.target[i] >= 'a') sink.target[i] = (char)(sink.target[i] - 'a' + 'A');
    } else return false;
    if (conversion.flags & FLAG_LEFT) filling = {sink.length, ' '};
    sink.insert(filling.place, filling.character, missing);
    return true;
}

void writeFormat(TextSink &sink, const char *format, const Value *values, unsigned count) {
    ValueList list = {values, values + count};
    while (*format) {
        Conversion conversion;
        const Value *const before = list.next;
        const char *position = format;
        if (*format == '%') {
            position = conversion.read(format + 1, &list);
            while (*position && strchr("hlLzjt", *position) && isLetter(position[1])) position++;
            conversion.type = *position++;
        }
        if (conversion.type == '%') sink.add('%');
        else if (!isLetter(conversion.type)) {
            // No conversion at all.
            list.next = before;
            position = format + 1;
            sink.add(*format);
        } else if (!writeFormatted(sink, conversion, list.take())) sink.add(format, (uint32_t)(position - format));
        format = position;
    }
}

Value op_String_format(Value *operands, unsigned count) {
    // Texts that need memory are made beforehand: writing can't fail.
    for (Value *each = operands + 1; each < operands + count; each++) {
        if (isContainer(*each)) *each = toText(*each);
        if (isError(*each)) return *each;
    }
    Value text;
    for (TextWriter writer(text); writer.next();) writeFormat(writer, operands[0].getString(), operands + 1, count - 1);
    return text;
}

/** Parts the thousands of the first digits. */
inline void insertCommas(TextSink &sink) {
    int digits = 0;
    uint32_t place = 0;
    // As long as nothing is written, there may be more than needed.
    if (!sink.target) sink.length += sink.length / 3;
    else
        for (; place < sink.length && (digits == 0 || isDigit(sink.target[place])); place++) digits += isDigit(sink.target[place]);
    for (; digits > 3; digits -= 3) sink.insert(place -= 3, ',', 1);
}

/** "12.35k" for 12345, with the prefix that suits the reference. */
Value op_String_formatPrefix(Value *operands, unsigned) {
    const char *const format = operands[0].getString();
    Conversion conversion;
    const char *const type = conversion.read(format + (*format == '%'), nullptr);
    conversion.type = *type ? *type : 'f';
    if ((*type && type[1]) || !strchr("diuoxXfFeEgGs", conversion.type)) return makeError("\"%\" is no format of a number", textOf(operands[0]));
    double reference = fabs(toNumber(operands[1]));
    if (!isTrue(operands[1]) || !isFinite(reference)) reference = 1;
    // From "y" on, which counts ten to the power of -24.
    int step = 16;
    double unit;
    while ((unit = readDecimal(1, 3 * step - 24)) > reference && step > 0) step--;
    const Value number = makeNumber(toNumber(operands[2]) / unit);
    Value text;
    for (TextWriter writer(text); writer.next();) {
        writeFormatted(writer, conversion, number);
        if (conversion.flags & FLAG_COMMAS) insertCommas(writer);
        // That for a millionth takes two bytes.
        writer.add(&"y\0z\0a\0f\0p\0n\0µ\0m\0\0\0k\0M\0G\0T\0P\0E\0Z\0Y"[2 * step + (step > 6)]);
    }
    return text;
}
