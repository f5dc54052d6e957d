/*
 * Gives the device's program its functions for any object: life cycle, flags and states, place and
 * size, tree order, layout, scrolling and screens. Most bodies are one call on the target. Place,
 * size and layout are written as styles, while the getters read areas worked out by the layout, so
 * `lv_obj_update_layout` is what brings the two together at once. Flags and states are translated
 * between the module's numbers and the engine's on the way in and, for states, on the way out.
 */
import { Align } from '../../constants/codes.ts';
import { alignTo } from '../../objects/align-to.ts';
import { LvObject } from '../../objects/object.ts';
import { scrollRoom } from '../../objects/scrolling.ts';
import { scrollBy, scrollTo, scrollWithin } from '../../objects/scroll-to.ts';
import { scrollAllToView, scrollToView } from '../../objects/scroll-to-view.ts';
import { define, integer, length, object, parent, state, tracks, yes } from '../calls.ts';

/**
 * An argument reader: the caller's flag number is translated before a body sees it, so the bodies
 * below work with the engine's own bits alone.
 */
const flag = (value: number, host: { codes: { flag(code: number): number } }) => host.codes.flag(value);

// Without a parent the new object is a screen, and its kind is named accordingly.
define('lv_obj_create', [parent], (above, host) => new LvObject(host.engine, above, above ? 'obj' : 'screen'));
define('lv_obj_delete', [object], target => target.delete());
// Takes a plain number, not an object, because the question is whether the address still leads to
// one. An address can still be found after its object was deleted, hence the second test.
define('lv_obj_is_valid', [integer], (address, host) => {
    const found = host.find(address);
    return found instanceof LvObject && !found.isDeleted;
});
define('lv_obj_clean', [object], target => target.clean());

define('lv_obj_add_flag', [object, flag], (target, flags) => target.setFlag(flags, true));
define('lv_obj_remove_flag', [object, flag], (target, flags) => target.setFlag(flags, false));
define('lv_obj_set_flag', [object, flag, yes], (target, flags, isOn) => target.setFlag(flags, isOn));
// Requires every asked bit. An object with flags 6 asked for 3 gives 6 & 3 = 2, which differs from
// 3, so false.
define('lv_obj_has_flag', [object, flag], (target, flags) => (target.flags & flags) === flags);
define('lv_obj_has_flag_any', [object, flag], (target, flags) => target.has(flags));

define('lv_obj_add_state', [object, state], (target, states) => target.setState(states, true));
define('lv_obj_remove_state', [object, state], (target, states) => target.setState(states, false));
define('lv_obj_set_state', [object, state, yes], (target, states, isOn) => target.setState(states, isOn));
define('lv_obj_has_state', [object, state], (target, states) => target.hasState(states));
// The engine's state bits are turned back into the caller's numbers, the reverse of what the
// `state` reader does for the setters.
define('lv_obj_get_state', [object], (target, host) => host.codes.stateOut(target.state));

define('lv_obj_set_pos', [object, length, length], (target, x, y) => target.setPosition(x, y));
define('lv_obj_set_x', [object, length], (target, x) => target.setStyle('x', x));
define('lv_obj_set_y', [object, length], (target, y) => target.setStyle('y', y));
define('lv_obj_set_size', [object, length, length], (target, width, height) => target.setSize(width, height));
define('lv_obj_set_width', [object, length], (target, width) => target.setStyle('width', width));
define('lv_obj_set_height', [object, length], (target, height) => target.setStyle('height', height));
// The style holds the outer width, so the space on both sides is added: content 100 with 10 left
// and 10 right gives 120. The sum is taken once, so later changes to the padding do not adjust it.
define('lv_obj_set_content_width', [object, integer], (target, width) => target.setStyle('width', width + target.space('left') + target.space('right')));
define('lv_obj_set_content_height', [object, integer], (target, height) => target.setStyle('height', height + target.space('top') + target.space('bottom')));
define('lv_obj_set_align', [object, integer], (target, align) => target.setStyle('align', align));
define('lv_obj_align', [object, integer, length, length], (target, align, x, y) => target.align(align, x, y));
// The base goes through the `parent` reader, which allows it to be missing. `alignTo` then gets no
// base.
define('lv_obj_align_to', [object, parent, integer, integer, integer], (target, base, align, x, y) => alignTo(target, base, align, x, y));
define('lv_obj_center', [object], target => target.align(Align.center));
define('lv_obj_set_ext_click_area', [object, integer], (target, room) => void (target.touchRoom = room));
define('lv_obj_update_layout', [object], (target, host) => host.engine.updateLayout(target));
define('lv_obj_invalidate', [object], target => target.invalidate());

// Measures from the parent's content edge and takes the scrolling out again. With the parent at
// 50, left space 10 and scroll 30, a child drawn at 40 gives 40 - (50 + 10 - 30) = 10, the same
// value as before scrolling. Without a parent it is the absolute position.
define('lv_obj_get_x', [object], target => target.area.x1 - (target.parent ? target.parent.area.x1 + target.parent.space('left') - target.parent.scroll.x : 0));
define('lv_obj_get_y', [object], target => target.area.y1 - (target.parent ? target.parent.area.y1 + target.parent.space('top') - target.parent.scroll.y : 0));
define('lv_obj_get_width', [object], target => target.width);
define('lv_obj_get_height', [object], target => target.height);
define('lv_obj_get_content_width', [object], target => target.contentWidth);
define('lv_obj_get_content_height', [object], target => target.contentHeight);
define('lv_obj_get_self_width', [object], target => target.selfWidth);
define('lv_obj_get_self_height', [object], target => target.selfHeight);

