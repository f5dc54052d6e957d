/*
 * Describes a widget that shows a bitmap of the project, either fixed by name or named by its
 * data. In the editor the fixed choice is answered by a cached getter, while a name from data is
 * read anew from the flow context at each drawing. The image for the device gets the index of the
 * fixed bitmap.
 */
import { WIDGET_TYPE_BITMAP } from '../../../flow/common/component-type-ids.ts';
import { DataContext } from '../../../flow/common/data-context.ts';
import type { Bitmap } from '../../../assets/common/bitmaps/bitmap.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { getDrawnBitmap, getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { evalProperty } from '../../../pages/common/drawing/property-values.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { findBitmap } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { bitmapProperties } from '../bitmap-properties.ts';
import { DeviceWidget, notForLite } from './device-widget.ts';
import { paintBitmap } from './painters/bitmap.ts';

/** A picture of the project: always the same, or the one that `data` names. */
export class BitmapWidget extends DeviceWidget {
    declare bitmap?: string;
    declare customUI?: undefined;

    /**
     * A fixed bitmap wins over data. Data is read from a fresh context of the project, so this
     * sees values as the project defines them, not those of a running flow.
     */
    get bitmapObject(): Bitmap | undefined {
        const project = getProject(this);
        return this.bitmap ? findBitmap(project, this.bitmap) : this.findNamedByData(this.data && new DataContext(project).get(this.data));
    }

    private findNamedByData(name: unknown): Bitmap | undefined {
        // Data of another type, such as a number, names no bitmap and gives undefined.
        return typeof name === 'string' ? findBitmap(getProject(this), name) : undefined;
    }

    private findShownBitmap(flowContext: FlowContext): Bitmap | undefined {
        // Nothing here depends on running values, so the cached answer will do.
        if (this.bitmap || !this.data) return this.bitmapObject;
        // With a flow state the property is evaluated as an expression of the running flow;
        // without one, the context is asked for the variable directly. Using the getter here would
        // freeze the picture at its first name.
        return this.findNamedByData(flowContext.flowState ? evalProperty(flowContext, this, 'data') : flowContext.dataContext.get(this.data));
    }

    override draw(surface: Surface, flowContext: FlowContext): void {
        const bitmap = this.findShownBitmap(flowContext);
        // With no bitmap found nothing is painted, not even the background of the style.
        if (bitmap) paintBitmap(surface, { style: getDrawnStyle(this.style), bitmap: getDrawnBitmap(bitmap) });
    }

    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // The whole of this widget's own part of the image is this one 16-bit index; the reader
        // must expect just that.
        writer.writeInt16(assets.getBitmapIndex(this, 'bitmap'));
    }

    static override classInfo: ClassInfo<BitmapWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        flowComponentId: WIDGET_TYPE_BITMAP,
        properties: [makeDataPropertyInfo('data', {}, 'integer'), ...bitmapProperties, makeStylePropertyInfo('style', 'Default style')],
        defaultValue: { left: 0, top: 0, width: 64, height: 32 },
        icon: 'material:image',
        // A widget that shows the bitmap logo reads as its type, a colon and logo; one driven by
        // data shows the type alone.
        label: ({ type, bitmap }) => (bitmap ? `${type}: ${bitmap}` : type),
        check: (widget, messages) => {
            const report = (text: string) => messages.push(new Message(MessageType.ERROR, text, widget));
            if (!widget.data && !widget.bitmap) report('Either Bitmap or Data must be set');
            if (widget.data && widget.bitmap) report('Both Bitmap and Data set, only Data is used');
            checkObjectReference(widget, 'bitmap', messages);
        }
    });
}
registerClass('BitmapWidget', BitmapWidget);
// Just the project-based lookup is cached. The choice made while drawing stays an ordinary method
// because its result changes with the flow.
cacheGetters(BitmapWidget, ['bitmapObject']);
