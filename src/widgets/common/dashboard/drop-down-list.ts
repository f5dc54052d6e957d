/*
 * Defines a dashboard input that lets the user pick one of several options. The choice is an
 * integer in data, apart from the options themselves, which come from their own expression. A
 * change raises ON_CHANGE with the structure for this list as its parameter.
 */
import { DROP_DOWN_LIST_CHANGE_EVENT_STRUCT_NAME } from '../../../flow/common/types/system-structures.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { changeEvent, forDashboards, INPUT_GROUP } from './dashboard-widget.ts';

export class DropDownListDashboardWidget extends Widget {
    /**
     * An expression that gives the options, not the list itself, so they can change while the flow
     * runs.
     */
    declare options?: string;
    declare enabled?: string;

    static override classInfo: ClassInfo<DropDownListDashboardWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: INPUT_GROUP,
        componentPaletteLabel: 'Dropdown',
        properties: [makeDataPropertyInfo('data', {}, 'integer'), makeDataPropertyInfo('options'), makeDataPropertyInfo('enabled')],
        defaultValue: { left: 0, top: 0, width: 120, height: 32 },
        icon: 'material:arrow_drop_down_circle',
        widgetEvents: changeEvent(DROP_DOWN_LIST_CHANGE_EVENT_STRUCT_NAME),
        beforeLoadHook: (_list, json) => {
            // Sets the type whatever the record says, so the loaded object matches the name
            // registered below.
            json.type = 'DropDownListDashboardWidget';
        }
    });
}
registerClass('DropDownListDashboardWidget', DropDownListDashboardWidget);
