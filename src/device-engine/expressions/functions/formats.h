#pragma once
#include "math.h"
#include "../../values/characters.h"

/* Values written into texts as printf of C does it, without its 20 kB. */

const int MOST_DIGITS = 100;

/** The digits of a positive number, the last one rounded: what is exactly half goes to the even digit. */
struct RoundedDigits {
    /** The greatest number has 309 before its point. */
    char digits[309 + MOST_DIGITS + 1];
    int count;
    /** The first digit counts ten to the power of this. */
    int exponent;

    /** So many digits, or so many behind the point. */
    RoundedDigits(double magnitude, int wanted, bool isBehindPoint) : count(0), exponent(0) {
        if (magnitude == 0) return;
        DigitSource source(magnitude);
        exponent = source.exponent;
        const int end = isBehindPoint ? exponent + 1 + wanted : wanted;
        while (count < end) digits[count++] = (char)('0' + source.next());
        const int order = end < 0 ? -1 : source.compareRestWithHalf();
        if (order < 0 || (order == 0 && !(count > 0 && (digits[count - 1] & 1)))) return;
        // What is rounded up ends with a digit that isn't 9.
        while (count > 0 && digits[count - 1] == '9') count--;
        if (count > 0) digits[count - 1]++;
        else {
            digits[count++] = '1';
            exponent++;
        }
    }

    /** The bits of a whole number in groups, as hexadecimal or octal digits. */
    void setGroups(uint64_t number, unsigned bits, char letter) {
        exponent = number ? (63 - __builtin_clzll(number)) / (int)bits : 0;
        for (count = 0; count <= exponent; count++) {
            const char digit = (char)(number >> (exponent - count) * (int)bits & ((1u << bits) - 1));
            digits[count] = (char)(digit < 10 ? digit + '0' : digit - 10 + letter);
        }
    }

    char digitAt(int power) const {
        const int place = exponent - power;
        return place >= 0 && place < count ? digits[place] : '0';
    }

    /** The digits down to a power, with a point behind the one that counts `whole`. */
    void write(TextSink &sink, int power, int last, int whole) const {
        for (; power >= last; power--) {
            sink.add(digitAt(power));
            if (power == whole && power > last) sink.add('.');
        }
    }
};

/** What stands between "%" and the letter behind it. */
struct Conversion {
    bool isLeft;
    bool hasZeros;
    bool isAlternate;
    /** '+' or ' ' before positive numbers, or 0. */
    char sign;
    int width;
    /** -1 when there is none. */
    int precision;
    char type;

    bool isOneOf(const char *letters) const { return strchr(letters, type) != nullptr; }
};

/** The digits of a number without its sign. */
void writeMagnitude(TextSink &sink, const Conversion &conversion, double magnitude) {
    const char kind = conversion.type | 0x20;
    const bool isWhole = conversion.isOneOf("diuoxX");
    int places = conversion.precision < 0 ? isWhole ? 1 : 6 : conversion.precision > MOST_DIGITS ? MOST_DIGITS : conversion.precision;
    if (kind == 'g' && places > 0) places--;
    RoundedDigits number(magnitude, isWhole ? 0 : kind == 'f' ? places : places + 1, isWhole || kind == 'f');
    if (kind == 'x' || kind == 'o') number.setGroups(magnitude < 18446744073709551616.0 ? (uint64_t)magnitude : UINT64_MAX, kind == 'x' ? 4 : 3, conversion.type == 'X' ? 'A' : 'a');
    const int exponent = number.exponent;
    const int first = exponent > 0 ? exponent : 0;
    if (isWhole) return number.write(sink, places > first ? places - 1 : first, 0, 0);
    bool hasPower = kind == 'e';
    if (kind == 'g') {
        hasPower = exponent < -4 || exponent > places;
        while (places > 0 && !conversion.isAlternate && number.digitAt(exponent - places) == '0') places--;
        if (!hasPower) places = places > exponent ? places - exponent : 0;
    }
    if (!hasPower) return number.write(sink, first, -places, 0);
    number.write(sink, exponent, exponent - places, exponent);
    sink.add((char)(kind == 'g' ? conversion.type - 2 : conversion.type));
    sink.add(exponent < 0 ? '-' : '+');
    char power[NUMBER_LENGTH];
    const int magnitudeOfPower = exponent < 0 ? -exponent : exponent;
    if (magnitudeOfPower < 10) sink.add('0');
    sink.add(power, (uint32_t)writeInteger(magnitudeOfPower, power));
}

