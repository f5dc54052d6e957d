/*
 * Binds the calls for labels, buttons, checkboxes, text areas, spin boxes and span groups to the
 * widget classes. Each define names the call, lists how its arguments are read, and gives a
 * handler that gets the read values, followed by the host where it is needed. The handlers keep no
 * state of their own: they assign a field or call a method of the widget, and the create calls
 * build it with the host's engine and the parent. Spans differ in that they are pieces of a group,
 * so changes to their text are announced through the engine.
 */
import { Button } from '../../widgets/button.ts';
import { Checkbox } from '../../widgets/checkbox.ts';
import { Label } from '../../widgets/label.ts';
import { Span, SpanGroup } from '../../widgets/span-group.ts';
import { SpinBox } from '../../widgets/spin-box.ts';
import { TextArea } from '../../widgets/text-area.ts';
import { a, define, integer, parent, text, yes } from '../calls.ts';

/**
 * Reads an address as a Label. A call with an object of another type, such as a screen, throws an
 * error that names the function.
 */
const label = a(Label);
define('lv_label_create', [parent], (above, host) => new Label(host.engine, above));
// The void keeps the assigned text from becoming the handler's result, since the getters below use
// that result to answer the caller.
define('lv_label_set_text', [label, text], (target, value) => void (target.text = value));
// The static form makes the same assignment as lv_label_set_text, so both must change together.
define('lv_label_set_text_static', [label, text], (target, value) => void (target.text = value));
define('lv_label_get_text', [label], target => target.text);
define('lv_label_set_long_mode', [label, integer], (target, mode) => target.setLongMode(mode));
define('lv_label_get_long_mode', [label], target => target.longMode);
// Being defined here does not make a call available in every version: 9.2.2 answers this one with
// an error that it has no such function.
define('lv_label_set_recolor', [label, yes], (target, isRecolored) => target.setRecolor(isRecolored));
// Start and end arrive in separate calls, so each passes only its own key to select.
define('lv_label_set_text_selection_start', [label, integer], (target, from) => target.select({ from }));
define('lv_label_set_text_selection_end', [label, integer], (target, to) => target.select({ to }));

define('lv_button_create', [parent], (above, host) => new Button(host.engine, above));

const checkbox = a(Checkbox);
define('lv_checkbox_create', [parent], (above, host) => new Checkbox(host.engine, above));
define('lv_checkbox_set_text', [checkbox, text], (target, value) => void (target.text = value));
define('lv_checkbox_set_text_static', [checkbox, text], (target, value) => void (target.text = value));
define('lv_checkbox_get_text', [checkbox], target => target.text);

const area = a(TextArea);
define('lv_textarea_create', [parent], (above, host) => new TextArea(host.engine, above));
define('lv_textarea_set_text', [area, text], (target, value) => void (target.text = value));
define('lv_textarea_get_text', [area], target => target.text);
define('lv_textarea_add_text', [area, text], (target, value) => target.insert(value));
define('lv_textarea_delete_char', [area], target => target.deleteCharacter(true));
define('lv_textarea_set_placeholder_text', [area, text], (target, value) => {
    target.placeholder = value;
    // The placeholder is set as a plain property, so the redraw is requested here.
    target.invalidate();
});
define('lv_textarea_set_one_line', [area, yes], (target, isOneLine) => target.setOneLine(isOneLine));
define('lv_textarea_set_password_mode', [area, yes], (target, isPassword) => target.setPassword(isPassword));
define('lv_textarea_set_password_bullet', [area, text], (target, bullet) => target.setPasswordBullet(bullet));
define('lv_textarea_set_cursor_pos', [area, integer], (target, position) => void (target.cursorPosition = position));
define('lv_textarea_get_cursor_pos', [area], target => target.cursorPosition);
define('lv_textarea_set_max_length', [area, integer], (target, length) => void (target.maxLength = length));
define('lv_textarea_get_max_length', [area], target => target.maxLength);
define('lv_textarea_set_accepted_chars', [area, text], (target, characters) => void (target.acceptedCharacters = characters));
// Hands out the label object inside the area, not its text.
define('lv_textarea_get_label', [area], target => target.label);

const spinBox = a(SpinBox);
define('lv_spinbox_create', [parent], (above, host) => new SpinBox(host.engine, above));
define('lv_spinbox_set_value', [spinBox, integer], (target, value) => void (target.value = value));
define('lv_spinbox_get_value', [spinBox], target => target.value);
define('lv_spinbox_set_range', [spinBox, integer, integer], (target, min, max) => target.setRange(min, max));
define('lv_spinbox_set_digit_format', [spinBox, integer, integer], (target, digits, point) => target.setFormat(digits, point));
define('lv_spinbox_set_step', [spinBox, integer], (target, step) => void (target.step = step));
define('lv_spinbox_get_step', [spinBox], target => target.step);
define('lv_spinbox_set_rollover', [spinBox, yes], (target, rollsOver) => void (target.rollsOver = rollsOver));
// Increment and decrement share change and differ only in the sign they pass; the step is not
// applied here.
define('lv_spinbox_increment', [spinBox], target => target.change(1));
define('lv_spinbox_decrement', [spinBox], target => target.change(-1));

const group = a(SpanGroup);
/**
 * Spans are checked by class just like widgets, although they are made by their group's addSpan
 * and not by a create call.
 */
const span = a(Span);
define('lv_spangroup_create', [parent], (above, host) => new SpanGroup(host.engine, above));
define('lv_spangroup_add_span', [group], target => target.addSpan());
define('lv_spangroup_delete_span', [group, span], (target, piece) => target.removeSpan(piece));
// Mode, overflow, indent and line count all go through set with a single key, so one call names
// one setting.
define('lv_spangroup_set_mode', [group, integer], (target, mode) => target.set({ mode }));
define('lv_spangroup_set_overflow', [group, integer], (target, overflow) => target.set({ overflow }));
// Alignment is kept as the text_align style of the group and not among the settings passed to set.
define('lv_spangroup_set_align', [group, integer], (target, align) => target.setStyle('text_align', align));
define('lv_spangroup_set_indent', [group, integer], (target, indent) => target.set({ indent }));
// Two names for the same setting; both end up in maxLines.
for (const name of ['lv_spangroup_set_max_lines', 'lv_spangroup_set_lines']) define(name, [group, integer], (target, maxLines) => target.set({ maxLines }));
define('lv_spangroup_refresh', [group], target => target.refresh());
for (const name of ['lv_span_set_text', 'lv_span_set_text_static']) {
    define(name, [span, text], (target, value, host) => {
        target.text = value;
        // The handler has only the span at hand, not its group, so it reports the new text through
        // the engine as a style change.
        host.engine.styleChanged();
    });
}
// Returns the span's own style object, which the lv_style_set_ calls can then modify, for instance
// to set text_letter_space.
for (const name of ['lv_span_get_style', 'lvglSpanGetStyle']) define(name, [span], target => target.style);
