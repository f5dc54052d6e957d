#pragma once
#include "math.h"
#include "../../values/characters.h"

/* Values written into texts as printf of C does it, without its 20 kB. */

const int MOST_DIGITS = 100;

/** The decimal digits of a number, the last one rounded: what is exactly half goes to the even digit. */
struct RoundedDigits {
    /** The greatest number has 309 before its point. */
    char digits[309 + MOST_DIGITS + 1];
    int count;
    /** The first digit counts ten to the power of this. */
    int exponent;

    /** So many digits, or so many behind the point. */
    RoundedDigits(double magnitude, int wanted, bool isBehindPoint) : count(1), exponent(0) {
        digits[0] = '0';
        if (magnitude == 0) return;
        DigitSource source(magnitude);
        exponent = source.exponent;
        count = isBehindPoint ? exponent + 1 + wanted : wanted;
        if (count < 0) count = exponent = 0;
        else {
            for (int i = 0; i < count; i++) digits[i] = (char)('0' + source.next());
            const int order = source.compareRestWithHalf();
            if (order > 0 || (order == 0 && count > 0 && (digits[count - 1] & 1))) roundUp();
        }
    }

    char digitAt(int power) const {
        const int place = exponent - power;
        return place >= 0 && place < count ? digits[place] : '0';
    }

private:
    void roundUp() {
        int i = count - 1;
        for (; i >= 0 && digits[i] == '9'; i--) digits[i] = '0';
        if (i >= 0) {
            digits[i]++;
            return;
        }
        digits[0] = '1';
        if (count == 0) count = 1;
        exponent++;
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

    int digits(int usual) const { return precision < 0 ? usual : precision > MOST_DIGITS ? MOST_DIGITS : precision; }
    bool isWhole() const { return strchr("diuoxX", type) != nullptr; }

    const char *readFlags(const char *position) {
        for (;; position++) {
            if (*position == '-') isLeft = true;
            else if (*position == '0') hasZeros = true;
            else if (*position == '#') isAlternate = true;
            else if (*position == '+' || (*position == ' ' && !sign)) sign = *position;
            else if (*position != ' ') return position;
        }
    }
};

inline const char *readDigits(const char *position, int &number) {
    for (number = 0; isDigit(*position); position++) number = number < 10000 ? number * 10 + (*position - '0') : number;
    return position;
}

void writeFixed(TextSink &sink, const RoundedDigits &number, int places) {
    for (int power = number.exponent > 0 ? number.exponent : 0; power >= -places; power--) {
        if (power == -1) sink.add('.');
        sink.add(number.digitAt(power));
    }
}

void writeExponential(TextSink &sink, const RoundedDigits &number, int places, char letter) {
    for (int i = 0; i <= places; i++) {
        if (i == 1) sink.add('.');
        sink.add(number.digitAt(number.exponent - i));
    }
    sink.add(letter);
    sink.add(number.exponent < 0 ? '-' : '+');
    const int power = number.exponent < 0 ? -number.exponent : number.exponent;
    if (power < 10) sink.add('0');
    char text[NUMBER_LENGTH];
    sink.add(text, (uint32_t)writeInteger(power, text));
}

/** The digits of a number without its sign. */
void writeMagnitude(TextSink &sink, const Conversion &conversion, double magnitude) {
    const char type = conversion.type;
    const char letter = type & 0x20 ? 'e' : 'E';
    const int places = conversion.digits(6);
    switch (type | 0x20) {
        case 'f':
            return writeFixed(sink, RoundedDigits(magnitude, places, true), places);
        case 'e':
            return writeExponential(sink, RoundedDigits(magnitude, places + 1, false), places, letter);
        case 'g': {
            const int wanted = places > 0 ? places : 1;
            const RoundedDigits number(magnitude, wanted, false);
            int last = wanted;
            if (!conversion.isAlternate)
                while (last > 1 && number.digitAt(number.exponent - last + 1) == '0') last--;
            const int behindPoint = last - 1 - number.exponent;
            if (number.exponent < -4 || number.exponent >= wanted) return writeExponential(sink, number, last - 1, letter);
            return writeFixed(sink, number, behindPoint > 0 ? behindPoint : 0);
        }
        case 'x':
        case 'o': {
            char digits[24];
            int count = 0;
            const unsigned shift = (type | 0x20) == 'x' ? 4 : 3;
            uint64_t rest = magnitude < 18446744073709551616.0 ? (uint64_t)magnitude : UINT64_MAX;
            do digits[count++] = (type == 'X' ? "0123456789ABCDEF" : "0123456789abcdef")[rest & ((1u << shift) - 1)];
            while (rest >>= shift);
            for (int i = conversion.digits(1); i > count; i--) sink.add('0');
            while (count > 0) sink.add(digits[--count]);
            return;
        }
        default: {
            const RoundedDigits number(magnitude, 0, true);
            for (int i = conversion.digits(1); i > number.exponent + 1; i--) sink.add('0');
            writeFixed(sink, number, 0);
        }
    }
}

inline void fill(TextSink &sink, char character, int count) {
    while (count-- > 0) sink.add(character);
}

void writeFormattedNumber(TextSink &sink, const Conversion &conversion, double number) {
    const bool isUnsigned = strchr("uoxX", conversion.type) != nullptr;
    if (conversion.isWhole()) number = truncate(number);
    if (isUnsigned) number = number - number != 0 ? 0 : number < 0 ? (double)(uint32_t)toInt32(number) : number;
    const bool isNegative = signbit(number) && number == number && !(conversion.isWhole() && number == 0);
    const double magnitude = isNegative ? -number : number;
    const bool isFinite = magnitude - magnitude == 0;
    char prefix[4] = "";
    char *position = prefix;
    if (isNegative) *position++ = '-';
    else if (conversion.sign && !isUnsigned && number == number) *position++ = conversion.sign;
    TextSink body = {nullptr, 0};
    if (isFinite) writeMagnitude(body, conversion, magnitude);
    else body.length = 3;
    if (conversion.isAlternate && (conversion.type | 0x20) == 'x' && magnitude > 0) {
        *position++ = '0';
        *position++ = conversion.type;
    }
    if (conversion.isAlternate && conversion.type == 'o' && magnitude > 0 && conversion.precision <= (int)body.length) *position++ = '0';
    const int filling = conversion.width - (int)(position - prefix) - (int)body.length;
    const bool takesZeros = conversion.hasZeros && !conversion.isLeft && isFinite && !(conversion.isWhole() && conversion.precision >= 0);
    if (!conversion.isLeft && !takesZeros) fill(sink, ' ', filling);
    sink.add(prefix, (uint32_t)(position - prefix));
    if (takesZeros) fill(sink, '0', filling);
    if (isFinite) writeMagnitude(sink, conversion, magnitude);
    else {
        const bool isUpper = strchr("EG", conversion.type) != nullptr;
        sink.add(number != number ? (isUpper ? "NAN" : "nan") : isUpper ? "INF" : "inf", 3);
    }
    if (conversion.isLeft) fill(sink, ' ', filling);
}

void writeFormattedText(TextSink &sink, const Conversion &conversion, Text text) {
    if (conversion.precision >= 0) text.length = findByte(text, (uint32_t)conversion.precision);
    const int filling = conversion.width - (int)countPositions(text);
    if (!conversion.isLeft) fill(sink, ' ', filling);
    sink.add(text.start, text.length);
    if (conversion.isLeft) fill(sink, ' ', filling);
}

/** Answers false for a letter that has no meaning. */
bool writeFormatted(TextSink &sink, const Conversion &conversion, const Value &value) {
    if (conversion.type == 's') writeFormattedText(sink, conversion, TextOfValue(value).text);
    else if (conversion.type == 'c') {
        char character[4];
        Text text = {character, 0};
        if (isText(value)) {
            text = textOf(value);
            text.length = findByte(text, 1);
        } else {
            const double code = toWholeNumber(value);
            text.length = (uint32_t)writeCharacter(code < 0 ? 0 : code > 0x10ffff ? 0x10ffff : (uint32_t)code, character);
        }
        writeFormattedText(sink, conversion, text);
    } else if (conversion.type && strchr("diuoxXfFeEgG", conversion.type)) writeFormattedNumber(sink, conversion, toNumber(value));
    else return false;
    return true;
}

inline bool isLetter(char character) { return (character | 0x20) >= 'a' && (character | 0x20) <= 'z'; }

void writeFormat(TextSink &sink, const char *format, const Value *values, unsigned count) {
    const Value none;
    unsigned next = 0;
    const auto take = [&]() -> const Value & { return next < count ? values[next++] : none; };
    while (*format) {
        if (*format != '%') {
            sink.add(*format++);
            continue;
        }
        Conversion conversion = {};
        conversion.precision = -1;
        const char *position = conversion.readFlags(format + 1);
        const unsigned before = next;
        const auto readCount = [&](int &number) {
            if (*position != '*') return position = readDigits(position, number), void();
            position++;
            const double given = toNumber(take());
            number = given > -10000 && given < 10000 ? (int)given : given < 0 ? -10000 : given > 0 ? 10000 : 0;
        };
        readCount(conversion.width);
        if (conversion.width < 0) {
            conversion.isLeft = true;
            conversion.width = -conversion.width;
        }
        if (*position == '.') {
            position++;
            readCount(conversion.precision);
            if (conversion.precision < 0) conversion.precision = 0;
        }
        while (*position && strchr("hlLzjt", *position) && isLetter(position[1])) position++;
        conversion.type = *position;
        if (conversion.type == '%') sink.add('%');
        else if (!isLetter(conversion.type)) {
            // No conversion at all.
            next = before;
            sink.add(*format++);
            continue;
        } else if (!writeFormatted(sink, conversion, take())) sink.add(format, (uint32_t)(position + 1 - format));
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
    static const char *const PREFIXES[] = {"y", "z", "a", "f", "p", "n", "µ", "m", "", "k", "M", "G", "T", "P", "E", "Z", "Y"};
    const Text format = textOf(operands[0]);
    Conversion conversion = {};
    conversion.precision = -1;
    const char *position = conversion.readFlags(format.start + (*format.start == '%'));
    position = readDigits(position, conversion.width);
    const bool hasCommas = *position == ',';
    position += hasCommas;
    if (*position == '.') position = readDigits(position + 1, conversion.precision);
    conversion.type = *position ? *position++ : 'f';
    if (*position || !strchr("diuoxXfFeEgGs", conversion.type)) return makeError("\"", format, "\" is no format of a number");
    double reference = toNumber(operands[1]);
    if (reference < 0) reference = -reference;
    int step = 0;
    if (reference > 0 && reference - reference == 0) {
        const int exponent = DigitSource(reference).exponent;
        step = exponent >= 0 ? exponent / 3 : -((2 - exponent) / 3);
        step = step < -8 ? -8 : step > 8 ? 8 : step;
    }
    const Value number = makeNumber(toNumber(operands[2]) / readDecimal(1, 3 * step));
    Value text;
    for (TextWriter writer(text); writer.next();) writeFormatted(writer, conversion, number);
    if (isError(text)) return text;
    Value grouped;
    for (TextWriter writer(grouped); writer.next();) {
        const char *each = text.getString();
        while (*each && !isDigit(*each)) writer.add(*each++);
        int digits = 0;
        while (isDigit(each[digits])) digits++;
        for (; digits > 0; digits--) {
            writer.add(*each++);
            if (hasCommas && digits > 1 && digits % 3 == 1) writer.add(',');
        }
        writer.add(each);
        writer.add(PREFIXES[step + 8]);
    }
    return grouped;
}