inline void fill(TextSink &sink, char character, int count) {
    while (count-- > 0) sink.add(character);
}

void writeFormattedNumber(TextSink &sink, const Conversion &conversion, double number) {
    const bool isUnsigned = conversion.isOneOf("uoxX");
    const bool isWhole = isUnsigned || conversion.isOneOf("di");
    if (isWhole) number = truncate(number) + 0.0;
    if (isUnsigned) number = !isFinite(number) ? 0 : number < 0 ? (double)(uint32_t)toInt32(number) : number;
    const bool isNaN = number != number;
    char prefix[4];
    uint32_t prefixLength = 0;
    if (signbit(number) && !isNaN) {
        prefix[prefixLength++] = '-';
        number = -number;
    } else if (conversion.sign && !isUnsigned && !isNaN) prefix[prefixLength++] = conversion.sign;
    TextSink body = {nullptr, 0};
    const bool hasDigits = isFinite(number);
    if (hasDigits) writeMagnitude(body, conversion, number);
    else body.length = 3;
    if (conversion.isAlternate && number > 0 && conversion.isOneOf("oxX") && (conversion.type != 'o' || conversion.precision <= (int)body.length)) {
        prefix[prefixLength++] = '0';
        if (conversion.type != 'o') prefix[prefixLength++] = conversion.type;
    }
    const int filling = conversion.width - (int)(prefixLength + body.length);
    const bool takesZeros = conversion.hasZeros && hasDigits && !(isWhole && conversion.precision >= 0);
    if (!conversion.isLeft && !takesZeros) fill(sink, ' ', filling);
    sink.add(prefix, prefixLength);
    if (!conversion.isLeft && takesZeros) fill(sink, '0', filling);
    if (hasDigits) writeMagnitude(sink, conversion, number);
    else sink.add(&"nanNANinfINF"[(isNaN ? 0 : 6) + (conversion.isOneOf("EG") ? 3 : 0)], 3);
    if (conversion.isLeft) fill(sink, ' ', filling);
}

void writeFormattedText(TextSink &sink, const Conversion &conversion, Text text) {
    if (conversion.precision >= 0) text.length = findByte(text, (uint32_t)conversion.precision);
    const int filling = conversion.width - (int)countPositions(text);
    if (!conversion.isLeft) fill(sink, ' ', filling);
    sink.add(text);
    if (conversion.isLeft) fill(sink, ' ', filling);
}

/** Answers false for a letter that has no meaning. */
bool writeFormatted(TextSink &sink, Conversion &conversion, const Value &value) {
    if (conversion.type == 's') writeFormattedText(sink, conversion, TextOfValue(value).text);
    else if (conversion.type == 'c') {
        char character[4];
        Text text = {character, 0};
        if (isText(value)) text = textOf(value);
        else {
            text.length = (uint32_t)writeCharacter((uint32_t)limit(toNumber(value), 0, 0x10ffff), character);
        }
        conversion.precision = 1;
        writeFormattedText(sink, conversion, text);
    } else if (conversion.isOneOf("diuoxXfFeEgG")) writeFormattedNumber(sink, conversion, toNumber(value));
    else return false;
    return true;
}

inline bool isLetter(char character) { return (character | 0x20) >= 'a' && (character | 0x20) <= 'z'; }

