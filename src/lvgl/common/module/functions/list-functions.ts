/*
 * Makes the widgets that show choices or cells available by name: button matrix, keyboard,
 * dropdown, roller, calendar and table. The `*_create` functions build a widget under a parent,
 * and the others take that widget first, checked by a reader made with `a(...)`, and then set or
 * read its state. Lists in memory arrive as functions that the body calls, with a count where the
 * list needs one. That makes order matter for a button matrix: its map has to be set before its
 * controls.
 */
import { Calendar } from '../../widgets/calendar.ts';
import { ButtonMatrix } from '../../widgets/button-matrix.ts';
import { Dropdown } from '../../widgets/dropdown.ts';
import { Keyboard } from '../../widgets/keyboard.ts';
import { Roller } from '../../widgets/roller.ts';
import { Table } from '../../widgets/table.ts';
import { TextArea } from '../../widgets/text-area.ts';
import { a, controls, dates, define, image, integer, maybe, parent, place, text, texts, yes } from '../calls.ts';

const matrix = a(ButtonMatrix);
define('lv_buttonmatrix_create', [parent], (above, host) => new ButtonMatrix(host.engine, above));
// `map` is a function that yields the texts, so it is called here rather than passed on.
define('lv_buttonmatrix_set_map', [matrix, texts], (target, map) => target.setMap(map()));
// The control list carries no length, so the present number of buttons decides how much is read:
// with 12 buttons, 12 controls. Setting the map later does not read the list again.
define('lv_buttonmatrix_set_ctrl_map', [matrix, controls], (target, map) => target.setControls(map(target.buttons.length)));
define('lv_buttonmatrix_set_button_ctrl', [matrix, integer, integer], (target, index, control) => target.setControl(index, control, true));
define('lv_buttonmatrix_clear_button_ctrl', [matrix, integer, integer], (target, index, control) => target.setControl(index, control, false));
// Turns the given bits on for each button through the same path as the single setter, leaving a
// button's other bits to `setControl`.
define('lv_buttonmatrix_set_button_ctrl_all', [matrix, integer], (target, control) =>
    target.buttons.forEach((_, index) => target.setControl(index, control, true)));
define('lv_buttonmatrix_clear_button_ctrl_all', [matrix, integer], (target, control) =>
    target.buttons.forEach((_, index) => target.setControl(index, control, false)));
// True only when all the asked bits are on. A button with 1 asked for 3 gives 1 & 3 = 1, which is
// not 3, so false. A missing button counts as having no bits.
define('lv_buttonmatrix_has_button_ctrl', [matrix, integer, integer], (target, index, control) =>
    ((target.buttons[index]?.control ?? 0) & control) === control);
define('lv_buttonmatrix_set_button_width', [matrix, integer, integer], (target, index, width) => target.setButtonWidth(index, width));
define('lv_buttonmatrix_set_one_checked', [matrix, yes], (target, isOn) => target.setOneChecked(isOn));
define('lv_buttonmatrix_set_selected_button', [matrix, integer], (target, index) => target.select(index));
define('lv_buttonmatrix_get_selected_button', [matrix], target => target.selected);
// An index without a button gives 0, which the caller sees as a null address.
define('lv_buttonmatrix_get_button_text', [matrix, integer], (target, index) => target.buttons[index]?.text ?? 0);

const keyboard = a(Keyboard);
define('lv_keyboard_create', [parent], (above, host) => new Keyboard(host.engine, above));
define('lv_keyboard_set_mode', [keyboard, integer], (target, mode) => void (target.mode = mode));
define('lv_keyboard_set_textarea', [keyboard, maybe(TextArea)], (target, area) => void (target.textArea = area));
define('lv_keyboard_set_popovers', [keyboard, yes], (target, hasPopovers) => target.setPopovers(hasPopovers));
define('lv_keyboard_get_textarea', [keyboard], target => target.textArea);
// The map belongs to one mode, so it is handed to `setLayout` together with that mode and its
// controls.
define('lv_keyboard_set_map', [keyboard, integer, texts, controls], (target, mode, map, own) => {
    const all = map();
    // Row breaks stand in the map as texts of their own but have no control. For "1", "2", a break
    // and "3" the list is read for 3 entries, not 4; counting the break would read one control too
    // many.
    target.setLayout(mode, all, own(all.filter(each => each !== '\n').length));
});

