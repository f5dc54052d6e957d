/*
 * Describes a plain rectangle that gets its whole look from its style. It does no drawing or flow
 * work of its own; its data property and its check both come from the shared module for widgets
 * that make no use of data.
 */
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { tellUnusedData, unusedData } from '../unused-data.ts';
import { forDashboards } from './dashboard-widget.ts';

/** The ground on which other widgets lie. */
export class RectangleDashboardWidget extends Widget {
    static override classInfo: ClassInfo<RectangleDashboardWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        properties: [unusedData],
        defaultValue: { left: 0, top: 0, width: 64, height: 32 },
        icon: 'material:rectangle',
        // Stored widgets of this kind leave the hook with the registered type name, whatever name
        // they came with.
        beforeLoadHook: (_rectangle, json) => {
            json.type = 'RectangleDashboardWidget';
        },
        check: tellUnusedData
    });
}
registerClass('RectangleDashboardWidget', RectangleDashboardWidget);
