/*
 * Lets the user type into an input widget and turns what was typed into its value. The typed text
 * is kept beside the value, so keys change that text while the value stays as it is until finish
 * accepts it. A click starts typing from the current value, and a second click or a blur finishes
 * it. Escape drops the text, after which a blur finds nothing to take over.
 */
import { clamp, roundToStep } from '../../../../base/common/numbers.ts';
import { WIDGET_TYPE_INPUT } from '../../../../flow/common/component-type-ids.ts';
import { paintInput, paintTypedText } from '../../../../widgets/common/device/painters/input.ts';
import { DisplayKey } from '../display-input.ts';
import type { ShownWidget } from '../shown-widget.ts';
import { registerWidget } from '../widget-kind.ts';

const TEXT_FLAG = 1;
const PASSWORD_FLAG = 256;
const FIRST_CHARACTER = 32;

interface Typing {
    /** Nothing while the widget shows its value. */
    text?: string | undefined;
}

const typingOf = (input: ShownWidget): Typing => input.keep(() => ({}));

registerWidget(WIDGET_TYPE_INPUT, ({ specific }) => {
    const flags = specific.uint16(0);
    const [min, max, precision, unit] = specific.int16s(2, 4);
    const isText = (flags & TEXT_FLAG) !== 0;
    const conceal = (text: string) => (flags & PASSWORD_FLAG ? '*'.repeat(text.length) : text);
    const valueOf = (input: ShownWidget) => String(input.getValue() ?? '');

    const type = (input: ShownWidget, text: string | undefined) => {
        typingOf(input).text = text;
        input.invalidate();
    };
    /** Takes over what was typed. Of what is no answer the old value is left. */
    const finish = (input: ShownWidget) => {
        const { text } = typingOf(input);
        if (text === undefined) return;
        // Typing ends before the text is judged, so a refused text also brings the old value back
        // into view.
        type(input, undefined);
        const value = isText ? readText(input, text) : readNumber(input, text);
        if (value === undefined || value === input.getValue()) return;
        input.assign(value);
        input.sendEvent();
    };
    // For text, min and max are lengths: min is checked here at the end, max in press at each
    // character.
    const readText = (input: ShownWidget, text: string) => (text.length >= input.getNumber(min, 0) ? text : undefined);
    const readNumber = (input: ShownWidget, text: string) => {
        // "1,5" is read as 1.5. Blank text needs its own test below, because Number gives 0 for
        // it.
        const number = Number(text.replace(',', '.'));
        if (!text.trim() || !Number.isFinite(number)) return undefined;
        // Clamping comes after rounding, so that rounding can't carry the number past a limit.
        return clamp(roundToStep(number, input.getNumber(precision, 0)), input.getNumber(min, -Infinity), input.getNumber(max, Infinity));
    };

    return {
        paint(surface, input) {
            const { text } = typingOf(input);
            if (text !== undefined) paintTypedText(surface, { text: conceal(text), style: input.getStyle(undefined, 'focused') });
            else paintInput(surface, { text: conceal(valueOf(input)), unit: String(input.getValue(unit) ?? ''), style: input.getStyle(undefined, input.look) });
        },
        click: input => (typingOf(input).text === undefined ? type(input, valueOf(input)) : finish(input)),
        press(input, key) {
            // Without a click before it, a first character replaces the value, while backspace
            // shortens it: from 12, the key 5 gives "5" and backspace gives "1".
            const { text } = typingOf(input);
            if (key === DisplayKey.escape) type(input, undefined);
            else if (key === DisplayKey.backspace) type(input, (text ?? valueOf(input)).slice(0, -1));
            else if (key === DisplayKey.delete) type(input, '');
            else if (key < FIRST_CHARACTER) return false;
            else if (!isText || (text ?? '').length < input.getNumber(max, Infinity)) type(input, (text ?? '') + String.fromCharCode(key));
            // A character that is refused because the text is full still counts as handled.
            return true;
        },
        blur: finish
    };
});