const dropdown = a(Dropdown);
define('lv_dropdown_create', [parent], (above, host) => new Dropdown(host.engine, above));
define('lv_dropdown_set_options', [dropdown, text], (target, options) => void (target.options = options));
// Does the same as the function above: the options are kept as text, whichever name the caller
// uses.
define('lv_dropdown_set_options_static', [dropdown, text], (target, options) => void (target.options = options));
define('lv_dropdown_get_options', [dropdown], target => target.options);
define('lv_dropdown_set_selected', [dropdown, place], (target, index) => void (target.selected = index));
define('lv_dropdown_get_selected', [dropdown], target => target.selected);
define('lv_dropdown_set_dir', [dropdown, integer], (target, direction) => void (target.direction = direction));
define('lv_dropdown_set_symbol', [dropdown, image], (target, symbol) => {
    target.symbol = symbol;
    // The new symbol is a plain assignment, so the redraw is asked for here.
    target.invalidate();
});
// Uses a reader of its own because an address of 0 has a meaning here: it becomes undefined, so no
// fixed text is set, instead of text being read from address 0.
define('lv_dropdown_set_text', [dropdown, (value, host) => (value ? host.memory.readText(value) : undefined)], (target, fixed) => void (target.text = fixed));
define('lv_dropdown_set_selected_highlight', [dropdown, yes], (target, isOn) => void (target.highlightsSelected = isOn));
define('lv_dropdown_get_list', [dropdown], target => target.listObject);
// Counts the pieces between line breaks, so three options with two breaks give 3. A break at the
// very end adds one more, empty option to the count.
define('lv_dropdown_get_option_count', [dropdown], target => target.options.split('\n').length);
define('lv_dropdown_open', [dropdown], target => target.open());
define('lv_dropdown_close', [dropdown], target => target.close());
define('lv_dropdown_is_open', [dropdown], target => target.isOpen);

const roller = a(Roller);
define('lv_roller_create', [parent], (above, host) => new Roller(host.engine, above));
define('lv_roller_set_options', [roller, text, integer], (target, options, mode) => target.setOptions(options, mode));
define('lv_roller_get_options', [roller], target => target.options);
define('lv_roller_set_selected', [roller, place, yes], (target, index, isAnimated) => target.select(index, isAnimated));
define('lv_roller_get_selected', [roller], target => target.selected);
define('lv_roller_set_visible_row_count', [roller, integer], (target, rows) => target.setVisibleRows(rows));
// The same counting as for the dropdown, so both agree on the same option text.
define('lv_roller_get_option_count', [roller], target => target.options.split('\n').length);

const calendar = a(Calendar);
define('lv_calendar_create', [parent], (above, host) => new Calendar(host.engine, above));
define('lv_calendar_set_today_date', [calendar, integer, integer, integer], (target, year, month, day) => target.setToday({ year, month, day }));
define('lv_calendar_set_month_shown', [calendar, integer, integer], (target, year, month) => target.show(year, month));
// The dates come as an address without a length, so `count` tells the reader how many to take.
define('lv_calendar_set_highlighted_dates', [calendar, dates, integer], (target, all, count) => target.highlight(all(count)));
define('lv_calendar_add_header_arrow', [calendar], target => target.addArrowHeader());
define('lv_calendar_add_header_dropdown', [calendar], target => target.addDropdownHeader());
define('lv_calendar_set_chinese_mode', [calendar, yes], (target, isChinese) => target.setChinese(isChinese));
define('lv_calendar_get_btnmatrix', [calendar], target => target.days);

const table = a(Table);
define('lv_table_create', [parent], (above, host) => new Table(host.engine, above));
define('lv_table_set_row_count', [table, integer], (target, count) => void (target.rowCount = count));
define('lv_table_get_row_count', [table], target => target.rowCount);
define('lv_table_set_column_count', [table, integer], (target, count) => void (target.columnCount = count));
define('lv_table_get_column_count', [table], target => target.columnCount);
define('lv_table_set_column_width', [table, integer, integer], (target, column, width) => target.setColumnWidth(column, width));
define('lv_table_get_column_width', [table, integer], (target, column) => target.widthOfColumn(column));
// Writers of a cell go through `cell()`, while the getters below use `read()`. Keep to that split
// when adding functions.
define('lv_table_set_cell_value', [table, integer, integer, text], (target, row, column, value) => void (target.cell(row, column).text = value));
define('lv_table_get_cell_value', [table, integer, integer], (target, row, column) => target.read(row, column).text);
// Both names add bits, and neither replaces what is there: a cell with 1 that gets 4 ends up with
// 5.
for (const name of ['lv_table_add_cell_ctrl', 'lv_table_set_cell_ctrl'])
    define(name, [table, integer, integer, integer], (target, row, column, control) => void (target.cell(row, column).control |= control));
// Removes just the given bits: 5 with 4 cleared leaves 1. Bits that are not set stay as they are.
define('lv_table_clear_cell_ctrl', [table, integer, integer, integer], (target, row, column, control) => void (target.cell(row, column).control &= ~control));
// All asked bits must be on, as with the button matrix. Asking for 0 is true for any cell.
define('lv_table_has_cell_ctrl', [table, integer, integer, integer], (target, row, column, control) =>
    (target.read(row, column).control & control) === control);
define('lv_table_set_selected_cell', [table, integer, integer], (target, row, column) => {
    // Row and column are replaced together as one new object, so the selection is never half old
    // and half new.
    target.selected = { row, column };
    target.invalidate();
});
