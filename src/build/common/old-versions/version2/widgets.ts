/*
 * Turns a widget into the record that devices of format version 2 read. The table maps widget
 * types to functions that write the part which one type has alone; buildWidget looks the type up
 * and passes its code and writer to buildWidgetStruct, which writes the common fields first and
 * then the address of that part. The order of the chained calls in a writer is the layout of its
 * part, so it must not change. Containers, lists and grids have their inner widgets built through
 * the assets.
 */
import * as types from '../../../../flow/common/component-type-ids.ts';
import type { Widget } from '../../../../pages/common/widgets/widget.ts';
import type { ContainerWidget } from '../../../../widgets/common/containers/container.ts';
import type { GridWidget } from '../../../../widgets/common/containers/grid.ts';
import type { ListWidget } from '../../../../widgets/common/containers/list.ts';
import type { BarGraphWidget } from '../../../../widgets/common/device/bar-graph.ts';
import type { DisplayDataWidget } from '../../../../widgets/common/device/display-data.ts';
import type { MultilineTextWidget } from '../../../../widgets/common/device/multiline-text.ts';
import * as parts from '../shared-parts.ts';
import type { Struct } from '../struct.ts';
import { buildWidgetStruct, type WritePart } from '../widget-struct.ts';
import type { Version2Assets } from './version2-assets.ts';

const HAS_SHADOW = 1;
/**
 * Added to the orientation code in the same byte: with an orientation code of 1 and no value
 * displayed, 17 is written. The sum works as a flag as long as orientation codes stay below 16.
 */
const BAR_GRAPH_DO_NOT_DISPLAY_VALUE = 16;

const writeContainer: WritePart = (part, container: ContainerWidget) => {
    part.widgets(container.widgets).data('overlay');
    // Index 0 means that no overlay variable is set. The shadow then has no effect: a container
    // with shadow but without overlay gets 0, one with both gets 1.
    const hasOverlay = part.assets.getGlobalVariableIndex(container, 'overlay') !== 0;
    part.uint8(hasOverlay && container.shadow ? HAS_SHADOW : 0);
};

const writeList: WritePart = (part, { listType, itemWidget, gap }: ListWidget) =>
    part.uint8(parts.getListTypeCode(listType)).itemWidget(itemWidget, 'List item widget is missing').uint8(gap, 'gap');

/**
 * Any flow other than "column", an unset one too, counts as 1. A missing item widget is reported,
 * and writing goes on.
 */
const writeGrid: WritePart = (part, { gridFlow, itemWidget }: GridWidget) =>
    part.uint8(gridFlow === 'column' ? 2 : 1).itemWidget(itemWidget, 'Grid item widget is missing');

const writeMultilineText: WritePart = (part, { firstLineIndent, hangingIndent }: MultilineTextWidget) =>
    part.text('text').int16(firstLineIndent, 'indent of the first line').int16(hangingIndent, 'hanging indent');

const writeBarGraph: WritePart = (part, widget: BarGraphWidget) =>
    parts.writeBarGraph(part.uint8(parts.getOrientationCode(widget.orientation) + (widget.displayValue ? 0 : BAR_GRAPH_DO_NOT_DISPLAY_VALUE)), widget);

/** What devices of the second version know. They have the same numbers for widgets as the flow engine. */
const WIDGETS: { readonly [type: number]: { write?: WritePart } } = {
    [types.WIDGET_TYPE_CONTAINER]: { write: writeContainer },
    [types.WIDGET_TYPE_LIST]: { write: writeList },
    [types.WIDGET_TYPE_GRID]: { write: writeGrid },
    [types.WIDGET_TYPE_SELECT]: { write: parts.writeSelect },
    [types.WIDGET_TYPE_DISPLAY_DATA]: { write: (part, { displayOption }: DisplayDataWidget) => part.uint8(displayOption, 'display option') },
    [types.WIDGET_TYPE_TEXT]: { write: parts.writeText },
    [types.WIDGET_TYPE_MULTILINE_TEXT]: { write: writeMultilineText },
    [types.WIDGET_TYPE_RECTANGLE]: { write: parts.writeRectangle },
    [types.WIDGET_TYPE_BITMAP]: { write: parts.writeBitmap },
    [types.WIDGET_TYPE_BUTTON]: { write: parts.writeButton },
    [types.WIDGET_TYPE_TOGGLE_BUTTON]: { write: parts.writeToggleButton },
    [types.WIDGET_TYPE_BUTTON_GROUP]: { write: part => part.style('selectedStyle') },
    [types.WIDGET_TYPE_BAR_GRAPH]: { write: writeBarGraph },
    [types.WIDGET_TYPE_USER_WIDGET]: { write: part => part.page('userWidgetPageName').data('context') },
    [types.WIDGET_TYPE_YT_GRAPH]: {},
    [types.WIDGET_TYPE_UP_DOWN]: { write: parts.writeUpDown },
    [types.WIDGET_TYPE_LIST_GRAPH]: { write: parts.writeListGraph },
    [types.WIDGET_TYPE_APP_VIEW]: {},
    [types.WIDGET_TYPE_SCROLL_BAR]: { write: part => part.style('thumbStyle').style('buttonsStyle').text('leftButtonText', '<').text('rightButtonText', '>') },
    [types.WIDGET_TYPE_PROGRESS]: {},
    [types.WIDGET_TYPE_CANVAS]: {}
};

export function buildWidget(assets: Version2Assets, widget: Widget): Struct {
    const type = widget.getWidgetType();
    const known = WIDGETS[type];
    // The spread adds the writer, if the entry has one, to a code equal to the type. An unlisted
    // type is reported, and the code comes from there.
    const { code, write } = known ? { code: type, ...known } : parts.reportUnknownWidget(assets, widget);
    // Entries without a writer pass undefined here, so that no part is made.
    return buildWidgetStruct(assets, widget, code, write && (part => write(part, widget)));
}
