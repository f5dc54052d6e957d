/*
 * Finds the parts of a page that remain when the rectangles of its opaque widgets are taken away.
 * The walk starts at the page's own corner and adds up the offsets on its way down, so the
 * rectangles it yields and the page share one coordinate system. Containers, lists and selects
 * yield nothing for themselves, only for what they hold. PageTransparencyGrid then gets all the
 * rectangles at once and works out the rest.
 */
import { WIDGET_TYPE_CONTAINER, WIDGET_TYPE_LIST, WIDGET_TYPE_SELECT } from '../../../../flow/common/component-type-ids.ts';
import type { DataContext } from '../../../../flow/common/data-context.ts';
import type { Page } from '../../../../pages/common/pages/page.ts';
import type { Widget } from '../../../../pages/common/widgets/widget.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import { ContainerWidget } from '../../../../widgets/common/containers/container.ts';
import { ListWidget } from '../../../../widgets/common/containers/list.ts';
import { SelectWidget } from '../../../../widgets/common/containers/select.ts';
import { PageTransparencyGrid } from './page-transparency-grid.ts';

const NOT_OPAQUE = new Set([WIDGET_TYPE_CONTAINER, WIDGET_TYPE_LIST, WIDGET_TYPE_SELECT]);

/** The parts of a page that no widget draws, so that the device does. Variables have the values that they have in the editor. */
export function findPageTransparentRectangles(page: Page, dataContext: DataContext): ObjectRect[] {
    const left = page.left ?? 0;
    const top = page.top ?? 0;
    const opaque = page.widgets.flatMap(widget => [...findOpaqueRects(widget, left, top, dataContext)]);
    return new PageTransparencyGrid({ left, top, width: page.width ?? 0, height: page.height ?? 0 }, opaque).getTransparentRectangles();
}

/** Of a widget whose parent begins at this place, and of all that is shown in it. */
function* findOpaqueRects(widget: Widget, parentLeft: number, parentTop: number, dataContext: DataContext): Generator<ObjectRect> {
    const left = parentLeft + (widget.left ?? 0);
    const top = parentTop + (widget.top ?? 0);
    if (!NOT_OPAQUE.has(widget.getWidgetType())) yield { left, top, width: widget.width ?? 0, height: widget.height ?? 0 };
    else if (widget instanceof ContainerWidget) for (const child of widget.widgets) yield* findOpaqueRects(child, left, top, dataContext);
    else if (widget instanceof ListWidget) yield* findOpaqueRectsOfItems(widget, left, top, dataContext);
    else if (widget instanceof SelectWidget) {
        // The value of the variable is the position of the child that shows. Where no child has
        // that position the select adds nothing, so its area isn't counted as covered.
        const selected = widget.widgets[dataContext.getEnumValue(widget.data ?? '')];
        if (selected) yield* findOpaqueRects(selected, left, top, dataContext);
    }
}

function* findOpaqueRectsOfItems({ itemWidget, listType, data }: ListWidget, left: number, top: number, dataContext: DataContext): Generator<ObjectRect> {
    const elements: unknown = dataContext.get(data ?? '');
    // Without an item widget or an array of elements nothing is drawn in the list, so it covers
    // nothing.
    if (!itemWidget || !Array.isArray(elements)) return;
    const isVertical = listType === 'vertical';
    // The same item widget is visited once for each element, moved by its own size. In a vertical
    // list at top 10 with items 20 high, the items start from 10, 30 and 50, and findOpaqueRects
    // adds the item widget's own left and top to that.
    for (const index of elements.keys())
        yield* findOpaqueRects(itemWidget, left + (isVertical ? 0 : index * itemWidget.width), top + (isVertical ? index * itemWidget.height : 0), dataContext);
}
