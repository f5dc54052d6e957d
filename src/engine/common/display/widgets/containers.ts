/*
 * Registers widgets that hold others, and places those with each frame. The records inside are
 * read once for the outer record, the widgets are made from them once for each outer widget, and
 * `arrange` then shows or hides them. A container keeps to the design or sets up a row or column,
 * while a select shows one at most.
 */
import { WIDGET_TYPE_CONTAINER, WIDGET_TYPE_SELECT } from '../../../../flow/common/component-type-ids.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';
import { paintRectangle } from '../../../../widgets/common/device/painters/rectangle.ts';
import { readWidget, type WidgetData } from '../../image/widget-image.ts';
import { placeAsDesigned } from '../place-widgets.ts';
import { ShownWidget } from '../shown-widget.ts';
import { registerWidget } from '../widget-kind.ts';

const SHADOW_FLAG = 1;
const STATIC = 0;
const HORIZONTAL = 1;

export const paintGround = (surface: Surface, widget: ShownWidget): void => paintRectangle(surface, { style: widget.getStyle(), isBackground: true });

/** The widgets that a widget holds, made when it is first shown. */
function holdChildren(parent: ShownWidget, children: readonly WidgetData[]): readonly ShownWidget[] {
    const { screen, state, indexes } = parent;
    // Children get the indexes of their parent, so their data items are read for the same list or
    // grid item.
    const held = parent.keep(() => children.map(data => new ShownWidget(screen, data, state, indexes, parent)));
    parent.hold(held);
    return held;
}

/** Pages are containers too. */
registerWidget(WIDGET_TYPE_CONTAINER, ({ specific, width, height }) => {
    // Read here and not in `arrange`, because kinds are kept by the record object: new objects
    // would be prepared again.
    const children = specific.list(0).map(readWidget);
    const overlay = specific.int16(10);
    const layout = specific.uint16(12);
    const paint = paintGround;
    const arrange = (container: ShownWidget, elapsed: number) => {
        const held = holdChildren(container, children);
        if (layout === STATIC) placeAsDesigned(container, held, { width, height }, elapsed);
        else placeInSeries(container, held, layout === HORIZONTAL, elapsed);
    };
    // Item 0 stands for none: a plain container. Any other item makes it an overlay, visible only
    // while that value is true.
    if (overlay === 0) return { paint, arrange };
    return { paint, arrange, isAbove: true, hasShadow: (specific.uint16(8) & SHADOW_FLAG) !== 0, isVisible: container => container.isTrue(overlay) };
});

/** One widget after the other; a hidden one takes no room. */
function placeInSeries({ width: ownWidth, screen }: ShownWidget, widgets: readonly ShownWidget[], isHorizontal: boolean, elapsed: number): void {
    let end = 0;
    for (const widget of widgets) {
        const { width, height } = widget.data;
        const left = isHorizontal ? end : 0;
        // From right to left, children 50 and 30 wide in a row of 200 get 150 and 120 as `left`.
        // In a column each one ends at the right edge.
        widget.show({ left: screen.engine.context.isRTL ? ownWidth - left - width : left, top: isHorizontal ? 0 : end, width, height }, elapsed);
        if (widget.isShown) end += isHorizontal ? width : height;
    }
}

/** Shows the one of its widgets that a value chooses. */
registerWidget(WIDGET_TYPE_SELECT, ({ specific, data, width, height }) => {
    const children = specific.list(0).map(readWidget);
    return {
        paint: paintGround,
        arrange(select, elapsed) {
            const value = select.getValue(data);
            // False chooses the first widget and true the second. The comparison below is strict,
            // so the text '1', the number 1.5 or a missing value hides them all.
            const chosen = typeof value === 'boolean' ? Number(value) : value;
            for (const [index, widget] of holdChildren(select, children).entries())
                if (index === chosen) placeAsDesigned(select, [widget], { width, height }, elapsed);
                else widget.hide();
        }
    };
});
