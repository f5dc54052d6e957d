#pragma once
#include "containers.h"
#include "dates.h"

/** No device has room for a longer one: a value that holds itself again and again would keep it busy for ever. */
const uint32_t LONGEST_TEXT = 1 << 20;

/** A text that is written in two rounds, the same in both: `for (TextWriter writer(text); writer.next();) writer.add("a");` */
struct TextWriter : TextSink {
    __attribute__((noinline)) explicit TextWriter(Value &text) : TextSink{nullptr, 0}, text(text), isMeasured(false) {}

    bool next() {
        if (!isMeasured) return isMeasured = true;
        if (target) {
            // It may have become shorter.
            blockOf<TextBlock>(text)->length = length;
            target[length] = 0;
            return false;
        }
        text = length > LONGEST_TEXT ? outOfMemory() : makeText(length, &target);
        length = 0;
        return target != nullptr;
    }

private:
    Value &text;
    bool isMeasured;
};

Value joinTexts(const char *pattern, const Text *texts, uint8_t type) {
    Value joined;
    for (TextWriter writer(joined); writer.next();) {
        const Text *next = texts;
        for (const char *each = pattern; *each; each++) {
            if (*each == '%') writer.add(*next++);
            else writer.add(*each);
        }
    }
    if (!isError(joined)) joined.type = type;
    return joined;
}

/* What stands behind a "\\" in JSON, and what it means. The first needs none when it is written. */
const char ESCAPES[] = "/\"\\bfnrt";
const char ESCAPED[] = "/\"\\\b\f\n\r\t";

inline void writeQuoted(TextSink &sink, Text text) {
    sink.add('"');
    for (uint32_t i = 0; i < text.length; i++) {
        const char character = text.start[i];
        const char *const found = character ? strchr(ESCAPED + 1, character) : nullptr;
        if (found) {
            sink.add('\\');
            sink.add(ESCAPES[found - ESCAPED]);
        } else if ((uint8_t)character < 0x20) {
            sink.add("\\u00");
            sink.add((char)('0' + (character >> 4)));
            sink.add("0123456789abcdef"[character & 15]);
        } else sink.add(character);
    }
    sink.add('"');
}

/** Writes a value as it stands in other texts. */
void writePlainly(TextSink &sink, const Value &value);

/** Writes a value as JSON. */
void writeJson(TextSink &sink, const Value &value, int depth = 0) {
    if (isContainer(value)) {
        const Elements elements(value);
        const bool isArray = elements.isArray();
        const bool isRecord = elements.typeNumber == RECORD_TYPE;
        const StructureType type = findStructure(elements.typeNumber);
        char before = isArray ? '[' : '{';
        for (uint32_t i = isRecord; i < elements.count && depth < GREATEST_DEPTH && sink.length <= LONGEST_TEXT; i += 1 + isRecord) {
            const Value element = elements.at(i);
            if (!isArray && element.type == VALUE_UNDEFINED) continue;
            sink.add(before);
            before = ',';
            if (!isArray) {
                writeQuoted(sink, textOf(isRecord ? elements.at(i - 1) : makeLastingText(type.exists() ? type.field(i).name() : "")));
                sink.add(':');
            }
            writeJson(sink, element, depth + 1);
        }
        if (before != ',') sink.add(before);
        sink.add(isArray ? ']' : '}');
        return;
    }
    char date[NUMBER_LENGTH];
    const bool isDate = value.type == VALUE_DATE;
    const uint32_t dateLength = isDate ? (uint32_t)writeDate(value.get<double>(), date, true) : 0;
    if (isText(value) || dateLength) writeQuoted(sink, isDate ? Text{date, dateLength} : textOf(value));
    else if (isInteger(value) || value.type == VALUE_BOOLEAN || (value.type == VALUE_DOUBLE && isFinite(value.get<double>()))) writePlainly(sink, value);
    else sink.add("null");
}

/** The text in which a value is joined with others, for as long as this stands. Short ones need no memory. */
struct TextOfValue {
    Text text;
    Value held;
    char buffer[NUMBER_LENGTH];

    explicit TextOfValue(const Value &value) : text{buffer, 0} {
        switch (value.type) {
            case VALUE_TEXT:
            case VALUE_LASTING_TEXT:
            case VALUE_ERROR:
                text = textOf(value);
                break;
            case VALUE_INTEGER:
                text.length = (uint32_t)writeInteger(integerOf(value), buffer);
                break;
            case VALUE_DOUBLE:
                text.length = (uint32_t)writeNumber(value.get<double>(), buffer);
                break;
            case VALUE_DATE:
                text.length = (uint32_t)writeDate(value.get<double>(), buffer);
                break;
            case VALUE_BOOLEAN:
                text = toTextView(value.words[0] ? "true" : "false");
                break;
            case VALUE_UNDEFINED:
                text = toTextView("undefined");
                break;
            default:
                if (!isContainer(value)) {
                    text = toTextView("null");
                    break;
                }
                for (TextWriter writer(held); writer.next();) writeJson(writer, value);
                text = textOf(held);
        }
    }
    TextOfValue(const TextOfValue &) = delete;
    TextOfValue &operator=(const TextOfValue &) = delete;

    bool hasFailed() const { return isError(held); }
};

void writePlainly(TextSink &sink, const Value &value) {
    // This needs no memory.
    if (isContainer(value)) writeJson(sink, value);
    else sink.add(TextOfValue(value).text);
}

/** The value as a text; an error when there is no memory for it. */
inline Value toText(const Value &value) {
    if (isText(value) || isError(value)) return value;
    const TextOfValue text(value);
    return text.held.type != VALUE_UNDEFINED ? text.held : copyText(text.text);
}

/** The same where what is missing shows nothing. */
inline Value toShownText(const Value &value) { return isMissing(value) ? makeEmptyText() : toText(value); }

/** The elements of an array as one text. */
inline Value joinElementTexts(const Value &array, Text separator) {
    const Elements elements(array);
    Value joined;
    for (TextWriter writer(joined); writer.next();) {
        for (uint32_t i = 0; i < elements.count; i++) {
            if (i > 0) writer.add(separator);
            writePlainly(writer, elements.at(i));
        }
    }
    return joined;
}
