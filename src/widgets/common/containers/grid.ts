/*
 * Describes the grid to the editor and writes it into the image. The class info gives the
 * properties, their first values and the checks, while `buildFlowWidgetSpecific` writes the item
 * widget once, followed by the direction of filling. The number of items does not appear there,
 * because it depends on `data`.
 */
import { WIDGET_TYPE_GRID } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { itemWidgetProperty, neitherForLVGLNorLite } from './child-widgets.ts';

/**
 * Written to the image as one byte, and never as 0.
 */
const GRID_FLOW_ROW = 1;
const GRID_FLOW_COLUMN = 2;

/** Repeats one widget for each element of an array, row by row or column by column. */
export class GridWidget extends Widget {
    declare itemWidget?: Widget;
    /**
     * May be missing; the build then fills by rows.
     */
    declare gridFlow?: 'row' | 'column';

    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // A constant keeps its narrowed type inside the callback below, which `this.itemWidget`
        // would not.
        const { itemWidget } = this;
        // Without an item widget a zero takes the place of the offset, so the field before the
        // direction is there in either case.
        if (itemWidget) writer.writeObjectOffset(() => assets.writeWidget(writer, itemWidget));
        else writer.writeUint32(0);
        writer.writeUint8(this.gridFlow === 'column' ? GRID_FLOW_COLUMN : GRID_FLOW_ROW);
    }

    static override classInfo: ClassInfo<GridWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...neitherForLVGLNorLite,
        flowComponentId: WIDGET_TYPE_GRID,
        properties: [
            makeDataPropertyInfo('data'),
            makeStylePropertyInfo('style', 'Default style'),
            itemWidgetProperty,
            {
                name: 'gridFlow',
                type: PropertyType.Enum,
                enumItems: [{ id: 'row' }, { id: 'column' }],
                enumDisallowUndefined: true,
                propertyGridGroup: 'specific'
            }
        ],
        defaultValue: {
            itemWidget: { type: 'Container', widgets: [], left: 0, top: 0, width: 32, height: 32 },
            left: 0,
            top: 0,
            width: 64,
            height: 64,
            gridFlow: 'row'
        } as object,
        icon: 'material:grid_view',
        // The two conditions are tested separately, so a grid that lacks both gets two messages.
        // The build copes with a missing item widget by itself.
        check: (grid, messages) => {
            if (!grid.data) messages.push(propertyNotSetMessage(grid, 'data'));
            if (!grid.itemWidget) messages.push(new Message(MessageType.ERROR, 'Grid item widget is missing', grid));
        }
    });
}
// Runs when the module is loaded, so importing it is enough to register the class.
registerClass('GridWidget', GridWidget);
