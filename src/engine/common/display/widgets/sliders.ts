/*
 * Registers a slider, an up-down field and a scroll bar. Values and limits are read from the
 * widget at each call, so a change made by the flow counts at once. The slider assigns while it is
 * drawn along and sends its event on release, whereas the other two send one with each change.
 * These two also keep a HeldButton: drag presses it, move passes it the elapsed time, release lets
 * it go, and its steps come back through turn.
 */
import { clamp } from '../../../../base/common/numbers.ts';
import { WIDGET_TYPE_SCROLL_BAR, WIDGET_TYPE_SLIDER, WIDGET_TYPE_UP_DOWN } from '../../../../flow/common/component-type-ids.ts';
import { getThumb, paintScrollBar, type ScrollState } from '../../../../widgets/common/device/painters/scroll-bar.ts';
import { getSliderTrack, paintSlider } from '../../../../widgets/common/device/painters/slider.ts';
import { getButtonWidth, paintUpDown } from '../../../../widgets/common/device/painters/up-down.ts';
import { HeldButton } from '../held-button.ts';
import { type NumberRange, stepInRange, toRange } from '../number-range.ts';
import type { ShownWidget } from '../shown-widget.ts';
import { registerWidget } from '../widget-kind.ts';

/* Numbers that the user changes step by step, or by drawing something along. */

registerWidget(WIDGET_TYPE_SLIDER, ({ specific, data }) => {
    const [min, max] = [specific.int16(0), specific.int16(2)];
    const getRange = (slider: ShownWidget): NumberRange => ({ min: slider.getNumber(min, 0), max: slider.getNumber(max, 1) });
    const getValue = (slider: ShownWidget) => slider.getNumber(data, 0.5);
    return {
        paint: (surface, slider) => paintSlider(surface, { value: getValue(slider), ...getRange(slider), style: slider.getStyle() }),
        drag(slider, { x }) {
            const { start, length } = getSliderTrack(slider, slider.getStyle());
            const range = getRange(slider);
            // The last pixel of the track stands for max, hence length - 1: 25 pixels into a track
            // of 101, a range from 0 to 10 gives 2.5. A track of one pixel would divide by zero.
            // The pointer may be outside the track, so the result goes through toRange.
            if (length > 1) slider.assign(toRange(range.min + ((x - start) / (length - 1)) * (range.max - range.min), range));
        },
        // A whole drag ends in one event, however often it assigned a value.
        release: slider => slider.sendEvent(),
        turn(slider, step) {
            slider.assign(stepInRange(getValue(slider), step, getRange(slider)));
            slider.sendEvent();
        }
    };
});

registerWidget(WIDGET_TYPE_UP_DOWN, ({ specific, data }) => {
    const [downButtonText, upButtonText] = [specific.textAt(0), specific.textAt(4)];
    const [buttonsStyle, min, max] = [specific.int16(8), specific.int16(10), specific.int16(12)];
    const turn = (widget: ShownWidget, step: number) => {
        // A limit that isn't set leaves that side open. From 9 with a max of 10, a step of 5 gives
        // 10; a further step changes nothing and sends no event.
        const value = clamp(widget.getNumber(data, 0) + step, widget.getNumber(min, -Infinity), widget.getNumber(max, Infinity));
        if (value === widget.getValue()) return;
        widget.assign(value);
        widget.sendEvent();
    };
    // Kept with the widget, because the button has to remember its step from one call to the next.
    const getHeld = (widget: ShownWidget) => widget.keep(() => new HeldButton(step => turn(widget, step)));
    return {
        paint(surface, widget) {
            // The step shows as an active button just while the widget is pressed.
            const held = widget.isPressed ? getHeld(widget).step : 0;
            paintUpDown(surface, {
                text: widget.getText(),
                downButtonText,
                upButtonText,
                style: widget.getStyle(),
                buttonsStyle: widget.getStyle(buttonsStyle),
                downButtonStyle: widget.getStyle(buttonsStyle, held < 0 ? 'active' : undefined),
                upButtonStyle: widget.getStyle(buttonsStyle, held > 0 ? 'active' : undefined)
            });
        },
        move: (widget, elapsed) => getHeld(widget).move(elapsed),
        drag(widget, { x }) {
            const held = getHeld(widget);
            const button = getButtonWidth(widget.getStyle(buttonsStyle));
            // With a width of 100 and buttons of 20, x below 20 steps down, x from 80 on steps up,
            // and between them nothing does.
            const step = x < button ? -1 : x >= widget.width - button ? 1 : 0;
            // Drags go on arriving over the same button, and without this test each would press it
            // anew. Sliding to the middle presses 0.
            if (step !== held.step) held.press(step);
        },
        release: widget => getHeld(widget).release(),
        turn
    };
});

