/*
 * Defines and registers an on/off switch for device pages. The editor evaluates `data` as a
 * boolean, with false as the fall-back, and gives it to the painter with a single style. The class
 * has no build method of its own, so it adds no fields to those of its base class.
 */
import { WIDGET_TYPE_SWITCH } from '../../../flow/common/component-type-ids.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getBooleanValue } from '../../../pages/common/drawing/property-values.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { INPUT_GROUP } from '../dashboard/dashboard-widget.ts';
import { DeviceWidget, forDevices, presetStyles } from './device-widget.ts';
import { paintSwitch } from './painters/switch.ts';

export class SwitchWidget extends DeviceWidget {
    /**
     * Keeps nothing on the widget: the state is evaluated on each call, so the picture follows the
     * context that is passed in.
     */
    override draw(surface: Surface, flowContext: FlowContext): void {
        paintSwitch(surface, { isOn: getBooleanValue(flowContext, this, 'data', false), style: getDrawnStyle(this.style) });
    }

    /**
     * `forDevices` is spread first, so an entry written below it wins where both have the same
     * name. Moving the spread to the end would turn that round.
     */
    static override classInfo: ClassInfo<SwitchWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDevices,
        componentPaletteGroupName: INPUT_GROUP,
        flowComponentId: WIDGET_TYPE_SWITCH,
        properties: [makeDataPropertyInfo('data', {}, 'boolean'), makeStylePropertyInfo('style', 'Default style')],
        defaultValue: { left: 0, top: 0, width: 64, height: 32 },
        // Ties a new widget to the preset named `switch`, which is looked up in the store.
        componentDefaultValue: store => presetStyles(store, { style: 'switch' }),
        icon: 'material:toggle_on'
    });
}
registerClass('SwitchWidget', SwitchWidget);
