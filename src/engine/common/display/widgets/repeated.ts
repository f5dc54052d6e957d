/*
 * Shows one item widget many times, as a list or as a grid, and creates just those items that are
 * in view or next to it. Both kinds read their layout from the record and hand it to makeSeries as
 * a way to count and to place items. Its arrange sets the limit of the scroll first, searches for
 * the indexes in view, reuses the widgets it already has for them and shows them shifted by the
 * scroll offset.
 */
import { WIDGET_TYPE_GRID, WIDGET_TYPE_LIST } from '../../../../flow/common/component-type-ids.ts';
import { countGridItems, countListItems, getGridPlace, getListPlace } from '../../../../widgets/common/containers/repeated-places.ts';
import type { Point } from '../../../../base/common/geometry.ts';
import { readWidget, type WidgetData } from '../../image/widget-image.ts';
import type { RecordReader } from '../../image/record-reader.ts';
import { Scroll } from '../scroll.ts';
import { ShownWidget } from '../shown-widget.ts';
import { registerWidget, type WidgetKind } from '../widget-kind.ts';

const HORIZONTAL_LIST = 2;
const COLUMNS_OF_GRID = 2;

interface Series {
    item: WidgetData;
    isHorizontal: boolean;
    /**
     * Along the scroll direction, places mustn't go back as the index rises, because arrange
     * searches them by halving.
     */
    getPlace(widget: ShownWidget, index: number): Point;
    /** How many items there are for a value. */
    count(value: unknown): number;
}

/** What a list knows while it is shown: only the items that can be seen exist. */
interface SeriesState {
    scroll: Scroll;
    items: Map<number, ShownWidget>;
}

const stateOf = (widget: ShownWidget): SeriesState => widget.keep(() => ({ scroll: new Scroll(), items: new Map() }));

function makeSeries({ item, isHorizontal, getPlace, count }: Series): WidgetKind {
    const side = isHorizontal ? 'x' : 'y';
    const length = isHorizontal ? 'width' : 'height';
    return {
        clips: true,
        getScroll: series => stateOf(series).scroll,
        move: (series, elapsed) => void stateOf(series).scroll.move(elapsed),
        arrange(series, elapsed) {
            const { scroll, items } = stateOf(series);
            const total = count(series.getValue());
            const startOf = (index: number) => getPlace(series, index)[side];
            scroll.isHorizontal = isHorizontal;
            // The offset at which the last item ends at the edge: ten items of 20 without gaps in
            // a height of 50 give 180 + 20 - 50 = 150.
            scroll.setLimit(total > 0 ? startOf(total - 1) + item[length] - series[length] : 0);

            // One more at each end can be reached by the keys.
            const first = findFirst(total, index => startOf(index) + item[length] > scroll.offset) - 1;
            // With the same ten items and an offset of 30, first is 1 - 1 = 0 and last is 4, the
            // first item that starts at 80 or later. Items 1 to 3 can be seen.
            const last = findFirst(total, index => startOf(index) >= scroll.offset + series[length]);
            const shown = new Map<number, ShownWidget>();
            // At the start of the list first is -1, and near its end last can equal total, so both
            // ends are bounded here.
            for (let index = Math.max(first, 0); index <= last && index < total; index++) {
                const { screen, state, indexes } = series;
                // An item that stays in range keeps its widget and what that remembers. The index
                // of the item goes in front of those from outside.
                shown.set(index, items.get(index) ?? new ShownWidget(screen, item, state, [index, ...indexes], series));
            }
            // Equal size and no new index mean the same set, so scrolling within it doesn't hand
            // over the children again.
            if (shown.size !== items.size || [...shown.keys()].some(index => !items.has(index))) series.hold([...shown.values()]);
            stateOf(series).items = shown;
            for (const [index, widget] of shown) {
                const { x, y } = getPlace(series, index);
                // The offset moves items along the scroll direction and leaves the other one
                // alone.
                const place = isHorizontal ? { left: x - scroll.offset, top: y } : { left: x, top: y - scroll.offset };
                widget.show({ ...place, width: item.width, height: item.height }, elapsed);
            }
        }
    };
}

/** The first index that passes; from there on all do. */
function findFirst(count: number, passes: (index: number) => boolean): number {
    // Below from all fail, and from to on all pass. For four items that pass from 2 on, middle is
    // 2, then 1, and the result is 2. If none passes it is count.
    let [from, to] = [0, count];
    while (from < to) {
        const middle = (from + to) >> 1;
        if (passes(middle)) to = middle;
        else from = middle + 1;
    }
    return from;
}

const readItem = (specific: RecordReader): WidgetData | undefined => {
    const record = specific.reference(0);
    return record && readWidget(record);
};

registerWidget(WIDGET_TYPE_LIST, ({ specific }) => {
    const item = readItem(specific);
    const isHorizontal = specific.uint8(4) === HORIZONTAL_LIST;
    const gap = specific.uint8(5);
    const listType = isHorizontal ? 'horizontal' : 'vertical';
    // Without an item there is nothing to repeat, and the kind stays without methods.
    if (!item) return {};
    return makeSeries({
        ...{ item, isHorizontal },
        getPlace: (_list, index) => getListPlace(index, item, listType, gap),
        count: countListItems
    });
});

registerWidget(WIDGET_TYPE_GRID, ({ specific }) => {
    const item = readItem(specific);
    // Decides both the scroll direction and the order in which getGridPlace fills the grid, which
    // have to match.
    const isHorizontal = specific.uint8(4) === COLUMNS_OF_GRID;
    if (!item) return {};
    return makeSeries({
        ...{ item, isHorizontal },
        getPlace: (grid, index) => getGridPlace(index, item, grid, isHorizontal ? 'column' : 'row'),
        count: countGridItems
    });
});
