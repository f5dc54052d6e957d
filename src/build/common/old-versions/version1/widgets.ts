/*
 * Chooses by the type of a widget which number it gets in version 1 records and which fields
 * follow the common ones. buildWidget looks the type up in WIDGETS and passes the number and the
 * writer on to buildWidgetStruct. The writers append their fields to the part they are given, so
 * the order of the calls is the order in the record and must not change.
 */
import * as types from '../../../../flow/common/component-type-ids.ts';
import type { Widget } from '../../../../pages/common/widgets/widget.ts';
import type { ContainerWidget } from '../../../../widgets/common/containers/container.ts';
import type { ListWidget } from '../../../../widgets/common/containers/list.ts';
import type { BarGraphWidget } from '../../../../widgets/common/device/bar-graph.ts';
import * as parts from '../shared-parts.ts';
import type { Struct } from '../struct.ts';
import { buildWidgetStruct, type WritePart } from '../widget-struct.ts';
import type { Version1Assets } from './version1-assets.ts';

/**
 * This is the number in the record, not the key: the types module has a constant of the same name
 * for the type in the editor.
 */
export const WIDGET_TYPE_CONTAINER = 1;

/**
 * The code of the direction comes first, then the item widget; the text goes along for a list that
 * has none.
 */
const writeList: WritePart = (part, { listType, itemWidget }: ListWidget) => part.uint8(parts.getListTypeCode(listType)).itemWidget(itemWidget, 'List item widget is missing');
/**
 * The orientation is written before the shared fields, because the argument is evaluated before
 * parts.writeBarGraph runs.
 */
const writeBarGraph: WritePart = (part, widget: BarGraphWidget) => parts.writeBarGraph(part.uint8(parts.getOrientationCode(widget.orientation)), widget);

/** The widgets that devices of the first version know: their numbers there, and what is written only of them. */
const WIDGETS: { readonly [type: number]: { code: number; write?: WritePart } } = {
    [types.WIDGET_TYPE_CONTAINER]: { code: WIDGET_TYPE_CONTAINER, write: (part, { widgets }: ContainerWidget) => part.widgets(widgets) },
    [types.WIDGET_TYPE_LIST]: { code: 2, write: writeList },
    [types.WIDGET_TYPE_SELECT]: { code: 3, write: parts.writeSelect },
    [types.WIDGET_TYPE_DISPLAY_DATA]: { code: 4, write: part => part.style('focusStyle', 'style') },
    [types.WIDGET_TYPE_TEXT]: { code: 5, write: parts.writeText },
    [types.WIDGET_TYPE_MULTILINE_TEXT]: { code: 6, write: part => part.text('text') },
    [types.WIDGET_TYPE_RECTANGLE]: { code: 7, write: parts.writeRectangle },
    [types.WIDGET_TYPE_BITMAP]: { code: 8, write: parts.writeBitmap },
    [types.WIDGET_TYPE_BUTTON]: { code: 9, write: parts.writeButton },
    [types.WIDGET_TYPE_TOGGLE_BUTTON]: { code: 10, write: parts.writeToggleButton },
    [types.WIDGET_TYPE_BUTTON_GROUP]: { code: 11 },
    [types.WIDGET_TYPE_BAR_GRAPH]: { code: 13, write: writeBarGraph },
    [types.WIDGET_TYPE_USER_WIDGET]: { code: 14, write: part => part.page('userWidgetPageName') },
    [types.WIDGET_TYPE_YT_GRAPH]: { code: 15, write: part => part.style('y1Style').data('y2Data').style('y2Style') },
    [types.WIDGET_TYPE_UP_DOWN]: { code: 16, write: parts.writeUpDown },
    [types.WIDGET_TYPE_LIST_GRAPH]: { code: 17, write: parts.writeListGraph }
};

export function buildWidget(assets: Version1Assets, widget: Widget): Struct {
    // A type that isn't in the table goes to reportUnknownWidget, whose result is taken apart like
    // an entry of the table. The numbers stand in the entries themselves, so the order of the
    // entries has no effect.
    const { code, write } = WIDGETS[widget.getWidgetType()] ?? parts.reportUnknownWidget(assets, widget);
    // Some types, such as the button group, have no fields of their own. For them the last
    // argument stays undefined instead of becoming a function that would call an undefined writer.
    return buildWidgetStruct(assets, widget, code, write && (part => write(part, widget)));
}
