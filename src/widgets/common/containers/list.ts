/*
 * Describes the list to the editor and writes it into the image: the item widget once, then the
 * direction and the gap. Both the check and the build ask `isValidGap`, so they accept the same
 * range. The check tells the user about a wrong gap, and the build reports it again but still
 * writes a byte.
 */
import { WIDGET_TYPE_LIST } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { itemWidgetProperty, neitherForLVGLNorLite } from './child-widgets.ts';

/**
 * The image gets one of these as a byte; a missing `listType` counts as vertical.
 */
const LIST_TYPE_VERTICAL = 1;
const LIST_TYPE_HORIZONTAL = 2;

/** The image has one byte for it. */
const isValidGap = (gap = 0): boolean => gap >= 0 && gap <= 255;

/** Repeats one widget for each element of an array, one after the other. */
export class ListWidget extends Widget {
    declare itemWidget?: Widget;
    declare listType?: 'vertical' | 'horizontal';
    /**
     * The space between one item and the next, in the same unit as their size; missing means 0.
     */
    declare gap?: number;

    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // As constants, both keep their narrowed types, also inside the callback that writes the
        // item widget.
        const { itemWidget, gap } = this;
        // A list without an item widget still writes this field, as a zero in place of the offset.
        if (itemWidget) writer.writeObjectOffset(() => assets.writeWidget(writer, itemWidget));
        else writer.writeUint32(0);
        writer.writeUint8(this.listType === 'horizontal' ? LIST_TYPE_HORIZONTAL : LIST_TYPE_VERTICAL);
        if (!isValidGap(gap)) assets.reportError(this, '"Gap" must be between 0 and 255');
        // The byte is written even after an error, so the image keeps its form: a gap of 255 goes
        // in as it is, while 256 or -1 is reported and becomes 0.
        writer.writeUint8(isValidGap(gap) ? (gap ?? 0) : 0);
    }

    static override classInfo: ClassInfo<ListWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...neitherForLVGLNorLite,
        flowComponentId: WIDGET_TYPE_LIST,
        properties: [
            makeDataPropertyInfo('data'),
            makeStylePropertyInfo('style', 'Default style'),
            itemWidgetProperty,
            {
                name: 'listType',
                type: PropertyType.Enum,
                enumItems: [{ id: 'vertical' }, { id: 'horizontal' }],
                enumDisallowUndefined: true,
                propertyGridGroup: 'specific'
            },
            { name: 'gap', type: PropertyType.Number, propertyGridGroup: 'specific' }
        ],
        defaultValue: {
            itemWidget: { type: 'Container', widgets: [], left: 0, top: 0, width: 64, height: 32 },
            left: 0,
            top: 0,
            width: 64,
            height: 32,
            listType: 'vertical',
            gap: 0
        } as object,
        icon: 'material:view_list',
        // Each condition adds its own message, so one pass shows all that is wrong with the list.
        // A missing gap passes, as `isValidGap` takes it for 0.
        check: (list, messages) => {
            if (!list.data) messages.push(propertyNotSetMessage(list, 'data'));
            if (!list.itemWidget) messages.push(new Message(MessageType.ERROR, 'List item widget is missing', list));
            if (!isValidGap(list.gap)) messages.push(propertyMessage(list, 'gap', '"Gap" must be between 0 and 255'));
        }
    });
}
// Happens on import, so the module has to be loaded before a project with lists is opened.
registerClass('ListWidget', ListWidget);
