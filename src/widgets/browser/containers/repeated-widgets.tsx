/*
 * Draws lists and grids by repeating their one item widget at computed places. A view first works
 * out how many items there are, passes that number through useDrawnCount, and then renders one
 * Item per index at the place that getListPlace or getGridPlace gives. The same widget object
 * stands behind the repetitions; what sets them apart is the data context that Item builds around
 * it. Both views are registered for their widget classes as the module loads.
 */
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { ComponentEnclosure } from '../../../pages/browser/canvas/component-enclosure.tsx';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { evalProperty, hasOverrides } from '../../../pages/common/drawing/property-values.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { useDrawnCount } from '../../../ui/browser/list/use-drawn-count.ts';
import { GridWidget } from '../../common/containers/grid.ts';
import { ListWidget } from '../../common/containers/list.ts';
import { countGridItems, countListItems, getGridPlace, getListPlace } from '../../common/containers/repeated-places.ts';

/* A list or a grid shows its widget once in the editor, and for each element while it runs, or where the page says what it holds. */

const List = observer(function List({ component: list, flowContext, children }: ComponentViewProps<ListWidget>) {
    const { itemWidget, listType, gap } = list;
    // The hook has to stay above the early return, since React needs the same hooks on each
    // render. Without an item widget the count is 1 and goes unused.
    const count = useDrawnCount(countItems(flowContext, list, countListItems));
    if (!itemWidget) return null;
    return (
        <>
            {Array.from({ length: count }, (_, index) => (
                <Item key={index} widget={itemWidget} flowContext={flowContext} index={index} {...getListPlace(index, itemWidget, listType, gap)} />
            ))}
            {children}
        </>
    );
});
registerView(ListWidget, List);

/**
 * A grid also needs its own width and height, because the place of an item depends on the room
 * there is.
 */
const Grid = observer(function Grid({ component: grid, flowContext, width, height, children }: ComponentViewProps<GridWidget>) {
    const { itemWidget, gridFlow } = grid;
    const count = useDrawnCount(countItems(flowContext, grid, countGridItems));
    if (!itemWidget) return null;
    return (
        <>
            {Array.from({ length: count }, (_, index) => (
                <Item key={index} widget={itemWidget} flowContext={flowContext} index={index} {...getGridPlace(index, itemWidget, { width, height }, gridFlow)} />
            ))}
            {children}
        </>
    );
});
registerView(GridWidget, Grid);

/**
 * While a flow runs, the data alone decides, so the count may be 0. In the editor the answer is 1,
 * unless the context has overrides: then data that counts 5 gives 5, and data that counts 0 still
 * gives 1.
 */
function countItems(flowContext: FlowContext, widget: ListWidget | GridWidget, count: (data: unknown) => number): number {
    if (!widget.itemWidget) return 1;
    if (flowContext.flowState) return count(getData(flowContext, widget));
    // There has to be one to work on.
    return hasOverrides(flowContext) ? Math.max(count(getData(flowContext, widget)), 1) : 1;
}

/**
 * With flow support the property is evaluated; otherwise it is the name under which the data
 * context is asked, and an empty one gives undefined.
 */
function getData(flowContext: FlowContext, widget: Widget): unknown {
    if (getProject(widget).projectTypeTraits.hasFlowSupport) return evalProperty(flowContext, widget, 'data');
    return widget.data ? flowContext.dataContext.get(widget.data) : undefined;
}

interface ItemProps {
    widget: Widget;
    flowContext: FlowContext;
    index: number;
    x: number;
    y: number;
}

/** What stands in it knows its place: first its own, then those of the lists around. */
const Item = observer(function Item({ widget, flowContext, index, x, y }: ItemProps) {
    // Memoized so that an item keeps the same context object until its index or the surrounding
    // context changes.
    const context = useMemo(() => {
        // The innermost index comes first: item 2 of a list that stands in item 5 of another gets
        // $index 2 and $indexes [2, 5].
        const outer = (flowContext.dataContext.get('$indexes') as number[] | undefined) ?? [];
        return flowContext.overrideDataContext({ $index: index, $indexes: [index, ...outer] });
    }, [flowContext, index]);
    return <ComponentEnclosure component={widget} flowContext={context} left={x} top={y} />;
});