/** What is held of a scroll bar. */
interface HeldBar {
    button: HeldButton;
    /** From the start of the thumb to the pointer. */
    grip: number | undefined;
}

registerWidget(WIDGET_TYPE_SCROLL_BAR, ({ specific }) => {
    const [thumbStyle, buttonsStyle] = [specific.int16(0), specific.int16(2)];
    const [leftButtonText, rightButtonText] = [specific.textAt(4), specific.textAt(8)];
    const getState = (bar: ShownWidget): ScrollState => {
        // A missing value or field counts as 0, so that the bar can be painted before the flow has
        // set anything.
        const { numItems = 0, position = 0, itemsPerPage = 0 } = (bar.getValue() ?? {}) as Partial<ScrollState>;
        return { numItems, position, itemsPerPage };
    };
    const moveTo = (bar: ShownWidget, position: number) => {
        const state = getState(bar);
        // The last position still fills a page: 100 items with 10 on a page end at 90. If all fit
        // on one page, 0 is left.
        const moved = clamp(Math.round(position), 0, Math.max(state.numItems - state.itemsPerPage, 0));
        if (moved === state.position) return;
        // Changes one field, so that the number of items and the page size in the value stay.
        bar.assignField('position', moved);
        bar.sendEvent();
    };
    const turn = (bar: ShownWidget, step: number) => moveTo(bar, getState(bar).position + step);
    const getHeld = (bar: ShownWidget) => bar.keep<HeldBar>(() => ({ button: new HeldButton(step => turn(bar, step)), grip: undefined }));
    return {
        paint(surface, bar) {
            const styles = { style: bar.getStyle(), thumbStyle: bar.getStyle(thumbStyle), buttonsStyle: bar.getStyle(buttonsStyle) };
            paintScrollBar(surface, { state: getState(bar), leftButtonText, rightButtonText, ...styles });
        },
        move: (bar, elapsed) => getHeld(bar).button.move(elapsed),
        drag(bar, { x, y }) {
            const held = getHeld(bar);
            const isHorizontal = bar.width > bar.height;
            // The buttons are squares whose side is the short side of the bar. A bar as wide as it
            // is high counts as vertical.
            const [at, length, button] = isHorizontal ? [x, bar.width, bar.height] : [y, bar.height, bar.width];
            const track = length - 2 * button;
            const state = getState(bar);
            // Once the thumb is held, the pointer leads it wherever it goes, even over a button.
            // For 100 items, a track of 160, buttons of 20 and a grip of 4, a pointer at 64 gives
            // (64 - 20 - 4) * 100 / 160 = 25.
            if (held.grip !== undefined) return moveTo(bar, ((at - button - held.grip) * state.numItems) / track);
            // A press that began on a button stays with it until release and doesn't turn into a
            // drag of the thumb.
            if (held.button.step) return;
            const thumb = getThumb(state, track, button);
            // Below 0 the pointer is before the thumb, and from its length on behind it; both turn
            // a whole page.
            const onTrack = at - button - thumb.start;
            if (at < button) held.button.press(-1);
            else if (at >= length - button) held.button.press(1);
            else if (onTrack < 0) turn(bar, -state.itemsPerPage);
            else if (onTrack >= thumb.length) turn(bar, state.itemsPerPage);
            // A press beside the thumb takes hold of it as well, at the nearer end: for a thumb of
            // 16, -5 becomes 0 and 30 becomes 16. On a button there is no grip, or the next drag
            // would move the thumb.
            held.grip = held.button.step ? undefined : clamp(onTrack, 0, thumb.length);
        },
        // Both are forgotten, so that the next drag decides anew between button, page and thumb.
        release(bar) {
            const held = getHeld(bar);
            held.button.release();
            held.grip = undefined;
        },
        turn
    };
});
