/*
 * Registers four kinds of widgets that the user presses. A preparation reads the numbers in its
 * record once, and the functions it returns serve all widgets of that record, so whatever belongs
 * to a single widget has to come from the argument. Painting takes values and styles from the
 * widget; a click writes a new value first, where there is one to write, and then sends the event.
 */
import { clamp } from '../../../../base/common/numbers.ts';
import {
    WIDGET_TYPE_BUTTON,
    WIDGET_TYPE_BUTTON_GROUP,
    WIDGET_TYPE_SWITCH,
    WIDGET_TYPE_TOGGLE_BUTTON
} from '../../../../flow/common/component-type-ids.ts';
import { getButtonPlaces, paintButtonGroup } from '../../../../widgets/common/device/painters/button-group.ts';
import { paintButton } from '../../../../widgets/common/device/painters/button.ts';
import { paintSwitch } from '../../../../widgets/common/device/painters/switch.ts';
import { paintToggleButton } from '../../../../widgets/common/device/painters/toggle-button.ts';
import { contains } from '../damage.ts';
import type { ShownWidget } from '../shown-widget.ts';
import { registerWidget } from '../widget-kind.ts';

registerWidget(WIDGET_TYPE_BUTTON, ({ specific }) => {
    const [enabled, disabledStyle] = [specific.int16(4), specific.int16(6)];
    // Serves both the painter and the `isEnabled` of the kind, so that the look of the button and
    // its answer to a press agree.
    const isEnabled = (button: ShownWidget) => button.isTrue(enabled, true);
    return {
        isEnabled,
        paint: (surface, button) =>
            paintButton(surface, {
                text: button.getText(),
                isEnabled: isEnabled(button),
                style: button.getStyle(undefined, button.look),
                disabledStyle: button.getStyle(disabledStyle)
            }),
        click: button => button.sendEvent()
    };
});

const toggle = (widget: ShownWidget): void => {
    // The value goes first, so that it has been written before the flow hears of the click.
    // Whatever counts as true becomes false, and a missing value becomes true.
    widget.assign(!widget.getValue());
    widget.sendEvent();
};

registerWidget(WIDGET_TYPE_TOGGLE_BUTTON, ({ specific, data }) => {
    const [text1, text2, checkedStyle] = [specific.textAt(0), specific.textAt(4), specific.int16(8)];
    return {
        paint: (surface, button) =>
            paintToggleButton(surface, {
                isChecked: button.isTrue(data),
                text1,
                text2,
                style: button.getStyle(undefined, button.look),
                checkedStyle: button.getStyle(checkedStyle, button.look)
            }),
        click: toggle
    };
});

registerWidget(WIDGET_TYPE_SWITCH, ({ data }) => ({
    paint: (surface, widget) => paintSwitch(surface, { isOn: widget.isTrue(data), style: widget.getStyle() }),
    click: toggle
}));

registerWidget(WIDGET_TYPE_BUTTON_GROUP, ({ specific }) => {
    const [selectedStyle, selectedButton] = [specific.int16(0), specific.int16(2)];
    const getLabels = (group: ShownWidget): string[] => {
        const labels = group.getValue();
        return Array.isArray(labels) ? labels.map(String) : [];
    };
    const select = (group: ShownWidget, index: number) => {
        // `findIndex` gives -1 for a point that is on none of the buttons. An index that is
        // selected already isn't held back: it is written and sent again.
        if (index < 0) return;
        group.assign(index, selectedButton);
        group.sendEvent();
    };
    return {
        paint(surface, group) {
            const selectedIndex = group.getNumber(selectedButton, 0);
            const styles = { style: group.getStyle(), selectedStyle: group.getStyle(selectedStyle) };
            paintButtonGroup(surface, { labels: getLabels(group), selectedIndex, ...styles });
        },
        click(group, point) {
            const { width, height } = group;
            const places = getButtonPlaces(width, height, getLabels(group).length);
            // Chosen with the keyboard there is no point, and nothing is selected.
            if (point) select(group, places.findIndex(({ x, y, ...size }) => contains({ left: x, top: y, ...size }, point)));
        },
        // With three labels and index 1, a step of 1 selects 2; one more is clamped to 2.
        turn: (group, step) => select(group, clamp(group.getNumber(selectedButton, 0) + step, 0, getLabels(group).length - 1))
    };
});
