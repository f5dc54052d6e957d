/*
 * Describes a dashboard widget that shows a picture, named by bitmap or given by data. The class
 * adds no drawing or behaviour of its own here; its record supplies the properties, the label, the
 * type set on loading and the checks. Exactly one of the two sources is expected.
 */
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { bitmapProperties } from '../bitmap-properties.ts';
import { forDashboards } from './dashboard-widget.ts';

/** A picture of the project, or one that the flow gives. */
export class BitmapDashboardWidget extends Widget {
    declare bitmap?: string;
    declare customUI?: undefined;

    static override classInfo: ClassInfo<BitmapDashboardWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        properties: [
            makeDataPropertyInfo('data'),
            ...bitmapProperties
        ],
        defaultValue: { left: 0, top: 0, width: 64, height: 32 },
        icon: 'material:image',
        // With a bitmap named logo the label reads BitmapDashboardWidget: logo; without one it is
        // the type alone.
        label: ({ type, bitmap }) => (bitmap ? `${type}: ${bitmap}` : type),
        beforeLoadHook: (_bitmap, json) => {
            // The type is overwritten whatever the record held, so a picture stored under another
            // type name is saved under this one from then on.
            json.type = 'BitmapDashboardWidget';
        },
        check: (widget, messages) => {
            // Neither source and both sources are errors; with both, the message names bitmap as
            // the one that counts.
            if (!widget.data && !widget.bitmap) messages.push(new Message(MessageType.ERROR, 'Either bitmap or data must be set', widget));
            if (widget.data && widget.bitmap) messages.push(new Message(MessageType.ERROR, 'Both bitmap and data set, only bitmap is used', widget));
            checkObjectReference(widget, 'bitmap', messages);
        }
    });
}
registerClass('BitmapDashboardWidget', BitmapDashboardWidget);
