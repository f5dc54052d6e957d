/*
 * Describes two indicators for dashboards: a progress bar between two limits, and a spinner that
 * needs no properties of its own. The work lies in the load hook of the bar, which completes
 * stored data before a widget is made from it.
 */
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { forDashboards, VISUALISER_GROUP } from './dashboard-widget.ts';

export class ProgressDashboardWidget extends Widget {
    declare min?: string;
    declare max?: string;
    declare orientation: 'horizontal' | 'vertical';

    static override classInfo: ClassInfo<ProgressDashboardWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: VISUALISER_GROUP,
        properties: [
            makeDataPropertyInfo('data', {}, 'integer'),
            makeDataPropertyInfo('min'),
            makeDataPropertyInfo('max'),
            {
                name: 'orientation',
                type: PropertyType.Enum,
                enumItems: [{ id: 'horizontal' }, { id: 'vertical' }],
                enumDisallowUndefined: true,
                propertyGridGroup: 'specific'
            }
        ],
        defaultValue: { left: 0, top: 0, width: 128, height: 20, min: '0', max: '100' },
        icon: 'material:hourglass_bottom',
        // Sets the type name to the one registered below, then fills gaps without touching stored
        // values.
        beforeLoadHook: (_progress, json, project?: Project) => {
            json.type = 'ProgressDashboardWidget';
            // Without a project at hand flow support is assumed. In a project that reports none,
            // absent limits stay absent.
            if (project?.projectTypeTraits.hasFlowSupport ?? true) {
                json.min ??= '0';
                json.max ??= '100';
            }
            // The longer side decides when no orientation is stored: 128 by 20 becomes horizontal,
            // 20 by 128 vertical. A square such as 40 by 40 fails the strict comparison and
            // becomes vertical.
            json.orientation ??= json.width > json.height ? 'horizontal' : 'vertical';
        }
    });
}
registerClass('ProgressDashboardWidget', ProgressDashboardWidget);

/**
 * Takes its properties from the base class and the shared dashboard settings; just its palette
 * group, size and icon are set here.
 */
export class SpinnerWidget extends Widget {
    static override classInfo: ClassInfo<SpinnerWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: VISUALISER_GROUP,
        defaultValue: { left: 0, top: 0, width: 40, height: 40 },
        icon: 'material:autorenew'
    });
}
registerClass('SpinnerWidget', SpinnerWidget);