void writeFormat(TextSink &sink, const char *format, const Value *values, unsigned count) {
    const Value none;
    const Value *const end = values + count;
    const auto take = [&]() -> const Value & { return values < end ? *values++ : none; };
    while (*format) {
        const char *position = format;
        const Value *const before = values;
        Conversion conversion = {};
        const auto readCount = [&] {
            int number = 0;
            if (*position == '*') {
                position++;
                return (int)limit(toWholeNumber(take()), -10000, 10000);
            }
            for (; isDigit(*position); position++) number = number < 10000 ? number * 10 + (*position - '0') : number;
            return number;
        };
        if (*position == '%') {
            while (*++position && strchr("-0#+ ", *position)) {
                conversion.isLeft |= *position == '-';
                conversion.hasZeros |= *position == '0';
                conversion.isAlternate |= *position == '#';
                if (*position == '+' || (*position == ' ' && !conversion.sign)) conversion.sign = *position;
            }
            conversion.width = readCount();
            if (conversion.width < 0) {
                conversion.isLeft = true;
                conversion.width = -conversion.width;
            }
            conversion.precision = -1;
            if (*position == '.') {
                position++;
                conversion.precision = readCount();
                if (conversion.precision < 0) conversion.precision = 0;
            }
            while (*position && strchr("hlLzjt", *position) && isLetter(position[1])) position++;
            conversion.type = *position;
        }
        if (conversion.type != '%' && !isLetter(conversion.type)) {
            // No conversion at all.
            values = before;
            sink.add(*format++);
            continue;
        }
        if (conversion.type == '%') sink.add('%');
        else if (!writeFormatted(sink, conversion, take())) sink.add(format, (uint32_t)(position + 1 - format));
        format = position + 1;
    }
}

Value op_String_format(Value *operands, unsigned count) {
    // Texts that need memory are made beforehand: writing can't fail.
    for (unsigned i = 1; i < count; i++) {
        if (isContainer(operands[i])) operands[i] = toText(operands[i]);
        if (isError(operands[i])) return operands[i];
    }
    Value text;
    for (TextWriter writer(text); writer.next();) writeFormat(writer, operands[0].getString(), operands + 1, count - 1);
    return text;
}

/** "12.35k" for 12345, with the prefix that suits the reference. */
Value op_String_formatPrefix(Value *operands, unsigned) {
    const Text given = textOf(operands[0]);
    char format[24] = "%";
    unsigned length = 1;
    bool hasCommas = false;
    for (const char *each = given.start + (*given.start == '%'); *each; each++) {
        const bool isLast = !each[1] && strchr("diuoxXfFeEgGs", *each);
        if (length > sizeof(format) - 3 || !(isLast || strchr("0123456789-+ #.,", *each))) return makeError("\"", given, "\" is no format of a number");
        if (*each == ',') hasCommas = true;
        else format[length++] = *each;
    }
    if (!isLetter(format[length - 1])) format[length] = 'f';
    const double reference = toNumber(operands[1]);
    // From "y" on, which counts ten to the power of -24.
    int step = 8;
    if (reference != 0 && isFinite(reference)) {
        step = (DigitSource(reference < 0 ? -reference : reference).exponent + 324) / 3 - 100;
        step = step < 0 ? 0 : step > 16 ? 16 : step;
    }
    const Value number = makeNumber(toNumber(operands[2]) / readDecimal(1, 3 * step - 24));
    Value text;
    for (TextWriter writer(text); writer.next();) writeFormat(writer, format, &number, 1);
    if (isError(text)) return text;
    Value grouped;
    for (TextWriter writer(grouped); writer.next();) {
        int digits = 0;
        bool isFraction = !hasCommas;
        for (const char *each = text.getString(); *each; each++) {
            if (digits == 0 && !isFraction)
                while (isDigit(each[digits])) digits++;
            writer.add(*each);
            if (digits == 0) continue;
            isFraction = --digits == 0;
            if (digits > 0 && digits % 3 == 0) writer.add(',');
        }
        if (step == 6) writer.add("µ");
        else if (step != 8) writer.add("yzafpn-m-kMGTPEZY"[step]);
    }
    return grouped;
}
