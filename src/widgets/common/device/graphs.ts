/*
 * Holds two graph widgets whose curves the editor does not draw: both inherit a `draw` that paints
 * a styled rectangle without looking at their data. The YT graph adds optional properties for V1
 * projects and has no build step of its own, while the list graph writes indexes of its data items
 * and styles. Both share palette settings and a default size, migrate the style properties of
 * stored JSON before loading, and report an unset `data`.
 */
import { WIDGET_TYPE_LIST_GRAPH, WIDGET_TYPE_YT_GRAPH } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { makeStylePropertyInfo, migrateStyleProperty } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { isNotV1Project, isV1Project } from '../../../project/common/project/project-types.ts';
import { VISUALISER_GROUP } from '../dashboard/dashboard-widget.ts';
import { DeviceWidget, notForLite } from './device-widget.ts';
import { paintRectangle } from './painters/rectangle.ts';

/* Curves that the program of the device draws. The editor shows their ground. */

abstract class GraphWidget extends DeviceWidget {
    /**
     * Leaves out the flow context, since nothing is evaluated here: the picture depends on the
     * surface and the style alone.
     */
    override draw(surface: Surface): void {
        paintRectangle(surface, { style: getDrawnStyle(this.style), isBackground: true });
    }
}

const look = { ...notForLite, componentPaletteGroupName: VISUALISER_GROUP };
/**
 * One object serves as the default of both classes, so an edit here changes new graphs of either
 * kind.
 */
const size = { left: 0, top: 0, width: 64, height: 32 };

/** Measured values over time. */
export class YTGraphWidget extends GraphWidget {
    declare y1Style?: Style;
    declare y2Style?: Style;
    declare y2Data?: string;

    static override classInfo: ClassInfo<YTGraphWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...look,
        flowComponentId: WIDGET_TYPE_YT_GRAPH,
        properties: [
            makeStylePropertyInfo('y1Style', 'Y1 style', { isOptional: true, disabled: isNotV1Project }),
            makeStylePropertyInfo('y2Style', 'Y2 style', { isOptional: true, disabled: isNotV1Project }),
            makeDataPropertyInfo('y2Data', { disabled: isNotV1Project })
        ],
        defaultValue: size,
        icon: 'material:show_chart',
        beforeLoadHook: (_graph, json) => {
            for (const name of ['y1Style', 'y2Style']) migrateStyleProperty(json, name);
        },
        check: (graph, messages) => {
            if (!graph.data) messages.push(propertyNotSetMessage(graph, 'data'));
            // `y2Data` is disabled outside V1 projects, so a leftover value there gives no message
            // about a field that the user can't edit.
            if (isV1Project(graph)) checkObjectReference(graph, 'y2Data', messages, true);
        }
    });
}
registerClass('YTGraphWidget', YTGraphWidget);

/** The steps of a list that an instrument runs through. */
export class ListGraphWidget extends GraphWidget {
    declare dwellData?: string;
    declare y1Data?: string;
    declare y1Style: Style;
    declare y2Style: Style;
    declare cursorStyle: Style;
    declare y2Data?: string;
    declare cursorData?: string;

    /**
     * Writes seven signed 16-bit indexes: `dwellData`, then data and style in turn for y1, y2 and
     * cursor. The gauge puts its data before its styles, but here they alternate, so both the
     * order of the prefixes and that of the two writes in the loop belong to the image layout.
     */
    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        writer.writeInt16(assets.getWidgetDataItemIndex(this, 'dwellData'));
        for (const name of ['y1', 'y2', 'cursor']) {
            // Property names are put together from a prefix: 'y1' gives `y1Data` and `y1Style`. A
            // renamed property has to keep this pattern, and a search for the full name won't find
            // this use.
            writer.writeInt16(assets.getWidgetDataItemIndex(this, `${name}Data`));
            writer.writeInt16(assets.getStyleIndex(this, `${name}Style`));
        }
    }

    static override classInfo: ClassInfo<ListGraphWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...look,
        flowComponentId: WIDGET_TYPE_LIST_GRAPH,
        properties: [
            makeDataPropertyInfo('dwellData'),
            makeDataPropertyInfo('y1Data'),
            makeStylePropertyInfo('y1Style', 'Y1 style'),
            makeStylePropertyInfo('y2Style', 'Y2 style'),
            makeStylePropertyInfo('cursorStyle', 'Cursor style'),
            makeDataPropertyInfo('y2Data'),
            makeDataPropertyInfo('cursorData')
        ],
        defaultValue: size,
        icon: 'material:stacked_line_chart',
        beforeLoadHook: (_graph, json) => {
            for (const name of ['y1Style', 'y2Style', 'cursorStyle']) migrateStyleProperty(json, name);
        },
        check: (graph, messages) => {
            if (!graph.data) messages.push(propertyNotSetMessage(graph, 'data'));
            // Runs even when `data` is unset, so one pass can report several problems.
            for (const name of ['dwellData', 'y1Data', 'y2Data', 'cursorData']) checkObjectReference(graph, name, messages, true);
        }
    });
}
registerClass('ListGraphWidget', ListGraphWidget);
