/*
 * Reserves an area of the screen and shows just its style in the editor, because the content comes
 * into being on the device. The class adds no fields to the record and overrides only `draw`; its
 * class record supplies the palette group, the size of a new canvas and the check.
 */
import { WIDGET_TYPE_CANVAS } from '../../../flow/common/component-type-ids.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { VISUALISER_GROUP } from '../dashboard/dashboard-widget.ts';
import { DeviceWidget, notForLite } from './device-widget.ts';
import { paintCanvas } from './painters/canvas.ts';

/** A place for what the program of the device draws itself. */
export class CanvasWidget extends DeviceWidget {
    /**
     * Leaves out the flow context, as nothing that is drawn here depends on a value.
     */
    override draw(surface: Surface): void {
        paintCanvas(surface, { style: getDrawnStyle(this.style) });
    }

    static override classInfo: ClassInfo<CanvasWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        componentPaletteGroupName: VISUALISER_GROUP,
        flowComponentId: WIDGET_TYPE_CANVAS,
        defaultValue: { left: 0, top: 0, width: 64, height: 32 },
        icon: 'material:draw',
        // `data` is required even though the editor never draws it, so this message is the only
        // sign here that it is missing.
        check: (canvas, messages) => {
            if (!canvas.data) messages.push(propertyNotSetMessage(canvas, 'data'));
        }
    });
}
registerClass('CanvasWidget', CanvasWidget);
