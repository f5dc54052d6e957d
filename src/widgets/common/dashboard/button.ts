/*
 * Defines a dashboard button that reacts to clicks while it is enabled and has a second style for
 * the disabled state. The expression in enabled is evaluated in the flow context of the click, and
 * its result decides whether the click reaches the handling in Widget. Records are brought up to
 * date before loading, and the check asks for a label.
 */
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getBooleanValue } from '../../../pages/common/drawing/property-values.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { CLICKED_EVENT } from '../../../pages/common/widgets/widget-events.ts';
import { makeStylePropertyInfo, migrateStaticText, migrateStyleProperty } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { hasNotFlowSupport } from '../../../project/common/project/project-types.ts';
import { forDashboards, getOuterClassName } from './dashboard-widget.ts';

export class ButtonDashboardWidget extends Widget {
    declare enabled?: string;
    declare disabledStyle: Style;

    override get styles(): readonly Style[] {
        // Both styles have to be in this list, or code that goes through the styles of a widget
        // would miss the disabled one.
        return [this.style, this.disabledStyle];
    }

    override getClassName(): string {
        return getOuterClassName(this);
    }

    isEnabled(flowContext: FlowContext): boolean {
        // The true is handed over as the default, for a button that leaves enabled unset.
        return getBooleanValue(flowContext, this, 'enabled', true);
    }

    override onClick(flowContext: FlowContext): ReturnType<Widget['onClick']> {
        // A disabled button returns undefined without calling the base method, so its event
        // handlers do not run from here.
        return this.isEnabled(flowContext) ? super.onClick(flowContext) : undefined;
    }

    static override classInfo: ClassInfo<ButtonDashboardWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        properties: [
            makeDataPropertyInfo('data', { displayName: 'Label' }),
            makeDataPropertyInfo('enabled'),
            makeStylePropertyInfo('disabledStyle', 'Disabled style')
        ],
        defaultValue: { left: 0, top: 0, width: 80, height: 40, data: '"Button"', eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }] },
        icon: 'material:smart_button',
        widgetEvents: CLICKED_EVENT,
        beforeLoadHook: (_button, json) => {
            // The type is set first, then the two migrations change the same json in place, before
            // an object is made from it.
            json.type = 'ButtonDashboardWidget';
            migrateStaticText(json);
            migrateStyleProperty(json, 'disabledStyle');
        },
        check: (button, messages) => {
            if (!button.data) messages.push(propertyNotSetMessage(button, 'data'));
            // Without flow support enabled has to refer to something that exists, and the final
            // true makes it required as well.
            if (hasNotFlowSupport(button)) checkObjectReference(button, 'enabled', messages, true);
        }
    });
}
registerClass('ButtonDashboardWidget', ButtonDashboardWidget);
