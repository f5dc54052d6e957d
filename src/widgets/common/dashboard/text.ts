/*
 * Describes a widget that shows one text or number from a data expression. Loading brings stored
 * data to the present form, the style hook aligns the lines, and the check reports an absent text
 * or a type that is not shown. The editor label prefers the given name and falls back to the
 * expression.
 */
import { findExpressionType } from '../../../flow/common/expression/expression.ts';
import { getComponentName } from '../../../pages/common/components/component-names.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import type { ElementStyle, FlowContext } from '../../../pages/common/components/flow-context.ts';
import { migrateStaticText } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { MessageType } from '../../../project/common/model/message.ts';
import { propertyMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import { forDashboards, getOuterClassName } from './dashboard-widget.ts';

/** One piece of text. */
export class TextDashboardWidget extends Widget {
    /** Shown in the editor in place of the text. */
    declare name?: string;

    /** The names of its style stand on the text itself. */
    override getClassName(): string {
        return getOuterClassName(this);
    }

    /** Lines of different lengths stand as the style aligns the whole text. */
    override styleHook(style: ElementStyle, flowContext: FlowContext): void {
        super.styleHook(style, flowContext);
        // Runs after the base hook so that this alignment is the one that stays.
        style.textAlign = this.style.getStyleProperty('alignHorizontal');
    }

    static override classInfo: ClassInfo<TextDashboardWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        properties: [
            { name: 'name', type: PropertyType.String, propertyGridGroup: 'general' },
            makeDataPropertyInfo('data', { displayName: 'Text' })
        ],
        defaultValue: { left: 0, top: 0, width: 64, height: 32 },
        icon: 'material:title',
        // With the name Title the label is the component name, a colon and Title; the data is used
        // when the name is empty. If both are empty the filter drops that part, and no colon is
        // left hanging.
        label: ({ type, name, data }) => [getComponentName(type), name || data].filter(Boolean).join(': '),
        // The type is written before the migration, which therefore sees the present name.
        beforeLoadHook: (_text, json) => {
            json.type = 'TextDashboardWidget';
            migrateStaticText(json);
        },
        // A missing text ends the check with one message. The type is looked at just in projects
        // with flows, and a type that cannot be found matches neither entry, so it gives no
        // warning. For data named ready, the advice reads "" + (ready), where the parentheses keep
        // a longer expression together.
        check: (text, messages) => {
            if (!text.data) messages.push(propertyNotSetMessage(text, 'data'));
            else if (hasFlowSupport(text) && ['boolean', 'date'].includes(findExpressionType(text, text.data)!))
                messages.push(propertyMessage(text, 'data', `Only texts and numbers are shown. This is a text: "" + (${text.data})`, MessageType.WARNING));
        }
    });
}
registerClass('TextDashboardWidget', TextDashboardWidget);
