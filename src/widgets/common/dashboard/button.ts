import { toStringLiteral } from '../../../flow/common/expression/template-literal.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { CLICKED_EVENT } from '../../../pages/common/widgets/widget-events.ts';
import { makeStylePropertyInfo, migrateStyleProperty } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { forDashboards } from './dashboard-widget.ts';

export class ButtonDashboardWidget extends Widget {
    declare enabled?: string;
    declare disabledStyle: Style;

    override get styles(): readonly Style[] {
        return [this.style, this.disabledStyle];
    }

    override getClassName(): string {
        return `qel-widget ${this.type}`;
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
            json.type = 'ButtonDashboardWidget';
            const text: unknown = takeKey(json, 'text');
            if (text !== undefined) json.data ??= toStringLiteral(String(text));
            migrateStyleProperty(json, 'disabledStyle');
        },
        check: (button, messages) => {
            if (!button.data) messages.push(propertyNotSetMessage(button, 'data'));
        }
    });
}
registerClass('ButtonDashboardWidget', ButtonDashboardWidget);