define('lv_obj_get_parent', [object], target => target.parent);
define('lv_obj_get_screen', [object], target => target.screen);
// With `at`, a negative index counts from the end, so -1 is the last child. An index outside the
// list gives undefined.
define('lv_obj_get_child', [object, integer], (target, index) => target.children.at(index));
define('lv_obj_get_child_count', [object], target => target.children.length);
// An object without a parent has no place among siblings and gives -1.
define('lv_obj_get_index', [object], target => target.parent?.children.indexOf(target) ?? -1);
// The new parent's child count serves as the index, so the object goes in after the existing
// children.
define('lv_obj_set_parent', [object, object], (target, above) => target.moveInto(above, above.children.length));
define('lv_obj_move_to_index', [object, integer], (target, index) => target.parent && target.moveInto(target.parent, index));
// LVGL draws later children over earlier ones, so the front is the end of the list. The count
// still includes the object itself: among 3 children the index passed is 3, one past the last.
define('lv_obj_move_foreground', [object], target => target.parent && target.moveInto(target.parent, target.parent.children.length));
define('lv_obj_move_background', [object], target => target.parent && target.moveInto(target.parent, 0));

define('lv_obj_set_layout', [object, integer], (target, layout) => target.setStyle('layout', layout));
// Also switches the layout to 1, flex, so the flow takes effect without a separate
// `lv_obj_set_layout` call. The align function below does the same.
define('lv_obj_set_flex_flow', [object, integer], (target, flow) => target.setStyles({ flex_flow: flow, layout: 1 }));
define('lv_obj_set_flex_align', [object, integer, integer, integer], (target, main, cross, track) =>
    target.setStyles({ flex_main_place: main, flex_cross_place: cross, flex_track_place: track, layout: 1 }));
define('lv_obj_set_flex_grow', [object, integer], (target, grow) => target.setStyle('flex_grow', grow));
// Layout 2 is the grid. Tracks and layout are set in one call, so the layout is not switched on
// without its tracks.
define('lv_obj_set_grid_dsc_array', [object, tracks, tracks], (target, columns, rows) =>
    target.setStyles({ grid_column_dsc_array: columns, grid_row_dsc_array: rows, layout: 2 }));
// Sets the alignment alone. The grid itself is switched on by the function above.
define('lv_obj_set_grid_align', [object, integer, integer], (target, column, row) => target.setStyles({ grid_column_align: column, grid_row_align: row }));
// Arguments come in one group for each axis, as align, position and span, first for columns and
// then for rows. All are plain numbers, so a swapped pair would pass the type check unnoticed.
define('lv_obj_set_grid_cell', [object, integer, integer, integer, integer, integer, integer], (target, xAlign, column, columns, yAlign, row, rows) =>
    target.setStyles({
        grid_cell_column_pos: column,
        grid_cell_row_pos: row,
        grid_cell_x_align: xAlign,
        grid_cell_column_span: columns,
        grid_cell_row_span: rows,
        grid_cell_y_align: yAlign
    }));

define('lv_obj_set_scrollbar_mode', [object, integer], (target, mode) => {
    target.scrollbarMode = mode;
    // The mode is a plain field, so the redraw that shows or hides the bars is asked for here.
    target.invalidate();
});
define('lv_obj_get_scrollbar_mode', [object], target => target.scrollbarMode);
define('lv_obj_set_scroll_dir', [object, integer], (target, direction) => void (target.scrollDirection = direction));
define('lv_obj_get_scroll_dir', [object], target => target.scrollDirection);
define('lv_obj_set_scroll_snap_x', [object, integer], (target, snap) => void (target.scrollSnapX = snap));
define('lv_obj_set_scroll_snap_y', [object, integer], (target, snap) => void (target.scrollSnapY = snap));
define('lv_obj_get_scroll_x', [object], target => target.scroll.x);
define('lv_obj_get_scroll_y', [object], target => target.scroll.y);
// This and the next three tell how far the object can still scroll to that side, worked out anew
// at each call.
define('lv_obj_get_scroll_left', [object], target => scrollRoom(target).left);
define('lv_obj_get_scroll_right', [object], target => scrollRoom(target).right);
define('lv_obj_get_scroll_top', [object], target => scrollRoom(target).top);
define('lv_obj_get_scroll_bottom', [object], target => scrollRoom(target).bottom);
define('lv_obj_scroll_to', [object, integer, integer, yes], (target, x, y, isAnimated) => scrollTo(target, x, y, isAnimated));
// Passes the present scroll of the other axis along, so that axis stays where it is.
define('lv_obj_scroll_to_x', [object, integer, yes], (target, x, isAnimated) => scrollTo(target, x, target.scroll.y, isAnimated));
define('lv_obj_scroll_to_y', [object, integer, yes], (target, y, isAnimated) => scrollTo(target, target.scroll.x, y, isAnimated));
// The sign of both distances is turned: a call with x 15 and y -5 goes on as -15 and 5. The
// bounded form below has to turn them the same way, or the two would move in opposite directions.
define('lv_obj_scroll_by', [object, integer, integer, yes], (target, x, y, isAnimated) => scrollBy(target, -x, -y, isAnimated));
define('lv_obj_scroll_by_bounded', [object, integer, integer, yes], (target, x, y, isAnimated) =>
    scrollWithin(target, -x, -y, isAnimated));
define('lv_obj_scroll_to_view', [object, yes], (target, isAnimated) => scrollToView(target, isAnimated));
define('lv_obj_scroll_to_view_recursive', [object, yes], (target, isAnimated) => scrollAllToView(target, isAnimated));

// With no arguments to read, the host is the first parameter of the body.
define('lv_screen_active', [], host => host.engine.screen);
define('lv_layer_top', [], host => host.engine.topLayer);
define('lv_screen_load', [object], (screen, host) => host.engine.loadScreen(screen));
define('lv_anim_delete_all', [], host => host.engine.clock.stopAnimations());
